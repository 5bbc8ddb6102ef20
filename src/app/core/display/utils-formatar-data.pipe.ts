import { inject, Pipe, type PipeTransform } from '@angular/core';
import type { Idade } from '../format/dates';
import { FormatarDados } from '../format/formatar-dados';

/** A date by a pattern, or "distancia" from now, "idade" in its largest unit, "idadeCompleta". */
@Pipe({ name: 'utilsFormatarData' })
export class UtilsFormatarDataPipe implements PipeTransform {
  private readonly formatarDados = inject(FormatarDados);

  transform(valor: unknown, padrao?: string | null): string {
    const data = ehDiaMesAno(valor) ? `${valor.ano}-${valor.mes}-${valor.dia}` : valor;
    switch (padrao) {
      case 'distancia':
        return this.formatarDados.formatarDistanciaData(data);
      case 'idade':
        return partesIdade(this.formatarDados.calcularIdade(data))[0] ?? '';
      case 'idadeCompleta':
        return partesIdade(this.formatarDados.calcularIdade(data)).join(' ');
      default:
        return this.formatarDados.formatarData(data, padrao || undefined).replace(/-feira$/i, '');
    }
  }
}

type DiaMesAno = Record<'dia' | 'mes' | 'ano', string | number>;

function ehDiaMesAno(valor: unknown): valor is DiaMesAno {
  const { dia, mes, ano } = (valor ?? {}) as Partial<DiaMesAno>;
  return !!dia && !!mes && !!ano;
}

const partesIdade = ({ anos, meses, dias }: Idade): string[] =>
  [
    { numero: anos, um: 'ano', varios: 'anos' },
    { numero: meses, um: 'mes', varios: 'meses' },
    { numero: dias, um: 'dia', varios: 'dias' },
  ]
    .filter(({ numero }) => numero)
    .map(({ numero, um, varios }) => `${numero} ${numero === 1 ? um : varios}`);
