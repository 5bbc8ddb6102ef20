/*
 * Searches orders by the text typed into the search bar and lists the ids found, ten to a page.
 * Typing sets texto after a pause of 500 ms, each new text starts a search, and its outcome lands
 * in busca. The notice for an empty list is worked out from that outcome alone.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  signal,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { addIcons } from 'ionicons';
import { search } from 'ionicons/icons';
import { catchError, map, of, switchMap } from 'rxjs';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { traduzirNomes } from '../../core/display/traduzir-nomes';
import { PedidosService } from '../../restaurant/pedidos.service';
import { RegistroPedidoComponent } from '../widgets/registro-pedido/registro-pedido.component';

/**
 * The searched text travels with its outcome, so the notice names the text that was looked up and
 * not one typed since.
 */
interface Busca {
  texto: string;
  /** Null while it runs. */
  pedidos: string[] | null;
  /**
   * Tells a failure from a search that still runs, as pedidos is null in both cases.
   */
  falhou?: boolean;
}

/** Finds orders of any day by the client's name. */
@Component({
  selector: 'app-busca-pedidos',
  imports: [ConteudoAccordionComponent, IonIcon, IonSearchbar, RegistroPedidoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <conteudo-accordion
      iconeApenas
      exibirExtraSempre
      paginacao="10"
      [itens]="busca()?.pedidos ?? []"
    >
      <ng-template #accCabecalho>
        <ion-icon name="search" aria-hidden="true" />&ngsp;<strong>Buscar Pedidos</strong>
      </ng-template>
      <ng-template #accExtraStart>
        <ion-searchbar
          placeholder="Buscar pedidos..."
          showCancelButton="focus"
          cancelButtonText="Limpar"
          showClearButton="never"
          [debounce]="500"
          (ionInput)="texto.set($event.detail.value ?? '')"
          (ionCancel)="texto.set('')"
        />
      </ng-template>
      <ng-template #accItem let-item="item"><app-registro-pedido [id]="item" /></ng-template>
      <ng-template #accNenhumItem>{{ aviso() }}</ng-template>
    </conteudo-accordion>
  `,
  styleUrl: './lista.css',
  styles: `
    ion-icon {
      vertical-align: -2px;
    }
  `,
})
export class BuscaPedidosComponent {
  private readonly pedidos = inject(PedidosService);

  protected readonly texto = signal('');
  /**
   * A new text drops the search before it, so a slow old answer cannot replace a newer one.
   * catchError sits inside switchMap on purpose: an error ends just that search, whereas outside
   * it would end the whole stream and later typing would do nothing.
   */
  protected readonly busca = toSignal(
    toObservable(this.texto).pipe(
      switchMap((texto) =>
        this.pedidos.buscarPedidos(texto).pipe(
          map((pedidos): Busca => ({ texto, pedidos })),
          catchError(() => of<Busca>({ texto, pedidos: null, falhou: true })),
        ),
      ),
    ),
  );
  protected readonly aviso = computed(() => {
    // The order of the checks matters: a failure comes first, then an empty text, then one that is
    // too short, so 'An' asks for more letters instead of reporting no match. The defaults cover
    // the time before the first outcome. While a search runs, pedidos is null and so is the
    // notice.
    const { texto = '', pedidos = null, falhou } = this.busca() ?? {};
    if (falhou) return 'Não foi possível buscar os pedidos, tente novamente!';
    if (!texto) return 'Digite o nome do cliente acima';
    if (texto.length < 3) return 'Informe ao menos 3 letras';
    return pedidos && `Nenhum pedido encontrado para: '${texto}'!`;
  });

  constructor() {
    addIcons({ search });
    traduzirNomes(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
  }
}
