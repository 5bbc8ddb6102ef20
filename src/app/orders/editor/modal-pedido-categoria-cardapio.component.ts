/*
 * Renders one level of the menu and, for the chosen category, itself again with that category's
 * children. The recursion ends at a level without filled categories, where the items are listed
 * and handed to ProdutosPedido when added. The choice lives in a linked signal, and the form
 * control mirrors it for the segment field.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import type { NoCardapio, NoCategoria, NoItem } from '../../restaurant/cardapio-publicado.model';
import { AdicionarItemInternoComponent } from './adicionar-item-interno.component';
import { ProdutosPedido } from './produtos-pedido';

/** The menu, level below level: the categories side by side, down to one that holds items. */
@Component({
  selector: 'app-modal-pedido-categoria-cardapio',
  imports: [AdicionarItemInternoComponent, FormCampoSegmentosComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (categoriasFilhas().length) {
      <form-campo-segmentos
        class="small uma-linha"
        aria-label="Categorias"
        [formControl]="campoCategoria"
        [opcoes]="categoriasFilhas()"
      />
      <app-modal-pedido-categoria-cardapio [filhos]="escolhida()?.filhos" />
    } @else {
      @for (item of itens(); track item.valor) {
        <app-adicionar-item-interno
          [exibirCategoria]="false"
          [opcaoItem]="item"
          (adicionar)="produtos.adicionar($event.opcao, $event.item, $event.modalAdicao)"
        />
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    form-campo-segmentos {
      margin-bottom: 8px;
    }
  `,
})
export class ModalPedidoCategoriaCardapioComponent {
  /** What stands directly below one category, or at the top of the menu. */
  readonly filhos = input.required<readonly NoCardapio[] | null | undefined>();

  protected readonly produtos = inject(ProdutosPedido);

  /**
   * A category without children is left out, so nobody can choose one that leads nowhere.
   */
  protected readonly categoriasFilhas = computed(() =>
    (this.filhos() ?? []).filter(
      (no): no is NoCategoria => no.extras.tipo === 'categoria' && !!no.filhos?.length,
    ),
  );
  protected readonly itens = computed(() =>
    (this.filhos() ?? []).filter((no): no is NoItem => no.extras.tipo === 'item'),
  );
  protected readonly campoCategoria = new FormControl<NoCategoria | null>(null);
  /** The menu is published anew with every sale: whoever is looking at a category stays there. */
  protected readonly escolhida = linkedSignal<NoCategoria[], NoCategoria | null>({
    source: this.categoriasFilhas,
    // Looks for the previous choice by its id and returns the new object, so that its children are
    // the current ones. If sucos was chosen and is gone, the first category takes over; with no
    // categories it is null. On the first run antes is undefined, which also leads to the first
    // category.
    computation: (categorias, antes) =>
      categorias.find(({ valor }) => valor === antes?.value?.valor) ?? categorias[0] ?? null,
  });

  constructor() {
    // From the signal to the control without an event, or the subscription below would write the
    // same value back. Only a choice made in the field takes the other way.
    effect(() => this.campoCategoria.setValue(this.escolhida(), { emitEvent: false }));
    this.campoCategoria.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((categoria) => this.escolhida.set(categoria));
  }
}
