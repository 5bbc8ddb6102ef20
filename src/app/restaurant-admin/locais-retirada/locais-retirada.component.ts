/*
 * Edits one pickup place: its name, the area it belongs to and its position in lists. `dados$`
 * loads the stored place and the areas to choose from in one subscription, and the inherited
 * helpers carry out saving and removal with the LocaisRetiradaService calls given to them. The
 * area chosen here matters elsewhere: AreasComponent refuses to delete an area that a pickup place
 * still names.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { escolha } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { AreasService } from '../../restaurant/areas.service';
import { LocaisRetiradaService } from '../../restaurant/locais-retirada.service';
import type { LocalRetirada } from '../../restaurant/restaurante.model';

/** Where customers fetch their orders. */
@Component({
  selector: 'app-locais-retirada',
  imports: [FormCampoMarcarComponent, FormCampoNumericoComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Local Retirada"
      [formGroup]="formulario"
      [carregando]="carregando()"
      (formSubmit)="salvar()"
    >
      @if (dados$ | async; as dados) {
        <form-linha rotulo="Nome">
          <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
        </form-linha>
        @if (dados.areas?.length) {
          <form-linha rotulo="Área">
            <form-campo-marcar formControlName="area" formCampoFormulario [opcoes]="dados.areas" />
          </form-linha>
        }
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
export class LocaisRetiradaComponent extends TelaEdicao<LocalRetirada> {
  private readonly locais = inject(LocaisRetiradaService);

  /**
   * `area` holds a single id, not a list, and that id is what AreasComponent compares with its own
   * record. Just the name is required; a place may be saved without an area or an order.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    area: escolha<string>(),
    ordem: new FormControl<number | null>(null),
  });

  /**
   * When `areas` comes back empty the template leaves out the row for it, and the control keeps
   * the value it has.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    local: this.lerRegistro('id', (id) => this.locais.obterLocalRetirada(id)),
    areas: inject(AreasService).obterOpcoesArea(),
  });

  protected salvar() {
    return this.salvarRegistro((local) => this.locais.salvarLocalRetirada(local));
  }

  /**
   * The button speaks of both inactivating and deleting, but a single call stands behind it,
   * `inativarLocalRetirada`. It is offered once there is a stored record, so a place still being
   * created cannot get here.
   */
  protected inativar() {
    return this.excluirRegistro(
      'Você tem certeza que deseja inativar/excluir esta Local Retirada?',
      (id) => this.locais.inativarLocalRetirada(id),
    );
  }
}
