/*
 * Shows the labels of the category options that belong to a list of given values. The input and
 * the service's options go through the inherited `entreOpcoes` into `dados`, and nothing is drawn
 * while that is falsy. An inherited `tplInfo` template takes over the drawing if there is one;
 * otherwise the optional label and the joined names are shown.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { CategoriasService, type OpcaoCategoria } from '../categorias.service';

@Component({
  selector: 'app-info-categorias',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as categorias) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { categorias }" />
      } @else {
        @if (label()) {
          <strong>{{ label() }}:</strong>
        }
        {{ nomes(categorias) }}
      }
    }
  `,
})
export class InfoCategoriasComponent extends InfoCard {
  readonly categorias = input<string[] | null>();
  readonly label = input('Categorias(s)');
  readonly separador = input(' & ');

  protected readonly dados = this.entreOpcoes(
    this.categorias,
    inject(CategoriasService).obterTodasOpcoesCategorias(),
  );

  /**
   * An undefined option keeps its place as an empty text: A, undefined and B come out as "A &  &
   * B".
   */
  protected nomes(categorias: (OpcaoCategoria | undefined)[]): string {
    return categorias.map((categoria) => categoria?.label ?? '').join(this.separador());
  }
}
