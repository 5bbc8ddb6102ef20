import { compararPor } from '../core/utils/comparar';
import type { Opcao } from '../core/utils/opcao.model';
import type { Imagem } from '../core/files/imagem.model';
import type { CategoriaCardapio, Ingrediente, LinhaIngrediente, Variacoes } from './cardapio.model';
import type { Cardapio, NoCardapio } from './cardapio-publicado.model';

type Id = string | null | undefined;
type Categoria = Pick<CategoriaCardapio, 'id' | 'idCategoriaPai'>;

export function temVariacoes(variacoes: Variacoes | null | undefined): variacoes is Variacoes {
  return !!variacoes && Object.keys(variacoes).length > 0;
}

/** The category and those above it, the nearest first. Two may have been put below each other. */
export function hierarquia<C extends Categoria>(id: Id, categorias: readonly C[]): C[] {
  const acima: C[] = [];
  let atual = categorias.find((categoria) => categoria.id === id);
  while (atual && !acima.includes(atual)) {
    acima.push(atual);
    const pai: Id = atual.idCategoriaPai;
    atual = categorias.find((categoria) => categoria.id === pai);
  }
  return acima;
}

/** Own variations replace the inherited ones whole; those come from the nearest category that has some. */
export function variacoesEfetivas(
  proprias: Variacoes | null | undefined,
  categoria: Id,
  categorias: readonly (Categoria & Pick<CategoriaCardapio, 'variacoes'>)[],
): Variacoes | null {
  const conjuntos = [proprias, ...hierarquia(categoria, categorias).map((uma) => uma.variacoes)];
  return conjuntos.find(temVariacoes) ?? null;
}

/** Every category as a choice, with the names of those above it. */
export function opcoesComNomeCompleto(categorias: readonly CategoriaCardapio[]): Opcao<string>[] {
  return categorias
    .map(({ id }) => {
      const nomes = hierarquia(id, categorias).map(({ nome }) => nome);
      const label = nomes.reverse().join(' - ');
      return { valor: id, label, labelCompleto: label, filhos: null };
    })
    .sort(compararPor('label'));
}

interface ComFoto {
  id: string;
  nome: string;
  foto?: Imagem | null;
}

export const opcaoComFoto = (registro: ComFoto | null): Opcao<string> | null =>
  registro && { valor: registro.id, label: registro.nome, avatar: registro.foto ?? null };

export type OpcaoIngrediente = Opcao<string, Omit<LinhaIngrediente, 'id'>>;

export const opcaoIngrediente = (registro: Ingrediente | null): OpcaoIngrediente | null =>
  registro && {
    valor: registro.id,
    label: registro.nome,
    extras: { min: registro.qtdMinima, max: registro.qtdMaxima, valor: registro.valor },
  };

const CAMPOS = ['min', 'max', 'valor'] as const;

/** A row with its numbers: its own where it has them, else those of the ingredient. */
export function linhaCompleta(
  linha: LinhaIngrediente,
  opcao: OpcaoIngrediente | undefined,
): Required<LinhaIngrediente> {
  const valores = CAMPOS.map((campo) => [
    campo,
    // Null is a value of its own.
    (campo in linha ? linha[campo] : opcao?.extras?.[campo]) ?? null,
  ]);
  return { id: linha.id, ...Object.fromEntries(valores) };
}

/** Only what is wanted of the published menu; a category in which nothing is left goes too. */
export function filtrarCardapio(
  nos: readonly NoCardapio[],
  manter: (no: NoCardapio) => boolean = () => true,
): NoCardapio[] {
  return nos.filter(manter).flatMap((no) => {
    if (no.extras.tipo === 'item') return [no];
    const filhos = filtrarCardapio(no.filhos ?? [], manter);
    return filhos.length ? [{ ...no, filhos } as NoCardapio] : [];
  });
}

/** What customers see. */
export const somentePublicos = (nos: readonly NoCardapio[]): NoCardapio[] =>
  filtrarCardapio(nos, ({ extras }) =>
    extras.tipo === 'item' ? extras.publico === true : extras.publica === true,
  );

/** Every category and item of the published menu. */
export function porId(nos: readonly NoCardapio[]): Cardapio {
  const todos = new Map<string, NoCardapio>();
  const juntar = (no: NoCardapio) => {
    todos.set(no.valor, no);
    no.filhos?.forEach(juntar);
  };
  nos.forEach(juntar);
  return todos;
}
