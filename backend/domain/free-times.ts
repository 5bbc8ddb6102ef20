import { isDeepStrictEqual } from 'node:util';
import { horariosLivres, type DiaTrabalho } from '../../src/app/scheduling/dia-agenda.rules';
import type { HorarioAgenda } from '../../src/app/scheduling/horario.model';
import { StoreClosed } from '../documents/journal';
import { idOf, reserved } from '../documents/path';
import type { Change, Data, Documents, Write } from '../types';
import {
  type Calendar,
  calendarOf,
  sharedService,
  shopSettings,
  timesHeld,
} from './agenda-calendar';
import { exception, workDays, workingHours } from './agenda-days';
import { groupBy, present } from './lists';
import { on } from './on';
import * as read from './reading';

/**
 * The free times of each agenda, one document a day: "/agenda/{agenda}/dias/{yyyy-MM-dd}". A day without free times has
 * none. Beside it "/ocupacao/{yyyy-MM-dd}" tells the staff's app what such a day is made of, while somebody is booked: so
 * it knows what would be free without a visit that is being changed. What changes one agenda or one day rebuilds only that.
 */
const E = '/estabelecimentos/{e}';

/**
 * So many days of all agendas together are worked out with the commit that asks for them. The others follow at once, a
 * few at a time, the next ones first: who books meanwhile must not wait for them.
 */
const AT_ONCE = 60;
const PAUSE = 5;
/** For each establishment with days that still have to follow, where to go on. */
const WAITING = reserved('diasLivres');

/** Of a booking, what its free times depend on. */
const BOOKED = 'data inicio termino duracao situacao agendas etapas servicos'.split(' ');

export const triggers = [
  on(`${E}/agendamentos`, ({ e }, changes, db) => {
    const held = changes
      .filter((change) => differs(change, BOOKED))
      .flatMap(({ path, before, after }) =>
        [before, after].flatMap((stored) => timesHeld(stored, idOf(path))),
      );
    if (!held.length) return [];
    const calendar = calendarOf(e, db);
    const days = groupBy(held, ({ agenda }) => agenda);
    const dates = [...days].map(([agenda, there]): AgendaDays => [
      agenda,
      distinct(there.flatMap((one) => calendar.daysOf(one).map(({ data }) => data))),
    ]);
    return freeDays(e, dates, db, calendar);
  }),
  on(`${E}/agenda/{agenda}/excecoes`, ({ e, agenda }, changes, db) => {
    const dates = distinct(versions(changes).map((one) => exception(one)?.data));
    return freeDays(e, [[agenda, dates]], db);
  }),
  on(`${E}/feriados`, ({ e }, changes, db) => {
    const dates = changes.map(({ path }) => idOf(path));
    return freeDays(
      e,
      agendasOf(e, db).map((agenda) => [agenda, dates]),
      db,
    );
  }),
  on(`${E}/horariosAtendimento`, ({ e }, changes, db) =>
    allDays(e, distinct(versions(changes).flatMap((rule) => workingHours(rule).agendas)), db),
  ),
  on(`${E}/servicos`, ({ e }, changes, db) => {
    // Hours may name the services above it, and visits may stand in agendas that no longer perform it.
    const concerned = changes.some(
      (change) =>
        differs(change, ['idServicoPai']) ||
        !isDeepStrictEqual(sharedService(change.before), sharedService(change.after)),
    );
    return concerned ? allDays(e, agendasOf(e, db), db) : [];
  }),
  on(`${E}/agenda`, ({ e }, changes, db) => {
    const changed = changes.filter((change) =>
      differs(change, [
        'ativa',
        'tamanhoAgenda',
        'atendimentosParalelos',
        'fatorHorariosAgenda',
        'intervaloEntreAgendamentos',
      ]),
    );
    return allDays(
      e,
      changed.map(({ path }) => idOf(path)),
      db,
    );
  }),
  on('/estabelecimentos', (_, changes, db) =>
    changes
      .filter(({ before, after }) => !isDeepStrictEqual(shopSettings(before), shopSettings(after)))
      .map(({ path }) => idOf(path))
      .flatMap((e) => allDays(e, agendasOf(e, db), db)),
  ),
  on(WAITING, (_, changes, db) => {
    for (const { path, after } of changes) if (after) setTimeout(() => carryOn(path, db), PAUSE);
  }),
];

/** For a new day: drops the days that are over and opens the next ones. */
export const moveDays = (e: string, db: Documents, now: Date): Write[] =>
  allDays(e, agendasOf(e, db), db, now);

function differs({ before, after }: Change, fields: string[]): boolean {
  return fields.some(
    (field) => JSON.stringify(before?.[field] ?? null) !== JSON.stringify(after?.[field] ?? null),
  );
}

const distinct = (values: (string | undefined)[]) => [...new Set(present(values))];

const versions = (changes: Change[]) => changes.flatMap(({ before, after }) => [before, after]);

const agendasOf = (e: string, db: Documents) => db.ids(`/estabelecimentos/${e}/agenda`);

const waiting = read.record({ agendas: read.listOf(read.id), from: read.day });

/** All days that the agendas show. */
function allDays(e: string, agendas: string[], db: Documents, now?: Date): Write[] {
  if (!agendas.length) return [];
  const { agendas: others = [] } = waiting(db.get(`${WAITING}/${e}`));
  return nextDays(e, distinct([...others, ...agendas]), '', db, now);
}

function nextDays(e: string, agendas: string[], from: string, db: Documents, now?: Date): Write[] {
  const calendar = calendarOf(e, db, now);
  const dates = distinct(agendas.flatMap((id) => calendar.shown(id)))
    .filter((date) => date >= from)
    .sort();
  const many = Math.ceil(AT_ONCE / agendas.length);
  const [these, next] = [dates.slice(0, many), dates[many]];
  const days = agendas.map((agenda): AgendaDays => [agenda, these]);
  const document = `${WAITING}/${e}`;
  return [
    ...freeDays(e, days, db, calendar),
    next ? { set: document, value: { agendas, from: next } } : { delete: document },
  ];
}

function carryOn(path: string, db: Documents): void {
  const { agendas, from } = waiting(db.get(path));
  // Gone when something in between has done it.
  if (!agendas || !from) return;
  db.commit(nextDays(idOf(path), agendas, from, db)).catch((error) => {
    // After the next start they are worked out with the new day's.
    if (!(error instanceof StoreClosed)) console.error(error);
  });
}

type AgendaDays = [agenda: string, dates: string[]];

function freeDays(
  e: string,
  asked: AgendaDays[],
  db: Documents,
  calendar: Calendar = calendarOf(e, db),
): Write[] {
  const coming = asked.flatMap(([, dates]) => dates.filter((date) => date >= calendar.today));
  coming.sort();
  const ids = asked.map(([agenda]) => agenda);
  const days = coming.length ? workDays(e, ids, [coming[0], coming.at(-1)!], calendar, db) : null;
  return asked.flatMap(([agenda, dates]) => {
    const path = `/estabelecimentos/${e}/agenda/${agenda}`;
    return dates.flatMap((date): Write[] => {
      const day = date >= calendar.today ? days!(agenda, date) : null;
      const slots = day ? horariosLivres(day) : [];
      return [
        publish(`${path}/dias/${date}`, slots.length ? freeDay(date, slots) : null),
        publish(`${path}/ocupacao/${date}`, day?.ocupados.length ? busyDay(date, day) : null),
      ];
    });
  });
}

const publish = (path: string, value: Data | null): Write =>
  value ? { set: path, value } : { delete: path };

function freeDay(data: string, slots: HorarioAgenda[]): Data {
  const [{ servicos, atende }] = slots;
  const limits = JSON.stringify([servicos, atende]);
  const same = slots.every((slot) => JSON.stringify([slot.servicos, slot.atende]) === limits);
  return {
    data,
    horarios: JSON.stringify(slots.map((slot) => ({ data, ...slot }))),
    // The calendar leaves the day out for other services.
    ...(servicos && same && { servicos, atende }),
  };
}

function busyDay(data: string, day: DiaTrabalho): Data {
  const booked = Object.entries(day.turmas).filter(([id]) =>
    day.ocupados.some(({ servico }) => servico === id),
  );
  return { data, dia: JSON.stringify({ ...day, turmas: Object.fromEntries(booked) }) };
}
