/*
 * Turns typed text and a given list into a signal of matches. Whenever either changes, a new
 * search starts and the one still running is dropped, so a late answer cannot replace a newer one.
 */
import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { combineLatest, debounce, defer, of, retry, switchMap, timer } from 'rxjs';
import { searchOutline } from '../../../core/display/first-icons';
import type { OpcaoEstabelecimento } from '../../../core/establishment/estabelecimento.model';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { EstabelecimentoItemComponent } from '../estabelecimento-item/estabelecimento-item.component';

/**
 * In milliseconds, and only for a text: letters typed faster than this lead to one search, while
 * an emptied field takes effect without the pause.
 */
const PAUSA_DIGITACAO = 500;
/**
 * Between attempts, which go on without a limit until one succeeds or the text or list changes.
 */
const ESPERA_CONEXAO = 2_000;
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
  /**
   * May still be missing while somebody types: the search runs again with the same text once the
   * list arrives.
   */
  readonly estabelecimentos = input.required<OpcaoEstabelecimento[] | null | undefined>();

  protected readonly texto = signal('');
  /** Null without a text. */
  protected readonly encontrados = toSignal(
    combineLatest([
      toObservable(this.texto).pipe(debounce((texto) => (texto ? timer(PAUSA_DIGITACAO) : of(0)))),
      toObservable(this.estabelecimentos),
    ]).pipe(
      switchMap(([texto, lista]) =>
        // The search itself loads with the first word, for which there may be no connection at that moment.
        defer(() => buscar(texto, lista)).pipe(retry({ delay: ESPERA_CONEXAO })),
      ),
    ),
  );

  constructor() {
    addIcons({ searchOutline });
  }

  /**
   * Giving up the focus also folds away a phone's keyboard.
   */
  protected limpar(campo: HTMLInputElement): void {
    this.texto.set('');
    campo.blur();
  }
}

async function buscar(texto: string, lista: OpcaoEstabelecimento[] | null | undefined) {
  // Checked before the import, so that spaces alone or a missing list do not load the search.
  if (!texto.trim() || !lista) return null;
  const { buscarRegistros } = await import('../../../core/format/search');
  return buscarRegistros(texto, lista, ['extras.infoBusca'], MAX_ENCONTRADOS);
}
