import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { addIcons } from 'ionicons';
import { bookOutline } from 'ionicons/icons';
import { concatMap, EMPTY, filter, map, merge, of, Subject, switchMap, take, timer } from 'rxjs';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { obterItem } from '../../restaurant/precos.rules';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { AdicionarItemInternoComponent } from './adicionar-item-interno.component';
import { buscarItens } from './busca-itens.rules';
import { ModalPedidoCategoriaCardapioComponent } from './modal-pedido-categoria-cardapio.component';
import { ProdutosPedido } from './produtos-pedido';

const PAUSA_DIGITACAO = 1_300;

/** Where items are found: by code, by name, or category by category. */
@Component({
  selector: 'app-area-cardapio',
  imports: [
    AdicionarItemInternoComponent,
    IonButton,
    IonIcon,
    IonSearchbar,
    ModalPedidoCategoriaCardapioComponent,
    UtilsClickDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="busca">
      <ion-searchbar
        #campo
        placeholder="Buscar Itens..."
        enterkeyhint="search"
        (ionInput)="digitar($event.detail.value ?? '')"
        (keydown.enter)="confirmar($event)"
      />
      <ion-button fill="outline" (utilsClick)="produtos.abrirCardapio()">
        <ion-icon slot="start" name="book-outline" aria-hidden="true" />
        {{ labelCardapio() }}
      </ion-button>
    </div>
    @if (achados(); as achados) {
      @for (item of achados; track item.valor) {
        <app-adicionar-item-interno
          [opcaoItem]="item"
          (adicionar)="produtos.adicionar($event.opcao, $event.item, $event.modalAdicao)"
        />
      }
    } @else {
      <app-modal-pedido-categoria-cardapio [filhos]="produtos.categorias()" />
    }
  `,
  styles: `
    .busca {
      position: sticky;
      top: 0;
      z-index: 1;
      display: flex;
      align-items: center;
      gap: 8px;
      padding: var(--espaco) 0 8px;
      background: var(--ion-background-color);
    }
  `,
})
export class AreaCardapioComponent {
  protected readonly produtos = inject(ProdutosPedido);
  protected readonly labelCardapio = toSignal(inject(RestaurantesService).obterLabelCardapio());

  protected readonly texto = signal('');
  /** Ids; null while nothing is searched. */
  private readonly encontrados = signal<string[] | null>(null);
  /** As the menu has them now. */
  protected readonly achados = computed(
    () =>
      this.encontrados()?.flatMap((id) => obterItem(this.produtos.cardapio(), id) ?? []) ?? null,
  );
  /** Written to only when it is emptied: what comes back late would replace what was typed since. */
  private readonly campo = viewChild.required<IonSearchbar>('campo');
  /** With true after Enter, which ends the wait for more. */
  private readonly teclas$ = new Subject<boolean>();
  /** Ended with Enter, as a code reader does it. */
  private readonly confirmados$ = new Subject<string>();

  constructor() {
    addIcons({ bookOutline });
    // Who types, or scans a code, before the menu is there must not be told that nothing was found.
    const cardapio$ = toObservable(this.produtos.categorias).pipe(filter(Boolean), take(1));
    const limpar$ = this.produtos.adicionado$.pipe(
      map(() => {
        this.texto.set('');
        this.campo().value = '';
        return false;
      }),
    );
    merge(this.teclas$, limpar$)
      .pipe(
        switchMap((enter) => {
          if (enter) return EMPTY;
          return this.texto() ? timer(PAUSA_DIGITACAO).pipe(switchMap(() => cardapio$)) : of(null);
        }),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.buscar(this.texto(), false));
    // At once, as the next code may follow within a tenth of a second.
    this.confirmados$
      .pipe(
        concatMap((texto) => cardapio$.pipe(map(() => texto))),
        takeUntilDestroyed(),
      )
      .subscribe((texto) => this.buscar(texto, true));
  }

  /** The field may tell it after Enter. */
  protected digitar(texto: string): void {
    if (texto === this.texto()) return;
    this.texto.set(texto);
    this.teclas$.next(false);
  }

  protected confirmar(evento: Event): void {
    evento.preventDefault();
    const campo = evento.target as HTMLInputElement;
    const texto = campo.value;
    // What is found nowhere stays to be read, and the next code takes its place.
    campo.select();
    this.texto.set(texto);
    this.teclas$.next(true);
    this.confirmados$.next(texto);
  }

  private buscar(texto: string, enter: boolean): void {
    const { achados, adicionar } = buscarItens(texto, this.produtos.oferecidos(), enter);
    this.encontrados.set(achados && achados.map(({ valor }) => valor));
    if (adicionar) void this.produtos.adicionar(adicionar);
  }
}
