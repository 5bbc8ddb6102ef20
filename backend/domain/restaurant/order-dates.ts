import { format } from 'date-fns/format';
import { ptBR } from 'date-fns/locale/pt-BR';
import type { OpcaoData } from '../../../src/app/restaurant/datas-entrega.rules';
import type { Documents, Write } from '../../types';
import { addDays, clockOf } from '../clock';
import { on } from '../on';
import * as read from '../reading';
import { settingsOf } from './settings';

/** The dates and times for which orders are taken. */
export const triggers = [
  on(
    ['atendimento', 'data'].map((kind) => `/estabelecimentos/{e}/restaurante/horarios/${kind}`),
    ({ e }, _, db) => publishDates(e, db),
  ),
  on('/estabelecimentos/{e}/restaurante', ({ e }, changes, db) =>
    changes.some(({ path }) => path.endsWith('/configuracoes')) ? publishDates(e, db) : [],
  ),
];

/** Beyond what is offered: notice that the kitchen needs takes the first ones away. */
const DAYS = 30;
const CLOSED = '00:00';
const DAY = 24 * 60;
const HALF_HOUR = 30;

const rule = read.record({
  dias: read.listOf(read.number(0, 6)),
  inicio: read.time,
  termino: read.time,
  quantidadeOpcoes: read.number(1, 60),
  categorias: read.listOf(read.id),
  formasRetirada: read.listOf(read.text),
  teleEntregas: read.listOf(read.id),
});
type Rule = ReturnType<typeof rule>;
type Hours = Required<Pick<Rule, 'inicio' | 'termino'>>;
type Settings = ReturnType<typeof settingsOf>;
const singleDays = read.record({
  datas: read.mapOf(read.whole({ inicio: read.time, termino: read.time }, {})),
});

/** To be called with each new day as well. */
export function publishDates(e: string, db: Documents, now = new Date()): Write[] {
  const path = `/estabelecimentos/${e}/restaurante/horarios`;
  const rules = read.all(db, `${path}/atendimento`, rule);
  const { datas = {} } = singleDays(db.get(`${path}/data/atual`));
  const settings = settingsOf(e, db);
  const { today } = clockOf(db.get(`/estabelecimentos/${e}`), now);

  // What opened yesterday may be open still.
  const all = Array.from({ length: DAYS + 1 }, (_, i) => addDays(today, i - 1)).flatMap((day) => {
    const weekday = new Date(`${day}T12:00:00Z`).getUTCDay();
    const own = datas[day];
    const valid = rules.filter(({ dias }) => dias?.includes(weekday));
    const ofDay = own ? withOwnHours(valid, own) : valid;
    return ofDay.flatMap((one) => spans(day, one, settings));
  });
  const dates = all.filter(({ day }) => day >= today);
  // Without any date orders would be taken at all times.
  const closed = rules.length && !dates.length;
  const nothing: Span = { day: today, from: 0, to: 0, until: -1, rule: {} };
  const opcoes = (closed ? [nothing] : firstOfEach(dates)).map((span) =>
    option(span, minutes(settings.fatorHorariosEntrega) || HALF_HOUR),
  );
  const value = { opcoes: JSON.stringify(opcoes) };
  return value.opcoes === db.get(path)?.['opcoes'] ? [] : [{ set: path, value }];
}

/**
 * A single day has one start and one end. They cut or lengthen what the weekly hours open, and the pause between lunch and
 * dinner stays. Where these open nothing within them, they hold as they are.
 */
function withOwnHours(rules: Rule[], own: Hours): Rule[] {
  const day = range(own);
  const open = rules
    .map((rule) => ({ rule, ...range(rule) }))
    .filter(({ from, until }) => from < day.until && until > day.from);
  if (!open.length) return (rules.length ? rules : [{}]).map((rule) => ({ ...rule, ...own }));
  const first = Math.min(...open.map(({ from }) => from));
  const last = Math.max(...open.map(({ until }) => until));
  return open.map(({ rule, from, until }) => ({
    ...rule,
    ...((from === first || from < day.from) && { inicio: own.inicio }),
    ...((until === last || until > day.until) && { termino: own.termino }),
  }));
}

/** A rule with a number of its own offers that many dates. */
function firstOfEach(dates: Span[]): Span[] {
  const seen = new Map<string, Set<string>>();
  return dates.filter(({ day, rule }) => {
    const { quantidadeOpcoes = Infinity } = rule;
    const key = JSON.stringify({ ...rule, inicio: null, termino: null });
    const days = seen.get(key) ?? new Set();
    seen.set(key, days.add(day));
    return days.size <= quantidadeOpcoes;
  });
}

/** Part of a day, in minutes from its beginning. */
interface Span {
  day: string;
  from: number;
  /** The last order is taken, and the last one is delivered. */
  to: number;
  until: number;
  rule: Rule;
}

/** What is open beyond midnight is open on two days. */
function spans(day: string, rule: Rule, { horasAntecedencia = 0 }: Settings): Span[] {
  const { from, until } = range(rule);
  if (!until) return [];
  const to = Math.max(from, until - horasAntecedencia * 60);
  return [
    { day, from, to: Math.min(to, DAY - 1), until: Math.min(until, DAY - 1), rule },
    // Also when the last order is taken before midnight: it may be brought after it.
    ...(until > DAY
      ? [{ day: addDays(day, 1), from: 0, to: Math.max(to - DAY, 0), until: until - DAY, rule }]
      : []),
  ];
}

/** In minutes from the day's beginning; a closed day has none. */
function range({ inicio = CLOSED, termino = '23:59' }: Partial<Hours>) {
  return { from: minutes(inicio), until: minutes(termino) + (termino < inicio ? DAY : 0) };
}

function option({ day, from, to, until, rule }: Span, every: number): OpcaoData {
  const { categorias, formasRetirada, teleEntregas, quantidadeOpcoes } = rule;
  const lists = Object.entries({ categorias, formasRetirada, teleEntregas });
  const horarios = [];
  for (let minute = from; minute <= until; minute += every) {
    horarios.push({ valor: time(minute), label: time(minute) });
  }
  return {
    valor: day,
    label: format(new Date(`${day}T12:00:00`), 'EEE, dd/MM', { locale: ptBR }),
    extras: {
      inicio: time(from),
      termino: time(to),
      horarios,
      // A list that names nothing would rule the date out for everybody.
      ...Object.fromEntries(lists.filter(([, list]) => list?.length)),
      ...(quantidadeOpcoes && { quantidadeOpcoes }),
    },
  };
}

const minutes = (time = CLOSED) => Number(time.slice(0, 2)) * 60 + Number(time.slice(3));
const time = (minute: number) =>
  [Math.floor(minute / 60), minute % 60].map((part) => String(part).padStart(2, '0')).join(':');
