import { arredondarReais, centavos, somarReais } from '../core/format/money';
import { isNull } from '../core/utils/opcoes';
import type { CategoriaCardapio, ItemCardapio, Variacao, Variacoes } from './cardapio.model';
import { temVariacoes, variacoesEfetivas } from './cardapio.rules';
import type {
  Cardapio,
  ExtrasItem,
  NoCategoria,
  NoItem,
  NoSabor,
  OpcaoVariacao,
  OpcoesVariacao,
} from './cardapio-publicado.model';

/**
 * What gives an item of the menu its price: the item itself, its sizes, or its flavours. The item's form and whoever
 * publishes the menu ask here. What somebody has chosen of an item is counted in `precos.rules.ts`.
 */

type Categorias = readonly Pick<CategoriaCardapio, 'id' | 'idCategoriaPai' | 'variacoes'>[];

/** Sizes that an item has from its category, and that cost nothing, leave the price to the item. */
export function temPrecoProprio(
  { variacoes, categoria }: Pick<ItemCardapio, 'variacoes' | 'categoria'>,
  categorias: Categorias,
): boolean {
  if (temVariacoes(variacoes)) return false;
  const herdadas = variacoesEfetivas(null, categoria, categorias) ?? [];
  const listas = Array.isArray(herdadas)
    ? [herdadas]
    : Object.values(herdadas).map((grupo) => grupo.variacoes ?? []);
  return !listas.flat().some((variacao) => emUso(variacao) && (variacao.valor ?? 0) > 0);
}

type Precos = Pick<ExtrasItem, 'valor' | 'valorInicial' | 'variacoes' | 'variacoesCompostas'>;
type Sabores = Pick<ExtrasItem, 'sabores' | 'saboresObrigatorios'>;

/**
 * The prices of an item as they are published; null when none of its sizes is in use.
 *
 * @param oferecidos the flavours of its category
 * @param desconto in percent
 */
export function precosPublicados(
  item: Pick<ItemCardapio, 'categoria' | 'variacoes' | 'valor'> & Sabores,
  categorias: Categorias,
  oferecidos: readonly NoSabor[],
  desconto = 0,
): Precos | null {
  const proprio = temPrecoProprio(item, categorias);
  const pagamSabores = !!item.sabores && oferecidos.some(custa);
  const comDesconto = (valor: number | null | undefined) =>
    isNull(valor) ? undefined : arredondarReais((centavos(valor) * (100 - desconto)) / 10_000);
  const publicar = (variacoes: readonly Variacao[]): OpcaoVariacao[] =>
    variacoes.filter(emUso).map(({ nome, valor }) => ({
      valor: nome,
      label: nome,
      // The item's own price holds in every size.
      extras: proprio || isNull(valor) ? {} : { valor: comDesconto(valor) },
    }));

  const conjunto = variacoesEfetivas(item.variacoes, item.categoria, categorias);
  const variacoes = conjunto && publicarVariacoes(conjunto, publicar, pagamSabores);
  if (conjunto && !variacoes) return null;
  const precos: Precos = {
    valor: proprio ? comDesconto(item.valor) : undefined,
    variacoes: variacoes ?? undefined,
    variacoesCompostas: variacoes && !Array.isArray(variacoes) ? true : undefined,
  };
  const { sabores, saboresObrigatorios } = item;
  const faixa = faixaPrecos({ ...precos, sabores, saboresObrigatorios }, oferecidos);
  return { ...precos, valorInicial: faixa?.varia ? faixa.menor : undefined };
}

/** Null when nothing of it can be chosen. */
function publicarVariacoes(
  conjunto: Variacoes,
  publicar: (variacoes: readonly Variacao[]) => OpcaoVariacao[],
  pagamSabores: boolean,
): OpcoesVariacao | null {
  if (Array.isArray(conjunto)) {
    const opcoes = publicar(conjunto);
    const comPreco = opcoes.filter(({ extras }) => !isNull(extras?.valor));
    // Where sizes have prices, one without is not on offer, unless the flavours are what people pay.
    const oferecidas = pagamSabores || !comPreco.length ? opcoes : comPreco;
    return oferecidas.length ? oferecidas : null;
  }
  const grupos = Object.values(conjunto)
    .map(({ label, variacoes }) => ({ label, opcoes: publicar(variacoes ?? []) }))
    .filter(({ opcoes }) => opcoes.length);
  return grupos.length ? Object.fromEntries(grupos.entries()) : null;
}

/**
 * The least that an item costs with the flavours that it needs, and whether others pay more; null while nothing gives it
 * a price.
 */
export function faixaPrecos(
  { valor, variacoes, sabores = 0, saboresObrigatorios = 1 }: Precos & Sabores,
  oferecidos: readonly NoSabor[] = [],
): { menor: number; varia: boolean } | null {
  // One of each list is paid; the item's own price is a list of one.
  const listas = [
    [valor],
    ...gruposVariacoes(variacoes).map((opcoes) => opcoes.map(({ extras }) => extras?.valor)),
  ];
  const extremo = (de: typeof Math.min) =>
    somarReais(listas.map((lista) => de(...lista.map((um) => um ?? 0))));
  const [menor, maior] = [extremo(Math.min), extremo(Math.max)];

  const vezes = Math.min(saboresObrigatorios, sabores);
  const custos = vezes
    ? oferecidos.map(({ extras }) => (extras?.valor ?? 0) * (extras?.somarOcorrencias ? vezes : 1))
    : [];
  const [menorSabor, maiorSabor] = custos.length
    ? [Math.min(...custos), Math.max(...custos)]
    : [0, 0];

  const varia = menor < maior || menorSabor < maiorSabor;
  if (listas.some((lista) => lista.every((um) => !isNull(um)))) {
    return { menor: somarReais([menor, menorSabor]), varia };
  }
  // Somebody may choose only what has no price: that can't be ordered, so the least is another choice.
  const pagos = [
    ...listas.flat().flatMap((um) => (isNull(um) ? [] : somarReais([um, menorSabor]))),
    ...custos.filter((custo) => custo > 0),
  ];
  return pagos.length ? { menor: Math.min(...pagos), varia } : null;
}

/** Ids of the items that can't be ordered until they have a price. */
export const itensSemPreco = (cardapio: Cardapio): string[] =>
  [...cardapio.values()].flatMap(({ valor, extras }) => {
    if (extras.tipo !== 'item') return [];
    const categoria = cardapio.get(extras.categoria) as NoCategoria | undefined;
    return faixaPrecos(extras, categoria?.extras.sabores) ? [] : valor;
  });

/** What the menu shows as the price; `inicial` while there are higher ones. */
export function precoNoCardapio(
  { extras }: NoItem,
  categoria: NoCategoria | null,
): { valor: number | null; inicial: boolean } {
  if (extras.valorInicial !== undefined) return { valor: extras.valorInicial, inicial: true };
  return { valor: faixaPrecos(extras, categoria?.extras.sabores)?.menor ?? null, inicial: false };
}

/** The options of a simple set, or those of each group. */
const gruposVariacoes = (opcoes: OpcoesVariacao | null | undefined): OpcaoVariacao[][] =>
  Array.isArray(opcoes) ? [opcoes] : Object.values(opcoes ?? {}).map((grupo) => grupo.opcoes);

export const custa = ({ extras }: NoSabor): boolean => (extras?.valor ?? 0) > 0;

const emUso = ({ ativa }: Variacao): boolean => ativa ?? true;
