/*
 * Checks the pure tree functions on one small tree of nine rows, five of them leaves. The rows are
 * built once and shared between tests; marks, open flags and hidden flags are separate arrays
 * indexed by a row's place. A click runs falta first, to choose between marking and unmarking,
 * then marcarItem.
 */
import { describe, expect, it } from 'vitest';
import {
  abrirGrupos,
  ehGrupo,
  falta,
  foraDoAlcance,
  itensVisiveis,
  type ItemTreeview,
  marcarItem,
  marcarValor,
  montarItens,
  ocultar,
  status,
  StatusTreeview,
  valoresMarcados,
} from './arvore.rules';

const no = (id: string, ...filhos: object[]) => ({ valor: { id }, filhos }) as never;
const ARVORE = [no('A', no('a1'), no('A2', no('a21'), no('a22'))), no('B', no('b1')), no('c')];
const nome = ({ valor }: ItemTreeview) => (valor as { id: string } | null)?.id ?? 'Todas';

/** Each row as its name and state: "A~" is partial, "a1+" marked. */
const mostrar = (itens: ItemTreeview[], marcas: Int32Array) =>
  itens.map((item) => nome(item) + ['', '~', '+'][status(item, marcas)]).join(' ');

describe('Tree with three-state boxes', () => {
  const itens = montarItens(ARVORE, true);
  const item = (id: string) => itens.find((i) => nome(i) === id)!;
  // All counts are zero. Tests can share it because marcarItem works on a copy.
  const nada = marcarValor(itens, null, 'id');

  it('lists each node before its descendants', () => {
    // Dashes give the level and the last digit the leaf count: '--A22' is A2 on level 2 with two
    // leaves, '---a211' is the leaf a21 on level 3.
    expect(itens.map((i) => `${'-'.repeat(i.nivel)}${nome(i)}${i.folhas}`)).toEqual(
      'Todas5 -A3 --a11 --A22 ---a211 ---a221 -B1 --b11 -c1'.split(' '),
    );
    expect(montarItens(ARVORE, false)[0]).toMatchObject({ valor: { id: 'A' }, nivel: 0, pai: -1 });
    expect(montarItens([], true)).toEqual([]);
  });

  it.each<[string, string, string]>([
    ['a1', 'Todas~ A~ a1+ A2 a21 a22 B b1 c', 'a1'],
    ['A2 a1', 'Todas~ A+ a1+ A2+ a21+ a22+ B b1 c', 'a1 a21 a22'],
    ['a21 A', 'Todas~ A+ a1+ A2+ a21+ a22+ B b1 c', 'a1 a21 a22'],
    ['A A', 'Todas A a1 A2 a21 a22 B b1 c', ''],
    ['Todas a21', 'Todas~ A~ a1+ A2~ a21 a22+ B+ b1+ c+', 'a1 a22 b1 c'],
    ['b1 Todas', 'Todas+ A+ a1+ A2+ a21+ a22+ B+ b1+ c+', 'a1 a21 a22 b1 c'],
  ])('clicks on %s', (cliques, esperado, valor) => {
    // Each click decides from the counts the last one left. In 'Todas a21' the first marks all 5
    // leaves; a21 then has 1 of 1, so it is unmarked, and the -1 climbs to A2 (1 of 2), A (2 of 3)
    // and Todas (4 of 5).
    const marcas = cliques
      .split(' ')
      .map(item)
      .reduce((m, alvo) => marcarItem(itens, m, alvo, falta(itens, m, alvo)), nada);
    expect(mostrar(itens, marcas)).toBe(esperado);
    const ids = (valoresMarcados(itens, marcas) as { id: string }[] | null)?.map(({ id }) => id);
    expect(ids?.join(' ') ?? '').toBe(valor);
  });

  it.each<[string, unknown, string]>([
    ['ids', ['a22', 'b1', 'x'], 'Todas~ A~ a1 A2~ a21 a22+ B+ b1+ c'],
    ['copies of the records', [{ id: 'c' }], 'Todas~ A a1 A2 a21 a22 B b1 c+'],
    ['a group, which is no value', [{ id: 'A' }], 'Todas A a1 A2 a21 a22 B b1 c'],
    ['records without the field', [{ nome: 'c' }], 'Todas A a1 A2 a21 a22 B b1 c'],
  ])('marks what %s name', (_, valor, esperado) => {
    // Naming group A first sets its own count to 1, but contarGrupos resets groups to the sum of
    // their leaves, here 0.
    expect(mostrar(itens, marcarValor(itens, valor, 'id'))).toBe(esperado);
  });

  it('finds the rows of options by their valor', () => {
    const opcoes = [
      { valor: 0, label: 'Zero' },
      { valor: null, label: 'Nenhum' },
    ];
    const linhas = montarItens(opcoes, false);
    const marcas = marcarValor(linhas, [0], 'valor');
    expect(valoresMarcados(linhas, marcas)).toEqual([opcoes[0]]);
  });

  it('shows what a filter leaves, with the way to it, found rows first', () => {
    const marcas = marcarValor(itens, ['a1', 'b1'], 'id');
    const abertos = abrirGrupos(new Uint8Array(itens.length), true);
    const ver = (achados: string | null, filtro: StatusTreeview | null) => {
      const linhas = achados?.split(' ').map(item) ?? null;
      const ocultos = ocultar(itens, marcas, linhas, filtro);
      return itensVisiveis(itens, abertos, ocultos, linhas).map(nome).join(' ');
    };
    expect(ver(null, null)).toBe('Todas A a1 A2 a21 a22 B b1 c');
    // A has 1 of 3 leaves marked, so it fits neither filter and shows only as the way to rows that
    // do.
    expect(ver(null, StatusTreeview.Marcado)).toBe('Todas A a1 B b1');
    expect(ver(null, StatusTreeview.Desmarcado)).toBe('Todas A A2 a21 a22 c');
    expect(ver('c a21', null)).toBe('c a21 Todas A A2');
    expect(ver('c b1', StatusTreeview.Marcado)).toBe('b1 Todas B');
  });

  it('marks only what a search shows, and the next click takes just that back', () => {
    // Leaves a1, a21 and c are hidden. The click on A reaches a22 alone, taking A from 1 to 2; the
    // next finds a22 marked and clears it, while a1 stays.
    const ocultos = ocultar(itens, nada, [item('a22'), item('b1')], null);
    const clicar = (m: Int32Array) =>
      marcarItem(itens, m, item('A'), falta(itens, m, item('A'), ocultos), ocultos);
    const antes = marcarValor(itens, ['a1'], 'id');
    const marcadas = clicar(antes);
    expect(mostrar(itens, marcadas)).toBe('Todas~ A~ a1+ A2~ a21 a22+ B b1 c');
    expect(clicar(marcadas)).toEqual(antes);
  });

  it('a group that a search found by its own name stands for all that it holds', () => {
    // A2 was found but its leaves are hidden, so foraDoAlcance gives null and the click takes
    // both. Under Todas the visible b1 keeps the hidden flags in force, so only b1 is marked.
    const ocultos = ocultar(itens, nada, [item('A2'), item('b1')], null);
    const clicar = (m: Int32Array, alvo: ItemTreeview) => {
      const fora = foraDoAlcance(itens, alvo, ocultos);
      return marcarItem(itens, m, alvo, falta(itens, m, alvo, fora), fora);
    };
    const marcadas = clicar(nada, item('A2'));
    expect(mostrar(itens, marcadas)).toBe('Todas~ A~ a1 A2+ a21+ a22+ B b1 c');
    expect(clicar(marcadas, item('A2'))).toEqual(nada);
    expect(mostrar(itens, clicar(nada, item('Todas')))).toBe('Todas~ A a1 A2 a21 a22 B+ b1+ c');
  });

  it('closed groups hide all that they hold', () => {
    const { indice, fim } = item('A');
    // At the closed row 1 the walk jumps to its fim, 6, which is B, so A2's own flag is not even
    // read.
    const abertos = abrirGrupos(new Uint8Array(itens.length).fill(1), false, indice, fim);
    expect(itensVisiveis(itens, abertos, null, null).map(nome)).toEqual(
      'Todas A B b1 c'.split(' '),
    );
    expect(itens.filter(ehGrupo).map(nome)).toEqual('Todas A A2 B'.split(' '));
  });
});
