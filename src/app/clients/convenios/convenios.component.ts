/*
 * Adds, changes or deletes one health plan of a client. The client comes from the address and, for
 * a stored plan, so does its id; `TelaEdicao` runs the common steps and calls back into
 * `ClientesService` with the record or the id. The delete button appears only once there is a
 * stored plan.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { HojeService } from '../../core/time/hoje.service';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { ClientesService } from '../clientes.service';
import type { Convenio } from '../convenio.model';

/** A client's health plan. */
@Component({
  selector: 'app-convenios',
  imports: [FormCampoDataComponent, FormCampoNumericoComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Convênio"
      [formGroup]="formulario"
      [carregando]="carregando()"
      (formSubmit)="salvar()"
    >
      <form-linha rotulo="Nome">
        <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
      </form-linha>
      <form-linha rotulo="Número da Carteira">
        <ion-input formControlName="numeroCarteira" formCampoFormulario type="tel" clearInput />
      </form-linha>
      <form-linha rotulo="Número de Sessões Liberadas">
        <form-campo-numerico
          formControlName="numeroSessoesLiberadas"
          formCampoFormulario
          tipo="inteiro"
        />
      </form-linha>
      <form-linha rotulo="Data">
        <form-campo-data formControlName="data" formCampoFormulario />
      </form-linha>
      @if (guardado()) {
        <ion-button rodape fill="clear" color="danger" (utilsClick)="excluir()">Excluir</ion-button>
      }
    </form-tela>
  `,
})
export class ConveniosComponent extends TelaEdicao<Convenio> {
  private readonly clientes = inject(ClientesService);
  /**
   * Taken from the address once, at creation, and used for every call, so a plan is saved and
   * deleted under the same client from whom it was read.
   */
  private readonly cliente = inject(ActivatedRoute).snapshot.params['cliente'] as string;

  /**
   * Only the name is required. `Validators.min(0)` lets an empty field pass, so the number of
   * sessions may be left out or be 0, but -1 is refused. The date starts as today, in text form
   * and not as a `Date`.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl<string | null>(null, Validators.required),
    numeroCarteira: new FormControl<string | null>(null),
    numeroSessoesLiberadas: new FormControl<number | null>(null, Validators.min(0)),
    data: new FormControl<string | null>(inject(HojeService).hoje()),
  });

  /**
   * Subscribing here starts the reading; with `convenios/adicionar` the address holds no `id`.
   */
  protected readonly convenio = toSignal(
    this.lerRegistro('id', (id) => this.clientes.obterConvenioCliente(this.cliente, id)),
  );

  protected salvar() {
    return this.salvarRegistro((convenio) =>
      this.clientes.salvarConvenioCliente(this.cliente, convenio),
    );
  }

  /**
   * The base class gets the question to ask and the call that deletes, and supplies the plan's id
   * itself.
   */
  protected excluir() {
    return this.excluirRegistro('Você tem certeza que deseja excluir este Convênio?', (id) =>
      this.clientes.excluirConvenioCliente(this.cliente, id),
    );
  }
}
