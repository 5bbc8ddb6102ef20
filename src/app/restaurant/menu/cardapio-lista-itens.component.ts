/*
 * Shows the items of the base class as a single column, one row each, through the shared list
 * component.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { ItemCardapioComponent } from './item-cardapio.component';
import { ItensCardapio } from './itens-cardapio';

/**
 * An item is a row by itself here, so vistos goes to the list directly, without being cut into
 * rows first.
 */
@Component({
  selector: 'app-cardapio-lista-itens',
  imports: [ItemCardapioComponent, UtilsLinhaDirective, UtilsListaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <utils-lista [alturaLinha]="100">
      <app-item-cardapio *utilsLinha="let item of vistos()" [item]="item" />
    </utils-lista>
  `,
})
export class CardapioListaItensComponent extends ItensCardapio {}
