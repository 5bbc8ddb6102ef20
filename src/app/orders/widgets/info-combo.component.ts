/*
 * Looks up the combo for the id in its input through CardapioService and prints the label of the
 * option that comes back. While there is no option, the text is empty.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import type { Opcao } from '../../core/utils/opcao.model';
import { CardapioService } from '../../restaurant/cardapio.service';

/** The name of a combo, by its id. */
@Component({
  selector: 'app-info-combo',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `{{ opcao()?.label }}`,
})
export class InfoComboComponent extends InfoCard {
  readonly combo = input<string | null>();

  private readonly cardapio = inject(CardapioService);
  /**
   * The input itself is passed, not its current value, so the lookup can follow a later id.
   */
  protected readonly opcao = this.registro<Opcao>(this.combo, (id) =>
    this.cardapio.obterOpcaoCombo(id),
  );
}
