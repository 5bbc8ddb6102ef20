/*
 * Turns weekday rows and chosen months into dated sessions, and counts sessions by month and
 * weekday. gerarSessoes walks the months in order and keeps for each row its first date and the
 * next one due, so that a rhythm can run on from one month into the next. Duplicates and unwanted
 * sessions are removed before the list is sorted and cut to the number wanted. Dates are compared
 * as strings, which relies on their fixed format.
 */
import { differenceInCalendarMonths } from 'date-fns/differenceInCalendarMonths';
import { getDay } from 'date-fns/getDay';
import { parseISO } from 'date-fns/parseISO';
import { FrequenciaAgendamento } from '../../core/enums/agendamento';
import { compararPor } from '../../core/utils/comparar';
import { obterProximaData } from '../../scheduling/utils-horarios.rules';
import { diaSemanaDesde, fimDoMes } from '../series.rules';

export const DIAS_SEMANA = [
  'Domingo',
  'Segunda',
  'Terça',
  'Quarta',
  'Quinta',
  'Sexta',
  'Sábado',
] as const;

/** Dates are "yyyy-MM-dd", months "yyyy-MM", times and durations "HH:mm". */
export interface ConfigRepeticao {
  inicio: string;
  /** How many sessions are wanted. */
  quantidade: number;
  frequencia: FrequenciaAgendamento;
  horarios: HorarioSemana[];
  meses: string[];
}

export interface HorarioSemana {
  /** 0 for Sunday. */
  dia: number;
  horario: string;
  duracao: string;
}

export interface SessaoRepeticao {
  /** The one that is being filled. */
  mes: string;
  data: string;
  inicio: string;
  duracao: string;
}

export interface ResumoSessoes {
  meses: Record<string, { index: number; dias: Record<number, number>; total: number }>;
  total: number;
  totalDesejado: number;
}

/**
 * The first sessions that fit into the months, by their date.
 *
 * @param deixarFora holidays, and what the series has already
 */
export function gerarSessoes(
  { inicio, quantidade, frequencia, horarios, meses }: ConfigRepeticao,
  deixarFora: (sessao: SessaoRepeticao) => boolean,
): SessaoRepeticao[] {
  const linhas = horarios.map((horario) => ({ ...horario, primeira: '', proxima: '' }));
  const sessoes: SessaoRepeticao[] = [];
  // The order matters, since proxima carries over from one month to the next; the copy leaves the
  // caller's array unsorted.
  for (const mes of [...meses].sort()) {
    const ultimoDia = fimDoMes(mes);
    for (const linha of linhas) {
      const possivel = diaSemanaDesde(maior(inicio, `${mes}-01`), linha.dia);
      linha.primeira ||= possivel;
      let data = maior(linha.proxima, possivel);
      while (data <= ultimoDia) {
        sessoes.push({ mes, data, inicio: linha.horario, duracao: linha.duracao });
        // Monthly dates are counted from the first one, not from the previous one: with a first
        // date of 2024-02-05, filling 2024-03 asks for 1 + 1 = 2 months on, which is 2024-04-01.
        data =
          frequencia === FrequenciaAgendamento.Mensal
            ? obterProximaData(linha.primeira, frequencia, mesesEntre(linha.primeira, mes) + 1)
            : obterProximaData(data, frequencia, 1);
      }
      // This date already lies past the month. Fortnightly from 2024-01-08 it is 2024-02-05, where
      // February goes on; if February is not chosen, March's own first weekday is later and wins.
      linha.proxima = data;
    }
  }
  // Who adds a weekday twice wants two hours of it, not the same hour twice.
  const distintas = new Map(sessoes.map((sessao) => [chaveSessao(sessao), sessao]));
  // Filtering comes before the cut, so a holiday takes no place in the number wanted. Of two rows
  // with the same day and hour, the later one's duration was kept.
  return [...distintas.values()]
    .filter((sessao) => !deixarFora(sessao))
    .sort(compararPor('data'))
    .slice(0, quantidade);
}

/**
 * The duration is not part of it: sessions of different length at the same date and time count as
 * the same one.
 */
export const chaveSessao = ({ data, inicio }: Pick<SessaoRepeticao, 'data' | 'inicio'>): string =>
  `${data} ${inicio}`;

export function calcularResumo(
  sessoes: readonly SessaoRepeticao[],
  totalDesejado: number,
): ResumoSessoes {
  const meses: ResumoSessoes['meses'] = {};
  sessoes.forEach(({ data }, index) => {
    // The month comes from the date and not from mes, so a session that was moved is counted where
    // it now stands.
    const mes = (meses[data.slice(0, 7)] ??= { index, dias: {}, total: 0 });
    const dia = getDay(parseISO(data));
    mes.dias[dia] = (mes.dias[dia] ?? 0) + 1;
    mes.total++;
  });
  return { meses, total: sessoes.length, totalDesejado };
}

const maior = (a: string, b: string) => (a > b ? a : b);
const mesesEntre = (de: string, ate: string) =>
  differenceInCalendarMonths(parseISO(`${ate}-01`), parseISO(de));
