/*
 * Checks the step from options, as forms hold them, to the plain values that get stored, and two
 * helpers that read option trees and extras. Conversion is tested on single values first, then on
 * paths inside a record.
 */
import type { Opcao } from './opcao.model';
import {
  converterOptionsParaValor,
  converterOptionValor,
  obterLabelExtra,
  obterTodasOpcoes,
} from './opcoes';

const opcao = (valor: unknown, filhos?: Opcao[]): Opcao => ({ valor, label: `${valor}`, filhos });

describe('converterOptionValor', () => {
  // Only an empty text, null, undefined and an empty list become null; zero and false are real
  // values. An option gives its `valor` as it is, even undefined. Without a `label`, a record is
  // no option and stays whole.
  it.each([
    ['an option', opcao('a'), 'a'],
    ['an option that holds nothing', { valor: undefined, label: undefined }, undefined],
    ['options and plain values', [opcao('a'), 'b', opcao(false)], ['a', 'b', false]],
    ['an empty list', [], null],
    ['an empty text', '', null],
    ['no value', undefined, null],
    ['zero', 0, 0],
    ['false', false, false],
    ['a record that is no option', { valor: 1 }, { valor: 1 }],
  ])('%s', (_, valor, esperado) => {
    expect(converterOptionValor(valor)).toEqual(esperado);
  });
});

describe('converterOptionsParaValor', () => {
  it('converts the listed paths of a copy', () => {
    const formulario = {
      agendas: [opcao('a1')],
      pgto: { forma: opcao('Pix'), valor: 10 },
      itens: [{ area: opcao('copa') }],
      outra: opcao('fica'),
    };
    // Taken before the conversion, to prove afterwards that the form's own record was left alone.
    const original = structuredClone(formulario);

    expect(
      converterOptionsParaValor(formulario, ['agendas', 'pgto.forma', 'itens.0.area']),
    ).toEqual({
      agendas: ['a1'],
      pgto: { forma: 'Pix', valor: 10 },
      itens: [{ area: 'copa' }],
      outra: opcao('fica'),
    });
    expect(formulario).toEqual(original);
  });

  it('creates a missing path', () => {
    const esperado = { pgto: { formaPagamento: null } };
    expect(converterOptionsParaValor({}, ['pgto.formaPagamento'])).toEqual(esperado);
    // `typeof null` is also 'object', so a null parent is a case of its own: it must be replaced
    // by a record before the path can go on.
    expect(converterOptionsParaValor({ pgto: null }, ['pgto.formaPagamento'])).toEqual(esperado);
  });
});

it('obterTodasOpcoes lists siblings before their children', () => {
  const arvore = [
    opcao('A', [opcao('A1', [opcao('A11')]), opcao('A2')]),
    opcao('B', [opcao('B1')]),
  ];
  // Not strictly level by level: all of A's descendants come before B's, so `A11` stands ahead of
  // `B1`.
  expect(obterTodasOpcoes(arvore).map(({ valor }) => valor)).toEqual([
    'A',
    'B',
    'A1',
    'A2',
    'A11',
    'B1',
  ]);
  expect(obterTodasOpcoes(null)).toEqual([]);
});

it('obterLabelExtra leaves out what is missing or empty', () => {
  const comExtras = {
    ...opcao(1),
    extras: { cidade: 'Natal', bairro: '', quantidade: 0, fone: '1' },
  };
  // The lines follow the order of the names asked for, not that of the extras. Zero is left out
  // like an empty text.
  expect(obterLabelExtra(comExtras, ['fone', 'bairro', 'quantidade', 'uf', 'cidade'])).toBe(
    '1\nNatal',
  );
});
