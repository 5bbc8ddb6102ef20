/*
 * Shows the client field, either for a registered client or for one typed in by hand, bound to the
 * cart's form by control name. The control cadastrado decides which, and is followed as a signal
 * so that this OnPush view redraws when it changes.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import { ReactiveFormsModule } from '@angular/forms';
import { ClientesService } from '../../clients/clientes.service';
import { CampoClienteComponent } from '../../clients/widgets/campo-cliente.component';
import { mudanca } from '../../core/utils/mudanca';
import type { FormularioCarrinho } from './formulario-carrinho';

/** The staff says for whom the order is. */
@Component({
  selector: 'app-secao-cliente-carrinho',
  imports: [CampoClienteComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-container [formGroup]="formulario()">
      <app-campo-cliente
        campo="cliente"
        avulso="clienteNaoCadastrado"
        [cadastrado]="cadastrado() !== 'nao'"
        [rotulo]="obrigatorio() ? 'Cliente *' : 'Cliente'"
        [buscar]="buscarRegistros"
      />
    </ng-container>
  `,
})
export class SecaoClienteCarrinhoComponent {
  readonly formulario = input.required<FormularioCarrinho>();
  /**
   * Changes only the label; the validators come from setarValidadoresCliente.
   */
  readonly obrigatorio = input(false);

  protected readonly buscarRegistros = inject(ClientesService).buscaClientes();
  /**
   * Undefined until the first value arrives, which the template treats as registered, since it
   * compares with 'nao' only. Another form in the input switches to that form's control.
   */
  protected readonly cadastrado = toSignal(
    toObservable(this.formulario).pipe(
      switchMap(({ controls }) => mudanca(controls.cadastrado, true, true)),
    ),
  );
}
