/*
 * Shows the whole menu in a dialog, one top category at a time, and closes with the item that is
 * picked. The segments set the wanted category, and `selecionada` resolves it against the loaded
 * ones for both the segments and the list below. The pick does not come from the list as an
 * output: it passes through `PedidosState`, where the subscription in the constructor takes it,
 * answers through `fechar` and empties the state again.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { Store } from '@ngxs/store';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { AdicionarItemPedido } from '../../shell/states/pedidos.actions';
import { PedidosState } from '../../shell/states/pedidos.state';
import { CardapioService } from '../cardapio.service';
import type { NoItem } from '../cardapio-publicado.model';
import { RestaurantesService } from '../restaurantes.service';
import { CardapioCategoriaComponent } from './cardapio-categoria.component';
import { categoriaDoTopo } from './itens-cardapio.rules';

/** The staff picks an item of the whole menu for an order. */
@Component({
  selector: 'app-modal-cardapio',
  imports: [
    CardapioCategoriaComponent,
    FormCampoSegmentosComponent,
    FormsModule,
    NavModalComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal [titulo]="titulo()" (sair)="fechar()({ role: 'fechar' })">
      <form-campo-segmentos
        class="uma-linha"
        aria-label="Categorias"
        [opcoes]="categorias()"
        [ngModel]="selecionada()"
        (ngModelChange)="escolher($event)"
      />
      <div class="coluna">
        <app-cardapio-categoria [categoriaSelecionada]="selecionada()" />
      </div>
    </nav-modal>
  `,
  styles: `
    form-campo-segmentos {
      position: sticky;
      top: 0;
      z-index: 1;
      padding: 8px var(--espaco);
      background: var(--ion-background-color);
    }
  `,
})
export class ModalCardapioComponent {
  static readonly classeModal = 'modal-cardapio alto';

  readonly fechar = input.required<FecharModal<NoItem>>();

  protected readonly titulo = toSignal(inject(RestaurantesService).obterLabelCardapio(), {
    initialValue: 'Cardápio',
  });
  /**
   * Undefined until the first categories arrive; `selecionada` reads that as an empty list and
   * gives null.
   */
  protected readonly categorias = toSignal(inject(CardapioService).obterCategoriasCardapio());
  private readonly categoria = signal<string | undefined>(undefined);
  /**
   * Nothing chosen yet, or an id that is no longer in the menu, gives the first category, so one
   * is selected as soon as there are any.
   */
  protected readonly selecionada = computed(() =>
    categoriaDoTopo(this.categorias() ?? [], this.categoria()),
  );

  constructor() {
    const store = inject(Store);
    store
      .select(PedidosState.adicionarItem)
      .pipe(takeUntilDestroyed())
      .subscribe((item) => {
        // The state also emits null, among others right after the reset below; without this check
        // the dialog would answer a second time.
        if (!item) return;
        void this.fechar()({ role: 'adicionar', data: item as NoItem });
        // A pick left in the state would be taken for a new one by the next screen that listens to
        // it.
        store.dispatch(new AdicionarItemPedido(null));
      });
  }

  protected escolher(categoria: Opcao<string> | null): void {
    // A cleared selection is ignored, so the last category stays on screen.
    if (categoria) this.categoria.set(categoria.valor);
  }
}
