/*
 * Formats a date by a pattern or as an age or distance, remembering the last input and its text.
 * Being impure, the pipe is called at each check of its view, so it compares its input first and
 * formats only after a change. For distances a shared timer signal is part of that input, and
 * reading it also makes the view refresh on each tick.
 */
import { inject, InjectionToken, Pipe, type PipeTransform } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { interval } from 'rxjs';
import type { Idade } from '../format/dates';
import { FormatarDados } from '../format/formatar-dados';

/** How long "há menos de 5 segundos" may stand. */
const INTERVALO = 15_000;
/**
 * One interval serves all pipes of the app; its signal is undefined until the first tick, then
 * counts from 0.
 */
const TEMPO_PASSOU = new InjectionToken('tempo passou', {
  providedIn: 'root',
  factory: () => toSignal(interval(INTERVALO)),
});

/**
 * A date by a pattern, or "distancia" from now, "idade" in its largest unit, "idadeCompleta". A distance grows while the
 * page stays open; all else is worked out once, as by a pure pipe.
 */
@Pipe({ name: 'utilsFormatarData', pure: false })
export class UtilsFormatarDataPipe implements PipeTransform {
  private readonly formatarDados = inject(FormatarDados);
  private readonly tempoPassou = inject(TEMPO_PASSOU);
  private entrada: unknown[] = [];
  private texto = '';

  transform(valor: unknown, padrao?: string | null): string {
    // The signal is read for distances only; otherwise the entry is false and the view does not
    // depend on the timer.
    const entrada = [valor, padrao, padrao === 'distancia' && this.tempoPassou()];
    // Compared by identity, so an object changed in place keeps its old text. The first call
    // always differs from the empty list, as the pattern or the third entry is not undefined.
    if (entrada.some((um, i) => um !== this.entrada[i])) {
      this.entrada = entrada;
      this.texto = this.formatar(valor, padrao);
    }
    return this.texto;
  }

  private formatar(valor: unknown, padrao?: string | null): string {
    // Parts are joined without padding: day 5, month 3, 2024 gives "2024-3-5".
    const data = ehDiaMesAno(valor) ? `${valor.ano}-${valor.mes}-${valor.dia}` : valor;
    switch (padrao) {
      case 'distancia':
        return this.formatarDados.formatarDistanciaData(data);
      case 'idade':
        // The largest unit that is not zero, or an empty text when there is none.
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

/**
 * From largest to smallest, without zeros: 3, 2 and 0 give "3 anos" and "2 meses".
 */
const partesIdade = ({ anos, meses, dias }: Idade): string[] =>
  [
    { numero: anos, um: 'ano', varios: 'anos' },
    { numero: meses, um: 'mes', varios: 'meses' },
    { numero: dias, um: 'dia', varios: 'dias' },
  ]
    .filter(({ numero }) => numero)
    .map(({ numero, um, varios }) => `${numero} ${numero === 1 ? um : varios}`);
