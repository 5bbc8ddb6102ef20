import { ehRegistro } from '../../core/utils/copiar';
import type { Opcao } from '../../core/utils/opcao.model';
import { isNull, obterTodasOpcoes } from '../../core/utils/opcoes';

/** What a choice control holds: one option, or in multiple choice the options in the order in which they were marked. */
export type OpcoesEscolhidas = Opcao | Opcao[] | null;

/** What the form wrote, as options; plain values have no label until they are looked up among the options. */
export function lerEscolha(
  escrito: unknown,
  somenteUm: boolean,
  atual: OpcoesEscolhidas,
): OpcoesEscolhidas {
  if (isNull(escrito)) return null;
  if (somenteUm) return comoOpcao(escrito);
  if (!Array.isArray(escrito)) return atual;
  return escrito.length ? escrito.map(comoOpcao) : null;
}

const comoOpcao = (valor: unknown) =>
  (ehRegistro(valor) && 'valor' in valor ? valor : { valor }) as Pick<Opcao, 'valor'> as Opcao;

/** The very records of the options list for what is chosen. Returns the same `escolha` when it holds them already. */
export function resolverEscolha(
  escolha: OpcoesEscolhidas,
  opcoes: ReadonlyMap<unknown, Opcao>,
): OpcoesEscolhidas {
  if (escolha === null) return null;
  if (!Array.isArray(escolha)) return opcoes.get(escolha.valor) ?? null;
  const achadas = new Set(escolha.map(({ valor }) => opcoes.get(valor)).filter((op) => !!op));
  const resolvida = [...achadas];
  return resolvida.length === escolha.length && resolvida.every((op, i) => op === escolha[i])
    ? escolha
    : resolvida;
}

export function marcar(
  escolha: OpcoesEscolhidas,
  opcao: Opcao,
  marcada: boolean,
  somenteUm: boolean,
): OpcoesEscolhidas {
  if (somenteUm) return marcada ? opcao : null;
  const atuais = opcoesMarcadas(escolha);
  const jaMarcada = atuais.some(({ valor }) => valor === opcao.valor);
  if (marcada) return jaMarcada ? atuais : [...atuais, opcao];
  const restantes = atuais.filter(({ valor }) => valor !== opcao.valor);
  return restantes.length ? restantes : null;
}

export const opcoesMarcadas = (escolha: OpcoesEscolhidas): Opcao[] =>
  Array.isArray(escolha) ? escolha : escolha ? [escolha] : [];

/** The options to show: marked ones from deeper levels first, then the whole top level. */
export function todasVisiveis(opcoes: Opcao[], marcadas: Opcao[]): Opcao[] {
  const valores = new Set(opcoes.map(({ valor }) => valor));
  return [...marcadas.filter(({ valor }) => !valores.has(valor)), ...opcoes];
}

/**
 * A few of the options, but all marked ones.
 *
 * @param proximas show the neighbours of the one marked option instead of the first ones of the list
 */
export function algumasVisiveis(
  opcoes: Opcao[],
  marcadas: Opcao[],
  maximo: number,
  proximas: boolean,
): Opcao[] {
  const limite = Math.max(maximo, marcadas.length);
  if (proximas && marcadas.length === 1) {
    const posicao = opcoes.findIndex(({ valor }) => valor === marcadas[0].valor);
    const inicio = Math.min(posicao - Math.floor(maximo / 2), opcoes.length - limite);
    return opcoes.slice(Math.max(inicio, 0)).slice(0, limite);
  }
  const porValor = new Map<unknown, Opcao>();
  for (const opcao of [...marcadas, ...opcoes]) {
    if (porValor.size === limite) break;
    if (!porValor.has(opcao.valor)) porValor.set(opcao.valor, opcao);
  }
  return [...porValor.values()];
}

/** How many options can be chosen at all: those with children only lead to them. */
export const contarEscolhiveis = (opcoes: Opcao[]): number =>
  obterTodasOpcoes(opcoes).filter(({ filhos }) => !filhos).length;
