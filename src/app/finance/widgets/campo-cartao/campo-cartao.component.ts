/*
 * Collects card number, expiry, security code and holder in an inner form and acts as a single
 * control for the form around it. Once the inner form is valid, a change in it makes the control
 * report null outward, while the card data stays readable through `cartao`. The card brand is
 * derived from the number as it changes, and disabling the outer control is passed on to the inner
 * form.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { filter, map } from 'rxjs';
import { I18N } from '../../../core/tokens';
import { mudanca } from '../../../core/utils/mudanca';
import { FormMascaraDirective } from '../../../forms/form-mascara.directive';
import { formatObjToMsg } from '../../../forms/error-messages';
import { Validadores } from '../../../forms/validadores';
import { ValueControl } from '../../../forms/value-control';
import { bandeiraDoCartao } from '../../cartoes.rules';

/**
 * `nonNullable` makes a reset go back to the empty string, so the raw values are strings and never
 * null.
 */
const obrigatorio = (validador: typeof Validadores.cartao) =>
  new FormControl('', { nonNullable: true, validators: [Validators.required, validador] });

/**
 * The card data that the payment gateway asks for. They never leave the control: the form around it gets null for a
 * complete card, where the gateway's token will stand.
 */
@Component({
  selector: 'app-campo-cartao',
  imports: [FormMascaraDirective, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './campo-cartao.component.html',
  styleUrl: './campo-cartao.component.css',
})
export class CampoCartaoComponent extends ValueControl<null> {
  protected readonly formulario = new FormGroup({
    CardNumber: obrigatorio(Validadores.cartao),
    ExpirationDate: obrigatorio(Validadores.validadeCartao(inject(I18N))),
    SecurityCode: obrigatorio(Validadores.cvv),
    Holder: obrigatorio(Validadores.titularCartao),
  });

  /**
   * `as const` keeps each `nome` a literal type, so it can serve as a key of `formulario` and as
   * the argument of `erro`.
   */
  protected readonly campos = [
    {
      nome: 'CardNumber',
      rotulo: 'Número do Cartão',
      exemplo: '0000 0000 0000 0000',
      mascara: 'cartao',
      icone: 'brand',
    },
    {
      nome: 'ExpirationDate',
      rotulo: 'Validade Cartão (MM/AA)',
      exemplo: '00/00',
      mascara: 'mesAno',
      icone: 'expiration',
    },
    {
      nome: 'SecurityCode',
      rotulo: 'Código Verificação (CVV)',
      exemplo: '000',
      mascara: 'cvv',
      icone: 'cvv',
    },
    {
      nome: 'Holder',
      rotulo: 'Titular do Cartão',
      exemplo: 'TITULAR CARTAO',
      mascara: 'cardHolder',
      icone: 'holder',
    },
  ] as const;

  /**
   * Undefined when no brand is recognised for the number.
   */
  protected readonly bandeira = toSignal(
    mudanca<string>(this.formulario.controls.CardNumber, true).pipe(
      map((numero) => bandeiraDoCartao(numero)?.toLowerCase()),
    ),
  );

  /**
   * `takeUntilDestroyed` without an argument needs an injection context, so the subscription is
   * made here. A disabled form is not `valid` in Angular, so nothing is reported while the control
   * is disabled.
   */
  constructor() {
    super();
    mudanca(this.formulario, true)
      .pipe(
        filter(() => this.formulario.valid),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.gerarTokenCartao());
  }

  /**
   * Raw values include disabled controls, so the card can still be read after the form is
   * disabled.
   */
  get cartao() {
    return this.formulario.getRawValue();
  }

  override setDisabledState(desabilitado: boolean): void {
    super.setDisabledState(desabilitado);
    // The inner form is not a child of the outer one, so its state has to be switched by hand.
    if (desabilitado) this.formulario.disable();
    else this.formulario.enable();
  }

  gerarTokenCartao(): void {
    this.mudar(null);
  }

  /**
   * Null until the field has been touched, so an empty required field shows no error at first.
   */
  protected erro(nome: keyof typeof this.cartao): string | null {
    const { errors, touched } = this.formulario.controls[nome];
    return errors && touched ? formatObjToMsg(errors) : null;
  }
}
