/*
 * Lets the staff edit the one text field `observacoes` of a client. `TelaEdicao` does the reading
 * and saving; this class gives it the form and the two calls to `ClientesService`. The form stays
 * read-only until a client has been read.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import { filter } from 'rxjs';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import type { Cliente } from '../cliente.model';
import { ClientesService } from '../clientes.service';

/** What the staff keeps in mind about a client. */
@Component({
  selector: 'app-observacoes',
  imports: [FormCampoTextoComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Observações"
      [formGroup]="formulario"
      [carregando]="carregando()"
      [somenteLeitura]="!cliente()"
      (formSubmit)="salvar()"
    >
      <form-campo-texto
        formControlName="observacoes"
        formCampoFormulario
        placeholder="Observações"
      />
    </form-tela>
  `,
})
export class ObservacoesComponent extends TelaEdicao<Cliente> {
  private readonly clientes = inject(ClientesService);

  /**
   * The name of the control has to match both `formControlName` in the template and the field of
   * `Cliente`.
   */
  readonly formulario = new FormGroup({ observacoes: new FormControl<string | null>(null) });

  /** As last read: when the file moves to another phone, saving says so. */
  protected readonly cliente = toSignal(
    this.lerRegistro('cliente', (id) => this.clientes.obterCliente(id)).pipe(
      filter((cliente) => cliente !== null),
    ),
  );

  /**
   * `salvarRegistro` hands over the client to write; its result is returned to whoever called.
   */
  protected salvar() {
    return this.salvarRegistro((cliente) => this.clientes.salvarCliente(cliente));
  }
}
