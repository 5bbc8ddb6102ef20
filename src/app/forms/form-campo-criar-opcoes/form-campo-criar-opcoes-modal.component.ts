/*
 * Edits a list of value and label pairs as form rows inside a modal, on top of what ModalLinhas
 * does with rows. An empty list starts with a given number of blank rows. When only labels are
 * asked for, the value may stay blank while editing and is filled from the label as the list is
 * read out. A small directive lets a table cell act as the form line of its field, with the column
 * giving the label id.
 */
import { ChangeDetectionStrategy, Component, Directive, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormBotoesOrdemCamposComponent } from '../form-botoes-ordem-campos/form-botoes-ordem-campos.component';
import { FormCampoFormularioDirective } from '../form-campo-formulario.directive';
import { FormCampoTextoComponent } from '../form-campo-texto/form-campo-texto.component';
import { FormFormularioDirective } from '../form-formulario.directive';
import { LINHA_FORMULARIO, type LinhaFormulario } from '../form-linha/linha-formulario';
import { ModalLinhas } from '../modal-linhas';

/** A cell whose field is named by the heading of its column. */
@Directive({
  selector: '[coluna]',
  providers: [{ provide: LINHA_FORMULARIO, useExisting: ColunaDirective }],
})
export class ColunaDirective implements LinhaFormulario {
  readonly coluna = input.required<string>();
  get idRotulo(): string {
    return this.coluna();
  }
}

/** The editor of the pairs: rows to be written, moved and removed. */
@Component({
  selector: 'form-campo-criar-opcoes-modal',
  imports: [
    ColunaDirective,
    FormBotoesOrdemCamposComponent,
    FormCampoFormularioDirective,
    FormCampoTextoComponent,
    FormFormularioDirective,
    IonButton,
    IonIcon,
    NavModalComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './form-campo-criar-opcoes-modal.component.html',
  styleUrl: './form-campo-criar-opcoes-modal.component.css',
})
export class FormCampoCriarOpcoesModalComponent extends ModalLinhas<Opcao<string>> {
  readonly quantidade = input(0);
  readonly somenteLabel = input(false);
  readonly titulo = input('');
  readonly labels = input<readonly [string, string]>(['', '']);

  constructor() {
    super();
    addIcons({ add });
  }

  /**
   * The base class goes first, and rows present after it are left alone. With quantidade 3, an
   * empty list gets three blank rows, while a list of one pair gets none.
   */
  override ngOnInit(): void {
    super.ngOnInit();
    if (this.itens.length) return;
    for (let i = 0; i < this.quantidade(); i++) this.adicionarItem();
    this.comoAbriu();
  }

  /**
   * With somenteLabel the value is not required, otherwise a new row would stay invalid for a
   * value that lista derives later.
   */
  protected override criarLinha(opcao?: Opcao<string>) {
    const exigido = Validators.required;
    return new FormGroup({
      valor: new FormControl(opcao?.valor ?? null, this.somenteLabel() ? null : exigido),
      label: new FormControl(opcao?.label ?? null, exigido),
    });
  }

  /**
   * The label replaces whatever value the row had: with somenteLabel, a pair "S" and "Sim" comes
   * out as "Sim" and "Sim".
   */
  protected override lista(): Opcao<string>[] {
    const opcoes = super.lista();
    return this.somenteLabel() ? opcoes.map(({ label }) => ({ valor: label, label })) : opcoes;
  }
}
