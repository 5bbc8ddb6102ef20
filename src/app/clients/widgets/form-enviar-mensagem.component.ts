/*
 * Takes in one chat message and hands it to the parent through an output. The form directive calls
 * the submit handler, which emits the text and then empties the field. Nothing is stored here, and
 * the component does not learn whether the parent managed to send the message.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { addIcons } from 'ionicons';
import { send } from 'ionicons/icons';
import { FormCampoFormularioDirective } from '../../forms/form-campo-formulario.directive';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';

/** Where a chat message is typed. The chat around it does the sending. */
@Component({
  selector: 'app-form-enviar-mensagem',
  imports: [
    FormCampoFormularioDirective,
    FormFormularioDirective,
    IonButton,
    IonIcon,
    IonTextarea,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario" (formSubmit)="salvarMensagem()">
      <div>
        <ion-textarea
          formControlName="mensagem"
          formCampoFormulario
          aria-label="Mensagem"
          autoGrow
          [placeholder]="placeholder()"
          [rows]="1"
        />
      </div>
      <ion-button type="submit" color="secondary" aria-label="Enviar">
        <ion-icon slot="icon-only" name="send" aria-hidden="true" />
      </ion-button>
    </form>
  `,
  styles: `
    form {
      display: flex;
      align-items: start;
      gap: 8px;
    }
    div {
      flex: 1;
      min-width: 0;
    }
    ion-button {
      flex: none;
      width: 48px;
      height: 48px;
      margin: 0;
      --border-radius: 50%;
      --padding-start: 0;
      --padding-end: 0;
    }
    ion-icon {
      font-size: 1.25rem;
    }
  `,
})
export class FormEnviarMensagemComponent {
  readonly placeholder = input('');
  /**
   * Carries the text exactly as typed, with outer spaces and line breaks kept.
   */
  readonly salvar = output<string>();

  /**
   * Being non-nullable, the control goes back to '' on reset rather than to null, so the emitted
   * value is always a string. A single letter fails the minimum length of 2.
   */
  protected readonly formulario = new FormGroup({
    mensagem: new FormControl('', {
      nonNullable: true,
      validators: [Validators.required, Validators.minLength(2)],
    }),
  });

  constructor() {
    // Registers the icon under the name that the template's ion-icon asks for.
    addIcons({ send });
  }

  /**
   * Does not look at validity itself; it relies on formSubmit to be raised for a valid form only.
   */
  salvarMensagem(): void {
    // Must come before the reset, which wipes the value that is read here.
    this.salvar.emit(this.formulario.controls.mensagem.value);
    this.formulario.reset();
  }
}
