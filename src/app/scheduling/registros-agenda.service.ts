/*
 * Turns stored bookings into the streams of rows that an agenda shows. For a day, free times,
 * exceptions, cash entries and bookings are read side by side, joined in juntarDia and put in
 * order by linhasDoDia. The lists beside it differ only in their query steps and go through
 * listar. Both ways pass through obterRegistrosAgenda, which groups the bookings and starts with
 * null, so that a subscriber can tell a list still loading from an empty one.
 */
import { inject, Injectable } from '@angular/core';
import { debounce, defer, map, of, startWith, timer, type Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { limitar, onde, ordenar, type PassoConsulta } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { FormatarDados } from '../core/format/formatar-dados';
import { I18N } from '../core/tokens';
import { compartilhar } from '../core/utils/fluxos';
import { FormUtils } from '../core/utils/form-utils';
import { Memoizar } from '../core/utils/memoizar';
import { FinanceiroService } from '../finance/financeiro.service';
import type { Lancamento } from '../finance/lancamento.model';
import type { Agendamento } from './agendamento.model';
import { colecaoAgendamentos } from './agendamentos.rules';
import type { LinhaAgendamentos, RegistroAgenda } from './horario.model';
import { HorariosAgendasService } from './horarios-agendas.service';
import { linhasAgendamentos, linhasDoDia } from './registros-agenda.rules';

type Id = string | null | undefined;
/** One agenda, or true for all. */
type FiltroAgenda = string | true | null | undefined;
/**
 * Null until the first answer; an empty list means that there are no bookings.
 */
type Linhas$ = Observable<LinhaAgendamentos[] | null>;

/** For the sources of a day that have not answered yet. */
const PAUSA_INCOMPLETO = 1500;
/**
 * Both limits count bookings, not rows: those with the same date, start and services share a row,
 * so a list may show fewer than 15.
 */
const LIMITE_LISTA = 15;
const LIMITE_CLIENTE = 20;

/** What the staff sees on its agendas: the rows of a day, and the lists beside it. */
@Injectable({ providedIn: 'root' })
export class RegistrosAgendaService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly formatar = inject(FormatarDados);
  private readonly formUtils = inject(FormUtils);
  private readonly horarios = inject(HorariosAgendasService);
  private readonly i18n = inject(I18N);

  private readonly agendamentos = new RecordService<Agendamento>('agendamentos');

  /** @param agenda true for all, which leaves out free times and exceptions */
  @Memoizar()
  obterAgendaData(
    estabelecimento: Id,
    agenda: string | true,
    data: string,
    agrupar = true,
  ): Observable<RegistroAgenda[] | null> {
    return this.juntarDia(estabelecimento, agenda, data, agrupar, {
      lancamentos: this.financeiro.obterLancamentosAgenda(agenda, data),
      agendamentos: this.obterAgendamentosAgenda(estabelecimento, agenda, data),
    });
  }

  /** The day of an agenda beside others, which share one read of all bookings and entries. Each booking has its row. */
  @Memoizar()
  obterAgendaDataEntreOutras(
    estabelecimento: Id,
    agenda: string,
    data: string,
  ): Observable<RegistroAgenda[] | null> {
    // Reads the whole day and picks out this agenda here, entries by agendaDestino and bookings by
    // their agendas. Entries that are still null stay null, because juntarDia takes an empty list
    // for an answer.
    return this.juntarDia(estabelecimento, agenda, data, false, {
      lancamentos: this.financeiro
        .obterLancamentosAgenda(true, data)
        .pipe(map((todos) => todos?.filter((um) => um.agendaDestino === agenda) ?? null)),
      agendamentos: this.agendamentos
        .em(estabelecimento)
        .obterTodos(onde('data', '==', data))
        .pipe(map((todos) => todos.filter(({ agendas }) => agendas?.includes(agenda)))),
    });
  }

  obterAgendamentosAgenda(
    estabelecimento: Id,
    agenda: FiltroAgenda,
    data: Id,
  ): Observable<Agendamento[] | null> {
    // No query goes out before establishment, agenda and date are all known.
    if (!estabelecimento || !agenda || !data) return of(null);
    return this.bancoDados.obterDocs<Agendamento>(colecaoAgendamentos(estabelecimento), [
      onde('data', '==', data),
      ...daAgenda(agenda),
    ]);
  }

  obterRegistrosAgenda<A extends Agendamento>(
    agendamentos$: Observable<A[] | null>,
    agenda?: Id,
    agrupar = true,
  ): Observable<LinhaAgendamentos<A>[] | null> {
    // startWith has to stand behind map: linhasAgendamentos makes an empty list of null, and the
    // sign for "still loading" would be lost.
    return agendamentos$.pipe(
      map((agendamentos) => linhasAgendamentos(agendamentos, agenda, agrupar)),
      startWith(null),
      compartilhar(),
    );
  }

  @Memoizar()
  obterAgendaNovasMensagens(estabelecimento: Id, agenda: FiltroAgenda): Linhas$ {
    // Bookings with the most unread messages come first, and among equals the one made last. Those
    // without unread messages fail the first condition.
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
    // The time is read inside the function, which listar calls on subscription and not when the
    // method is called.
    return this.listar(estabelecimento, agenda, () => [
      onde('dataHoraInicio', '>=', this.i18n.obterHorarioAtual()),
      ordenar('dataHoraInicio'),
      limitar(LIMITE_LISTA),
    ]);
  }

  @Memoizar()
  obterAgendaCliente(estabelecimento: Id, agenda: FiltroAgenda, cliente: Id): Linhas$ {
    // Past bookings are listed too, the latest start first. Without a client the establishment is
    // withheld as well, so the query does not go to its bookings with an empty usuario.
    return this.listar(cliente ? estabelecimento : null, agenda, () => [
      onde('usuario', '==', cliente),
      ordenar('dataHoraInicio', 'desc'),
      limitar(LIMITE_CLIENTE),
    ]);
  }

  /**
   * Joins the four sources of a day. The callers bring entries and bookings, because they read
   * them differently; free times and exceptions are fetched here.
   */
  private juntarDia(
    estabelecimento: Id,
    agenda: string | true,
    data: string,
    agrupar: boolean,
    lidos: {
      lancamentos: Observable<Lancamento[] | null>;
      agendamentos: Observable<Agendamento[] | null>;
    },
  ): Observable<RegistroAgenda[] | null> {
    // For all agendas the id is null. Exceptions are then answered at once with an empty list,
    // which counts as complete, and bookings with stages are not split, as there is no agenda to
    // pick stages for.
    const id = agenda === true ? null : agenda;
    // The long answer last: the others would wait behind it.
    const fontes = {
      horarios: this.horarios.obterAgendaHorariosFolheando(estabelecimento, id, data),
      excecoes: id ? this.horarios.obterAgendaExcecoesAgenda(estabelecimento, id, data) : of([]),
      lancamentos: lidos.lancamentos,
      agendamentos: this.obterRegistrosAgenda(lidos.agendamentos, id, agrupar),
    };
    // Each new state replaces the one that is waiting. A complete day passes at once; an
    // incomplete one only after 1500 ms without news. If the last change comes at 300 ms and one
    // source stays silent, the day appears at 1800 ms without it.
    return this.formUtils.combineLatestObj(fontes, false, 0).pipe(
      debounce((dia) => {
        // Goes by truthiness: an empty list is an answer, null or undefined is not.
        const completo = Object.keys(fontes).every((fonte) => dia[fonte as keyof typeof dia]);
        return completo ? of(true) : timer(PAUSA_INCOMPLETO);
      }),
      // A day without its bookings would look free.
      map((dia) =>
        dia.agendamentos
          ? linhasDoDia(
              dia,
              (momento) => this.formatar.formatarData(momento, 'HH:mm'),
              (momento) => this.formatar.anyToDate(momento)?.getTime() ?? 0,
            )
          : null,
      ),
      startWith(null),
      compartilhar(),
    );
  }

  private listar(
    estabelecimento: Id,
    agenda: FiltroAgenda,
    passos: () => PassoConsulta[],
  ): Linhas$ {
    // defer builds the query anew on subscription, which keeps steps that depend on the current
    // time from being fixed too early. Without an agenda, null takes the place of the collection.
    const agendamentos$ = defer(() =>
      this.bancoDados.obterDocs<Agendamento>(agenda ? colecaoAgendamentos(estabelecimento) : null, [
        ...daAgenda(agenda),
        ...passos(),
      ]),
    );
    // No agenda is passed on, so a booking with stages stays one entry at its own start, even in
    // the list of a single agenda.
    return this.obterRegistrosAgenda(agendamentos$);
  }
}

/**
 * True adds no condition and so matches all agendas. A missing agenda is not handled here:
 * obterAgendamentosAgenda returns before this call, and listar gives no collection.
 */
const daAgenda = (agenda: FiltroAgenda) =>
  agenda === true ? [] : [onde('agendas', 'array-contains', agenda)];
