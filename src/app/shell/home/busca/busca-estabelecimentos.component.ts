import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { combineLatest, debounce, of, switchMap, timer } from 'rxjs';
import { searchOutline } from '../../../core/display/first-icons';
import type { OpcaoEstabelecimento } from '../../../core/establishment/estabelecimento.model';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { EstabelecimentoItemComponent } from '../estabelecimento-item/estabelecimento-item.component';

const PAUSA_DIGITACAO = 500;
const MAX_ENCONTRADOS = 10;

/** Finds an establishment, in whatever city, by its name or by what it does. */
@Component({
  selector: 'app-busca-estabelecimentos',
  imports: [EstabelecimentoItemComponent, IonIcon, NavLinkDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './busca-estabelecimentos.component.html',
  styleUrl: './busca-estabelecimentos.component.css',
})
export class BuscaEstabelecimentosComponent {
  readonly estabelecimentos = input.required<OpcaoEstabelecimento[] | null | undefined>();

  protected readonly texto = signal('');
  /** Null without a text. */
  protected readonly encontrados = toSignal(
    combineLatest([
      toObservable(this.texto).pipe(debounce((texto) => (texto ? timer(PAUSA_DIGITACAO) : of(0)))),
      toObservable(this.estabelecimentos),
    ]).pipe(
      switchMap(async ([texto, lista]) => {
        if (!texto.trim() || !lista) return null;
        const { buscarRegistros } = await import('../../../core/format/search');
        return buscarRegistros(texto, lista, ['extras.infoBusca'], MAX_ENCONTRADOS);
      }),
    ),
  );

  constructor() {
    addIcons({ searchOutline });
  }

  protected limpar(campo: HTMLInputElement): void {
    this.texto.set('');
    campo.blur();
  }
}
