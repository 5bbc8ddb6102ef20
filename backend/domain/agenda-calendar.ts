import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import { fatorHorarios } from '../../src/app/core/establishment/agenda.rules';
import { minutosDoHorario } from '../../src/app/core/format/durations';
import {
  MINUTOS_DIA,
  tempoDaVisita,
  type Ocupado,
  type Turma,
} from '../../src/app/scheduling/dia-agenda.rules';
import type { Data, Documents } from '../types';
import { addDays, clockOf } from './clock';
import * as read from './reading';

/** What an establishment has set for the days of all its agendas. */
export const shopSettings = read.record({
  fusoHorario: read.text,
  fatorHorariosAgenda: read.time,
  agendamentos: read.record({ intervaloEntreAgendamentos: read.time }),
});
export const agendaSettings = read.record({
  ativa: read.flag,
  // Two years, whatever was typed: each day is a document.
  tamanhoAgenda: read.number(0, 730),
  atendimentosParalelos: read.number(1),
  fatorHorariosAgenda: read.time,
  intervaloEntreAgendamentos: read.time,
});

const serviceSettings = read.record({
  atendimentosSimultaneos: read.number(),
  duracao: read.time,
});
/** A service that several clients share; nothing for any other. */
export function sharedService(stored: unknown): Turma | null {
  const { atendimentosSimultaneos: lugares = 1, duracao = '00:00' } = serviceSettings(stored);
  return lugares > 1 ? { lugares, duracao: minutosDoHorario(duracao) } : null;
}
function classOf(stored: Data, id: string): [string, Turma][] {
  const shared = sharedService(stored);
  return shared ? [[id, shared]] : [];
}

const bookingTimes = read.whole(
  { data: read.day, inicio: read.time },
  {
    termino: read.time,
    duracao: read.time,
    situacao: read.text,
    agendas: read.listOf(read.id),
    servicos: read.listOf(read.id),
    etapas: read.listOf(
      read.whole({ agenda: read.id, inicio: read.time, termino: read.time }, { servico: read.id }),
    ),
  },
);
/** Bookings in these situations hold no time. */
const FREED: string[] = [SituacoesAgendamento.Cancelado, SituacoesAgendamento.CanceladoComCobranca];

/** When a booking keeps an agenda busy, in minutes of the booking's day. */
export interface Held {
  agenda: string;
  data: string;
  periods: Ocupado[];
}

export function timesHeld(stored: Data | null, id: string): Held[] {
  const booking = bookingTimes(stored);
  if (!booking || FREED.includes(booking.situacao ?? '')) return [];
  const { data, agendas = [], etapas = [] } = booking;
  return [...new Set([...agendas, ...etapas.map(({ agenda }) => agenda)])].map((agenda) => ({
    agenda,
    data,
    periods: tempoDaVisita(booking, agenda).map((period) => ({ ...period, visita: id })),
  }));
}

export type Calendar = ReturnType<typeof calendarOf>;

/** Which days each agenda shows, and how they are divided. What many days need is read once. */
export function calendarOf(e: string, db: Documents, now = new Date()) {
  const path = `/estabelecimentos/${e}`;
  const shop = shopSettings(db.get(path));
  const { today } = clockOf(shop, now);
  const turmas = Object.fromEntries(db.described(`${path}/servicos`, classOf).flat());
  const longestClass = Math.max(0, ...Object.values(turmas).map(({ duracao }) => duracao));

  function readAgenda(id: string) {
    const agenda = agendaSettings(db.get(`${path}/agenda/${id}`));
    const last = addDays(today, agenda.tamanhoAgenda ?? 30);
    const passo = minutosDoHorario(fatorHorarios(agenda, shop));
    const intervalo = minutosDoHorario(
      agenda.intervaloEntreAgendamentos ?? shop.agendamentos?.intervaloEntreAgendamentos ?? '00:00',
    );
    return {
      settings: { passo, paralelos: agenda.atendimentosParalelos ?? 1, intervalo, turmas },
      open: (date: string) => !!agenda.ativa && date >= today && date <= last,
      /** After these minutes nobody minds who began at the last moment of the day before. */
      morning: passo + longestClass + intervalo,
    };
  }
  const known = new Map<string, ReturnType<typeof readAgenda>>();
  function agendaOf(id: string) {
    const agenda = known.get(id) ?? readAgenda(id);
    known.set(id, agenda);
    return agenda;
  }

  return {
    today,
    settings: (agenda: string) => agendaOf(agenda).settings,
    isOpen: (agenda: string, date: string) => agendaOf(agenda).open(date),
    /** Whether visits of the next morning can be in the way of who comes before this minute. */
    meetsMorning: (agenda: string, closing: number) =>
      closing + agendaOf(agenda).morning > MINUTOS_DIA,

    /** With the days that are over or closed by now. */
    shown(agenda: string): string[] {
      const { open } = agendaOf(agenda);
      const dates = ['dias', 'ocupacao'].flatMap((kind) =>
        db.ids(`${path}/agenda/${agenda}/${kind}`),
      );
      for (let date = today; open(date); date = addDays(date, 1)) dates.push(date);
      return dates;
    },

    /** The booking as each day sees it on which it is in the way: round midnight also those beside its own. */
    daysOf(held: Held): Held[] {
      const { morning, settings } = agendaOf(held.agenda);
      const days = [held];
      for (const { inicio, termino } of held.periods) {
        if (termino + settings.intervalo > MINUTOS_DIA) days[1] = seenFrom(held, 1);
        if (inicio < morning) days[2] = seenFrom(held, -1);
      }
      return days.length > 1 ? days.filter(Boolean) : days;
    },
  };
}

const seenFrom = ({ agenda, data, periods }: Held, daysLater: number): Held => ({
  agenda,
  data: addDays(data, daysLater),
  periods: periods.map((period) => ({
    ...period,
    inicio: period.inicio - daysLater * MINUTOS_DIA,
    termino: period.termino - daysLater * MINUTOS_DIA,
  })),
});
