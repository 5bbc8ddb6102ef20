import { Pipe, type PipeTransform } from '@angular/core';
import { formatarValor, type TipoValor } from '../format/numbers';

/** The prefix ("R$ ") stands only before a value that is there, and no line ends between them. */
@Pipe({ name: 'utilsFormatarValor' })
export class UtilsFormatarValorPipe implements PipeTransform {
  transform(valor: unknown, tipo: TipoValor = 'valor', prefixo = ''): string {
    const texto = formatarValor(valor, tipo);
    return texto && prefixo.replace(/ $/, '\u00a0') + texto;
  }
}
