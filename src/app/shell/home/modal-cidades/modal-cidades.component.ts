/*
 * Shows the selected city, which a tap removes, above the list of cities to choose from. It
 * changes no state itself: each tap closes the modal with a role and, for a choice, the city as
 * data. The caller applies the result, as `InicioComponent` does with the store and its own
 * signal.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { addIcons } from 'ionicons';
import { checkmark, closeCircle } from 'ionicons/icons';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import type { FecharModal } from '../../../core/dialogs/modais.service';
import type { OpcaoCidade } from '../../../platform/cidades.service';

/** Chooses a city, or none. */
@Component({
  selector: 'app-modal-cidades',
  imports: [IonIcon, IonItem, IonLabel, IonList, NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Cidades Próximas" (sair)="fechar()({ role: 'fechar' })">
      @if (cidade(); as cidade) {
        <h2>Cidade selecionada:</h2>
        <ion-list>
          <ion-item button detail="false" lines="none" (click)="selecionar(null)">
            <ion-label>{{ cidade.label }}</ion-label>
            <ion-icon slot="end" name="close-circle" color="medium" aria-label="Remover" />
          </ion-item>
        </ion-list>
      }
      <h2>Cidades próximas:</h2>
      <ion-list>
        @for (opcao of cidades(); track opcao.valor; let ultima = $last) {
          <ion-item
            button
            detail="false"
            [lines]="ultima ? 'none' : 'inset'"
            [attr.aria-current]="opcao.valor === cidade()?.valor || null"
            (click)="selecionar(opcao)"
          >
            <ion-label>{{ opcao.label }}</ion-label>
            @if (opcao.valor === cidade()?.valor) {
              <ion-icon slot="end" name="checkmark" color="primary" aria-hidden="true" />
            }
          </ion-item>
        }
      </ion-list>
    </nav-modal>
  `,
  styles: `
    h2 {
      margin: 0;
      padding: 20px 16px 8px;
      color: var(--ion-color-medium);
      font-size: 0.875rem;
      font-weight: 600;
    }
    ion-list {
      padding: 0;
      border-block: 1px solid var(--ion-border-color);
    }
    ion-item[aria-current] {
      font-weight: 600;
    }
  `,
})
export class ModalCidadesComponent {
  /**
   * The input holds a function, so it takes two calls: `fechar()` reads it and the second pair of
   * brackets closes the modal.
   */
  readonly fechar = input.required<FecharModal<OpcaoCidade | null>>();
  /**
   * Shown in the order given; sorting by distance is up to the caller.
   */
  readonly cidades = input<OpcaoCidade[]>([]);
  /**
   * Matched to the list by `valor`, since the same city may be a different object there. For the
   * other rows `aria-current` becomes null, which removes the attribute; a written "false" would
   * still match the bold style's selector.
   */
  readonly cidade = input<OpcaoCidade | null>(null);

  constructor() {
    addIcons({ checkmark, closeCircle });
  }

  /**
   * Null stands for removing the city. It shares the role `selecionar` with a real choice, so that
   * the caller can tell it from merely leaving.
   */
  protected selecionar(cidade: OpcaoCidade | null): void {
    void this.fechar()({ role: 'selecionar', data: cidade });
  }
}
