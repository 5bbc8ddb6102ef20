/*
 * Collects a phone number, and in the browser a solved captcha, and emits them with the chosen
 * method through `confirmar`. It does not sign anybody in: the parent listens to the output and
 * passes the data to `entrarComTelefone`.
 */
import { ChangeDetectionStrategy, Component, inject, output } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Capacitor } from '@capacitor/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Store } from '@ngxs/store';
import type { ApplicationVerifier } from 'firebase/auth';
import { FormCampoCaptchaComponent } from '../../../forms/form-campo-captcha/form-campo-captcha.component';
import { FormCampoTelefoneComponent } from '../../../forms/form-campo-telefone/form-campo-telefone.component';
import { IMPORTS_FORMULARIO } from '../../../forms/imports-formulario';
import { CadastroState } from '../../states/cadastro.state';
import type { DadosLoginTelefone } from '../entrar-com-telefone';

/** Asks for the phone number; the screen around it signs the person in. */
@Component({
  selector: 'app-login-com-telefone',
  imports: [IMPORTS_FORMULARIO, FormCampoCaptchaComponent, FormCampoTelefoneComponent, IonButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './login-com-telefone.component.html',
  styleUrl: '../account.css',
})
export class LoginComTelefoneComponent {
  readonly confirmar = output<DadosLoginTelefone>();

  /**
   * Must be declared above `formulario`, whose initializer reads it to decide whether the captcha
   * is required. In the phone app the control stays optional, so a null captcha does not block the
   * form.
   */
  protected readonly navegador = !Capacitor.isNativePlatform();
  protected readonly revisaoApple = inject(Store).selectSignal(CadastroState.revisaoApple);

  protected readonly formulario = new FormGroup({
    celular: new FormControl<string | null>(null, Validators.required),
    captcha: new FormControl<ApplicationVerifier | null>(
      null,
      this.navegador ? Validators.required : null,
    ),
  });
  /**
   * With 2, `entrarComTelefone` dispatches `LoginTelefone` with the number alone, and the captcha
   * is not used.
   */
  protected metodo: DadosLoginTelefone['metodo'] = 1;

  /**
   * Expects a valid form: the `required` on `celular` is what makes the `!` below hold.
   */
  protected enviar(): void {
    const { celular, captcha } = this.formulario.getRawValue();
    this.confirmar.emit({ celular: celular!, captcha, metodo: this.metodo });
  }
}
