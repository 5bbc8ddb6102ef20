/*
 * Builds the working day of an agenda: its open periods, its closed ones and the times already
 * taken. Opening rules, exceptions, holidays and bookings of the whole span are read first, and
 * the function that comes back combines them in memory for one agenda and date. Times are minutes
 * counted from midnight of that date, so a visit that crosses midnight also appears on the
 * neighbouring day with shifted, even negative, minutes. The calendar decides which dates are open
 * and whether the next morning matters.
 */
import { minutosDoHorario } from '../../src/app/core/format/durations';
import {
  MINUTOS_DIA,
  type DiaTrabalho,
  type Ocupado,
  type Periodo,
} from '../../src/app/scheduling/dia-agenda.rules';
import type { Documents } from '../types';
import { type Calendar, timesHeld } from './agenda-calendar';
import { addDays } from './clock';
import { present } from './lists';
import * as read from './reading';
import { withSpecialisations } from './specialisations';

export const workingHours = read.record({
  inicio: read.time,
  termino: read.time,
  agendas: read.listOf(read.id),
  dias: read.listOf(read.number()),
  servicos: read.listOf(read.id),
  atendeServicos: read.flag,
});
export const exception = read.whole(
  { data: read.day, inicio: read.time, termino: read.time },
  { disponivel: read.flag },
);

/** From the first to the last day, both included. */
type Span = [first: string, last: string];
type HoursOfDay = { inicio?: string; termino?: string };
type OpenHours = Pick<DiaTrabalho, 'abertos' | 'fechados'>;

/** What each day of these agendas is made of: `workDays(...)(agenda, date)`. All that they share is read once. */
export function workDays(
  e: string,
  agendas: string[],
  span: Span,
  calendar: Calendar,
  db: Documents,
): (agenda: string, date: string) => DiaTrabalho {
  const rules = openingRules(e, db);
  const holidays = new Set(db.ids(`/estabelecimentos/${e}/feriados`));
  const hours = new Map(
    agendas.map((agenda) => {
      // A rule that names no agendas belongs to none of them.
      const own = rules.filter((rule) => rule.agendas?.includes(agenda));
      return [agenda, { own, exceptions: exceptionsOf(e, agenda, span, db) }];
    }),
  );
  // Decides whether the bookings of the day after the span are read as well. One rule or exception
  // that closes late enough on one agenda is enough to read them for all.
  const late = [...hours].some(([agenda, { own, exceptions }]) =>
    [...own, ...exceptions].some(({ termino }) => calendar.meetsMorning(agenda, termino)),
  );
  const busy = busyTimes(e, hours, span, late, calendar, db);

  function openHours(agenda: string, date: string): OpenHours {
    // The staff may have booked there all the same.
    if (!calendar.isOpen(agenda, date)) return { abertos: [], fechados: [] };
    // The agenda must be one of those given to workDays; for another one that is open there is no
    // entry, and this line throws.
    const { own, exceptions } = hours.get(agenda)!;
    // Noon in UTC keeps the weekday that of the written date whatever the server's zone; 0 is
    // Sunday.
    const weekday = new Date(`${date}T12:00:00Z`).getUTCDay();
    const special = exceptions.filter((one) => one.data === date);
    // A holiday takes away the weekly hours only. An exception that opens the day still counts on
    // it, and closures are listed beside the open periods, not subtracted here.
    return {
      abertos: [
        ...special.filter(({ disponivel }) => disponivel),
        ...(holidays.has(date) ? [] : own.filter(({ dias }) => dias?.includes(weekday))),
      ].map(({ inicio, termino, limites }) => ({ inicio, termino, limites })),
      fechados: special
        .filter(({ disponivel }) => !disponivel)
        .map(({ inicio, termino }) => ({ inicio, termino })),
    };
  }
  return (agenda, date) => {
    const open = openHours(agenda, date);
    // Asked again for this one day: the value outside covers the whole span and only widened the
    // reading.
    const late = open.abertos.some(({ termino }) => calendar.meetsMorning(agenda, termino));
    const there = busy.get(`${agenda}/${date}`) ?? [];
    return {
      ...calendar.settings(agenda),
      ...open,
      // Gaps round midnight matter where somebody can be booked.
      ocupados: there.filter(
        ({ inicio, termino }) =>
          (late || inicio < MINUTOS_DIA) && (termino > 0 || calendar.isOpen(agenda, date)),
      ),
    };
  };
}

/**
 * A rule with neither start nor end is dropped before midnight is filled in, or it would open the
 * whole day.
 */
function openingRules(e: string, db: Documents) {
  const complete = withSpecialisations(e, db);
  return db
    .described(`/estabelecimentos/${e}/horariosAtendimento`, workingHours)
    .filter(({ inicio, termino }) => inicio || termino)
    .map(({ servicos, atendeServicos, ...rule }) => ({
      ...rule,
      ...opening(rule),
      limites: servicos?.length
        ? { servicos: complete(servicos), atende: atendeServicos === true }
        : undefined,
    }));
}

export const exceptionsOf = (e: string, agenda: string, [first, last]: Span, db: Documents) =>
  present(
    db.described(
      `/estabelecimentos/${e}/agenda/${agenda}/excecoes`,
      exception,
      ['data', '>=', first],
      ['data', '<=', last],
    ),
  ).map((one) => ({ ...one, ...opening(one), limites: undefined }));

/** Midnight begins and ends the day, also where nothing is said. An end before the start opens nothing. */
function opening({ inicio = '00:00', termino = '00:00' }: HoursOfDay): Periodo {
  // From 22:00 with no end gives 1320 to 1440.
  return {
    inicio: minutosDoHorario(inicio),
    termino: termino === '00:00' ? MINUTOS_DIA : minutosDoHorario(termino),
  };
}

/**
 * By "agenda/day".
 *
 * @param late whether the morning after the last day counts, too
 */
function busyTimes(
  e: string,
  agendas: { has(agenda: string): boolean },
  [first, last]: Span,
  late: boolean,
  calendar: Calendar,
  db: Documents,
): Map<string, Ocupado[]> {
  const busy = new Map<string, Ocupado[]>();
  // The day before the span is read too, since its last visits can run past midnight into the
  // first day.
  const bookings = db.described(
    `/estabelecimentos/${e}/agendamentos`,
    timesHeld,
    ['data', '>=', addDays(first, -1)],
    ['data', '<=', late ? addDays(last, 1) : last],
  );
  for (const booking of bookings) {
    for (const held of booking) {
      // Left out before daysOf, which would otherwise load the settings of an agenda that nobody
      // asked for.
      if (!agendas.has(held.agenda)) continue;
      for (const { data, periods } of calendar.daysOf(held)) {
        const day = `${held.agenda}/${data}`;
        const known = busy.get(day);
        // The first periods are copied in the branch below, so that pushing here does not change
        // the array of the booking itself.
        if (known) known.push(...periods);
        else busy.set(day, [...periods]);
      }
    }
  }
  return busy;
}
