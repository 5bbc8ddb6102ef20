/*
 * Pins down the pure functions behind the menu: how an item is turned into what is shown, which
 * top category an address stands for, and how items are cut into rows. The fixtures hold just the
 * fields that the functions read and are cast to the full types.
 */
import { expect, it } from 'vitest';
import type { NoCardapio, NoCategoria, NoItem } from '../cardapio-publicado.model';
import { categoriaDoTopo, emFileiras, verItem } from './itens-cardapio.rules';

const CATEGORIA = { valor: 'c', label: 'Massas', extras: { publica: true } } as NoCategoria;
/**
 * Merges the given extras over a public item in a public category, so that each case names only
 * what it is about.
 */
const ver = (extras: Partial<NoItem['extras']>, revisao = false) => {
  const item = { valor: 'i', label: 'Nhoque', extras: { publico: true, ...extras } } as NoItem;
  return verItem(item, CATEGORIA, revisao);
};
const opcao = (label: string, valor?: number) => ({ valor: label, label, extras: { valor } });

// Zero and a missing stock both give an empty text, which the templates take as nothing to show.
it.each([
  [3, 'Disponível: 3 unidades'],
  [1, 'Disponível: 1 unidade'],
  [0, ''],
  [undefined, ''],
])('tells of a stock of %s: "%s"', (quantidadeEstoque, texto) => {
  expect(ver({ quantidadeEstoque }).estoque).toBe(texto);
});

it('shows what an item comes in, and the lowest of its prices', () => {
  const variacoes = {
    0: { label: 'Massa', opcoes: [opcao('Talharim', 38), opcao('Espaguete', 40)] },
    1: { label: 'Molho', opcoes: [opcao('Pesto')] },
  };
  expect(ver({ variacoes, variacoesCompostas: true, valorInicial: 38 })).toMatchObject({
    variacoes: [
      { label: 'Massa', opcoes: ['Talharim', 'Espaguete'] },
      { label: 'Molho', opcoes: ['Pesto'] },
    ],
    preco: { valor: 38, inicial: true },
  });
  // A plain price is not marked `inicial`; without any price, or during a store's review, `preco`
  // is null.
  expect(ver({ valor: 25 }).preco).toEqual({ valor: 25, inicial: false });
  expect(ver({}).preco).toBeNull();
  expect(ver({ valor: 25 }, true).preco).toBeNull();
});

it('finds the category that an address means, at any depth, else the first', () => {
  const no = (valor: string, filhos?: NoCardapio[]) =>
    ({ valor, label: valor, filhos }) as NoCategoria;
  // `recheadas` lies below `massas`, so it leads to `massas`; the unknown `sumiu` and a missing id
  // both fall back to `pizzas`, the first.
  const categorias = [no('pizzas'), no('massas', [no('recheadas')])];
  const achar = (id?: string) => categoriaDoTopo(categorias, id)?.valor;
  expect([achar('massas'), achar('recheadas'), achar('sumiu'), achar()]).toEqual([
    ...['massas', 'massas'],
    ...['pizzas', 'pizzas'],
  ]);
  expect(categoriaDoTopo([], 'massas')).toBeNull();
});

it('lays the items out in rows', () => {
  const itens = ['a', 'b', 'c'].map((id) => ({ id }));
  // Three items in two columns leave a last row of one, which is not filled up.
  expect(emFileiras(itens, 2).map((fileira) => fileira.itens.map(({ id }) => id))).toEqual([
    ['a', 'b'],
    ['c'],
  ]);
});
