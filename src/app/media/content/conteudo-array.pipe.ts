import { Pipe, type PipeTransform } from '@angular/core';
import type { BlocoConteudo, Conteudo } from '../../core/content/bloco-conteudo.model';

/** The blocks in their order. */
@Pipe({ name: 'conteudoArray' })
export class ConteudoArrayPipe implements PipeTransform {
  transform(conteudo: Conteudo | null | undefined): BlocoConteudo[] {
    return Object.values(conteudo ?? {}).sort((a, b) => a.index - b.index);
  }
}
