import { inject, Injectable } from '@angular/core';
import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import { subDays } from 'date-fns/subDays';
import { defer, distinctUntilChanged, interval, map, startWith } from 'rxjs';
import { FormatarDados } from '../format/formatar-dados';
import { I18N } from '../tokens';
import { compartilhar } from '../utils/fluxos';

/** Short enough for nobody to see the old day; a device that has slept, or changed its zone, is right again too. */
const INTERVALO = 15_000;

/** The day at the establishment. What stays open over midnight follows it. */
@Injectable({ providedIn: 'root' })
export class HojeService {
  private readonly formatar = inject(FormatarDados);
  private readonly i18n = inject(I18N);

  /** "yyyy-MM-dd": at once, and again with each new day. */
  readonly hoje$ = defer(() => interval(INTERVALO).pipe(startWith(0))).pipe(
    map(() => this.hoje()),
    distinctUntilChanged(),
    compartilhar(),
  );

  /** The same, as it is now. */
  hoje(): string {
    return this.formatar.formatarData(this.i18n.obterHorarioAtual(), 'yyyy-MM-dd');
  }

  ontem(): string {
    return format(subDays(parseISO(this.hoje()), 1), 'yyyy-MM-dd');
  }
}
