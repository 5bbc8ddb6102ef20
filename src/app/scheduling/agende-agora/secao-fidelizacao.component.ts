/*
 * Renders the loyalty part of the booking from a view object that it reads and a cashback control
 * that its button writes. Nothing appears while the points are falsy, so zero points hide the
 * cashback button as well. With cashback at hand the control's value decides the label, the fill
 * and whether a remainder is shown; without it the text tells what will be earned.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { InfoFidelizacaoComponent } from '../../finance/widgets/info-fidelizacao/info-fidelizacao.component';
import type { VisaoAgendeAgora } from './dados-agende-agora';

/** What the booking earns, or the cashback that can go into it. */
@Component({
  selector: 'app-secao-fidelizacao',
  imports: [InfoFidelizacaoComponent, IonButton, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  styleUrl: './secoes.css',
  template: `
    @if (dados().pontos; as pontos) {
      <app-info-fidelizacao [info]="{ pontos }">
        <ng-template #tplInfo let-info="info">
          <h2>{{ info.label }}</h2>
          @if (dados().cashback; as cashback) {
            <ion-button
              expand="block"
              [fill]="usarCashback().value ? 'outline' : 'solid'"
              (click)="usarCashback().setValue(!usarCashback().value)"
            >
              {{ usarCashback().value ? 'Cashback aplicado!' : 'Quero usar meu cashback!' }}
              {{ cashback | utilsFormatarValor: 'valor' : 'R$ ' }}
            </ion-button>
            @if (usarCashback().value && dados().mostrarValor && dados().valor; as valor) {
              <p class="linha">
                Resto
                <strong>{{ valor - cashback | utilsFormatarValor: 'valor' : 'R$ ' }}</strong>
              </p>
            }
          } @else {
            <p>Após a realização deste horário, você acumulará {{ info.pontos }}!</p>
          }
        </ng-template>
      </app-info-fidelizacao>
    }
  `,
})
export class SecaoFidelizacaoComponent {
  /**
   * The caller owns this control. A click writes the opposite of its current value, so whoever
   * listens to the same control hears the toggle.
   */
  readonly usarCashback = input.required<FormControl<boolean>>();
  /**
   * The remainder needs a truthy price and mostrarValor. The alias takes the last operand of the
   * && chain, the price itself: 100 with a cashback of 30 leaves 70.
   */
  readonly dados = input.required<VisaoAgendeAgora>();
}
