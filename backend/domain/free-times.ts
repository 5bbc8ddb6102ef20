import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import type { Agenda } from '../../src/app/core/establishment/agenda.model';
import { fatorHorarios } from '../../src/app/core/establishment/agenda.rules';
import type { Estabelecimento } from '../../src/app/core/establishment/estabelecimento.model';
import type { HorarioAtendimento, Servico } from '../../src/app/core/establishment/servico.model';
import { horarioDosMinutos, minutosDoHorario } from '../../src/app/core/format/durations';
import type { Agendamento, ExcecaoAgenda } from '../../src/app/scheduling/agendamento.model';
import type { DiaAgenda, HorarioAgenda } from '../../src/app/scheduling/horario.model';
import { idOf } from '../documents/path';
import type { Change, Data, Documents, Write } from '../types';
import { addDays, clockOf } from './clock';
import { on } from './on';

/**
 * The free times of each agenda, one document a day: "/agenda/{agenda}/dias/{yyyy-MM-dd}". A day without free times has
 * none. What changes one agenda or one day rebuilds only that.
 */
const E = '/estabelecimentos/{e}';

export const triggers = [
  on(`${E}/agendamentos`, ({ e }, changes, db) => {
    const moved = changes.filter((change) =>
      differs(change, ['data', 'inicio', 'termino', 'duracao', 'agendas', 'etapas', 'situacao']),
    );
    const days = new Map<string, string[]>();
    for (const day of distinct(moved.flatMap(busyDays))) {
      const [agenda, date] = day.split(' ');
      days.set(agenda, [...(days.get(agenda) ?? []), date]);
    }
    return [...days].flatMap(([agenda, dates]) => freeDays(e, agenda, db, dates));
  }),
  on(`${E}/agenda/{agenda}/excecoes`, ({ e, agenda }, changes, db) =>
    freeDays(
      e,
      agenda,
      db,
      distinct(changes.flatMap(({ before, after }) => [before?.['data'], after?.['data']])),
    ),
  ),
  on(`${E}/feriados`, ({ e }, changes, db) =>
    agendasOf(e, db).flatMap((agenda) =>
      freeDays(
        e,
        agenda,
        db,
        changes.map(({ path }) => idOf(path)),
      ),
    ),
  ),
  on(`${E}/horariosAtendimento`, ({ e }, changes, db) =>
    distinct(
      changes
        .flatMap(({ before, after }) => [before, after])
        .flatMap((rule) => rule?.['agendas'] as string[] | null),
    ).flatMap((agenda) => freeDays(e, agenda, db)),
  ),
  on(`${E}/servicos`, ({ e }, changes, db) =>
    distinct(
      changes
        .filter((change) => differs(change, ['atendimentosSimultaneos', 'duracao']))
        .flatMap(({ after }) => [
          ...((after?.['agendas'] as string[] | null) ?? []),
          after?.['agendaAmbiente'],
        ]),
    ).flatMap((agenda) => freeDays(e, agenda, db)),
  ),
  on(`${E}/agenda`, ({ e }, changes, db) =>
    changes
      .filter((change) =>
        differs(change, [
          'ativa',
          'tamanhoAgenda',
          'atendimentosParalelos',
          'fatorHorariosAgenda',
          'intervaloEntreAgendamentos',
        ]),
      )
      .flatMap(({ path }) => freeDays(e, idOf(path), db)),
  ),
  on('/estabelecimentos', (_, changes, db) =>
    changes
      .filter((change) => differs(change, ['fusoHorario', 'fatorHorariosAgenda', 'agendamentos']))
      .map(({ path }) => idOf(path))
      .flatMap((e) => agendasOf(e, db).flatMap((agenda) => freeDays(e, agenda, db))),
  ),
];

/** For a new day: drops the days that are over and opens the next ones. */
export const moveDays = (e: string, db: Documents, now: Date): Write[] =>
  agendasOf(e, db).flatMap((agenda) => freeDays(e, agenda, db, undefined, now));

function differs({ before, after }: Change, fields: string[]): boolean {
  return fields.some(
    (field) => JSON.stringify(before?.[field] ?? null) !== JSON.stringify(after?.[field] ?? null),
  );
}

const distinct = (values: unknown[]) =>
  [...new Set(values)].filter((value): value is string => typeof value === 'string' && !!value);

const agendasOf = (e: string, db: Documents) =>
  db.list<Agenda>(`/estabelecimentos/${e}/agenda`).map(({ id }) => id);

/** The agendas and days that a booking held or holds, as "agenda day". */
function busyDays({ before, after }: Change): string[] {
  return [before, after].flatMap((booking) =>
    agendasHeld(booking as Agendamento | null).map((agenda) => `${agenda} ${booking!['data']}`),
  );
}

function agendasHeld(booking: Agendamento | null): string[] {
  if (!booking?.data) return [];
  return distinct([...(booking.agendas ?? []), ...(booking.etapas ?? []).map((e) => e.agenda)]);
}

/** Everything is read once, for these days or for all that the agenda shows. */
function freeDays(
  e: string,
  id: string,
  db: Documents,
  only?: string[],
  now = new Date(),
): Write[] {
  const establishment = db.get<Estabelecimento>(`/estabelecimentos/${e}`);
  const path = `/estabelecimentos/${e}/agenda/${id}`;
  const agenda = db.get<Agenda>(path);
  const { today } = clockOf(establishment, now);
  const last = addDays(today, agenda?.tamanhoAgenda ?? 30);
  const open = (date: string) => !!agenda?.ativa && date >= today && date <= last;

  const dates = new Set(only ?? db.list<DiaAgenda>(`${path}/dias`).map(({ data }) => data));
  if (!only) for (let date = today; open(date); date = addDays(date, 1)) dates.add(date);

  const shown = [...dates].filter(open).sort();
  const source = sources(e, id, db, shown[0] ?? today, shown.at(-1) ?? today);
  const settings = {
    step: minutosDoHorario(fatorHorarios(agenda, establishment)),
    parallel: agenda?.atendimentosParalelos || 1,
    gap: minutosDoHorario(
      agenda?.intervaloEntreAgendamentos ||
        establishment?.agendamentos?.intervaloEntreAgendamentos ||
        '00:00',
    ),
  };
  return [...dates].map((date) => {
    const slots = open(date) ? freeSlots({ ...settings, ...source(date) }) : [];
    const document = `${path}/dias/${date}`;
    return slots.length ? { set: document, value: dayDocument(date, slots) } : { delete: document };
  });
}

/** A record without times must not keep the others from being counted. */
const isTime = (value: unknown) => typeof value === 'string' && /^\d\d:\d\d$/.test(value);

function sources(e: string, agenda: string, db: Documents, first: string, last: string) {
  const path = `/estabelecimentos/${e}`;
  const rules = db
    .list<HorarioAtendimento>(`${path}/horariosAtendimento`, ['agendas', 'array-contains', agenda])
    .filter(({ inicio, termino }) => isTime(inicio) && isTime(termino));
  const exceptions = db.list<ExcecaoAgenda>(
    `${path}/agenda/${agenda}/excecoes`,
    ['data', '>=', first],
    ['data', '<=', last],
  );
  const busy = db
    .list<Agendamento>(`${path}/agendamentos`, ['data', '>=', first], ['data', '<=', last])
    .filter(({ situacao, inicio }) => isTime(inicio) && !FREED.includes(situacao))
    .flatMap((booking) => busyPeriods(booking, agenda));
  const classes = new Map(
    db
      .list<Servico>(`${path}/servicos`, ['atendimentosSimultaneos', '>', 1])
      .map(({ id, atendimentosSimultaneos, duracao }) => [
        id,
        { places: atendimentosSimultaneos!, length: minutosDoHorario(duracao || '00:00') },
      ]),
  );
  return (date: string): Omit<Day, 'step' | 'parallel' | 'gap'> => ({
    rules: db.get(`${path}/feriados/${date}`)
      ? []
      : rules.filter(({ dias }) => dias?.includes(new Date(`${date}T12:00:00Z`).getUTCDay())),
    exceptions: exceptions.filter(({ data }) => data === date),
    busy: busy.filter(({ booking }) => booking.data === date),
    classes,
  });
}

/** Bookings in these situations hold no time. */
const FREED: string[] = [SituacoesAgendamento.Cancelado, SituacoesAgendamento.CanceladoComCobranca];

interface Period {
  start: number;
  end: number;
}

interface Busy extends Period {
  booking: Agendamento;
  /** The only service that is done then. */
  service: string | null;
}

/** What one agenda's day is made of; minutes. */
export interface Day {
  step: number;
  /** How many bookings it takes at once. */
  parallel: number;
  /** Kept free between two bookings. */
  gap: number;
  rules: Pick<HorarioAtendimento, 'inicio' | 'termino' | 'servicos' | 'atendeServicos'>[];
  exceptions: Pick<ExcecaoAgenda, 'inicio' | 'termino' | 'disponivel'>[];
  busy: Busy[];
  /** Services that several clients share. */
  classes: Map<string, { places: number; length: number }>;
}

/** When a booking keeps the agenda busy: by its stages, else for its whole length. */
export function busyPeriods(booking: Agendamento, agenda: string): Busy[] {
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
  return [{ start, end, booking, service: servicos?.length === 1 ? servicos[0] : null }];
}

/** An end that is not after the start lies on the next day. */
function period(inicio: string, termino: string): Period {
  const [start, end] = [minutosDoHorario(inicio), minutosDoHorario(termino)];
  return { start, end: end > start ? end : end + 24 * 60 };
}

/** An end before the start opens nothing; midnight is the end of the day. */
function opening(inicio: string, termino: string): Period {
  const start = minutosDoHorario(inicio);
  return { start, end: termino === '00:00' ? 24 * 60 : minutosDoHorario(termino) };
}

const overlap = (a: Period, b: Period) => a.start < b.end && b.start < a.end;

export function freeSlots(day: Day): HorarioAgenda[] {
  const { step, parallel, gap, busy } = day;
  const holding = (slot: Period) =>
    busy.filter((one) => overlap(slot, { start: one.start - gap, end: one.end + gap }));
  const blocked = day.exceptions
    .filter(({ disponivel }) => !disponivel)
    .map(({ inicio, termino }) => opening(inicio, termino));

  const slots = openSlots(day).filter((slot) => !blocked.some((one) => overlap(slot, one)));
  const free = slots.filter(
    (slot) => new Set(holding(slot).map(({ booking }) => booking)).size < parallel,
  );
  const places = openClasses(day).filter(
    ({ start }) =>
      slots.some((slot) => slot.start <= start && start < slot.start + step) &&
      !free.some((slot) => slot.start === start),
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
      ...{ inicio, termino },
      limits: servicos?.length ? { servicos, atende: atendeServicos === true } : undefined,
    })),
  ] as { inicio: string; termino: string; limits?: Partial<HorarioAgenda> }[];
  const slots: Slot[] = [];
  // Unlimited hours first: what they open needs no second slot.
  for (const { inicio, termino, limits } of hours.sort((a, b) => +!!a.limits - +!!b.limits)) {
    const { start: first, end } = opening(inicio, termino);
    for (let start = first; start < end && step > 0; start += step) {
      const open = slots.some(
        (slot) =>
          slot.start === start &&
          (!slot.limits || JSON.stringify(slot.limits) === JSON.stringify(limits)),
      );
      if (!open) slots.push({ start, end: start + step, limits });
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
