/*
 * Edits one table of the restaurant, with a name and the order in which it appears. The template
 * subscribes to dados$, which reads the table, and submitting the form leads to salvar. TelaEdicao
 * does the common work in between, and MesasService reads, stores and inactivates the table.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { MesasService } from '../../restaurant/mesas.service';
import type { Mesa } from '../../restaurant/restaurante.model';

/**
 * The fields appear once dados$ has given its first value, so they are not shown before the table
 * was read. The button for removal depends on guardado instead.
 */
@Component({
  selector: 'app-admin-mesas',
  imports: [FormCampoNumericoComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Mesa"
      [formGroup]="formulario"
      [carregando]="carregando()"
      (formSubmit)="salvar()"
    >
      @if (dados$ | async) {
        <form-linha rotulo="Nome">
          <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
        </form-linha>
        <form-linha rotulo="Ordem de aparência">
          <form-campo-numerico formControlName="ordem" formCampoFormulario tipo="inteiro" />
        </form-linha>
      }
      @if (guardado()) {
        <ion-button rodape fill="clear" color="danger" (utilsClick)="inativar()">
          Inativar / Excluir
        </ion-button>
      }
    </form-tela>
  `,
})
export class AdminMesasComponent extends TelaEdicao<Mesa> {
  private readonly mesas = inject(MesasService);

  /**
   * The name cannot be null and must be filled in; the order may stay empty.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    ordem: new FormControl<number | null>(null),
  });

  protected readonly dados$ = this.formUtils.combineLatestObj({
    mesa: this.lerRegistro('mesa', (id) => this.mesas.obterMesa(id)),
  });

  protected salvar() {
    return this.salvarRegistro((mesa) => this.mesas.salvarMesa(mesa));
  }

  /**
   * Goes the way of a removal in the base class, with its question first, but the call at its end
   * is inativarMesa and not a deletion.
   */
  protected inativar() {
    return this.excluirRegistro('Você tem certeza que deseja inativar/excluir esta Mesa?', (id) =>
      this.mesas.inativarMesa(id),
    );
  }
}
