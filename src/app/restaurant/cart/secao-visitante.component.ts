/*
 * Binds the name, phone and captcha fields to the `clienteNaoCadastrado` group of the cart's form.
 * It keeps no state and emits nothing: what is typed goes straight into the form that the parent
 * passed in, and the parent reads it there.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { FormCampoCaptchaComponent } from '../../forms/form-campo-captcha/form-campo-captcha.component';
import { FormCampoTelefoneComponent } from '../../forms/form-campo-telefone/form-campo-telefone.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { FormularioCarrinho } from './formulario-carrinho';

/** Who orders without signing in says how to be reached. */
@Component({
  selector: 'app-secao-visitante',
  imports: [FormCampoCaptchaComponent, FormCampoTelefoneComponent, IMPORTS_FORMULARIO, IonInput],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-container [formGroup]="formulario().controls.clienteNaoCadastrado">
      <form-linha rotulo="Nome Completo">
        <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
      </form-linha>
      <form-linha
        rotulo="Whatsapp"
        dica="Informe seu Whatsapp, para que possamos entrar contato com você, para que possamos confirmar o seu pedido!"
      >
        <form-campo-telefone formControlName="telefone" formCampoFormulario />
      </form-linha>
      <form-campo-captcha formControlName="captcha" formCampoFormulario [firebase]="false" />
    </ng-container>
  `,
})
export class SecaoVisitanteComponent {
  /**
   * The template finds `nome`, `telefone` and `captcha` by their string names at run time.
   * Renaming one of these controls in the form without changing the template compiles, but fails
   * when the section is rendered.
   */
  readonly formulario = input.required<FormularioCarrinho>();
}
