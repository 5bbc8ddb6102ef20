/*
 * Loads the establishment's questions and terms and ties them to the form. The questions set the
 * validator of informativos, and the client's known answers are then merged into that same
 * control. The variable respondente remembers between emissions whose answers the control holds,
 * so that a change of client can be told from a client that merely loads again.
 */
import { inject } from '@angular/core';
import { combineLatest, map, switchMap, tap, type Observable } from 'rxjs';
import type { Cliente } from '../../clients/cliente.model';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { compartilhar, distintos } from '../../core/utils/fluxos';
import {
  juntarRespostas,
  respostasDoCliente,
  semRespostasDaPessoa,
  validarInformativosObrigatorios,
} from '../../scheduling/informativos.rules';
import { criarCampoTermos } from '../../scheduling/widgets/termos-servicos.component';
import { RestaurantesService } from '../restaurantes.service';
import type { FormularioCarrinho } from './formulario-carrinho';

/** What the establishment asks with each order, answered as far as the client's file can, and its terms. */
export function observarPerguntas(
  formulario: FormularioCarrinho,
  cliente$: Observable<Cliente | null>,
) {
  const estabelecimentos = inject(EstabelecimentosService);
  const permissoes = inject(PermissoesService);
  const { informativos } = formulario.controls;

  const informativos$ = combineLatest([
    permissoes.estabelecimento$,
    inject(RestaurantesService).obterConfiguracoes(),
  ]).pipe(
    switchMap(([e, config]) =>
      estabelecimentos.obterInformativosServicos(e, config?.informativos ?? []),
    ),
    map((definicoes) => (definicoes?.length ? definicoes : null)),
    distintos(),
    tap((definicoes) => {
      // Without questions this passes null, which takes the old validator away.
      informativos.setValidators(definicoes && validarInformativosObrigatorios(definicoes));
      // Setting validators does not check the value again, so that is done here; setValue in the
      // other branch does it by itself.
      if (definicoes) informativos.updateValueAndValidity();
      else informativos.setValue(null);
    }),
    compartilhar(),
  );
  const termos$ = combineLatest([
    permissoes.funcionalidadeHabilitada(Funcionalidades.termosServicos),
    permissoes.estabelecimento$,
  ]).pipe(
    switchMap(([habilitada, e]) => estabelecimentos.obterTermosServicos(habilitada ? e : null)),
    criarCampoTermos(formulario),
    compartilhar(),
  );
  /** Whose answers they are, when the staff orders for somebody. */
  let respondente: string | undefined;
  // The known answers are filled in only while respostasCliente is subscribed to, and perguntado
  // first emits once both questions and terms have come.
  return {
    informativos: informativos$,
    respostasCliente: combineLatest([informativos$, cliente$]).pipe(
      map(([definicoes, cliente]) => ({
        definicoes,
        dono: cliente?.usuario,
        conhecidas: respostasDoCliente(definicoes, cliente),
      })),
      distintos(),
      tap(({ definicoes, dono, conhecidas }) => {
        // Compared before the next line overwrites it. With 'a' remembered, no client leaves 'a'
        // in place, and a later 'b' still counts as somebody else.
        const outro = !!respondente && !!dono && respondente !== dono;
        respondente = dono ?? respondente;
        // Same person and nothing known: what has been typed stays untouched.
        if (!conhecidas.length && !outro) return;
        const dadas = informativos.value;
        // For another person the former one's own answers go first, so that they do not end up in
        // this order.
        const respostas = outro ? semRespostasDaPessoa(definicoes, dadas) : dadas;
        informativos.setValue(juntarRespostas(conhecidas, respostas));
      }),
    ),
    termos: termos$,
    /** Before, an order could leave without them. */
    perguntado: combineLatest([informativos$, termos$]).pipe(map(() => true)),
  };
}
