import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ControlContainer } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoAutocompleteComponent } from '../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import type { FnBusca } from '../../forms/form-busca-opcoes/form-busca-opcoes.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormCampoTelefoneComponent } from '../../forms/form-campo-telefone/form-campo-telefone.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';

/**
 * For whom a booking or an order is: one of the clients, or a name and a phone. The form around it has the control
 * `cadastrado`, which chooses between them, and those that are named here.
 *
 *     <app-campo-cliente campo="cliente" avulso="clienteNaoCadastrado" [cadastrado]="..." [buscar]="..." />
 */
@Component({
  selector: 'app-campo-cliente',
  imports: [
    FormCampoAutocompleteComponent,
    FormCampoSegmentosComponent,
    FormCampoTelefoneComponent,
    IMPORTS_FORMULARIO,
    IonInput,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  viewProviders: [
    { provide: ControlContainer, useFactory: () => inject(ControlContainer, { skipSelf: true }) },
  ],
  template: `
    <form-linha [rotulo]="rotulo()">
      <ng-content select="[formLinhaExtra]" ngProjectAs="[formLinhaExtra]" />
      <form-campo-segmentos formControlName="cadastrado" formCampoFormulario [opcoes]="opcoes()" />
      @if (cadastrado()) {
        <form-campo-autocomplete
          formCampoFormulario
          placeholder="Buscar cliente"
          iconeAvatarPadrao="assets/contato.svg"
          [formControlName]="campo()"
          [nrCaracteresBusca]="0"
          [labelsExtras]="labelsExtras()"
          [fnBusca]="buscar()"
        />
      }
    </form-linha>
    @if (!cadastrado()) {
      <div class="form-colunas" [formGroupName]="avulso()">
        <form-linha [rotulo]="rotuloNome()">
          <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
        </form-linha>
        <form-linha rotulo="Telefone">
          <form-campo-telefone formControlName="telefone" formCampoFormulario />
        </form-linha>
      </div>
    }
  `,
  styles: `
    form-campo-autocomplete {
      display: flex;
      margin-top: 8px;
    }
  `,
})
export class CampoClienteComponent {
  /** The control of the chosen client, and the group with "nome" and "telefone" of one who has no file. */
  readonly campo = input.required<string>();
  readonly avulso = input.required<string>();
  readonly cadastrado = input.required<boolean>();
  readonly buscar = input.required<FnBusca>();

  readonly opcoes = input<Opcao[]>([
    { valor: 'sim', label: 'Cadastrado' },
    { valor: 'nao', label: 'Não Cadastrado' },
  ]);
  readonly rotulo = input('Cliente');
  readonly rotuloNome = input('Nome Completo');
  readonly labelsExtras = input(['apelido', 'strTelefone']);
}
