/*
 * Lists the person's cards and adds or deletes them, in a dialog that switches between the list
 * and a form. It has two uses: opened with adicionar it starts in the form and answers its caller
 * with the new card's id, otherwise it returns to the list after saving. CadastroService does the
 * storing, and the list follows its stream, so no method here touches the list after a change.
 */
import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  linkedSignal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { addIcons } from 'ionicons';
import { add, trashOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import type { Cartao } from '../../core/identity/cadastro.model';
import { I18N } from '../../core/tokens';
import { mudanca } from '../../core/utils/mudanca';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { FormMascaraDirective } from '../../forms/form-mascara.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { Validadores } from '../../forms/validadores';
import { CadastroService } from '../../core/identity/cadastro.service';
import { bandeiraDoCartao } from '../cartoes.rules';

/**
 * Builds one text field that may not be empty and must pass the given check. Being non-nullable,
 * it goes back to an empty string on reset, so the values read from the form are strings and never
 * null.
 */
const obrigatorio = (validador: typeof Validadores.cartao) =>
  new FormControl('', { nonNullable: true, validators: [Validators.required, validador] });

/** The person's saved cards: the server keeps them, with a masked number. */
@Component({
  selector: 'app-modal-cartoes',
  imports: [
    BotaoIconeDirective,
    FormMascaraDirective,
    IMPORTS_FORMULARIO,
    IonButton,
    IonIcon,
    IonInput,
    IonItem,
    IonLabel,
    IonList,
    IonSpinner,
    NavModalComponent,
    UtilsClickDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  // The dialog itself lies outside of this component.
  encapsulation: ViewEncapsulation.None,
  templateUrl: './modal-cartoes.component.html',
  styleUrl: './modal-cartoes.component.css',
})
export class ModalCartoesComponent {
  static readonly classeModal = 'modal-cartoes';

  /** Opened for one new card: saving it closes the dialog. */
  readonly adicionar = input(false);
  /**
   * Handed in by whoever opens the dialog. As it is an input, it has to be read first and then
   * called: fechar()(...).
   */
  readonly fechar = input.required<FecharModal<string>>();

  private readonly cadastro = inject(CadastroService);
  private readonly modais = inject(ModaisService);
  private readonly comLoading = comLoading();

  /**
   * Undefined as long as the template doesn't render the form.
   */
  protected readonly form = viewChild(FormFormularioDirective);
  protected readonly marcas = ['Visa', 'Mastercard', 'Elo'];
  /**
   * Starts as the input says, yet can be set here to switch between list and form. A later change
   * of the input would overwrite what was set.
   */
  protected readonly adicionando = linkedSignal(() => this.adicionar());
  /**
   * Undefined until the first list arrives, which tells loading apart from having no cards.
   */
  protected readonly cartoes = toSignal(this.cadastro.obterCartoes());
  /**
   * inject works here only because field initialisers run while the component is being created;
   * moved into a method called later, it would throw.
   */
  protected readonly formulario = new FormGroup({
    numero: obrigatorio(Validadores.cartao),
    titular: obrigatorio(Validadores.titularCartao),
    validade: obrigatorio(Validadores.validadeCartao(inject(I18N))),
  });
  /**
   * Follows the number while it is typed; null stands for no known brand.
   */
  protected readonly bandeira = toSignal(
    mudanca<string>(this.formulario.controls.numero, true).pipe(map(bandeiraDoCartao)),
    { initialValue: null },
  );

  constructor() {
    addIcons({ add, trashOutline });
  }

  protected adicionarCartao(): void {
    // Clears what an earlier card left in the fields, along with its touched marks, before the
    // form appears.
    this.formulario.reset();
    this.adicionando.set(true);
  }

  protected cancelar(): void {
    this.adicionando.set(false);
  }

  /**
   * Saves first and leaves the form only on success, so a failure costs the person nothing of what
   * was typed.
   */
  protected async salvarCartao(): Promise<void> {
    const campos = this.formulario.getRawValue();
    // The brand is worked out while the full number is at hand; the saved card comes back with a
    // masked one, such as '**** **** **** 1111'.
    const cartao = { ...campos, bandeira: bandeiraDoCartao(campos.numero) };
    const id = await this.comLoading('Adicionando...', async () => {
      const salvo = await this.cadastro.salvarCartao(cartao);
      // An answer without an id counts as a failure. Throwing inside comLoading shows this message
      // to the person and leaves id empty.
      if (!salvo?.id) throw new Error('Não foi possível salvar o cartão, tente novamente!');
      return salvo.id;
    });
    // The error was shown already: form and dialog stay as they are for another try.
    if (!id) return;
    // With adicionar the caller waits for the id, so the dialog closes with it. Otherwise cancelar
    // merely leads back to the list; nothing is undone.
    if (this.adicionar()) await this.fechar()({ role: 'salvar', data: id });
    else this.cancelar();
  }

  protected async excluirCartao({ id }: Cartao): Promise<void> {
    const pergunta = 'Você tem certeza que deseja excluir este cartão?';
    // Nothing is sent unless the person confirms. The card leaves the list through the stream
    // behind cartoes.
    if (await this.modais.confirmacao(pergunta)) await this.cadastro.excluirCartao(id);
  }
}
