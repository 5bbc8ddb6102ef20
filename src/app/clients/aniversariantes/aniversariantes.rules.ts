import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { getDaysInMonth } from 'date-fns/getDaysInMonth';
import { parseISO } from 'date-fns/parseISO';
import { diaMes } from '../../core/format/dates';
import type { OpcaoCliente } from '../cliente.model';

export interface DiaAniversariantes {
  /** "yyyy-MM-dd"; of a whole month in the year 2000. */
  dia: string;
  clientes: OpcaoCliente[];
}

const DIAS_PROXIMOS = 7;
/** A leap year, so that a whole month also has those born on 29 February. */
const ANO_BISSEXTO = 2000;

/** Today and the six days after it; over New Year they go on in January. */
export function proximosDias(hoje: string): string[] {
  return Array.from({ length: DIAS_PROXIMOS }, (_, i) =>
    format(addDays(parseISO(hoje), i), 'yyyy-MM-dd'),
  );
}

/** @param mes 0 for January; no days without one */
export function diasDoMes(mes: number | null | undefined): string[] {
  if (typeof mes !== 'number') return [];
  const dias = getDaysInMonth(new Date(ANO_BISSEXTO, mes));
  return Array.from({ length: dias }, (_, i) =>
    format(new Date(ANO_BISSEXTO, mes, i + 1), 'yyyy-MM-dd'),
  );
}

/** Those of the days on which somebody has a birthday. */
export function aniversariantes(
  clientes: readonly OpcaoCliente[],
  dias: readonly string[],
): DiaAniversariantes[] {
  return dias
    .map((dia) => ({
      dia,
      clientes: clientes.filter(({ extras }) => extras?.diaMesAniversario === diaMes(dia)),
    }))
    .filter(({ clientes }) => clientes.length);
}
