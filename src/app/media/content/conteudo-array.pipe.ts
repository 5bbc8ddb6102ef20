/*
 * Turns a content object into an array sorted by the index of its blocks, whatever their keys;
 * null and undefined give an empty array.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import type { BlocoConteudo, Conteudo } from '../../core/content/bloco-conteudo.model';

export const listarBlocos = (conteudo: Conteudo | null | undefined): BlocoConteudo[] =>
  Object.values(conteudo ?? {}).sort((a, b) => a.index - b.index);

/** The blocks in their order. */
@Pipe({ name: 'conteudoArray' })
export class ConteudoArrayPipe implements PipeTransform {
  readonly transform = listarBlocos;
}
