/*
 * Edits a list of entries in a dialog, where an entry has an icon, a title and a description. The
 * template loops over linhas() and binds a fieldset by its position to the group at the same index
 * of the form array named itens, so the rows and the array must keep the same order. The order
 * buttons receive that array and the index and work on it directly. The Salvar button stands
 * outside the form element, so it submits through the form's template reference, and salvar() runs
 * on formSubmit.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import { OpcoesIcones } from '../../../core/enums/icones-site';
import { escolha } from '../../../forms/escolha';
import { FormBotoesOrdemCamposComponent } from '../../../forms/form-botoes-ordem-campos/form-botoes-ordem-campos.component';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_FORMULARIO } from '../../../forms/imports-formulario';
import { ModalLinhas } from '../../../forms/modal-linhas';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import type { ItemConteudoSite } from '../../site.model';

/**
 * The loop tracks the row object and not its position: the same object keeps its fieldset, while a
 * new object gets a new one with its directives bound to the current index.
 */
@Component({
  selector: 'app-campo-itens-modal',
  imports: [
    FormBotoesOrdemCamposComponent,
    FormCampoMarcarComponent,
    FormCampoTextoComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonIcon,
    IonInput,
    NavModalComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Itens" (sair)="fecharModal()">
      <form #form="formFormulario" formFormulario [formGroup]="formulario" (formSubmit)="salvar()">
        <ng-container formArrayName="itens">
          @for (linha of linhas(); track linha) {
            <fieldset [formGroupName]="$index">
              <form-linha rotulo="Ícone">
                <form-campo-marcar
                  formControlName="icone"
                  formCampoFormulario
                  [numeroMaximoItens]="0"
                  [opcoes]="icones"
                />
              </form-linha>
              <form-linha rotulo="Título / Descrição">
                <div>
                  <ion-input
                    formControlName="titulo"
                    formCampoFormulario
                    placeholder="Título"
                    autocapitalize="words"
                    clearInput
                  />
                </div>
                <div>
                  <form-campo-texto
                    formControlName="descricao"
                    formCampoFormulario
                    placeholder="Descrição"
                  />
                </div>
              </form-linha>
              <form-botoes-ordem-campos class="small" [formArray]="itens" [index]="$index" />
            </fieldset>
          }
        </ng-container>
        <ion-button fill="outline" (click)="adicionarItem()">
          <ion-icon slot="start" name="add" aria-hidden="true" />
          Adicionar Ítem
        </ion-button>
      </form>
      <ion-button acao (click)="form.triggerSubmit()">Salvar</ion-button>
    </nav-modal>
  `,
  styles: `
    fieldset {
      margin: 0 0 var(--espaco);
      padding: 0 0 var(--espaco);
      border: 0;
      border-bottom: 1px solid var(--ion-border-color);
    }
    /* Each with its own error below it. */
    form-linha div + div {
      margin-top: 8px;
    }
  `,
})
export class CampoItensModalComponent extends ModalLinhas<ItemConteudoSite> {
  /**
   * A template reaches only members of its component, so the imported constant needs this field.
   */
  protected readonly icones = OpcoesIcones;

  constructor() {
    super();
    // Registers the drawing under the name that the ion-icon in the template asks for; the two
    // names must agree.
    addIcons({ add });
  }

  /**
   * Without an item the row starts with three nulls, and since the three controls are required the
   * form stays invalid until they are filled. A stored item with only a title gives that title and
   * two nulls, so it must be completed before saving. The keys must equal the formControlName
   * values in the template.
   */
  protected override criarLinha(item?: ItemConteudoSite) {
    return new FormGroup({
      icone: escolha<string>(item?.icone ?? null, Validators.required),
      titulo: new FormControl(item?.titulo ?? null, Validators.required),
      descricao: new FormControl(item?.descricao ?? null, Validators.required),
    });
  }
}
