import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import type { CategoriaCardapio } from '../cardapio.model';
import { CardapioService } from '../cardapio.service';

/** The categories of the menu that something holds for. */
@Component({
  selector: 'app-info-categorias-pedido',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as categorias) {
      <strong>Categoria(s):</strong> {{ nomes(categorias) }}
    }
  `,
})
export class InfoCategoriasPedidoComponent extends InfoCard {
  readonly categorias = input<string[] | null>();

  private readonly cardapio = inject(CardapioService);
  protected readonly dados = this.lista(this.categorias, (id) => this.cardapio.obterCategoria(id));

  protected nomes(categorias: (CategoriaCardapio | null)[]): string {
    return categorias.map((categoria) => categoria?.nome ?? '').join(' & ');
  }
}
