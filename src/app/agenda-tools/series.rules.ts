import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { getDay } from 'date-fns/getDay';
import { lastDayOfMonth } from 'date-fns/lastDayOfMonth';
import { parseISO } from 'date-fns/parseISO';
import {
  CamposReplicacaoAgendamento,
  FrequenciaAgendamento,
  SituacoesAgendamento,
} from '../core/enums/agendamento';
import { somarDuracao } from '../core/format/durations';
import type { Agendamento, ReplicaAgendamento } from '../scheduling/agendamento.model';
import { comEtapasNoInicio } from '../scheduling/etapas.rules';
import { obterProximaData } from '../scheduling/utils-horarios.rules';

/**
 * A booking and its repetitions are a series. Its last booking may carry the mark of a series that goes on by itself:
 * then the server makes the next ones when the agenda opens further days, by these same rules.
 */
interface Repeticao {
  /** "yyyy-MM-dd", the day that is repeated. */
  data: string;
  frequencia: FrequenciaAgendamento;
  /** How many steps ahead. */
  vezes?: number;
  /** The last day. */
  ate?: string;
}

/**
 * The days of the repetitions. A day that is left out, such as a holiday, is not made up for.
 *
 * @param deixarFora also for a day on which the series has its booking already
 */
export function datasRepetidas(
  { data, frequencia, vezes = Infinity, ate = '9999' }: Repeticao,
  deixarFora: (data: string) => boolean,
): string[] {
  const datas: string[] = [];
  for (let n = 1; n <= vezes; n++) {
    const proxima = obterProximaData(data, frequencia, n);
    if (!proxima || proxima > ate) break;
    if (!deixarFora(proxima)) datas.push(proxima);
  }
  return datas;
}

/** The first such weekday, 0 for Sunday, the day itself included. */
export function diaSemanaDesde(data: string, dia: number): string {
  const de = parseISO(data);
  return format(addDays(de, (dia - getDay(de) + 7) % 7), 'yyyy-MM-dd');
}

/** Of a month, "yyyy-MM". */
export const fimDoMes = (mes: string): string =>
  format(lastDayOfMonth(parseISO(`${mes}-01`)), 'yyyy-MM-dd');

const DIAS_ENTRE: Record<FrequenciaAgendamento, number> = {
  [FrequenciaAgendamento.Semanal]: 7,
  [FrequenciaAgendamento.Quinzenal]: 14,
  [FrequenciaAgendamento.Mensal]: 30,
};

/** As many as fill the days that the agenda is open ahead, and one more. Of an unknown agenda none. */
export const vezesAutomaticas = (
  frequencia: FrequenciaAgendamento,
  tamanhoAgenda: number | null | undefined,
): number =>
  typeof tamanhoAgenda === 'number' ? Math.ceil(tamanhoAgenda / DIAS_ENTRE[frequencia]) + 1 : 0;

/** What a booking hands on to its repetitions; what it lacks, they lack too. */
export const camposRepetidos = <T extends Partial<Pick<Agendamento, 'inicio' | 'etapas'>>>(
  agendamento: T,
): Partial<T> => {
  const completo = comEtapasNoInicio(agendamento);
  return Object.fromEntries(
    CamposReplicacaoAgendamento.filter((campo) => campo in completo).map((campo) => [
      campo,
      completo[campo as keyof T],
    ]),
  ) as Partial<T>;
};

/** A new booking of the series, like this one at another time. */
export function repetirAgendamento(
  base: Agendamento,
  { id, data, inicio, duracao }: Pick<Agendamento, 'id' | 'data' | 'inicio' | 'duracao'>,
  replica: ReplicaAgendamento,
) {
  const { estabelecimento } = base;
  const termino = somarDuracao(inicio, duracao);
  const repetido = camposRepetidos({ ...base, inicio, termino, duracao });
  return { ...repetido, estabelecimento, id, data, inicio, termino, duracao, replica };
}

/** The day alone decides, not the hour. */
export const situacaoDoDia = (data: string, hoje: string): SituacoesAgendamento =>
  data > hoje ? SituacoesAgendamento.Confirmado : SituacoesAgendamento.Realizado;
