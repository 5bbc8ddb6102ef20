import { Pipe, type PipeTransform } from '@angular/core';

/** The first words of a text: a person's first name, unless more are asked for. */
@Pipe({ name: 'utilsPalavras' })
export class UtilsPalavrasPipe implements PipeTransform {
  transform(texto: string | null | undefined, quantidade = 1): string | undefined {
    return texto?.split(' ').slice(0, quantidade).join(' ');
  }
}
