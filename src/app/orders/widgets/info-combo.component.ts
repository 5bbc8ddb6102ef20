import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import type { Combo } from '../../restaurant/cardapio.model';
import { CardapioService } from '../../restaurant/cardapio.service';

/** The name of a combo, by its id. */
@Component({
  selector: 'app-info-combo',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `{{ dados()?.nome }}`,
})
export class InfoComboComponent extends InfoCard {
  readonly combo = input<string | null>();

  private readonly cardapio = inject(CardapioService);
  protected readonly dados = this.registro<Combo>(this.combo, (id) => this.cardapio.obterCombo(id));
}
