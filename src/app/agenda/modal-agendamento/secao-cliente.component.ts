/*
 * Binds the client and package section to state that lives in two injected objects: the form with
 * its group, and the client of the booking. The component holds nothing itself, so a change made
 * here is seen by whatever else uses the same objects.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { addIcons } from 'ionicons';
import { trashOutline } from 'ionicons/icons';
import { CampoClienteComponent } from '../../clients/widgets/campo-cliente.component';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { ClienteAgendamento } from './cliente-agendamento';
import { FormularioAgendamento } from './formulario-agendamento';

/** For whom the booking is, and the package that pays it. */
@Component({
  selector: 'app-secao-cliente',
  imports: [
    BotaoIconeDirective,
    CampoClienteComponent,
    FormCampoMarcarComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonInput,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './secao-cliente.component.html',
  styleUrl: './secoes.css',
})
export class SecaoClienteComponent {
  protected readonly cliente = inject(ClienteAgendamento);
  protected readonly form = inject(FormularioAgendamento);
  /**
   * Must come after `form`, which it reads while the instance is being built. The group is passed
   * on as it is, not copied.
   */
  protected readonly formulario = this.form.formulario;

  constructor() {
    // Registered under its name, 'trash-outline', so that an icon element can ask for it by that
    // name.
    addIcons({ trashOutline });
  }
}
