/*
 * Edits one category, or creates it, through a reactive form. TelaEdicao supplies the reading,
 * saving and deleting of the record, and this class gives it the form and the matching calls of
 * CategoriasService. The fields are drawn once dados$ has emitted; submitting the form leads to
 * salvar, and the button for deletion appears only when guardado() is true.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { Validadores } from '../../forms/validadores';
import { CategoriasService, type CategoriaPlataforma } from '../categorias.service';
import { AmostraCorComponent } from '../widgets/amostra-cor.component';

/**
 * Shared by both tones, so they keep the same rules: filled in, and accepted by Validadores.cor.
 * With nonNullable a reset goes back to the initial text instead of null.
 */
const cor = { nonNullable: true, validators: [Validators.required, Validadores.cor] };

/** A kind of business, with the two tones in which the directory shows it. */
@Component({
  selector: 'app-formulario',
  imports: [AmostraCorComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Categoria"
      [formGroup]="formulario"
      [carregando]="carregando()"
      (formSubmit)="salvar()"
    >
      @if (dados$ | async) {
        <form-linha rotulo="Nome">
          <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
        </form-linha>
        <form-linha
          rotulo="Palavras chaves p/ busca"
          dica="Informe as palavras separadas ou sentenças separando por vírgula."
        >
          <ion-input
            formControlName="palavrasChaves"
            formCampoFormulario
            autocapitalize="words"
            clearInput
          />
        </form-linha>
        <div class="form-colunas" formGroupName="cor">
          @for (tom of tons; track tom.campo) {
            <form-linha [rotulo]="tom.rotulo">
              @if (formulario.value.cor?.[tom.campo]; as cor) {
                <app-amostra-cor formLinhaExtra [cores]="[cor]" />
              }
              <ion-input
                [formControlName]="tom.campo"
                formCampoFormulario
                [placeholder]="tom.exemplo"
                clearInput
              />
            </form-linha>
          }
        </div>
      }
      @if (guardado()) {
        <ion-button rodape fill="clear" color="danger" (utilsClick)="excluir()">Excluir</ion-button>
      }
    </form-tela>
  `,
})
export class CategoriaFormularioComponent extends TelaEdicao<CategoriaPlataforma> {
  private readonly categorias = inject(CategoriasService);

  /**
   * Each campo must be the name of a control in the cor group, as the template uses it both to
   * bind the input and to read the colour of the sample. The const assertion keeps the names as
   * literal types, so that the lookup is type-checked.
   */
  protected readonly tons = [
    { campo: 'escura', rotulo: 'Cor Escura', exemplo: '#1f4b6e' },
    { campo: 'clara', rotulo: 'Cor Clara', exemplo: '#dbe7f0' },
  ] as const;

  readonly formulario = new FormGroup({
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    palavrasChaves: new FormControl<string | null>(''),
    cor: new FormGroup({
      escura: new FormControl('', cor),
      clara: new FormControl('', cor),
    }),
  });

  /**
   * The template takes no value from here, only the sign that there is something to draw. The
   * changes of cor are included because each emission makes the async pipe mark this OnPush view,
   * and the samples are then redrawn from formulario.value.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    categoria: this.lerRegistro('id', (id) => this.categorias.obterCategoria(id)),
    cor: this.formulario.controls.cor.valueChanges,
  });

  protected salvar() {
    return this.salvarRegistro((categoria) => this.categorias.salvarCategoria(categoria));
  }

  /**
   * The question leaves it to the administrator to know whether the category is in use; the
   * callback goes straight to the deletion.
   */
  protected excluir() {
    return this.excluirRegistro(
      'Você tem certeza que deseja excluir esta categoria? Exclua somente se tiver certeza de que ela não esta sendo utilizada!',
      (id) => this.categorias.excluirCategoria(id),
      'Excluindo...',
      'Excluir categoria',
    );
  }
}
