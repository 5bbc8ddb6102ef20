/*
 * Shows the terms of use in a dialog and holds a checkbox that must be ticked for the form to be
 * valid. `aceitar` gathers the evidence through `registrarAceitacao`, adds the version of the
 * terms and hands both to whoever opened the dialog, through the `fechar` function it got as an
 * input. Storing the result is up to that caller.
 */
import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  ViewEncapsulation,
} from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { Store } from '@ngxs/store';
import type { FecharModal } from '../../../core/dialogs/modais.service';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { timestampToDate } from '../../../core/format/timestamps';
import type { AceitacaoTermos, Cadastro } from '../../../core/identity/cadastro.model';
import { FormCampoFormularioDirective } from '../../../forms/form-campo-formulario.directive';
import { FormFormularioDirective } from '../../../forms/form-formulario.directive';
import type { TermosUso } from '../../../platform/termos-uso.model';
import { registrarAceitacao } from '../aceitacao-termos';
import { TextoTermosComponent } from '../texto-termos/texto-termos.component';

/** Asks a signed-in person to accept terms that have changed. Answers "salvar" with the evidence, and saves nothing. */
@Component({
  selector: 'app-modal-aceitacao-termos',
  imports: [
    FormCampoFormularioDirective,
    FormFormularioDirective,
    IonButton,
    IonCheckbox,
    NavModalComponent,
    ReactiveFormsModule,
    TextoTermosComponent,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  // The dialog itself lies outside of this component.
  encapsulation: ViewEncapsulation.None,
  templateUrl: './modal-aceitacao-termos.component.html',
  styleUrl: './modal-aceitacao-termos.component.css',
})
export class ModalAceitacaoTermosComponent {
  static readonly classeModal = 'app-modal-aceitacao-termos tela-cheia';

  readonly termos = input.required<TermosUso>();
  readonly usuario = input<Cadastro | null>();
  /**
   * An input that holds a function: `this.fechar()` reads the input, and a second pair of
   * parentheses closes the dialog.
   */
  readonly fechar = input.required<FecharModal<AceitacaoTermos>>();

  /**
   * `requiredTrue` and not `required`, because Angular's `required` accepts false as a value and
   * an unticked box would pass.
   */
  protected readonly formulario = new FormGroup({
    termos: new FormControl(false, Validators.requiredTrue),
  });

  private readonly store = inject(Store);

  protected async aceitar(): Promise<void> {
    // The version is the date of the terms as ISO text, in the shape 2020-01-31T12:00:00.000Z, or
    // undefined when they have no date. Taken before the wait below, so it belongs to the terms on
    // display when the person accepted.
    const versao = timestampToDate(this.termos().dataAtualizacao)?.toISOString();
    const aceitacao = await registrarAceitacao(this.store);
    // `versao` comes last in the spread, so it wins over a field of that name in the evidence. If
    // `registrarAceitacao` rejects, this line is not reached and the dialog stays open.
    await this.fechar()({ role: 'salvar', data: { ...aceitacao, versao } });
  }
}
