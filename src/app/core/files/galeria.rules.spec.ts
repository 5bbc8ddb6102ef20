/*
 * Checks which number each picture of a record gets and, through `camposMudados`, which numbers a
 * write would then touch.
 */
import { expect, it } from 'vitest';
import { camposMudados } from '../data/writes';
import { galeriaDoRegistro } from './galeria.rules';

const [a, b, c, d] = ['a', 'b', 'c', 'd'].map((id) => ({ id, doc: '/x/y', caminho: id }));

it('keeps the pictures of a new record by their positions', () => {
  expect(galeriaDoRegistro([a, b])).toEqual({ 0: a, 1: b });
  expect(galeriaDoRegistro([])).toBeNull();
});

it('writes only the pictures that were added or removed, in their order', () => {
  // "b" keeps number 1, while "c" and "d" draw random higher ones. Whole-number keys are listed in
  // ascending order, so the values can be compared but not the new keys.
  const galeria = galeriaDoRegistro([b, c, d], { imagens: { 0: a, 1: b } })!;
  expect(Object.values(galeria)).toEqual([b, c, d]);
  const mudados = camposMudados([['imagens'], galeria]);
  // The removed "a" is written as undefined; "b" is missing because it did not change.
  expect(mudados.map(([, imagem]) => imagem)).toEqual([undefined, c, d]);
  expect(mudados[0]).toEqual([['imagens', '0'], undefined]);
  expect(galeriaDoRegistro([], { imagens: { 0: a } })).toBeNull();
  // What was not there before is not taken from somebody who is just adding it.
  expect(camposMudados([['imagens'], galeriaDoRegistro([], { imagens: null })])).toEqual([]);
});

// Both calls start from the same empty gallery, so only the random step sets them apart.
it('gives pictures that two people add at the same moment numbers of their own', () => {
  const numero = () => Object.keys(galeriaDoRegistro([a], { imagens: null })!)[0];
  expect(numero()).not.toBe(numero());
});
