/*
 * Derives the questions from the chosen services, sets the matching validator and fills in answers
 * from the client's file. The answers build on the stream of questions, so the validator is in
 * place before they are written.
 */
import { combineLatest, map, tap, type Observable } from 'rxjs';
import type { Cliente } from '../../clients/cliente.model';
import { compartilhar, distintos } from '../../core/utils/fluxos';
import {
  informativosDosServicos,
  juntarRespostas,
  respostasDoCliente,
} from '../informativos.rules';
import { acompanhar, setarValidacaoInformativos } from './formulario-solicitacao';
import type { FormularioSolicitacao } from './solicitacao-agendamento.model';

/** What the chosen services ask; what the client's file knows is answered already. */
export function observarInformativos(
  formulario: FormularioSolicitacao,
  cliente$: Observable<Cliente | null>,
) {
  const { servicos, informativos } = formulario.controls;
  // Equal questions are dropped before the tap, so another service with the same questions neither
  // resets the validator nor touches the answers.
  const informativos$ = acompanhar(servicos).pipe(
    map(informativosDosServicos),
    distintos(),
    tap((definicoes) => setarValidacaoInformativos(formulario, definicoes)),
    compartilhar(),
  );
  return {
    informativos: informativos$,
    respostasCliente: combineLatest([informativos$, cliente$]).pipe(
      map(([definicoes, cliente]) => respostasDoCliente(definicoes, cliente)),
      distintos(),
      tap((respostas) => {
        // With nothing known about the client the field is left alone, and what was typed stays.
        if (!respostas.length) return;
        // The present answers go into the merge too, since setValue replaces the whole value.
        informativos.setValue(juntarRespostas(respostas, informativos.value));
      }),
    ),
  };
}
