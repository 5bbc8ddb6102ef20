import { iguais } from '../../core/utils/diff-objetos';
import type { Opcao } from '../../core/utils/opcao.model';
import { isNull } from '../../core/utils/opcoes';
import type {
  CategoriaCardapio,
  Ingrediente,
  ItemCardapio,
  LinhaIngrediente,
  Variacao,
  Variacoes,
} from '../../restaurant/cardapio.model';
import {
  hierarquia,
  linhaCompleta,
  opcaoIngrediente,
  type OpcaoIngrediente,
  temVariacoes,
} from '../../restaurant/cardapio.rules';
import { temPrecoProprio } from '../../restaurant/precos-cardapio.rules';

const MAXIMO_NOMES = 10;

const variacaoCompleta = ({ nome, valor, ativa }: Variacao): Variacao => ({
  nome,
  valor: valor ?? null,
  ativa: ativa !== false,
});

/** A set as the editor saves it: every field there, groups numbered from 0. */
export function variacoesCompletas(variacoes: Variacoes | null | undefined): Variacoes | null {
  if (!temVariacoes(variacoes)) return null;
  if (Array.isArray(variacoes)) return variacoes.map(variacaoCompleta);
  const grupos = Object.entries(variacoes)
    .sort(([a], [b]) => Number(a) - Number(b))
    .map(([, { label, variacoes }]) => ({
      label,
      variacoes: (variacoes ?? []).map(variacaoCompleta),
    }));
  return Object.fromEntries(grupos.entries());
}

/** Orders know a variation, and a group, by its name: of two alike everybody would pay the first. */
export function nomeRepetido(variacoes: Variacoes | null): string | null {
  const grupos = Array.isArray(variacoes)
    ? [{ label: '', variacoes }]
    : Object.values(variacoes ?? {});
  const listas = [
    grupos.map(({ label }) => label),
    ...grupos.map((grupo) =>
      grupo.variacoes.filter(({ ativa }) => ativa !== false).map(({ nome }) => nome),
    ),
  ];
  return (
    listas.flatMap((nomes) => nomes.filter((nome, i) => nomes.indexOf(nome) !== i)).at(0) ?? null
  );
}

/** What a record keeps of an edited set: nothing when it says the same as the one that it inherits. */
export function variacoesProprias(
  editadas: Variacoes | null,
  herdadas: Variacoes | null | undefined,
): Variacoes | null {
  const proprias = variacoesCompletas(editadas);
  return iguais(proprias, variacoesCompletas(herdadas)) ? null : proprias;
}

/** A row that says the same as its ingredient is stored as the id alone, and follows the ingredient from then on. */
export function linhaGravada(
  linha: LinhaIngrediente,
  opcao: OpcaoIngrediente | undefined,
): LinhaIngrediente {
  const { id } = linha;
  const propria = linhaCompleta(linha, opcao);
  return iguais(propria, linhaCompleta({ id }, opcao)) ? { id } : propria;
}

/**
 * The ingredients of a category, and those that a record has already: it keeps them when its category is divided, or when
 * it moves to another one.
 */
export const opcoesIngrediente = (
  todos: readonly Ingrediente[],
  categoria: string | null,
  usados: readonly Pick<LinhaIngrediente, 'id'>[],
): OpcaoIngrediente[] =>
  todos
    .filter(
      ({ id, categorias }) =>
        (categoria && categorias?.includes(categoria)) || usados.some((usado) => usado.id === id),
    )
    .flatMap((um) => opcaoIngrediente(um) ?? []);

/** Where a category can be put: not below itself. */
export function categoriasPai(
  opcoes: readonly Opcao<string>[],
  categoria: string | null | undefined,
  categorias: readonly Pick<CategoriaCardapio, 'id' | 'idCategoriaPai'>[],
): Opcao<string>[] {
  return opcoes.filter(
    ({ valor }) => !categoria || !hierarquia(valor, categorias).some(({ id }) => id === categoria),
  );
}

/**
 * Told before a category is saved whose sizes give their price to other items than before; null when it is nobody's. What
 * has flavours may have its price from these.
 */
export function perguntaPrecos(
  itens: readonly ItemCardapio[],
  categorias: readonly CategoriaCardapio[],
  mudada: Pick<CategoriaCardapio, 'id' | 'idCategoriaPai' | 'variacoes'>,
): string | null {
  const depois = categorias.map((uma) => (uma.id === mudada.id ? { ...uma, ...mudada } : uma));
  const mudam = itens.filter(
    (item) =>
      item.ativo !== false && temPrecoProprio(item, categorias) !== temPrecoProprio(item, depois),
  );
  const semPreco = mudam.filter(
    (item) => !item.sabores && isNull(item.valor) && temPrecoProprio(item, depois),
  );
  const outroPreco = mudam.filter((item) => item.valor && !temPrecoProprio(item, depois));
  const avisos = [
    semPreco.length &&
      `Sem os valores das variações estes ítens ficam sem preço, e não podem ser pedidos até que cada um tenha o seu: ${nomesItens(semPreco)}.`,
    outroPreco.length &&
      `O preço próprio destes ítens deixa de valer, eles passam a custar somente o valor das variações: ${nomesItens(outroPreco)}.`,
  ].filter(Boolean);
  return avisos.length ? [...avisos, 'Salvar mesmo assim?'].join(' ') : null;
}

function nomesItens(itens: readonly ItemCardapio[]): string {
  const outros = itens.length - MAXIMO_NOMES;
  const nomes = itens.slice(0, MAXIMO_NOMES).map(({ nome }) => nome);
  return nomes.join(', ') + (outros > 0 ? ` e mais ${outros}` : '');
}

/** How many flavours must be chosen: at least one, at most as many as may be. */
export function saboresObrigatorios(
  sabores: number | null | undefined,
  obrigatorios: number | null | undefined,
): { saboresObrigatorios?: number } {
  return sabores ? { saboresObrigatorios: Math.max(1, Math.min(obrigatorios ?? 0, sabores)) } : {};
}
