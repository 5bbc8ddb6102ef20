/*
 * Checks the rules of choosing among options: turning written values into records of the list,
 * marking and unmarking, and picking which options to show. The cases share a small list with a
 * falsy value and a nested option.
 */
import { describe, expect, it } from 'vitest';
import type { Opcao } from '../../core/utils/opcao.model';
import { obterTodasOpcoes } from '../../core/utils/opcoes';
import {
  algumasVisiveis,
  contarEscolhiveis,
  type OpcoesEscolhidas,
  lerEscolha,
  marcar,
  opcoesMarcadas,
  resolverEscolha,
  todasVisiveis,
} from './escolha.rules';

const A: Opcao = { valor: 'a', label: 'A' };
/**
 * The value 0 proves that lookups do not mistake a falsy value for a missing one.
 */
const B: Opcao = { valor: 0, label: 'B' };
const C1: Opcao = { valor: 'c1', label: 'C1' };
const C: Opcao = { valor: 'c', label: 'C', filhos: [C1] };
const OPCOES = [A, B, C];
const POR_VALOR = new Map(obterTodasOpcoes(OPCOES).map((op) => [op.valor, op]));

const copia = (op: Opcao): Opcao => ({ ...op });

describe('Choice among options', () => {
  // An empty list reads as null, but a list of only unknown values resolves to an empty list. A
  // single value where a list is due keeps the current choice, here [C1].
  it.each<[string, unknown, boolean, OpcoesEscolhidas]>([
    ['a plain value', 'a', true, A],
    ['a plain 0', 0, true, B],
    ['a record like an option', copia(A), true, A],
    ['a child', 'c1', true, C1],
    ['an unknown value', 'x', true, null],
    ['nothing', '', true, null],
    ['plain values, one twice, one unknown', ['c1', 'x', 0, 'c1'], false, [C1, B]],
    ['options and plain values', [copia(A), 0], false, [A, B]],
    ['only unknown values', ['x'], false, []],
    ['an empty list', [], false, null],
    ['no list where a list is due', 'a', false, [C1]],
  ])('finds the options for %s', (_, escrito, somenteUm, esperada) => {
    const atual = somenteUm ? null : [C1];
    const escolha = resolverEscolha(lerEscolha(escrito, somenteUm, atual), POR_VALOR);
    expect(escolha).toEqual(esperada);
    // Equal content is not enough: a copy must be replaced by the very record of the list.
    opcoesMarcadas(escolha).forEach((op) => expect(op).toBe(POR_VALOR.get(op.valor)));
  });

  it('gives the same list back when nothing has to change', () => {
    const escolha = [B, A];
    expect(resolverEscolha(escolha, POR_VALOR)).toBe(escolha);
  });

  it('marks in the order of the clicks', () => {
    const clicar = (escolha: OpcoesEscolhidas, op: Opcao, marcada: boolean) =>
      marcar(escolha, op, marcada, false);
    let escolha = clicar(clicar(null, C1, true), A, true);
    expect(escolha).toEqual([C1, A]);
    // Marking C1 again neither doubles it nor moves it to the end.
    expect(clicar(escolha, C1, true)).toEqual([C1, A]);
    escolha = clicar(escolha, C1, false);
    expect(escolha).toEqual([A]);
    expect(clicar(escolha, A, false)).toBeNull();
    expect(marcar(A, B, true, true)).toBe(B);
    expect(marcar(B, B, false, true)).toBeNull();
  });

  const meses = Array.from({ length: 12 }, (_, i): Opcao => ({ valor: i + 1, label: `${i + 1}` }));
  // For the seventh of twelve with a limit of 5, the window starts at index 6 - 2 = 4 and gives 5
  // to 9. For the last, 11 - 2 = 9 is held down to 12 - 5 = 7, which gives 8 to 12. With two
  // marked, neighbours are ignored: both come first and the list's start fills the rest.
  it.each<[string, number[], number, boolean, number[]]>([
    ['neighbours of the seventh', [7], 5, true, [5, 6, 7, 8, 9]],
    ['neighbours of the first', [1], 5, true, [1, 2, 3, 4, 5]],
    ['neighbours of the last', [12], 5, true, [8, 9, 10, 11, 12]],
    ['the marked one first', [7], 3, false, [7, 1, 2]],
    ['no neighbours of two', [7, 3], 3, true, [7, 3, 1]],
    ['all marked ones, even beyond the limit', [9, 8, 2, 4], 2, false, [9, 8, 2, 4]],
    ['none with a limit of 0', [], 0, false, []],
  ])('shows %s', (_, marcados, maximo, proximas, esperados) => {
    const marcadas = marcados.map((mes) => meses[mes - 1]);
    const visiveis = algumasVisiveis(meses, marcadas, maximo, proximas);
    expect(visiveis.map(({ valor }) => valor)).toEqual(esperados);
  });

  // C1 comes first because the top level lacks it, while A keeps its place and is not repeated.
  // The count is 3 because C only leads to its child.
  it('shows a marked child before the top level, and counts what can be chosen', () => {
    expect(todasVisiveis(OPCOES, [C1, A])).toEqual([C1, A, B, C]);
    expect(contarEscolhiveis(OPCOES)).toBe(3);
  });
});
