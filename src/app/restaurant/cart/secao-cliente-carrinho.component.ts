import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonInput } from '@ionic/angular/ion-input';
import { switchMap } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { mudanca } from '../../core/utils/mudanca';
import { FormCampoAutocompleteComponent } from '../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormCampoTelefoneComponent } from '../../forms/form-campo-telefone/form-campo-telefone.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { FormularioCarrinho } from './formulario-carrinho';

/** The staff says for whom the order is. */
@Component({
  selector: 'app-secao-cliente-carrinho',
  imports: [
    FormCampoAutocompleteComponent,
    FormCampoSegmentosComponent,
    FormCampoTelefoneComponent,
    IMPORTS_FORMULARIO,
    IonInput,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-container [formGroup]="formulario()">
      <form-linha [rotulo]="obrigatorio() ? 'Cliente *' : 'Cliente'">
        <form-campo-segmentos
          formControlName="cadastrado"
          formCampoFormulario
          [opcoes]="opcoesCadastro"
        />
        @if (cadastrado() !== 'nao') {
          <form-campo-autocomplete
            formControlName="cliente"
            formCampoFormulario
            placeholder="Buscar cliente"
            iconeAvatarPadrao="assets/contato.svg"
            [nrCaracteresBusca]="0"
            [labelsExtras]="['apelido', 'strTelefone']"
            [fnBusca]="buscarRegistros"
          />
        }
      </form-linha>
      @if (cadastrado() === 'nao') {
        <ng-container formGroupName="clienteNaoCadastrado">
          <form-linha rotulo="Nome Completo">
            <ion-input
              formControlName="nome"
              formCampoFormulario
              autocapitalize="words"
              clearInput
            />
          </form-linha>
          <form-linha rotulo="Telefone">
            <form-campo-telefone formControlName="telefone" formCampoFormulario />
          </form-linha>
        </ng-container>
      }
    </ng-container>
  `,
  styles: `
    form-campo-autocomplete {
      margin-top: 8px;
    }
  `,
})
export class SecaoClienteCarrinhoComponent {
  readonly formulario = input.required<FormularioCarrinho>();
  readonly obrigatorio = input(false);

  protected readonly opcoesCadastro = [
    { valor: 'sim', label: 'Cadastrado' },
    { valor: 'nao', label: 'Não Cadastrado' },
  ];
  protected readonly buscarRegistros = inject(ClientesService).buscaClientes();
  protected readonly cadastrado = toSignal(
    toObservable(this.formulario).pipe(
      switchMap(({ controls }) => mudanca(controls.cadastrado, true, true)),
    ),
  );
}
