/*
 * Asks for a reason and has the service cancel the invoice that was passed in. The button stands
 * outside the form and submits it through a template reference; the form's submit event then leads
 * to cancelarNfce. After a confirmation the service is called behind a loading notice, and the
 * dialog closes once that call has succeeded.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { ban } from 'ionicons/icons';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { NotaFiscalConsumidor } from '../../restaurant/nfce.model';
import { NfceService } from '../../restaurant/nfce.service';

/** Takes back a tax invoice; the tax authority wants to know why. */
@Component({
  selector: 'app-gestao-nfce-modal-cancelamento',
  imports: [
    FormCampoTextoComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonIcon,
    NavModalComponent,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Cancelamento NFC-e" (sair)="fechar()()">
      @let registro = nota();
      <form
        #form="formFormulario"
        formFormulario
        [formGroup]="formulario"
        (formSubmit)="cancelarNfce()"
      >
        <p>
          <strong>Data:</strong> {{ registro.data | utilsFormatarData: 'dd/MM/yyyy HH:mm' }}<br />
          <strong>Número:</strong> {{ registro.info?.numero }} <strong>Série:</strong>
          {{ registro.info?.serie }}<br />
          <strong>Situação:</strong> {{ registro.situacao }}
        </p>
        <form-linha
          rotulo="Justificativa"
          dica="Descreva a justificativa pela qual esta nota deverá ser Cancelada, esta informação deve ter entre 15 a 255 caractéres."
        >
          <form-campo-texto formControlName="justificativa" formCampoFormulario />
        </form-linha>
      </form>
      <ion-button acao color="danger" (click)="form.triggerSubmit()">
        <ion-icon slot="start" src="assets/nfce.svg" aria-hidden="true" />
        Cancelar NFC-e
        <ion-icon slot="end" name="ban" aria-hidden="true" />
      </ion-button>
    </nav-modal>
  `,
  styles: `
    p {
      margin-top: 0;
    }
  `,
})
export class GestaoNfceModalCancelamentoComponent {
  readonly nota = input.required<NotaFiscalConsumidor>();
  /**
   * Called without a result both when the person leaves and after a cancellation, so the opener
   * cannot tell the two apart by a role.
   */
  readonly fechar = input.required<FecharModal<never>>();

  private readonly comLoading = comLoading();
  private readonly modais = inject(ModaisService);
  private readonly nfce = inject(NfceService);

  /**
   * The length check lets an empty field pass, so required is needed beside it. A text of 14
   * characters is refused, 15 to 255 are accepted, 256 are refused. The hint in the template names
   * the same limits and has to change with them.
   */
  protected readonly formulario = new FormGroup({
    justificativa: new FormControl<string | null>(null, [
      Validators.required,
      Validators.minLength(15),
      Validators.maxLength(255),
    ]),
  });

  constructor() {
    addIcons({ ban });
  }

  protected async cancelarNfce(): Promise<void> {
    const pergunta = 'Você tem certeza que deseja realizar o Cancelamento desta NFC-e?';
    // After a refusal the dialog stays open with the text as it was typed.
    if (!(await this.modais.confirmacao(pergunta))) return;
    // The callback reaches its true only when the service call has resolved; a rejected call skips
    // that line. The value serves as the sign of success, as nothing is taken from the service's
    // own answer.
    const cancelada = await this.comLoading('Cancelando NFC-e...', async () => {
      // The exclamation mark only satisfies the type, which allows null; it checks nothing at run
      // time and relies on the required validator.
      await this.nfce.cancelarNfce(this.nota().id, this.formulario.value.justificativa!);
      return true;
    });
    // Without that sign the dialog remains, so the reason need not be typed again for another try.
    if (cancelada) await this.fechar()();
  }
}
