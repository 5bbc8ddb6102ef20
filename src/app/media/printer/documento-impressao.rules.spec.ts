/*
 * Checks how text is simplified and how a document becomes printer lines on narrow and wide paper.
 * A helper shortens each composed line to a small string, so the tables can hold whole results
 * side by side.
 */
import { describe, expect, it } from 'vitest';
import type { DocumentoImpressao, ItemImpressao } from './documento-impressao.model';
import { comporImpressao, removerCaracteresEspeciais } from './documento-impressao.rules';

/** One short text a line: "^" centred, then the font's first letter. */
const resumir = (documento: DocumentoImpressao, papel: number | null) =>
  comporImpressao(documento, papel).map((linha) =>
    linha.tipo === 'texto'
      ? `${linha.alinhamento === 'centro' ? '^' : ''}${linha.fonte[0]} ${linha.texto}`
      : linha.tipo,
  );

describe('Printed documents', () => {
  // Only listed letters change: "ç" becomes "c", while "è", "ü" and "º" stay. Tabs and repeated
  // blanks shrink to one blank, line breaks survive, and a number stays a number.
  it.each([
    ['Praça do Índio, AÇÃO', 'Praca do Indio, ACAO'],
    ['  um\t\t dois  ', 'um dois'],
    ['Nº 1 – Müller à moda, è', 'Nº 1 – Müller a moda, è'],
    ['uma\nduas', 'uma\nduas'],
    [12, 12],
    [null, null],
  ])('prints %j as %j', (texto, esperado) => {
    expect(removerCaracteresEspeciais(texto)).toBe(esperado);
  });

  // The two lists are for 58 and 80 mm. A blank value is still a value: alone it gives an empty
  // line, and after a label it leaves "Obs:". An empty text, a missing value and the number 0
  // print nothing, label included.
  it.each<[ItemImpressao, string[], string[]]>([
    [{ tipo: 'titulo', valor: 'Açaí' }, ['^m Acai'], ['^g Acai']],
    [{ tipo: 'cabecalho', valor: 'Rua Um' }, ['^p Rua Um'], ['^m Rua Um']],
    [{ tipo: 'info', label: 'Obs', valor: 'sem sal' }, ['p Obs: sem sal'], ['m Obs: sem sal']],
    [{ tipo: 'info', label: 'Obs', valor: ' ' }, ['p Obs:'], ['m Obs:']],
    [{ tipo: 'info', valor: 7 }, ['p 7'], ['m 7']],
    [{ tipo: 'info', valor: ' ' }, ['vazia'], ['vazia']],
    [{ tipo: 'info', label: 'Obs', valor: '' }, [], []],
    [{ tipo: 'info', label: 'Obs' }, [], []],
    [{ tipo: 'info', label: 'Qtd', valor: 0 }, [], []],
    [{ tipo: 'linha', valor: 'x' }, ['separador'], ['separador']],
    [{ tipo: 'imagem', valor: 'data:' }, ['imagem'], ['imagem']],
    [{ tipo: 'outro' as 'info', valor: 'x' }, [], []],
  ])('%j takes the fonts of its paper', (item, em58, em80) => {
    expect(resumir([[item]], 58)).toEqual(em58);
    // An unknown width is treated as the narrow paper.
    expect(resumir([[item]], null)).toEqual(em58);
    expect(resumir([[item]], 80)).toEqual(em80);
  });

  it('leaves a blank line between sections, none after the last', () => {
    const secao = (valor: string): ItemImpressao[] => [{ tipo: 'info', valor }];
    expect(resumir([secao('a'), secao('b'), secao('c')], 58)).toEqual([
      ...['p a', 'vazia', 'p b', 'vazia', 'p c'],
    ]);
  });
});
