/*
 * Builds the queries behind the staff's booking lists, a client's open payments and the reports.
 * The short lists hand their own query steps to `listar`, which adds the agenda filter, reads the
 * bookings and turns them into rows through `obterRegistrosAgenda` of the base class. Open
 * payments take another path: `pendencias` reads unpaid bookings and unpaid cash book entries as
 * two streams, and `registroFinanceirosCliente` merges them by date. Reports and the search for
 * bookings to repeat go through `ApiEstabelecimentoService` instead.
 */
import { inject, Injectable } from '@angular/core';
import { combineLatest, defer, map, of, shareReplay, switchMap, type Observable } from 'rxjs';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import { limitar, onde, ordenar, type PassoConsulta } from '../core/data/query';
import { SituacoesPagamento, TipoLancamento } from '../core/enums/financeiro';
import { Memoizar } from '../core/utils/memoizar';
import type { Lancamento } from '../finance/lancamento.model';
import type { RegistroFinanceiro } from '../finance/registro-financeiro.model';
import type { Agendamento, AgendamentosFuturosCliente } from './agendamento.model';
import {
  colecaoAgendamentos,
  daAgenda,
  type FiltroAgenda,
  type Id,
} from './agendamentos-registros';
import { AgendamentosSlots } from './agendamentos-slots';
import {
  compararHorarios,
  juntarRegistrosFinanceiros,
  LIMITE_PENDENTES,
} from './agendamentos.rules';
import type { LinhaAgendamentos } from './horario.model';
import type { RelatorioAgendamentos } from './relatorio-agendamentos.model';

type Linhas$ = Observable<LinhaAgendamentos[] | null>;

const LIMITE_LISTA = 15;
const LIMITE_CLIENTE = 20;

/** The part of `AgendamentosService` about the staff's lists and reports. */
@Injectable()
export abstract class AgendamentosListas extends AgendamentosSlots {
  private readonly api = inject(ApiEstabelecimentoService);

  /**
   * Bookings without unread messages are filtered out. A booking with 3 unread messages stands
   * before one with 1, and the newer booking comes first where the counts are equal.
   */
  @Memoizar()
  obterAgendaNovasMensagens(estabelecimento: Id, agenda: FiltroAgenda): Linhas$ {
    const naoLidas = 'mensagens.novasParaEstabelecimento';
    return this.listar(estabelecimento, agenda, () => [
      onde(naoLidas, '>=', 1),
      ordenar(naoLidas, 'desc'),
      ordenar('dataCadastro', 'desc'),
      limitar(LIMITE_LISTA),
    ]);
  }

  @Memoizar()
  obterAgendaAgendamentosMaisRecentes(estabelecimento: Id, agenda: FiltroAgenda): Linhas$ {
    return this.listar(estabelecimento, agenda, () => [
      ordenar('dataCadastro', 'desc'),
      limitar(LIMITE_LISTA),
    ]);
  }

  /**
   * Firestore leaves out documents that lack the field a query is ordered by, so a booking without
   * `dataAlteracaoCliente` is missing here instead of standing at the end.
   */
  @Memoizar()
  obterAgendaAgendamentosAlteracoesClientes(estabelecimento: Id, agenda: FiltroAgenda): Linhas$ {
    return this.listar(estabelecimento, agenda, () => [
      ordenar('dataAlteracaoCliente', 'desc'),
      limitar(LIMITE_LISTA),
    ]);
  }

  /** Those to come, counted from the moment in which the list is opened. */
  @Memoizar()
  obterAgendaProximosAgendamentos(estabelecimento: Id, agenda: FiltroAgenda): Linhas$ {
    // The current time has to be read inside this function, which `listar` runs on subscription.
    // Read outside it, the time would be fixed at the call, and a stream opened again later would
    // still begin at the old moment.
    return this.listar(estabelecimento, agenda, () => [
      onde('dataHoraInicio', '>=', this.i18n.obterHorarioAtual()),
      ordenar('dataHoraInicio'),
      limitar(LIMITE_LISTA),
    ]);
  }

  @Memoizar()
  obterAgendaCliente(estabelecimento: Id, agenda: FiltroAgenda, cliente: Id): Linhas$ {
    // Without a client the establishment is dropped too, so the collection path becomes null and
    // no bookings are asked for by an empty user.
    return this.listar(cliente ? estabelecimento : null, agenda, () => [
      onde('usuario', '==', cliente),
      ordenar('dataHoraInicio', 'desc'),
      limitar(LIMITE_CLIENTE),
    ]);
  }

  /** What a client still has to pay, on one agenda, on some, or on any without either. The oldest first. */
  obterAgendaClienteFinanceiro(
    estabelecimento: Id,
    cliente: Id,
    agenda?: Id,
    agendas?: string[] | null,
  ): Observable<RegistroFinanceiro[]> {
    // An empty list is a choice too: nothing lies on none of the agendas.
    if (agendas && !agendas.length) return of([]);
    // A list wins over a single agenda: 'a' alone becomes ['a'], and neither of them becomes [],
    // which `pendencias` takes as no restriction. That is why an empty list chosen by the caller
    // must not get this far.
    return this.pendencias(estabelecimento, cliente, agendas ?? (agenda ? [agenda] : []));
  }

  /**
   * Gives its first value once both sources have answered. A source that answers null counts as an
   * empty list, so the other one still shows.
   */
  registroFinanceirosCliente(
    agendamentos$: Observable<Agendamento[] | null>,
    lancamentos$: Observable<Lancamento[] | null>,
    ordem: 'asc' | 'desc',
  ): Observable<RegistroFinanceiro[]> {
    // A date that cannot be read counts as 0, the start of 1970: it stands first in 'asc' and last
    // in 'desc'.
    const momento = (data: unknown) => this.formatar.anyToDate(data)?.getTime() ?? 0;
    return combineLatest([agendamentos$, lancamentos$]).pipe(
      map(([agendamentos, lancamentos]) =>
        juntarRegistrosFinanceiros(agendamentos, lancamentos, ordem, momento),
      ),
    );
  }

  /** The bookings of a series from today on. */
  @Memoizar()
  obterReplicasAgendamento(estabelecimento: Id, original: Id): Observable<Agendamento[]> {
    // When `hoje$` moves on, the query for the old day is dropped for one with the new date. The
    // query itself has no order, so a copy of the answer is sorted here. With `refCount` the query
    // ends when the last subscriber leaves.
    return this.hoje$.pipe(
      switchMap((hoje) =>
        this.bancoDados.obterDocs<Agendamento>(
          original ? colecaoAgendamentos(estabelecimento) : null,
          [onde('replica.original', '==', original), onde('data', '>=', hoje)],
        ),
      ),
      map((agendamentos) => [...(agendamentos ?? [])].sort(compararHorarios)),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  /**
   * Of the current establishment, as the queries below; null until the answer is there. Reports fail with the server's
   * reason.
   */
  obterDadosRelatorioMensal(filtro: object): Observable<RelatorioAgendamentos | null> {
    return this.api.carregar('/agendamentos/mensal', { body: filtro, lancarErro: true });
  }

  /** Only bookings of series that go on by themselves. */
  obterAgendamentosContinuos(filtro: object): Observable<RelatorioAgendamentos | null> {
    return this.api.carregar('/agendamentos/continuos', { body: filtro, lancarErro: true });
  }

  consultarAgendamentosFuturosCliente(cliente: Id): Observable<AgendamentosFuturosCliente | null> {
    return this.api.carregar<AgendamentosFuturosCliente>('/agendamentos/futuros', {
      parametros: [cliente],
    });
  }

  /** The client's bookings from which a series can be made. */
  consultarAgendamentosClienteReplicar(
    estabelecimento: Id,
    cliente: Id,
  ): Observable<Agendamento[] | null> {
    // The establishment comes from the argument here, while the reports above pass none.
    return this.api.consultar<Agendamento[]>('/agendamentos/replicar', {
      parametros: [cliente],
      estabelecimento$: of(estabelecimento),
    });
  }

  private listar(
    estabelecimento: Id,
    agenda: FiltroAgenda,
    passos: () => PassoConsulta[],
  ): Linhas$ {
    // `defer` builds the query anew for each subscription to this source, which is when `passos`
    // runs. Without an agenda the path is null; with true, `daAgenda` adds no step and the
    // bookings of all agendas qualify.
    const agendamentos$ = defer(() =>
      this.bancoDados.obterDocs<Agendamento>(agenda ? colecaoAgendamentos(estabelecimento) : null, [
        ...daAgenda(agenda),
        ...passos(),
      ]),
    );
    // Emits null first, so a list that is still loading differs from an empty one.
    return this.obterRegistrosAgenda(agendamentos$);
  }

  @Memoizar()
  private pendencias(estabelecimento: Id, cliente: Id, agendas: string[]) {
    const pendentes = onde('situacaoPagamento', '==', SituacoesPagamento.Pendente);
    // Without a client both paths below become null, so neither bookings nor entries are looked
    // up.
    const e = cliente ? estabelecimento : null;

    // A booking on two of the chosen agendas still comes once, since `array-contains-any` matches
    // whole documents. Ordered by start before the limit, the oldest debts are the ones kept.
    const agendamentos$ = this.bancoDados.obterDocs<Agendamento>(colecaoAgendamentos(e), [
      ...[onde('usuario', '==', cliente), onde('cobrado', '==', true), pendentes],
      ...(agendas.length ? [onde('agendas', 'array-contains-any', agendas)] : []),
      ...[ordenar('dataHoraInicio'), limitar(LIMITE_PENDENTES)],
    ]);
    // `destino` is either one condition on the agenda or empty, which takes the entries of all
    // agendas.
    const lancamentosDe = (destino: PassoConsulta[]) =>
      this.bancoDados.obterDocs<Lancamento>(e ? `/estabelecimentos/${e}/lancamentos` : null, [
        onde('cliente', '==', cliente),
        onde('tipo', 'in', [TipoLancamento.Entrada, TipoLancamento.Pacote]),
        ...[pendentes, ...destino, ordenar('dataLancamento'), limitar(LIMITE_PENDENTES)],
      ]);
    // One query per agenda, each with its own limit: two agendas can bring up to 60 entries.
    // `combineLatest` waits until each has answered. Given an empty array it would complete
    // without a value and the merged list would never appear, hence the separate branch.
    const lancamentos$ = agendas.length
      ? combineLatest(
          agendas.map((agenda) => lancamentosDe([onde('agendaDestino', '==', agenda)])),
        ).pipe(map((listas) => listas.flatMap((lista) => lista ?? [])))
      : lancamentosDe([]);

    return this.registroFinanceirosCliente(agendamentos$, lancamentos$, 'asc').pipe(
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }
}
