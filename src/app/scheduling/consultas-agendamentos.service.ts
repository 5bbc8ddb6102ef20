/*
 * Answers narrow questions about bookings, partly with queries on the establishment's collections
 * and partly by asking the API. What a client owes takes the longest way: bookings and financial
 * entries are queried apart, then registroFinanceirosCliente joins them into one ordered list.
 * Questions about what is still to come hang on the stream of the current day, so they are asked
 * again when it emits. Conditions that the queries leave out, such as the expected situations, are
 * checked on the results in the app.
 */
import { inject, Injectable } from '@angular/core';
import { combineLatest, map, of, switchMap, type Observable } from 'rxjs';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { limitar, onde, ordenar, type PassoConsulta } from '../core/data/query';
import { SituacoesPagamento, TipoLancamento } from '../core/enums/financeiro';
import { FormatarDados } from '../core/format/formatar-dados';
import { HojeService } from '../core/time/hoje.service';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Lancamento } from '../finance/lancamento.model';
import type { RegistroFinanceiro } from '../finance/registro-financeiro.model';
import { restoDasAgendas } from '../finance/registro-financeiro.rules';
import type { Agendamento, AgendamentosFuturosCliente } from './agendamento.model';
import {
  colecaoAgendamentos,
  compararHorarios,
  juntarRegistrosFinanceiros,
  LIMITE_PENDENTES,
} from './agendamentos.rules';
import { clienteEsperado } from './cancelamento.rules';
import type { RelatorioAgendamentos } from './relatorio-agendamentos.model';

type Id = string | null | undefined;

/** What single dialogs and reports ask about bookings: a client's, a series, a month. */
@Injectable({ providedIn: 'root' })
export class ConsultasAgendamentosService {
  private readonly api = inject(ApiEstabelecimentoService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly formatar = inject(FormatarDados);
  /**
   * Queries from today on start here; switchMap then replaces the query of the earlier day.
   */
  private readonly hoje$ = inject(HojeService).hoje$;

  /** What a client still has to pay, on one agenda, on some, or on any without either. The oldest first. */
  obterAgendaClienteFinanceiro(
    estabelecimento: Id,
    cliente: Id,
    agenda?: Id,
    agendas?: string[] | null,
  ): Observable<RegistroFinanceiro[]> {
    // An empty list is a choice too: nothing lies on none of the agendas.
    if (agendas && !agendas.length) return of([]);
    // A list of agendas wins over a single one. With neither, the empty list means any agenda,
    // which is why a caller's own empty list has to be answered before this line: passed on, it
    // would bring everything the client owes.
    return this.pendencias(estabelecimento, cliente, agendas ?? (agenda ? [agenda] : []));
  }

  registroFinanceirosCliente(
    agendamentos$: Observable<Agendamento[] | null>,
    lancamentos$: Observable<Lancamento[] | null>,
    ordem: 'asc' | 'desc',
  ): Observable<RegistroFinanceiro[]> {
    // Where anyToDate gives no date the moment is 0, the start of 1970, so the join has a number
    // for each record to order by.
    const momento = (data: unknown) => this.formatar.anyToDate(data)?.getTime() ?? 0;
    // Nothing comes out before both sources have emitted once; after that a change in either joins
    // the lists anew.
    return combineLatest([agendamentos$, lancamentos$]).pipe(
      map(([agendamentos, lancamentos]) =>
        juntarRegistrosFinanceiros(agendamentos, lancamentos, ordem, momento),
      ),
    );
  }

  /** Other clients' bookings at the same start, on agendas of this one. */
  obterHorariosSimultaneos(agendamento: Agendamento | null | undefined): Observable<Agendamento[]> {
    // The query only matches day and start; the rest is filtered here. Each agenda of the other
    // booking must be among this one's: for a booking on a and b, one on b counts, one on b and c
    // does not. The length is checked first because every is true for an empty list, which would
    // let bookings without agendas through.
    if (!agendamento) return of([]);
    const { id, estabelecimento, data, inicio, agendas } = agendamento;
    const aoMesmoTempo = [onde('data', '==', data), onde('inicio', '==', inicio)];
    return this.bancoDados
      .obterDocs<Agendamento>(colecaoAgendamentos(estabelecimento), aoMesmoTempo)
      .pipe(
        map((outros) =>
          (outros ?? []).filter(
            (outro) =>
              outro.id !== id &&
              outro.usuario &&
              outro.agendas?.length &&
              outro.agendas.every((agenda) => agendas.includes(agenda)),
          ),
        ),
        compartilhar(),
      );
  }

  /** How many clients the establishment still expects, or one of its agendas. */
  contarProximos(estabelecimento: Id, agenda?: string): Observable<number> {
    // Counts bookings, so a client with two of them counts twice. The query compares only the day,
    // which keeps a booking of today in the count after its hour has passed; clienteEsperado then
    // leaves just the confirmed ones and those waiting for confirmation.
    return this.hoje$.pipe(
      switchMap((hoje) =>
        this.bancoDados.obterDocs<Agendamento>(colecaoAgendamentos(estabelecimento), [
          ...(agenda ? [onde('agendas', 'array-contains', agenda)] : []),
          onde('data', '>=', hoje),
        ]),
      ),
      map((agendamentos) => (agendamentos ?? []).filter(clienteEsperado).length),
    );
  }

  /** The bookings of a series from today on. */
  @Memoizar()
  obterReplicasAgendamento(estabelecimento: Id, original: Id): Observable<Agendamento[]> {
    // Without an original the query gets null for its collection, so it does not go looking for
    // bookings whose original is empty. The result is copied before sorting, since sort reorders
    // the list it is called on.
    return this.hoje$.pipe(
      switchMap((hoje) =>
        this.bancoDados.obterDocs<Agendamento>(
          original ? colecaoAgendamentos(estabelecimento) : null,
          [onde('replica.original', '==', original), onde('data', '>=', hoje)],
        ),
      ),
      map((agendamentos) => [...(agendamentos ?? [])].sort(compararHorarios)),
      compartilhar(),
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
    // Unlike the two reports above, this one does not ask for errors to be thrown.
    return this.api.carregar<AgendamentosFuturosCliente>('/agendamentos/futuros', {
      parametros: [cliente],
    });
  }

  /** The client's bookings from which a series can be made. */
  consultarAgendamentosClienteReplicar(
    estabelecimento: Id,
    cliente: Id,
  ): Observable<Agendamento[] | null> {
    // Names its establishment itself, wrapped as a stream of one value, where the requests above
    // pass none.
    return this.api.consultar<Agendamento[]>('/agendamentos/replicar', {
      parametros: [cliente],
      estabelecimento$: of(estabelecimento),
    });
  }

  /**
   * Pending bookings and pending entries of one client, joined with the oldest first. An empty
   * list of agendas means no restriction, so callers must settle beforehand what an empty choice
   * means.
   */
  @Memoizar()
  private pendencias(estabelecimento: Id, cliente: Id, agendas: string[]) {
    const pendentes = onde('situacaoPagamento', '==', SituacoesPagamento.Pendente);
    // Without a client the establishment is dropped as well, which turns the path of the entries
    // into null instead of asking for entries of nobody.
    const e = cliente ? estabelecimento : null;

    // Only bookings marked as charged count. One on several agendas is found as soon as one of
    // them is asked for. As the order is ascending, the limit keeps the oldest.
    const agendamentos$ = this.bancoDados.obterDocs<Agendamento>(colecaoAgendamentos(e), [
      ...[onde('usuario', '==', cliente), onde('cobrado', '==', true), pendentes],
      ...(agendas.length ? [onde('agendas', 'array-contains-any', agendas)] : []),
      ...[ordenar('dataHoraInicio'), limitar(LIMITE_PENDENTES)],
    ]);
    // The part shared by all queries for entries; destino adds the condition on the agenda. The
    // limit holds for each query by itself, so the joined list can be longer than
    // LIMITE_PENDENTES.
    const lancamentosDe = (destino: PassoConsulta[]) =>
      this.bancoDados.obterDocs<Lancamento>(e ? `/estabelecimentos/${e}/lancamentos` : null, [
        onde('cliente', '==', cliente),
        onde('tipo', 'in', [TipoLancamento.Entrada, TipoLancamento.Pacote]),
        ...[pendentes, ...destino, ordenar('dataLancamento'), limitar(LIMITE_PENDENTES)],
      ]);
    // An entry can name its agenda in agendaDestino or several in agendas, hence one query per
    // agenda and one more for the lists: for a and b that makes three. What the last one finds
    // must also pass restoDasAgendas. The joined list waits until each query has answered, and an
    // answer of null counts as empty.
    const lancamentos$ = agendas.length
      ? combineLatest([
          ...agendas.map((agenda) => lancamentosDe([onde('agendaDestino', '==', agenda)])),
          lancamentosDe([onde('agendas', 'array-contains-any', agendas)]).pipe(
            map((lista) => lista?.filter((um) => restoDasAgendas(um, agendas))),
          ),
        ]).pipe(map((listas) => listas.flatMap((lista) => lista ?? [])))
      : lancamentosDe([]);

    return this.registroFinanceirosCliente(agendamentos$, lancamentos$, 'asc').pipe(compartilhar());
  }
}
