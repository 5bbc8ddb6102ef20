/*
 * Shows a client's name and present phone beside a field for the new one, and checks the change
 * before handing it on. The client comes in through an input and is copied into the form at
 * initialisation. Submitting looks up who already has the number, lets conferirTrocaTelefone judge
 * it, and then shows either a refusal or a question. Nothing is stored here: after a yes, whoever
 * opened the modal gets the data through the fechar function.
 */
import { ChangeDetectionStrategy, Component, inject, input, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { ModaisService, type FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { FormatarDados } from '../../core/format/formatar-dados';
import { FormCampoTelefoneComponent } from '../../forms/form-campo-telefone/form-campo-telefone.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { conferirTrocaTelefone, type TrocaTelefone } from '../cliente.rules';
import { ClientesService } from '../clientes.service';

/** Asks for a client's new phone. Answers "atualizar" with it, once the change was confirmed. */
@Component({
  selector: 'app-modal-cliente-telefone',
  imports: [FormCampoTelefoneComponent, IMPORTS_FORMULARIO, IonButton, IonInput, NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Atualizar Telefone" (sair)="fechar()({ role: 'cancelar' })">
      <form
        #form="formFormulario"
        class="ion-padding"
        formFormulario
        [formGroup]="formulario"
        (formSubmit)="salvar()"
      >
        <form-linha rotulo="Nome">
          <ion-input formControlName="nome" formCampoFormulario />
        </form-linha>
        @if (cliente().telefone) {
          <form-linha rotulo="Telefone Atual">
            <form-campo-telefone formControlName="telefone" formCampoFormulario />
          </form-linha>
        }
        <form-linha rotulo="Telefone Novo">
          <form-campo-telefone formControlName="telefoneNovo" formCampoFormulario />
        </form-linha>
      </form>
      <ion-button acao (click)="form.triggerSubmit()">Atualizar</ion-button>
    </nav-modal>
  `,
})
export class ModalClienteTelefoneComponent implements OnInit {
  private readonly clientes = inject(ClientesService);
  private readonly formatar = inject(FormatarDados);
  private readonly modais = inject(ModaisService);

  readonly cliente = input.required<TrocaTelefone>();
  /** The file of who has the app stays where it is. */
  readonly comApp = input(false);
  /**
   * An input that holds a function, hence the double call fechar()(...): the first reads the
   * input, the second closes the modal with a role. Cancelling sends no data, while "atualizar"
   * carries the whole change.
   */
  readonly fechar = input.required<FecharModal<TrocaTelefone>>();

  /**
   * The first two controls are for display and stay disabled. Angular leaves disabled controls out
   * of the group's value, so telefoneNovo is the one key to be read from it.
   */
  protected readonly formulario = new FormGroup({
    nome: new FormControl<string | null>({ value: null, disabled: true }),
    telefone: new FormControl<string | null>({ value: null, disabled: true }),
    telefoneNovo: new FormControl<string | null>(null, Validators.required),
  });

  ngOnInit(): void {
    // Required inputs cannot be read before they are bound, so the form is filled here and not in
    // its initialiser. patchValue skips keys without a control, such as usuario.
    this.formulario.patchValue(this.cliente());
  }

  protected async salvar(): Promise<void> {
    // Name, old phone and usuario come from the input, since the form's value lacks the disabled
    // fields. The typed number is put over them last.
    const troca = { ...this.cliente(), telefoneNovo: this.formulario.value.telefoneNovo };
    const dono = await this.modais.aguardar(
      this.clientes.obterClienteDoTelefone(troca.telefoneNovo),
    );
    // A number that already belongs to this same client is no conflict: with usuario "a" and an
    // owner whose valor is "a", null is passed as the owner. Any other owner goes to the rules as
    // found.
    const conferida = conferirTrocaTelefone(
      troca,
      (telefone) => this.formatar.formatarInformacao('celular', telefone),
      dono?.valor === troca.usuario ? null : dono,
      !this.comApp(),
    );
    // The rules answer with either recusa or pergunta. After a refusal, as after a no to the
    // question below, fechar is not called, so the number can be corrected and sent again.
    if ('recusa' in conferida) return this.modais.alerta(conferida.recusa, 'Atenção');
    if (await this.modais.confirmacao(conferida.pergunta, 'Atenção')) {
      await this.fechar()({ role: 'atualizar', data: troca });
    }
  }
}
