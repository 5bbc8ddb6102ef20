import { isDeepStrictEqual } from 'node:util';
import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import { fatorHorarios } from '../../src/app/core/establishment/agenda.rules';
import { horarioDosMinutos, minutosDoHorario } from '../../src/app/core/format/durations';
import type { HorarioAgenda } from '../../src/app/scheduling/horario.model';
import { StoreClosed } from '../documents/journal';
import { idOf, reserved } from '../documents/path';
import type { Change, Condition, Data, Documents, Write } from '../types';
import { addDays, clockOf } from './clock';
import { groupBy } from './lists';
import { on } from './on';
import * as read from './reading';
import { withSpecialisations } from './specialisations';

/**
 * The free times of each agenda, one document a day: "/agenda/{agenda}/dias/{yyyy-MM-dd}". A day without free times has
 * none. What changes one agenda or one day rebuilds only that.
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

export const triggers = [
  on(`${E}/agendamentos`, ({ e }, changes, db) => {
    const moved = changes.filter((change) =>
      differs(change, ['data', 'inicio', 'termino', 'duracao', 'agendas', 'etapas', 'situacao']),
    );
    const days = new Map<string, string[]>();
    for (const day of distinct(moved.flatMap(busyDays))) {
      const [agenda, date] = day.split('/');
      days.set(agenda, [...(days.get(agenda) ?? []), date]);
    }
    return freeDays(e, [...days], db);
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
    allDays(e, distinct(versions(changes).flatMap(agendasUsed)), db),
  ),
  on(`${E}/servicos`, ({ e }, changes, db) => {
    const changed = changes.filter((one) =>
      differs(one, ['atendimentosSimultaneos', 'duracao', 'idServicoPai']),
    );
    return allDays(e, distinct(changed.flatMap(({ after }) => agendasUsed(after))), db);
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
      .filter(
        ({ before, after }) => !isDeepStrictEqual(establishment(before), establishment(after)),
      )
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

/** How many days ahead an agenda takes bookings. */
export const agendaDays = (e: string, agenda: string, db: Documents): number =>
  agendaSettings(db.get(`/estabelecimentos/${e}/agenda/${agenda}`)).tamanhoAgenda ?? 30;

function differs({ before, after }: Change, fields: string[]): boolean {
  return fields.some(
    (field) => JSON.stringify(before?.[field] ?? null) !== JSON.stringify(after?.[field] ?? null),
  );
}

const distinct = (values: (string | undefined)[]) => [...new Set(present(values))];

const versions = (changes: Change[]) => changes.flatMap(({ before, after }) => [before, after]);

const user = read.record({ agendas: read.listOf(read.id), agendaAmbiente: read.id });
/** Those of a service, or of opening hours. */
function agendasUsed(stored: Data | null): (string | undefined)[] {
  const { agendas = [], agendaAmbiente } = user(stored);
  return [...agendas, agendaAmbiente];
}

const agendasOf = (e: string, db: Documents) => db.ids(`/estabelecimentos/${e}/agenda`);

const establishment = read.record({
  fusoHorario: read.text,
  fatorHorariosAgenda: read.time,
  agendamentos: read.record({ intervaloEntreAgendamentos: read.time }),
});
const agendaSettings = read.record({
  ativa: read.flag,
  // Two years, whatever was typed: each day is a document.
  tamanhoAgenda: read.number(0, 730),
  atendimentosParalelos: read.number(1),
  fatorHorariosAgenda: read.time,
  intervaloEntreAgendamentos: read.time,
});
const hours = read.whole(
  { inicio: read.time, termino: read.time },
  {
    agendas: read.listOf(read.id),
    dias: read.listOf(read.number()),
    servicos: read.listOf(read.id),
    atendeServicos: read.flag,
  },
);
const exception = read.whole(
  { data: read.day, inicio: read.time, termino: read.time },
  { disponivel: read.flag },
);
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
const sharedService = read.record({
  atendimentosSimultaneos: read.number(),
  duracao: read.time,
});

type Given<R extends read.Read<unknown>> = NonNullable<ReturnType<R>>;
type Hours = Given<typeof hours>;
type Exception = Given<typeof exception>;
type Booking = Given<typeof bookingTimes>;

/** The agendas and days that a booking held or holds, as "agenda/day". */
function busyDays({ before, after }: Change): string[] {
  return present([before, after].map(bookingTimes)).flatMap((booking) =>
    agendasOfBooking(booking).flatMap((agenda) => heldDays(booking, agenda).map(({ day }) => day)),
  );
}

const agendasOfBooking = ({ agendas = [], etapas = [] }: Booking): string[] => [
  ...new Set([...agendas, ...etapas.map(({ agenda }) => agenda)]),
];

const waiting = read.record({ agendas: read.listOf(read.id), from: read.day });

/** All days that the agendas show. */
function allDays(e: string, agendas: string[], db: Documents, now?: Date): Write[] {
  if (!agendas.length) return [];
  const { agendas: others = [] } = waiting(db.get(`${WAITING}/${e}`));
  return nextDays(e, distinct([...others, ...agendas]), '', db, now);
}

function nextDays(
  e: string,
  agendas: string[],
  from: string,
  db: Documents,
  now = new Date(),
): Write[] {
  const calendar = calendarOf(e, db, now);
  const dates = distinct(agendas.flatMap((id) => calendar(id).shown()))
    .filter((date) => date >= from)
    .sort();
  const many = Math.ceil(AT_ONCE / agendas.length);
  const [these, next] = [dates.slice(0, many), dates[many]];
  const days = agendas.map((agenda): AgendaDays => [agenda, these]);
  const document = `${WAITING}/${e}`;
  return [
    ...freeDays(e, days, db, now),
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

/** What each agenda shows, and how it is divided. */
function calendarOf(e: string, db: Documents, now: Date) {
  const shop = establishment(db.get(`/estabelecimentos/${e}`));
  const { today } = clockOf(shop, now);
  return (id: string) => {
    const path = `/estabelecimentos/${e}/agenda/${id}`;
    const agenda = agendaSettings(db.get(path));
    const last = addDays(today, agenda.tamanhoAgenda ?? 30);
    const open = (date: string) => !!agenda.ativa && date >= today && date <= last;
    return {
      path,
      open,
      /** With those that are over or closed by now. */
      shown() {
        const dates = db.ids(`${path}/dias`);
        for (let date = today; open(date); date = addDays(date, 1)) dates.push(date);
        return dates;
      },
      settings: {
        step: minutosDoHorario(fatorHorarios(agenda, shop)),
        parallel: agenda.atendimentosParalelos ?? 1,
        gap: minutosDoHorario(
          agenda.intervaloEntreAgendamentos ??
            shop.agendamentos?.intervaloEntreAgendamentos ??
            '00:00',
        ),
      },
    };
  };
}

type AgendaDays = [agenda: string, dates: string[]];

/** What the agendas share is read once for all of them. */
function freeDays(e: string, asked: AgendaDays[], db: Documents, now = new Date()): Write[] {
  const calendar = calendarOf(e, db, now);
  const agendas = asked.map(([id, dates]) => ({ id, dates, ...calendar(id) }));
  const shown = agendas.flatMap(({ dates, open }) => dates.filter(open)).sort();
  const source = shown.length ? sources(e, asked, db, shown[0], shown.at(-1)!) : null;
  return agendas.flatMap(({ id, path, dates, open, settings }) => {
    const day = source?.(id);
    return dates.map((date): Write => {
      const slots = day && open(date) ? freeSlots({ ...settings, ...day(date) }) : [];
      const document = `${path}/dias/${date}`;
      return slots.length
        ? { set: document, value: dayDocument(date, slots) }
        : { delete: document };
    });
  });
}

/** What makes a day of an agenda: `sources(...)(agenda)(date)`. */
function sources(e: string, days: AgendaDays[], db: Documents, first: string, last: string) {
  const path = `/estabelecimentos/${e}`;
  const inTime = (from: string): Condition[] => [
    ['data', '>=', from],
    ['data', '<=', last],
  ];
  const complete = withSpecialisations(e, db);
  const rules = present(db.list(`${path}/horariosAtendimento`).map(hours)).map((rule) => ({
    ...rule,
    servicos: rule.servicos && complete(rule.servicos),
  }));
  const asked = new Set(days.map(([agenda]) => agenda));
  const busy = new Map<string, Busy[]>();
  const sinceLastNight = inTime(addDays(first, -1));
  for (const held of db.described(`${path}/agendamentos`, heldBy, ...sinceLastNight)) {
    for (const { agenda, day, periods } of held) {
      if (!asked.has(agenda)) continue;
      const known = busy.get(day);
      if (known) known.push(...periods);
      else busy.set(day, [...periods]);
    }
  }
  const holidays = new Set(db.ids(`${path}/feriados`));
  const classes = new Map(
    read
      .all(db, `${path}/servicos`, sharedService)
      .map(({ id, atendimentosSimultaneos: places = 1, duracao = '00:00' }) => [
        id,
        { places, length: minutosDoHorario(duracao) },
      ]),
  );
  for (const [id, { places }] of classes) if (places <= 1) classes.delete(id);
  return (agenda: string) => {
    const own = rules.filter(({ agendas }) => agendas?.includes(agenda));
    const exceptions = groupBy(
      present(db.list(`${path}/agenda/${agenda}/excecoes`, ...inTime(first)).map(exception)),
      ({ data }) => data,
    );
    return (date: string): Omit<Day, 'step' | 'parallel' | 'gap'> => {
      const weekday = new Date(`${date}T12:00:00Z`).getUTCDay();
      return {
        rules: holidays.has(date) ? [] : own.filter(({ dias }) => dias?.includes(weekday)),
        exceptions: exceptions.get(date) ?? [],
        busy: busy.get(`${agenda}/${date}`) ?? [],
        classes,
      };
    };
  };
}

const present = <T>(list: (T | undefined)[]) => list.filter((one) => one !== undefined);

/** Bookings in these situations hold no time. */
const FREED: string[] = [SituacoesAgendamento.Cancelado, SituacoesAgendamento.CanceladoComCobranca];

/** In minutes. */
const DAY = 24 * 60;

interface Period {
  start: number;
  end: number;
}

interface Busy extends Period {
  booking: object;
  /** The only service that is done then. */
  service?: string;
}

/** What one agenda's day is made of; minutes. */
export interface Day {
  step: number;
  /** How many bookings it takes at once. */
  parallel: number;
  /** Kept free between two bookings. */
  gap: number;
  rules: Omit<Hours, 'agendas' | 'dias'>[];
  exceptions: Omit<Exception, 'data'>[];
  busy: Busy[];
  /** Services that several clients share. */
  classes: Map<string, { places: number; length: number }>;
}

/** When a booking keeps the agenda busy: by its stages, else for its whole length. */
export function busyPeriods(booking: Omit<Booking, 'data'>, agenda: string): Busy[] {
  const { etapas, inicio, termino, duracao, servicos } = booking;
  if (etapas?.length) {
    return etapas
      .filter((stage) => stage.agenda === agenda)
      .map((stage) => ({
        ...period(stage.inicio, stage.termino),
        booking,
        service: stage.servico,
      }));
  }
  if (!booking.agendas?.includes(agenda)) return [];
  const start = minutosDoHorario(inicio);
  // Without any length it holds the time at which it starts.
  const end = duracao
    ? start + minutosDoHorario(duracao)
    : termino
      ? period(inicio, termino).end
      : start + 1;
  return [{ start, end, booking, service: servicos?.length === 1 ? servicos[0] : undefined }];
}

interface Held {
  agenda: string;
  /** As "agenda/day". */
  day: string;
  periods: Busy[];
}

function heldBy(stored: Data): Held[] {
  const booking = bookingTimes(stored);
  if (!booking || FREED.includes(booking.situacao ?? '')) return [];
  return agendasOfBooking(booking).flatMap((agenda) => heldDays(booking, agenda));
}

/** What runs past midnight keeps the first hours of the next day busy, too. */
function heldDays(booking: Booking, agenda: string): Held[] {
  const periods = busyPeriods(booking, agenda);
  const held = [{ agenda, day: `${agenda}/${booking.data}`, periods }];
  const late = periods.filter(({ end }) => end >= DAY);
  if (!late.length) return held;
  const next = late.map((one) => ({ ...one, start: one.start - DAY, end: one.end - DAY }));
  return [...held, { agenda, day: `${agenda}/${addDays(booking.data, 1)}`, periods: next }];
}

/** An end that is not after the start lies on the next day. */
function period(inicio: string, termino: string): Period {
  const [start, end] = [minutosDoHorario(inicio), minutosDoHorario(termino)];
  return { start, end: end > start ? end : end + DAY };
}

/** An end before the start opens nothing; midnight is the end of the day. */
function opening(inicio: string, termino: string): Period {
  const start = minutosDoHorario(inicio);
  return { start, end: termino === '00:00' ? DAY : minutosDoHorario(termino) };
}

const overlap = (a: Period, b: Period) => a.start < b.end && b.start < a.end;

export function freeSlots(day: Day): HorarioAgenda[] {
  const { step, parallel, gap } = day;
  const busy = day.busy.map((one) => ({ ...one, start: one.start - gap, end: one.end + gap }));
  const holding = (slot: Period) => busy.filter((one) => overlap(slot, one));
  const blocked = day.exceptions
    .filter(({ disponivel }) => !disponivel)
    .map(({ inicio, termino }) => opening(inicio, termino));

  const slots = openSlots(day).filter((slot) => !blocked.some((one) => overlap(slot, one)));
  const free = slots.filter(
    (slot) => new Set(holding(slot).map(({ booking }) => booking)).size < parallel,
  );
  const starts = new Set(free.map(({ start }) => start));
  const places = openClasses(day).filter(
    ({ start }) =>
      !starts.has(start) && slots.some((slot) => slot.start <= start && start < slot.start + step),
  );
  return [...free, ...places]
    .sort((a, b) => a.start - b.start)
    .map(({ start, limits }) => ({ horario: horarioDosMinutos(start), ...limits }));
}

type Slot = Period & { limits?: Partial<HorarioAgenda> };

/** Before any booking; hours for certain services only add to those for all. */
function openSlots({ step, rules, exceptions }: Day): Slot[] {
  const hours = [
    ...exceptions.filter(({ disponivel }) => disponivel),
    ...rules.map(({ inicio, termino, servicos, atendeServicos }) => ({
      inicio,
      termino,
      limits: servicos?.length ? { servicos, atende: atendeServicos === true } : undefined,
    })),
  ] as { inicio: string; termino: string; limits?: Partial<HorarioAgenda> }[];
  const slots: Slot[] = [];
  const known = new Set<string>();
  // Unlimited hours first: what they open needs no second slot.
  for (const { inicio, termino, limits } of hours.sort((a, b) => +!!a.limits - +!!b.limits)) {
    const { start: first, end } = opening(inicio, termino);
    for (let start = first; start < end && step > 0; start += step) {
      const slot = `${start} ${limits ? JSON.stringify(limits) : ''}`;
      if (known.has(slot) || known.has(`${start} `)) continue;
      known.add(slot);
      slots.push({ start, end: start + step, limits });
    }
  }
  return slots;
}

/** Starts that are booked for one shared service alone, while it has places left. */
function openClasses({ busy, classes }: Day): Slot[] {
  return [...new Set(busy.map(({ start }) => start))].flatMap((start) => {
    const service = busy.find((one) => one.start === start)!.service;
    const shared = service && classes.get(service);
    if (!shared) return [];
    const end = start + shared.length;
    const there = busy.filter((one) => overlap(one, { start, end }));
    const alone = there.every((one) => one.start === start && one.service === service);
    return alone && there.length < shared.places
      ? [{ start, end, limits: { servico: service, disponivel: horarioDosMinutos(shared.length) } }]
      : [];
  });
}

function dayDocument(data: string, slots: HorarioAgenda[]): Data {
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
