/*
 * Edits one flavour: its category, name, picture, ingredients and price. TelaEdicao leads through
 * reading, saving and removing, and calls back into CardapioService with the id or the record. The
 * ingredients on offer follow the category in the form, so changing it there changes the choice
 * without saving first.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import type { Imagem } from '../../../core/files/imagem.model';
import { mudanca } from '../../../core/utils/mudanca';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import type { LinhaIngrediente, Sabor } from '../../../restaurant/cardapio.model';
import { CardapioService } from '../../../restaurant/cardapio.service';
import { CampoEdicaoIngredientesComponent } from '../campo-ingredientes/campo-edicao-ingredientes.component';
import { ingredientesOferecidos } from '../ingredientes-oferecidos';

/** What one chooses within an item, such as the flavours of a pizza. */
@Component({
  selector: 'app-sabores',
  imports: [
    ArqCampoImagemComponent,
    CampoEdicaoIngredientesComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './sabores.component.html',
})
export class SaboresComponent extends TelaEdicao<Sabor> {
  private readonly cardapio = inject(CardapioService);

  /**
   * The category comes from 'sabores/adicionar/:categoria' and is null at the address of an
   * existing flavour. inject works here because field initializers run while the component is
   * being created. A price is required, but it may be 0.
   */
  readonly formulario = new FormGroup({
    categoria: escolha<string>(
      inject(ActivatedRoute).snapshot.paramMap.get('categoria'),
      Validators.required,
    ),
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    foto: new FormControl<Imagem | null>(null),
    ingredientes: new FormControl<LinhaIngrediente[] | null>(null),
    valor: new FormControl<number | null>(null, [Validators.required, Validators.min(0)]),
    somarOcorrencias: escolha<boolean>(true, Validators.required),
    ativo: escolha<boolean>(true, Validators.required),
    ordem: new FormControl<number | null>(null),
  });

  /**
   * Must come after the form, since the stream of the category and the list of rows in use are
   * both taken from its controls. Only one control holds ingredients here, whereas an item passes
   * its upgrades as well.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    sabor: this.lerRegistro('sabor', (id) => this.cardapio.obterSabor(id)),
    categorias: this.cardapio.obterOpcoesCategoria(),
    ingredientes: ingredientesOferecidos(
      this.cardapio,
      mudanca<string | null>(this.formulario.controls.categoria, true, true),
      [this.formulario.controls.ingredientes],
    ),
  });

  /**
   * The record goes to the service as the base class hands it over; a flavour needs no reshaping
   * before it is saved.
   */
  protected salvar() {
    return this.salvarRegistro((sabor) => this.cardapio.salvarSabor(sabor));
  }

  /**
   * The question is passed along with the call, so asking and removing stay together in
   * excluirRegistro.
   */
  protected excluir() {
    return this.excluirRegistro('Você tem certeza que deseja excluir este Sabor?', (id) =>
      this.cardapio.excluirSabor(id),
    );
  }
}
