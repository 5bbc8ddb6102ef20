/*
 * Supplies the payment dialog with streams: the agendas and payment situations to choose from, the
 * records of a tab or a client, and the sum owed on orders. The queries are left to other
 * services; the methods here turn the dialog's choices into their arguments and shape the answers.
 * `switchMap` starts a client's query anew when the establishment, or the state of the restaurant
 * feature, emits again.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable, of, switchMap } from 'rxjs';
import { ConsultasAgendamentosService } from '../../scheduling/consultas-agendamentos.service';
import { GestaoComandasService } from '../../tabs/gestao-comandas.service';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { PedidosService } from '../../restaurant/pedidos.service';
import { FormasPagamentoService } from '../formas-pagamento.service';
import type { RegistroFinanceiro } from '../registro-financeiro.model';
import { comTodasAsAgendas, pendenciaPedidos } from './formulario-pagamento.rules';

const EXCLUIDAS = [
  SituacoesPagamento.Pendente,
  SituacoesPagamento.Convenio,
  SituacoesPagamento.Pacote,
];

/** What the payment dialog shows: the records that wait to be paid, and how they can be. */
@Injectable()
export class DadosFinanceiro {
  private readonly consultas = inject(ConsultasAgendamentosService);
  private readonly comandas = inject(GestaoComandasService);
  private readonly pedidos = inject(PedidosService);
  private readonly permissoes = inject(PermissoesService);

  readonly opcoesAgendas$ = inject(ProfissionaisService)
    .obterOpcoesAgenda(true)
    .pipe(map(comTodasAsAgendas));
  readonly opcoesSituacao$ = inject(FormasPagamentoService).obterOpcoesSituacaoPagamento(EXCLUIDAS);

  registrosComanda(comanda: string): Observable<RegistroFinanceiro[] | null> {
    return this.comandas.obterRegistrosComanda(comanda, false);
  }

  /** @param agenda true for all, or one, or several */
  registrosCliente(
    cliente: string | null,
    agenda: true | string | string[] | null,
  ): Observable<RegistroFinanceiro[]> {
    // No agenda means no records, without a query. An empty list is truthy and still goes on as
    // `varias`.
    if (!agenda) return of([]);
    // `'a'` becomes `('a', null)`, `['a', 'b']` becomes `(null, ['a', 'b'])`, and `true` leaves
    // both null. The list form can come from the 'Todas' option that `comTodasAsAgendas` puts
    // first.
    const uma = typeof agenda === 'string' ? agenda : null;
    const varias = Array.isArray(agenda) ? agenda : null;
    return this.permissoes.estabelecimento$.pipe(
      switchMap((e) => this.consultas.obterAgendaClienteFinanceiro(e, cliente, uma, varias)),
    );
  }

  /** What the client's orders still owe: they are paid elsewhere. */
  pendenciaLoja(cliente: string | null): Observable<number> {
    // Without the restaurant feature or a client the orders are not queried; the empty list runs
    // through the same sum, so a number still comes out.
    return this.permissoes.funcionalidadeHabilitada(Funcionalidades.restaurantes).pipe(
      switchMap((habilitada) =>
        habilitada && cliente ? this.pedidos.obterRegistrosPagamento(null, null, cliente) : of([]),
      ),
      map(pendenciaPedidos),
    );
  }
}
