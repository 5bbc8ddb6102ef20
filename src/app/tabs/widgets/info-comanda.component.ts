import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import type { Comanda } from '../comanda.model';
import { GestaoComandasService } from '../gestao-comandas.service';

/** The number of a tab; the server gives it a moment after the tab was opened. Of a deleted one there is nothing to see. */
@Component({
  selector: 'app-info-comanda',
  host: { '[hidden]': '!dados()' },
  imports: [NgTemplateOutlet, UtilsMascaraPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as comanda) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { comanda }" />
      } @else {
        {{ (comanda.numero | utilsMascara: 'comanda') || '...' }}
      }
    }
  `,
})
export class InfoComandaComponent extends InfoCard {
  readonly comanda = input<Pick<Comanda, 'id' | 'numero'> | string | null>();

  private readonly comandas = inject(GestaoComandasService);
  protected readonly dados = this.registro<Pick<Comanda, 'id' | 'numero'>>(this.comanda, (id) =>
    this.comandas.obterComanda(id),
  );
}
