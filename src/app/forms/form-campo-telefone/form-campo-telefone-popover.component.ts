/*
 * Draws the list from which the phone field's country is picked. It marks the current country and,
 * on a tap, closes itself with the tapped one as its result; it changes no state of its own, so
 * the field that opened it decides what to do with the answer.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import type { FecharModal } from '../../core/dialogs/modais.service';
import type { OpcaoPais } from '../../core/time/i18n';

/** The countries from which a phone number may come. */
@Component({
  selector: 'form-campo-telefone-popover',
  imports: [IonItem, IonList],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-list aria-label="País">
      @for (opcao of opcoes(); track opcao.valor) {
        <ion-item
          button
          lines="full"
          [detail]="false"
          [attr.aria-current]="opcao.valor === valor()?.valor"
          (click)="fecharPopover(opcao)"
        >
          <img slot="start" alt="" [src]="opcao.avatar" />
          <strong>{{ opcao.label }}</strong>
        </ion-item>
      }
    </ion-list>
  `,
  styles: `
    ion-list {
      padding: 0;
    }
    img {
      width: 28px;
      margin-inline-end: 12px;
      border-radius: 3px;
    }
  `,
})
export class FormCampoTelefonePopoverComponent {
  readonly opcoes = input.required<OpcaoPais[]>();
  readonly valor = input<OpcaoPais | null>();
  /**
   * The phone field passes only opcoes and valor, so this function has to come from whatever opens
   * the popover.
   */
  readonly fechar = input.required<FecharModal<OpcaoPais>>();

  protected fecharPopover(opcao: OpcaoPais): void {
    // The phone field takes the data only under the role 'pais'; a result with another role counts
    // as no choice.
    void this.fechar()({ role: 'pais', data: opcao });
  }
}
