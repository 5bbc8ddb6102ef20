/*
 * Turns the category ids of an entry into names, shown through the template in tplInfo when there
 * is one, or else as one line of text. As long as no categories are at hand, an entry with ids
 * shows just the label, and one without ids reads 'Não categorizado'.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { CategoriasLancamentosService } from '../categorias-lancamentos.service';
import type { CategoriaLancamento } from '../lancamento.model';

/** Also says when an entry has none. */
@Component({
  selector: 'app-info-categorias-lancamento',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as categorias) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { categorias }" />
      } @else {
        <strong>Categoria(s):</strong> {{ nomes(categorias) }}
      }
    } @else {
      <strong>Categoria(s):</strong> {{ categorias()?.length ? '' : 'Não categorizado' }}
    }
  `,
})
export class InfoCategoriasLancamentoComponent extends InfoCard {
  readonly categorias = input<string[] | null>();

  private readonly servico = inject(CategoriasLancamentosService);
  protected readonly dados = this.lista(this.categorias, (id) => this.servico.obterCategoria(id));

  protected nomes(categorias: (CategoriaLancamento | null)[]): string {
    // A category that comes back as null keeps its place with an empty name: 'Corte' and a null
    // give 'Corte & '.
    return categorias.map((categoria) => categoria?.nome ?? '').join(' & ');
  }
}
