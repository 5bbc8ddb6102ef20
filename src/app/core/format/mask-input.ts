import type { MaskitoOptions } from '@maskito/core';

const significativos = (texto: string): number => texto.replace(/\W/g, '').length;

/**
 * Masks an input while somebody types, with the same function that formats the value elsewhere, and keeps the caret
 * at the character being edited.
 *
 * @param pelaDireita for amounts, whose digits shift in from the right
 */
export function mascaraCampo(
  formatar: (texto: string) => string,
  pelaDireita = false,
): MaskitoOptions {
  return {
    mask: /^.*$/s,
    postprocessors: [
      ({ value, selection }) => {
        const mascarado = formatar(value);
        const posicao = (cursor: number) =>
          pelaDireita
            ? posicaoPelaDireita(mascarado, significativos(value.slice(cursor)))
            : posicaoPelaEsquerda(mascarado, value.slice(0, cursor), formatar);
        return {
          value: mascarado,
          selection: [posicao(selection[0]), posicao(selection[1])],
        };
      },
    ],
  };
}

function posicaoPelaEsquerda(
  texto: string,
  antes: string,
  formatar: (texto: string) => string,
): number {
  const inicio = formatar(antes);
  if (texto.startsWith(inicio)) return inicio.length;
  // What follows can change the pattern of the whole.
  let posicao = 0;
  while (
    posicao < texto.length &&
    significativos(texto.slice(0, posicao)) < significativos(antes)
  ) {
    posicao++;
  }
  return posicao;
}

function posicaoPelaDireita(texto: string, depois: number): number {
  let posicao = texto.length;
  while (posicao > 0 && significativos(texto.slice(posicao)) < depois) {
    posicao--;
  }
  return posicao;
}
