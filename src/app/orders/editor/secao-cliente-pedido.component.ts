import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonInput } from '@ionic/angular/ion-input';
import { opcoesCadastroCliente } from '../../core/enums/cliente';
import { FormCampoAutocompleteComponent } from '../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormCampoTelefoneComponent } from '../../forms/form-campo-telefone/form-campo-telefone.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { ClientePedido } from './cliente-pedido';
import { FormularioPedido } from './formulario-pedido';

/** The tab, and whose order it is. */
@Component({
  selector: 'app-secao-cliente-pedido',
  imports: [
    FormCampoAutocompleteComponent,
    FormCampoMarcarComponent,
    FormCampoSegmentosComponent,
    FormCampoTelefoneComponent,
    IMPORTS_FORMULARIO,
    IonInput,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-container [formGroup]="form.formulario">
      @if (cliente.comandas()?.length) {
        <form-linha rotulo="Comanda">
          <form-campo-marcar
            formControlName="comanda"
            formCampoFormulario
            [numeroMaximoItens]="0"
            [opcoes]="cliente.comandas()"
          />
        </form-linha>
      }
      <form-linha rotulo="Cliente">
        <form-campo-segmentos
          formControlName="cadastrado"
          formCampoFormulario
          [opcoes]="opcoesCadastroCliente"
        />
        @if (form.cadastrado()) {
          <form-campo-autocomplete
            formControlName="cliente"
            formCampoFormulario
            placeholder="Buscar cliente"
            iconeAvatarPadrao="assets/contato.svg"
            [nrCaracteresBusca]="0"
            [labelsExtras]="['apelido', 'strTelefone']"
            [fnBusca]="cliente.buscar"
          />
        }
      </form-linha>
      @if (!form.cadastrado()) {
        <div class="form-colunas" formGroupName="clienteNaoCadastrado">
          <form-linha [rotulo]="'Nome Completo' + (cliente.obrigatorio() ? ' *' : '')">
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
        </div>
      }
    </ng-container>
  `,
  styles: `
    form-campo-autocomplete {
      margin-top: 8px;
    }
  `,
})
export class SecaoClientePedidoComponent {
  protected readonly cliente = inject(ClientePedido);
  protected readonly form = inject(FormularioPedido);
  protected readonly opcoesCadastroCliente = opcoesCadastroCliente;
}
