/*
 * Turns services, package, agendas and client into price, points and usable cashback, and writes
 * the results into the form as they pass. The price comes first, as the usable cashback depends on
 * it, and the amount paid with cashback depends on that in turn. The writing happens only while
 * the returned streams are subscribed to.
 */
import { inject } from '@angular/core';
import type { FormControl } from '@angular/forms';
import {
  combineLatest,
  distinctUntilChanged,
  map,
  of,
  switchMap,
  tap,
  type Observable,
} from 'rxjs';
import type { Cliente } from '../../clients/cliente.model';
import { AgendasService } from '../../core/establishment/agendas.service';
import { compartilhar, distintos } from '../../core/utils/fluxos';
import { converterOptionValor } from '../../core/utils/opcoes';
import { FidelizacaoService } from '../../finance/fidelizacao.service';
import { somarPontosFidelizacao, somarValor } from '../valores-agendamento.rules';
import { acompanhar, adicionarCamposFidelizacao } from './formulario-solicitacao';
import type { FormularioSolicitacao } from './solicitacao-agendamento.model';
import { cashbackUtilizavel } from './solicitacao.rules';

/** What the booking costs, what it earns, and the cashback that can go into it; all of it is kept in the form too. */
export function observarValores(
  formulario: FormularioSolicitacao,
  usarCashback: FormControl<boolean>,
  cliente$: Observable<Cliente | null>,
) {
  // These inject calls mean that the function must run in an injection context, such as a field
  // initialiser.
  const agendas = inject(AgendasService);
  const fidelizacao = inject(FidelizacaoService);
  // The form keeps one controls object, so campos also sees fidelizacao once it has been added.
  const campos = formulario.controls;
  const servicos$ = acompanhar(campos.servicos);

  // A package changes how the services are summed. The field is written only when the total
  // differs from the last one.
  const valor$ = combineLatest([servicos$, acompanhar(campos.pacote)]).pipe(
    map(([servicos, pacote]) => somarValor(servicos, !!pacote)),
    distinctUntilChanged(),
    tap((valor) => campos.valor.setValue(valor)),
    compartilhar(),
  );
  // Each client that arrives starts a new query, even the same one again; that is how a refused
  // booking refreshes the balance.
  const saldo$ = cliente$.pipe(
    switchMap((cliente) => fidelizacao.consultarCashbackDisponviel(cliente?.usuario)),
    map((cashback) => cashback?.saldo),
  );
  const cashback$ = combineLatest([saldo$, valor$]).pipe(
    map(([saldo, valor]) => cashbackUtilizavel(saldo, valor)),
    distinctUntilChanged(),
    compartilhar(),
  );

  // For pontos the field is added before the points are written; without a rule it is removed, and
  // the optional call then skips the write. For valorPago, a usable 20 gives 20 when the customer
  // wants to spend it, and null when not; a usable 0 gives null too.
  return {
    valor: valor$,
    mostrarValor: acompanhar(campos.agendas).pipe(
      map((escolhidas) => converterOptionValor(escolhidas) as string[] | null),
      distintos(),
      switchMap((ids) => agendas.mostrarValorServicos(ids)),
      tap((mostrar) => campos.mostrarValor.setValue(mostrar)),
    ),
    pontos: fidelizacao.pontuarCliente().pipe(
      tap((regra) => adicionarCamposFidelizacao(formulario, !!regra)),
      switchMap((regra) =>
        regra ? servicos$.pipe(map((s) => somarPontosFidelizacao(s, regra.percentual))) : of(null),
      ),
      tap((pontos) => campos.fidelizacao?.setValue({ pontos })),
    ),
    cashback: cashback$,
    valorPago: combineLatest([cashback$, acompanhar(usarCashback)]).pipe(
      map(([cashback, usar]) => (usar && cashback) || null),
      tap((valorPago) => campos.valorPago.setValue(valorPago)),
    ),
  };
}
