/*
 * Works out the dates of repeated bookings and hands out time helpers of other modules through one
 * object. obterProximaData adds days for the weekly and two-weekly frequencies and leaves the
 * monthly one to somarMeses, which keeps the weekday instead of the day number. Dates go in and
 * come out as strings.
 */
import { addDays } from 'date-fns/addDays';
import { addMonths } from 'date-fns/addMonths';
import { format } from 'date-fns/format';
import { getDay } from 'date-fns/getDay';
import { parseISO } from 'date-fns/parseISO';
import { FrequenciaAgendamento } from '../core/enums/agendamento';
import { horarioToDate, quebrarHorarios, somarDuracao } from '../core/format/durations';
import { obterTodasOpcoes } from '../core/utils/opcoes';
import { opcoesDataEntrega } from '../restaurant/datas-entrega.rules';

/** Times are "HH:mm", dates "yyyy-MM-dd". */
export const UtilsHorarios = {
  horarioToDate,
  somarDuracao,
  quebrarHorarios,
  somarMeses,
  obterProximaData,
  opcoesDataEntrega,
  obterTodasOpcoes,
};

const DIA = 'yyyy-MM-dd';

/** Some months later on the same weekday, always within that month. */
export function somarMeses(data: string, meses: number): string {
  const original = parseISO(data);
  const mes = format(addMonths(parseISO(`${data.slice(0, 7)}-01`), meses), 'yyyy-MM');
  const aproximada = addMonths(original, meses);
  // Between -6 and 6 days, so it may leave the month. From Wednesday 2026-07-01 the rough date is
  // Saturday 2026-08-01; -3 gives 07-29, a week less is still July, and a week more gives 08-05.
  const ateDiaSemana = getDay(original) - getDay(aproximada);
  return [0, -7, 7]
    .map((semana) => format(addDays(aproximada, ateDiaSemana + semana), DIA))
    .find((opcao) => opcao.startsWith(mes))!;
}

/** The date of a repeated booking; "" for an unknown frequency. */
export function obterProximaData(
  data: string,
  frequencia: FrequenciaAgendamento | null | undefined,
  quantidade: number,
): string {
  const depoisDe = (dias: number) => format(addDays(parseISO(data), dias), DIA);
  switch (frequencia) {
    case FrequenciaAgendamento.Semanal:
      return depoisDe(7 * quantidade);
    case FrequenciaAgendamento.Quinzenal:
      return depoisDe(14 * quantidade);
    case FrequenciaAgendamento.Mensal:
      return somarMeses(data, quantidade);
    default:
      return '';
  }
}
