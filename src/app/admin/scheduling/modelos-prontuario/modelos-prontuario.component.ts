/*
 * Edits a template text made of a name and a content, both required. The inherited screen does the
 * reading, saving and deleting and calls back into this class for the matching service call. The
 * template subscribes to dados$ and shows the fields once it has emitted; the button for deleting
 * depends on guardado() instead.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { ModeloProntuario } from '../../../clients/prontuario.model';
import { ProntuariosService } from '../../../clients/prontuarios.service';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';

/** A text that the staff begins the record of an appointment with. */
@Component({
  selector: 'app-modelos-prontuario',
  imports: [FormCampoTextoComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Modelo Prontuário Atendimento"
      [formGroup]="formulario"
      [carregando]="carregando()"
      (formSubmit)="salvar()"
    >
      @if (dados$ | async) {
        <form-linha rotulo="Nome do Modelo">
          <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
        </form-linha>
        <form-linha rotulo="Conteúdo do Modelo">
          <form-campo-texto formControlName="descricao" formCampoFormulario />
        </form-linha>
      }
      @if (guardado()) {
        <ion-button rodape fill="clear" color="danger" (utilsClick)="excluir()">Excluir</ion-button>
      }
    </form-tela>
  `,
})
export class ModelosProntuarioComponent extends TelaEdicao<ModeloProntuario> {
  private readonly prontuarios = inject(ProntuariosService);

  readonly formulario = new FormGroup({
    nome: new FormControl<string | null>(null, Validators.required),
    descricao: new FormControl<string | null>(null, Validators.required),
  });

  /**
   * Nothing in the template reads modelo from here: the emission itself lets the fields appear.
   * The key 'id' has to stay the same as the parameter in the route.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    modelo: this.lerRegistro('id', (id) => this.prontuarios.obterModelo(id)),
  });

  protected salvar() {
    return this.salvarRegistro((modelo) => this.prontuarios.salvarModelo(modelo));
  }

  /**
   * The question goes in first and the call second, so the service is reached through the
   * callback, with the id the base class hands over.
   */
  protected excluir() {
    return this.excluirRegistro('Você tem certeza que deseja excluir este Modelo!', (id) =>
      this.prontuarios.excluirModelo(id),
    );
  }
}
