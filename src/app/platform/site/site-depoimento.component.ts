/*
 * Edits one customer testimonial: photo, name, company, message and a star rating. The fields are
 * drawn once dados$ has given a value, while the delete button depends on guardado(), so a
 * testimonial that is not stored yet offers no deletion. The base class leads reading, saving and
 * deleting, and calls back into the service with the id or the data.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import type { DepoimentoSite } from '../site.model';
import { SiteService } from '../site.service';

/**
 * Shared by the three text controls: they may not be empty, and a reset brings back the empty
 * string, which keeps null out of their type.
 */
const exigido = { nonNullable: true, validators: Validators.required };

/** What a customer says of the product, on the public site. */
@Component({
  selector: 'app-depoimentos',
  imports: [
    ArqCampoImagemComponent,
    FormCampoNumericoComponent,
    FormCampoTextoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Depoimento"
      [formGroup]="formulario"
      [carregando]="carregando()"
      (formSubmit)="salvar()"
    >
      @if (dados$ | async) {
        <form-linha rotulo="Foto">
          <arq-campo-imagem formControlName="foto" formCampoFormulario podeSelecionar />
        </form-linha>
        <form-linha rotulo="Nome">
          <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
        </form-linha>
        <form-linha rotulo="Empresa">
          <ion-input
            formControlName="empresa"
            formCampoFormulario
            autocapitalize="words"
            clearInput
          />
        </form-linha>
        <form-linha rotulo="Mensagem">
          <form-campo-texto formControlName="mensagem" formCampoFormulario />
        </form-linha>
        <form-linha rotulo="Estrelas">
          <form-campo-numerico formControlName="estrelas" formCampoFormulario tipo="inteiro" />
        </form-linha>
      }
      @if (guardado()) {
        <ion-button rodape fill="clear" color="danger" (utilsClick)="excluir()">Excluir</ion-button>
      }
    </form-tela>
  `,
})
export class SiteDepoimentoComponent extends TelaEdicao<DepoimentoSite> {
  private readonly site = inject(SiteService);

  /**
   * The rating starts at 5 and accepts 0 to 5 with both ends included, so 0 passes, also under
   * required, while 6 and -1 fail. These validators do not refuse 4.5; whole numbers are asked for
   * by tipo="inteiro" on the field in the template. The photo starts as null and must be chosen
   * before the form is valid.
   */
  readonly formulario = new FormGroup({
    foto: new FormControl<DepoimentoSite['foto']>(null, Validators.required),
    nome: new FormControl('', exigido),
    empresa: new FormControl('', exigido),
    mensagem: new FormControl('', exigido),
    estrelas: new FormControl(5, {
      nonNullable: true,
      validators: [Validators.required, Validators.min(0), Validators.max(5)],
    }),
  });

  /**
   * The template waits for this object through the async pipe. It is an object even if the
   * testimonial inside is null, and therefore truthy once it arrives.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    depoimento: this.lerRegistro('id', (id) => this.site.obterDepoimento(id)),
  });

  /**
   * Passes on what salvarRegistro hands over, with no distinction between new and stored as the
   * category page makes.
   */
  protected salvar() {
    return this.salvarRegistro((depoimento) => this.site.salvarDepoimento(depoimento));
  }

  /**
   * The id comes from excluirRegistro, and the texts are its question, its progress message and
   * its title.
   */
  protected excluir() {
    return this.excluirRegistro(
      'Você tem certeza que deseja excluir este depoimento? ',
      (id) => this.site.excluirDepoimento(id),
      'Excluindo...',
      'Excluir Depoimento',
    );
  }
}
