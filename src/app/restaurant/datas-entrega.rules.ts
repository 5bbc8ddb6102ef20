import { addMilliseconds } from 'date-fns/addMilliseconds';
import { format } from 'date-fns/format';
import { FormaRetirada } from '../core/enums/pedido';
import { compararPor } from '../core/utils/comparar';
import type { Opcao } from '../core/utils/opcao.model';
import type { ConfigPedidos } from './config-pedidos.model';

const DIA = 'yyyy-MM-dd';
const HORA_MS = 60 * 60 * 1000;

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
  /** Offered beyond the number of dates that everybody gets. */
  quantidadeOpcoes?: number | null;
}

/** The dates on which everything in an order can be served. */
export interface DatasPedido {
  opcoes: OpcaoData[];
  /** From when on each category is served, while that differs. */
  mensagem: string;
  /** How many orders would serve each as early as possible. */
  qtd: number;
}

/** Whether no order is taken at this moment. Without any date the establishment takes them always. */
export function foraDoHorario(agora: Date, opcoes: OpcaoData[]): boolean {
  const hoje = format(agora, DIA);
  const hora = format(agora, 'HH:mm');
  return (
    opcoes.length > 0 &&
    !opcoes.some(
      ({ valor, extras }) => valor === hoje && extras!.inicio <= hora && hora <= extras!.termino,
    )
  );
}

/** Where a day and a time are agreed on. */
export const comData = (
  forma: string | null | undefined,
  config: Pick<ConfigPedidos, 'quantidadeOpcoesProximosDias'> | null | undefined,
): boolean =>
  !!config?.quantidadeOpcoesProximosDias &&
  (forma === FormaRetirada.TeleEntrega || forma === FormaRetirada.Local);

/** The next dates, and the later ones that are offered in any case. */
export const proximasDatas = (
  opcoes: OpcaoData[],
  quantidade: number | null | undefined,
): OpcaoData[] =>
  opcoes.filter(({ extras }, i) => i < (quantidade ?? Infinity) || extras?.quantidadeOpcoes);

/** Each category of the menu may have days and hours of its own: what they have in common is offered. */
export function datasDoPedido(
  agora: Date,
  publicadas: OpcaoData[],
  categorias: Opcao<string>[],
  formaRetirada: string | null | undefined,
  teleEntrega: string | null | undefined,
): DatasPedido {
  const datas = categorias.map((categoria) => ({
    categoria: categoria.labelCompleto || categoria.label,
    opcoes: opcoesDataEntrega(agora, publicadas, categoria, formaRetirada, teleEntrega),
  }));
  const [primeira, ...outras] = datas;
  const opcoes = (primeira?.opcoes ?? []).flatMap((opcao) =>
    outras.reduce<OpcaoData[]>(
      ([comum], outra) => {
        const dela = outra.opcoes.find(({ valor }) => valor === opcao.valor);
        return comum && dela ? emComum(comum, dela) : [];
      },
      [opcao],
    ),
  );

  const inicios = datas.flatMap(({ categoria, opcoes: [opcao] }) => {
    if (!opcao) return [];
    const horario = opcao.extras?.horarios?.[0]?.valor ?? '';
    return { categoria, data: opcao.valor, label: opcao.label, horario };
  });
  const qtd = new Set(inicios.map(({ label, horario }) => `${label} ${horario}`)).size;
  const linhas = inicios
    .sort(compararPor('data', 'horario', 'categoria'))
    .map(
      ({ categoria, label, horario }) =>
        `- ${categoria}: a partir de ${label}${horario ? ` às ${horario}` : ''}`,
    );
  return {
    opcoes: opcoes.sort(compararPor('valor')),
    mensagem: qtd > 1 ? [...new Set(linhas)].join('\n') : '',
    qtd,
  };
}

/** Nothing when one is served while the other isn't. */
function emComum(a: OpcaoData, b: OpcaoData): OpcaoData[] {
  const [de, da] = [a.extras?.horarios, b.extras?.horarios];
  if (!de?.length || !da?.length) return [de?.length ? a : { ...a, extras: b.extras }];
  const horarios = de.filter(({ valor }) => da.some((outro) => outro.valor === valor));
  return horarios.length ? [{ ...a, extras: { ...a.extras!, horarios } }] : [];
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
    .sort(compararPor('valor'));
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
