/*
 * Turns the ingredients and upgrades of an item into up to three labelled lines: what is in it,
 * what was added and what was taken out. The four inputs feed one computed list, which leaves out
 * lines without names and chooses their colour. The template prints that list as it is.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
} from '@angular/core';
import type { ItemPedido } from '../../restaurant/pedido.model';
import { itensExtra, itensRemovidos } from '../../restaurant/textos-pedido.rules';

/** What is in an item, and how that differs from the menu. `class="em-linha"` keeps it in the text around it. */
@Component({
  selector: 'app-info-ingredientes',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (linha of linhas(); track linha.rotulo) {
      <span [class]="linha.cor"
        ><strong>{{ linha.rotulo }}:</strong> {{ linha.texto }}</span
      >
    }
  `,
  styles: `
    span {
      display: block;
      color: var(--ion-color-base, inherit);
    }
    :host(.em-linha) span {
      display: inline;
    }
    :host(.em-linha) span + span::before {
      content: '; ';
    }
  `,
})
export class InfoIngredientesComponent {
  readonly ingredientes = input<ItemPedido['ingredientes']>();
  readonly upgrades = input<ItemPedido['upgrades']>();
  /** Also what the menu has in it anyway. */
  readonly mostrarIngredientes = input(true, { transform: booleanAttribute });
  /**
   * Without the colour class, the text falls back to the inherited colour where no ion colour is
   * set around it.
   */
  readonly semCor = input(false, { transform: booleanAttribute });

  protected readonly linhas = computed(() => {
    const ingredientes = this.ingredientes();
    // A quantity of 0 marks an ingredient that was taken out, so it must not be listed as
    // contained.
    const contidos = (ingredientes ?? []).filter(({ quantidade }) => quantidade > 0);
    const padrao = this.mostrarIngredientes() ? contidos.map(({ nome }) => nome) : [];
    // The order here is the order on the screen. The labels must differ, as the template tracks
    // lines by them. An ingredient can stand in two lines: Bacon with quantity 3 is contained and
    // also an extra.
    return [
      { rotulo: 'Ingredientes', cor: 'medium', nomes: padrao },
      { rotulo: 'Itens Extra', cor: 'success', nomes: itensExtra(ingredientes, this.upgrades()) },
      { rotulo: 'Itens Removidos', cor: 'danger', nomes: itensRemovidos(ingredientes) },
    ]
      .filter(({ nomes }) => nomes.length)
      .map(({ rotulo, cor, nomes }) => ({
        rotulo,
        cor: this.semCor() ? '' : `ion-color-${cor}`,
        texto: nomes.join(', '),
      }));
  });
}
