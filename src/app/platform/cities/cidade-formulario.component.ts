/*
 * Edits one city, or creates it, with its name and its place on the map. The record is read, saved
 * and deleted by the methods inherited from TelaEdicao, which get the calls of CidadesService as
 * callbacks. The fields wait for dados$, and deletion is offered only when guardado() is true.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { Localizacao } from '../../core/location/endereco.model';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { GeoCampoLocalizacaoComponent } from '../../media/maps/geo-campo-localizacao/geo-campo-localizacao.component';
import { type Cidade, CidadesService } from '../cidades.service';

/** A city with its position, by which the directory finds the nearest one. */
@Component({
  selector: 'app-formulario',
  imports: [GeoCampoLocalizacaoComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Cidade"
      [formGroup]="formulario"
      [carregando]="carregando()"
      (formSubmit)="salvar()"
    >
      @if (dados$ | async) {
        <form-linha rotulo="Nome">
          <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
        </form-linha>
        <form-linha rotulo="Localização">
          <geo-campo-localizacao formControlName="localizacao" formCampoFormulario />
        </form-linha>
      }
      @if (guardado()) {
        <ion-button rodape fill="clear" color="danger" (utilsClick)="excluir()">Excluir</ion-button>
      }
    </form-tela>
  `,
})
export class CidadeFormularioComponent extends TelaEdicao<Cidade> {
  private readonly cidades = inject(CidadesService);

  /**
   * The control names are those of Cidade, so the form's value fits the record. The position
   * starts as null and is required, so a new city stays invalid until a place is chosen.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    localizacao: new FormControl<Localizacao | null>(null, Validators.required),
  });

  /**
   * Used by the template only as a condition: no field is drawn before this emits.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    cidade: this.lerRegistro('id', (id) => this.cidades.obterCidade(id)),
  });

  protected salvar() {
    return this.salvarRegistro((cidade) => this.cidades.salvarCidade(cidade));
  }

  /**
   * The callback deletes without looking for establishments in the city; the question asks the
   * administrator to be certain of that first.
   */
  protected excluir() {
    return this.excluirRegistro(
      'Você tem certeza que deseja excluir esta cidade? Exclua somente se tiver certeza de que ela não esta sendo utilizada!',
      (id) => this.cidades.excluirCidade(id),
      'Excluindo...',
      'Excluir cidade',
    );
  }
}
