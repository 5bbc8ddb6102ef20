/*
 * Lays out the secondary texts of a menu item that `verItem` has prepared. An empty `estoque` or
 * `ingredientes` hides its block, so the decision what to show is made there and not here. A plain
 * list of variations arrives as one group with an empty label, and its choices then stand without
 * a heading.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { ItemVisto } from './itens-cardapio.rules';

/** What stands below the name of an item: how much is left, what it comes in, and what is in it. */
@Component({
  selector: 'app-detalhes-item',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let visto = item();
    @if (visto.estoque) {
      <div class="estoque">{{ visto.estoque }}</div>
    }
    @for (grupo of visto.variacoes; track $index) {
      <div class="grupo">
        @if (grupo.label) {
          {{ grupo.label }}:
        }
        @for (opcao of grupo.opcoes; track $index) {
          <span class="opcao">{{ opcao }}</span>
        }
      </div>
    }
    @if (visto.ingredientes) {
      <div>{{ visto.ingredientes }}</div>
    }
  `,
  styles: `
    :host {
      display: block;
      color: var(--ion-color-medium);
      font-size: 0.875rem;
      font-weight: 400;
      overflow-wrap: anywhere;
    }
    .estoque {
      color: var(--ion-text-color);
    }
    .grupo {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 4px;
      margin: 4px 0;
    }
    .opcao {
      padding: 2px 8px;
      color: var(--ion-color-light-contrast);
      background: var(--ion-color-light);
      border-radius: 10px;
      font-size: 0.8125rem;
    }
  `,
})
export class DetalhesItemComponent {
  /**
   * Under OnPush a change inside the same object goes unnoticed; pass a new `ItemVisto`, as
   * `verItem` builds on each call.
   */
  readonly item = input.required<ItemVisto>();
}
