/*
 * Works out the free times for chosen services and puts together the view of one day. Free times
 * come from the stored days of the agendas concerned, which `buscarHorarios` searches. The day
 * view combines hours, exceptions, cash book entries and bookings in `juntarDia`; its two callers
 * differ in how they read the bookings and entries. Null stands for not answered yet throughout
 * the day view, an empty list for nothing there, and the waiting in `juntarDia` rests on that
 * difference.
 */
import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  debounce,
  debounceTime,
  map,
  of,
  startWith,
  timer,
  type Observable,
} from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { compartilhar } from '../core/utils/fluxos';
import { FormUtils } from '../core/utils/form-utils';
import { Memoizar } from '../core/utils/memoizar';
import { FinanceiroService } from '../finance/financeiro.service';
import type { Lancamento } from '../finance/lancamento.model';
import type { Agendamento } from './agendamento.model';
import { AgendamentosRegistros, colecaoAgendamentos, type Id } from './agendamentos-registros';
import type {
  DiaAgenda,
  HorarioAgenda,
  LinhaAgendamentos,
  OpcaoHorario,
  PeriodoLivre,
  RegistroAgenda,
  ServicoEscolhido,
} from './horario.model';
import { linhasAgendamentos, linhasDoDia } from './registros-agenda.rules';
import { agendasConsideradas, buscarHorarios, horariosDoDia } from './slots.rules';

/** One value for changes that arrive together. */
const PAUSA = 20;
/** For the sources of a day that have not answered yet. */
const PAUSA_INCOMPLETO = 1500;

/** The part of `AgendamentosService` about free times and the view of one day. */
@Injectable()
export abstract class AgendamentosSlots extends AgendamentosRegistros {
  private readonly financeiro = inject(FinanceiroService);
  private readonly formUtils = inject(FormUtils);

  /**
   * Days are keyed by their date, so `obter(data)` below can ask for a single day directly.
   */
  private readonly dias = new RecordService<DiaAgenda>('agenda/:agenda/dias', {
    chave: 'data',
  });

  /** @param lerDias when false, only the given periods count as free */
  @Memoizar()
  obterOpcoesHorarios(
    estabelecimento: Id,
    data: Id,
    servicos: ServicoEscolhido[] | null | undefined,
    periodos: PeriodoLivre[] = [],
    lerDias = true,
  ): Observable<OpcaoHorario[]> {
    const ids = agendasConsideradas(servicos);
    // `combineLatest` of an empty array completes without a value, and a caller would wait for its
    // options in vain.
    if (!ids.length) return of([]);
    // With `lerDias` false the stored hours are replaced by an empty list, while the agenda's
    // factor is still read.
    const dias = ids.map((id) =>
      combineLatest({
        fator: this.agendas.obterFatorHorariosAgenda(id),
        horarios: lerDias ? this.obterAgendaHorarios(estabelecimento, id, data) : of([]),
      }),
    );
    // `lidos` has the order of `ids`, so the index joins them again: for ['a', 'b'] the search
    // gets { a: lidos[0], b: lidos[1] }. The pause lets agendas that answer within 20 ms of each
    // other cause one search.
    return combineLatest(dias).pipe(
      debounceTime(PAUSA),
      map((lidos) =>
        buscarHorarios(servicos, Object.fromEntries(ids.map((id, i) => [id, lidos[i]])), periodos),
      ),
      compartilhar(),
    );
  }

  obterAgendaDias(estabelecimento: Id, agenda: Id): Observable<DiaAgenda[]> {
    return this.dias.em(estabelecimento).de(agenda).obterTodos();
  }

  @Memoizar()
  obterAgendaHorarios(estabelecimento: Id, agenda: Id, data: Id): Observable<HorarioAgenda[]> {
    return this.dias
      .em(estabelecimento)
      .de(agenda)
      .obter(data)
      .pipe(map(horariosDoDia), compartilhar());
  }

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
    // Neither read names the agenda, so neighbouring agendas ask for the same data and pick out
    // their part here. A booking on 'a' and 'b' shows on both days, while an entry belongs to its
    // one `agendaDestino`.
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
    // With all agendas there is no single id. The exceptions then become an empty list, which
    // still counts as answered in the check below.
    const id = agenda === true ? null : agenda;
    // The long answer last: the others would wait behind it.
    const fontes = {
      horarios: this.obterAgendaHorarios(estabelecimento, id, data),
      excecoes: id ? this.obterAgendaExcecoesAgenda(estabelecimento, id, data) : of([]),
      lancamentos: lidos.lancamentos,
      agendamentos: this.obterRegistrosAgenda(lidos.agendamentos, id, agrupar),
    };
    // A complete day passes at once. An incomplete one is held back for 1500 ms, and each newer
    // value starts that wait again, so a slow source delays the view but does not block it.
    return this.formUtils.combineLatestObj(fontes, false, 0).pipe(
      debounce((dia) => {
        // Tests for a value, not for content: [] is truthy and counts as answered, null does not.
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

  obterRegistrosAgenda<A extends Agendamento>(
    agendamentos$: Observable<A[] | null>,
    agenda?: Id,
    agrupar = true,
  ): Observable<LinhaAgendamentos<A>[] | null> {
    // The leading null tells `juntarDia` that the bookings are still on their way.
    return agendamentos$.pipe(
      map((agendamentos) => linhasAgendamentos(agendamentos, agenda, agrupar)),
      startWith(null),
      compartilhar(),
    );
  }

  /** Other clients' bookings at the same start, on agendas of this one. */
  obterHorariosSimultaneos(agendamento: Agendamento | null | undefined): Observable<Agendamento[]> {
    if (!agendamento) return of([]);
    const { id, estabelecimento, data, inicio, agendas } = agendamento;
    // Compares the start, not the overlap: for a booking at 09:30, another from 09:00 to 10:00 is
    // not found.
    const aoMesmoTempo = [onde('data', '==', data), onde('inicio', '==', inicio)];
    // Leaves out the booking itself and those without a user. Every agenda of the other one must
    // be among this one's: with ['a'] here, a booking on ['a', 'b'] is dropped. The check of the
    // length is needed because `every` is true for an empty list.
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
}
