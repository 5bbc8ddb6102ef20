/*
 * Asks for the amount of cash a delivery will be paid with and shows the change due, as long as
 * the order is a delivery paid in cash. It keeps no state of its own: signals follow fields of the
 * form passed in, and from them it derives whether to show anything and how much change there is.
 * An amount typed here goes into that shared form and comes back through the same signals.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { FormaRetirada } from '../../core/enums/pedido';
import { FormCampoFormularioDirective } from '../../forms/form-campo-formulario.directive';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormLinhaComponent } from '../../forms/form-linha/form-linha.component';
import { troco } from '../precos.rules';
import { type FormularioRetirada, seguirCampo } from './campos-retirada/formulario-retirada';

/** The cash for which a delivery brings change; nothing for other deliveries. */
@Component({
  selector: 'app-campo-troco',
  imports: [
    FormCampoFormularioDirective,
    FormCampoNumericoComponent,
    FormLinhaComponent,
    ReactiveFormsModule,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (emDinheiro()) {
      <ng-container [formGroup]="formulario().controls.teleEntrega">
        <form-linha rotulo="Preciso de troco para (R$)" [dica]="dica()">
          <form-campo-numerico formControlName="valorDinheiro" formCampoFormulario tipo="valor" />
        </form-linha>
      </ng-container>
      @if (troco() !== null) {
        <p>
          Troco (R$) <strong>{{ troco() | utilsFormatarValor: 'valor' : 'R$ ' }}</strong>
        </p>
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    :host(:empty) {
      display: none;
    }
    p {
      display: flex;
      justify-content: space-between;
      margin: 0 0 var(--espaco);
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class CampoTrocoComponent {
  readonly formulario = input.required<FormularioRetirada>();
  readonly dica = input<string | null>();

  /**
   * `seguirCampo` uses `toObservable` and `toSignal`, which need an injection context, so these
   * calls belong in field initialisers. The required input is not read yet at this point.
   */
  private readonly forma = seguirCampo<string>(this.formulario, (c) => c.formaRetirada);
  private readonly pagamento = this.seguirEntrega<string>('formaPagamento');
  private readonly dinheiro = this.seguirEntrega<number>('valorDinheiro');
  private readonly valor = seguirCampo<number>(this.formulario, (c) => c.valor);
  private readonly valorPago = seguirCampo<number>(this.formulario, (c) => c.valorPago);

  /**
   * Both start undefined, so nothing shows until the form's values have come through.
   */
  protected readonly emDinheiro = computed(
    () =>
      this.forma() === FormaRetirada.TeleEntrega &&
      this.pagamento() === SituacoesPagamento.Dinheiro,
  );
  /**
   * Inside the arrow, `troco` is the imported rule, not this field. A missing total counts as 0.
   * Null hides the line of the change; a result of 0 would still show it.
   */
  protected readonly troco = computed(() =>
    troco({ valor: this.valor() ?? 0, valorPago: this.valorPago() }, this.dinheiro()),
  );

  /**
   * `V` is taken on the caller's word, so it must match what the field stores.
   */
  private seguirEntrega<V>(campo: 'formaPagamento' | 'valorDinheiro') {
    return seguirCampo<V>(this.formulario, (c) => c.teleEntrega.controls[campo]);
  }
}
