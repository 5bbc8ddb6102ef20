import { format } from 'date-fns/format';
import { parseDate, type Regiao } from '../../src/app/core/format/dates';
import { naZona, TIMEZONE_PADRAO, TIMEZONES } from '../../src/app/core/time/zones';

export interface Clock {
  now: Date;
  /** For the app's own rules. */
  region: Regiao;
  /** "yyyy-MM-dd" at the establishment. */
  today: string;
  /** When its clock shows this day and time; null for what is no time. */
  moment(date: unknown, time: unknown): Date | null;
  /** Its reading at that moment, as "yyyy-MM-dd" unless another pattern is given; "" without a moment. */
  read(moment: unknown, pattern?: string): string;
  /** The same as "yyyy-MM-dd'T'HH:mm:ss", for many moments; null without one. */
  time(moment: Date | null | undefined): string | null;
  /** The day of it. */
  day(moment: Date | null | undefined): string | null;
}

/** Bookings begin at the same few times, and each look at a zone's rules is slow. */
const moments = new Map<string, number | undefined>();

/** In milliseconds. */
export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

const QUARTER = 15 * MINUTE;

/** Days and hours by the clock on the establishment's wall. */
export function clockOf(establishment: object | null | undefined, now = new Date()): Clock {
  const { fusoHorario } = (establishment ?? {}) as { fusoHorario?: unknown };
  const known = typeof fusoHorario === 'string' && Object.hasOwn(TIMEZONES, fusoHorario);
  const region: Regiao = {
    TIMEZONE: known ? fusoHorario : TIMEZONE_PADRAO,
    LOCALE: null,
    obterHorarioAtual: () => now,
  };
  /** Clocks are put forward and back on full quarters of an hour. */
  const quarters = new Map<number, string>();
  const read = (moment: unknown, pattern = 'yyyy-MM-dd') =>
    moment instanceof Date ? format(naZona(moment, region.TIMEZONE), pattern) : '';
  const quarterOf = (at: number) => Math.floor(at / QUARTER) * QUARTER;
  const readQuarter = (quarter: number) => {
    const known = quarters.get(quarter) ?? read(new Date(quarter), "yyyy-MM-dd'T'HH:mm");
    quarters.set(quarter, known);
    return known;
  };
  return {
    now,
    region,
    today: read(now),
    moment(date, time) {
      const key = `${region.TIMEZONE} ${date} ${time}`;
      if (moments.size > 10_000) moments.clear();
      if (!moments.has(key))
        moments.set(key, parseDate(`${date} ${time}`, 'yyyy-MM-dd HH:mm', region)?.getTime());
      const known = moments.get(key);
      return known === undefined ? null : new Date(known);
    },
    read,
    time(moment) {
      const at = moment?.getTime() ?? NaN;
      if (Number.isNaN(at)) return null;
      const quarter = quarterOf(at);
      const known = readQuarter(quarter);
      const seconds = Math.floor((at - quarter) / 1000);
      const minute = Number(known.slice(14)) + Math.floor(seconds / 60);
      return `${known.slice(0, 14)}${twoDigits(minute)}:${twoDigits(seconds % 60)}`;
    },
    day(moment) {
      const at = moment?.getTime() ?? NaN;
      return Number.isNaN(at) ? null : readQuarter(quarterOf(at)).slice(0, 10);
    },
  };
}

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** The next day, or one that many days later. */
export function addDays(date: string, days: number): string {
  const moment = new Date(`${date}T12:00:00Z`);
  moment.setUTCDate(moment.getUTCDate() + days);
  return moment.toISOString().slice(0, 10);
}
