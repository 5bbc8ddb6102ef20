import { addDays, addMilliseconds, addMonths, format, getDay, parseISO } from 'date-fns';
import { FrequenciaAgendamento } from '../core/enums/agendamento';
import { horarioToDate, quebrarHorarios, somarDuracao } from '../core/format/durations';
import type { Opcao } from '../core/utils/opcao.model';
import { obterTodasOpcoes } from '../core/utils/opcoes';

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
const HORA_MS = 60 * 60 * 1000;

/** Some months later on the same weekday, always within that month. */
export function somarMeses(data: string, meses: number): string {
  const original = parseISO(data);
  const mes = format(addMonths(parseISO(`${data.slice(0, 7)}-01`), meses), 'yyyy-MM');
  const aproximada = addMonths(original, meses);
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

/** A date on which orders are served. */
export type OpcaoData = Opcao<string, ExtrasData>;

export interface ExtrasData {
  inicio: string;
  termino: string;
  horarios?: Opcao<string>[] | null;
  /** What it is restricted to. */
  categorias?: string[] | null;
  teleEntregas?: string[] | null;
  formasRetirada?: string[] | null;
}

/**
 * The dates for an order. Those that are restricted to what was chosen beat the general ones.
 *
 * @param agora a date whose getters read the establishment's clock (`naZona`)
 */
export function opcoesDataEntrega(
  agora: Date,
  opcoes: OpcaoData[],
  categoria: Opcao | null | undefined,
  formaRetirada: string | null | undefined,
  teleEntrega: string | null | undefined,
): OpcaoData[] {
  const pontuadas = opcoes.map((opcao) => {
    const { categorias, teleEntregas, formasRetirada } = opcao.extras ?? {};
    const criterios = [
      { pontos: 4, lista: categorias, valor: categoria?.valor },
      { pontos: 2, lista: teleEntregas, valor: teleEntrega },
      { pontos: 1, lista: formasRetirada, valor: formaRetirada },
    ].filter(({ lista }) => lista);
    const atendidos = criterios.filter(({ lista, valor }) => lista!.includes(valor as string));
    return {
      opcao,
      serve: atendidos.length === criterios.length,
      pontos: atendidos.reduce((soma, { pontos }) => soma + pontos, 0),
    };
  });
  // What one date matches counts, also when something else rules that date out.
  const melhor = pontuadas.reduce((todos, { pontos }) => todos | pontos, 0);
  const escolhidas = pontuadas
    .filter(({ serve, pontos }) => serve && pontos === melhor)
    .map(({ opcao }) => opcao);

  const hoje = format(agora, DIA);
  const datas = juntarMesmaData(escolhidas)
    .filter(({ valor }) => valor >= hoje)
    .sort((a, b) => Number(a.valor > b.valor) - Number(a.valor < b.valor));
  return comAntecedencia(agora, datas, Number(categoria?.extras?.['horasAntecedencia'] ?? 0));
}

function juntarMesmaData(opcoes: OpcaoData[]): OpcaoData[] {
  const datas = new Map<string, OpcaoData>();
  for (const opcao of opcoes) {
    const anterior = datas.get(opcao.valor);
    datas.set(opcao.valor, anterior ? juntar(anterior, opcao) : opcao);
  }
  return [...datas.values()];
}

function juntar(anterior: OpcaoData, opcao: OpcaoData): OpcaoData {
  const [a, b] = [anterior.extras!, opcao.extras!];
  const horarios = [...(a.horarios ?? []), ...(b.horarios ?? [])];
  return {
    ...opcao,
    extras: {
      ...b,
      inicio: a.inicio < b.inicio ? a.inicio : b.inicio,
      termino: a.termino > b.termino ? a.termino : b.termino,
      ...(b.horarios && {
        horarios: horarios.filter(
          ({ valor }, i) => horarios.findIndex((outro) => outro.valor === valor) === i,
        ),
      }),
    },
  };
}

/** Whole days of notice are days on which orders are served; the hours left over count from now. */
function comAntecedencia(agora: Date, datas: OpcaoData[], horas: number): OpcaoData[] {
  const hoje = format(agora, DIA);
  const limite = addMilliseconds(agora, (horas % 24) * HORA_MS);
  const diasInteiros = Math.floor(horas / 24);
  const passaMeiaNoite = format(limite, DIA) > hoje;
  const restantes = datas.slice(diasInteiros && diasInteiros + Number(passaMeiaNoite));
  const diaLimite = diasInteiros ? restantes[0]?.valor : format(limite, DIA);
  const horaLimite = format(limite, 'HH:mm');

  return restantes.flatMap((opcao) => {
    if (opcao.valor !== diaLimite) return opcao.valor === hoje ? [] : [opcao];
    const todos = opcao.extras?.horarios;
    if (!todos?.length) return [opcao];
    const horarios = todos.filter(({ valor }) => valor >= horaLimite);
    return horarios.length ? [{ ...opcao, extras: { ...opcao.extras!, horarios } }] : [];
  });
}
