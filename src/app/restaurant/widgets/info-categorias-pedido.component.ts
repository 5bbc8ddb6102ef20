/*
 * Shows the names of the categories whose ids it is given. The inherited lista turns the ids into
 * dados with a lookup in CardapioService, and dados goes to the template in tplInfo or, without
 * one, is written out after the label. Nothing appears while dados is empty of a value.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import type { CategoriaCardapio } from '../cardapio.model';
import { CardapioService } from '../cardapio.service';

@Component({
  selector: 'app-info-categorias-pedido',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as categorias) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { categorias }" />
      } @else {
        @if (label()) {
          <strong>{{ label() }}</strong>&ngsp;
        }
        <span>{{ nomes(categorias) }}</span>
      }
    }
  `,
})
export class InfoCategoriasPedidoComponent extends InfoCard {
  readonly categorias = input<string[] | null>();
  readonly label = input('Categoria(s):');

  private readonly cardapio = inject(CardapioService);
  protected readonly dados = this.lista(this.categorias, (id) => this.cardapio.obterCategoria(id));

  /**
   * A null category becomes an empty text but keeps its separator: Pizzas and null give "Pizzas &
   * ".
   */
  protected nomes(categorias: (CategoriaCardapio | null)[]): string {
    return categorias.map((categoria) => categoria?.nome ?? '').join(' & ');
  }
}
