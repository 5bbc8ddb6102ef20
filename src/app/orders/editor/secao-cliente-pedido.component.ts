/*
 * Shows the tab and client fields of the order dialog, bound to the form that the dialog provides.
 * It has no providers of its own, so inside the dialog it injects the same instances and its input
 * lands directly in the shared form. The row for the tab is left out while there are none to
 * choose from.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { opcoesCadastroCliente } from '../../core/enums/cliente';
import { CampoClienteComponent } from '../../clients/widgets/campo-cliente.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { ClientePedido } from './cliente-pedido';
import { FormularioPedido } from './formulario-pedido';

/** The tab, and whose order it is. */
@Component({
  selector: 'app-secao-cliente-pedido',
  imports: [CampoClienteComponent, FormCampoMarcarComponent, IMPORTS_FORMULARIO],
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
      <app-campo-cliente
        campo="cliente"
        avulso="clienteNaoCadastrado"
        [cadastrado]="form.cadastrado()"
        [opcoes]="opcoesCadastroCliente"
        [rotuloNome]="cliente.obrigatorio() ? 'Nome Completo *' : 'Nome Completo'"
        [buscar]="cliente.buscar"
      />
    </ng-container>
  `,
})
export class SecaoClientePedidoComponent {
  /**
   * The template passes cliente.buscar on as a bare function, so it has to work without being
   * called on this object.
   */
  protected readonly cliente = inject(ClientePedido);
  protected readonly form = inject(FormularioPedido);
  protected readonly opcoesCadastroCliente = opcoesCadastroCliente;
}
