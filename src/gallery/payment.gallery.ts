/*
 * Shows the card field twice, free and disabled, each bound directly to a control of its own
 * without a form around it.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { CampoCartaoComponent } from '../app/finance/widgets/campo-cartao/campo-cartao.component';

@Component({
  selector: 'app-payment-gallery',
  imports: [CampoCartaoComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <h2>Cartão</h2>
    <app-campo-cartao [formControl]="livre" />
    <h2>Desabilitado</h2>
    <app-campo-cartao [formControl]="desabilitado" />
  `,
})
export class PaymentGalleryComponent {
  protected readonly livre = new FormControl(null);
  /**
   * The disabled state is given to the control and not to the template, because the control passes
   * it on to the field that is bound to it.
   */
  protected readonly desabilitado = new FormControl({ value: null, disabled: true });
}
