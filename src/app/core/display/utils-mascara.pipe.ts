/*
 * Template pipe that hands a value, as text, to FormatarDados together with the key of a mask.
 */
import { inject, Pipe, type PipeTransform } from '@angular/core';
import { FormatarDados } from '../format/formatar-dados';
import type { ChaveMascara } from '../format/masks';

@Pipe({ name: 'utilsMascara' })
export class UtilsMascaraPipe implements PipeTransform {
  private readonly formatarDados = inject(FormatarDados);

  transform(valor: unknown, chave: ChaveMascara): string {
    // Falsy values give an empty text, the number 0 included.
    return valor ? this.formatarDados.formatarInformacao(chave, String(valor)) : '';
  }
}
