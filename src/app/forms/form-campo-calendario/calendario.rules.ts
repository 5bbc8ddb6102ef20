import { addDays } from 'date-fns/addDays';
import { addMonths } from 'date-fns/addMonths';
import { eachDayOfInterval } from 'date-fns/eachDayOfInterval';
import { endOfMonth } from 'date-fns/endOfMonth';
import { format } from 'date-fns/format';
import { getDay } from 'date-fns/getDay';
import { parseISO } from 'date-fns/parseISO';
import { startOfMonth } from 'date-fns/startOfMonth';
import { startOfWeek } from 'date-fns/startOfWeek';

/** Days are "yyyy-MM-dd" texts: they belong to no time zone, and their order is that of the texts. */

const DIAS_DA_FAIXA = 21;

export interface PaginaCalendario {
  diaInicial: string;
  diaFinal: string;
  /** The cells in rows of seven, Sunday first; "" for those before the first of the month. */
  dias: string[];
}

export interface LimitesCalendario {
  dataMinima?: string | null;
  dataMaxima?: string | null;
  /** Null when every day is available. */
  disponiveis: ReadonlySet<string> | null;
}

/** Three weeks from the Sunday before the day, or its whole month. */
export function montarPagina(dia: string, mesTodo: boolean): PaginaCalendario {
  const data = parseISO(dia);
  const start = mesTodo ? startOfMonth(data) : startOfWeek(data);
  const end = mesTodo ? endOfMonth(data) : addDays(start, DIAS_DA_FAIXA - 1);
  const dias = eachDayOfInterval({ start, end }).map(comoDia);
  return {
    diaInicial: dias[0],
    diaFinal: dias.at(-1)!,
    dias: [...Array<string>(getDay(start)).fill(''), ...dias],
  };
}

/** The first day of the page after this one, or of the one before it. */
export function folhear(
  { diaInicial }: PaginaCalendario,
  sentido: 1 | -1,
  mesTodo: boolean,
): string {
  const data = parseISO(diaInicial);
  return comoDia(mesTodo ? addMonths(data, sentido) : addDays(data, DIAS_DA_FAIXA * sentido));
}

export const podeEscolher = (
  dia: string,
  { dataMinima, dataMaxima, disponiveis }: LimitesCalendario,
): boolean =>
  !!dia &&
  !(dataMinima && dia < dataMinima) &&
  !(dataMaxima && dia > dataMaxima) &&
  (!disponiveis || disponiveis.has(dia));

/** The cell that an arrow key leads to: the next one in its direction whose day can be chosen. */
export function proximaCelula(
  celulas: readonly { desabilitado: boolean }[],
  atual: number,
  passo: number,
): number | null {
  for (let i = atual + passo; i >= 0 && i < celulas.length; i += passo) {
    if (!celulas[i].desabilitado) return i;
  }
  return null;
}

/** The cell by which an arrow key enters the next page, or the one before it: on the same weekday, if it goes by weeks. */
export function primeiraCelula(
  celulas: readonly { desabilitado: boolean }[],
  atual: number,
  passo: number,
): number | null {
  const largura = Math.abs(passo);
  const coluna = atual % largura;
  const ultima = celulas.length - 1;
  const fora = passo > 0 ? coluna - largura : ultima - ((ultima - coluna) % largura) + largura;
  return proximaCelula(celulas, fora, passo);
}

const comoDia = (data: Date): string => format(data, 'yyyy-MM-dd');
