/*
 * Edits one ingredient of the menu: its name, categories, quantities, price and order. TelaEdicao
 * supplies the steps of reading, saving and removing, and this class gives it the form and the
 * call to CardapioService that belongs to each step. A new ingredient begins with the category
 * that its address names.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoQuantidadeComponent } from '../../../forms/form-campo-quantidade/form-campo-quantidade.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import type { Ingrediente } from '../../../restaurant/cardapio.model';
import { CardapioService } from '../../../restaurant/cardapio.service';

/** What items are made of, and what can be added to them. */
@Component({
  selector: 'app-ingredientes',
  imports: [
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoQuantidadeComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './ingredientes.component.html',
})
export class IngredientesComponent extends TelaEdicao<Ingrediente> {
  private readonly cardapio = inject(CardapioService);
  /**
   * The address 'ingredientes/adicionar/:categoria' fills it, while 'ingredientes/:ingrediente'
   * leaves it null. It has to stand above the form, whose initializer reads it.
   */
  private readonly categoria = inject(ActivatedRoute).snapshot.paramMap.get('categoria');

  /**
   * An ingredient can belong to several categories, so the single id is wrapped in a list:
   * 'pizzas' gives ['pizzas']. Null is passed on as null and not as [null]. Both quantities begin
   * at 1, and the price may stay empty but not be negative.
   */
  readonly formulario = new FormGroup({
    categorias: escolha<string[]>(this.categoria ? [this.categoria] : null, Validators.required),
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    qtdMinima: new FormControl<number | null>(1, Validators.required),
    qtdMaxima: new FormControl<number | null>(1, Validators.required),
    valor: new FormControl<number | null>(null, Validators.min(0)),
    ordem: new FormControl<number | null>(null),
  });

  protected readonly dados$ = this.formUtils.combineLatestObj({
    ingrediente: this.lerRegistro('ingrediente', (id) => this.cardapio.obterIngrediente(id)),
    categorias: this.cardapio.obterOpcoesCategoria(),
  });

  protected salvar() {
    return this.salvarRegistro((ingrediente) => this.cardapio.salvarIngrediente(ingrediente));
  }

  protected excluir() {
    return this.excluirRegistro('Você tem certeza que deseja excluir este Ingrediente?', (id) =>
      this.cardapio.excluirIngrediente(id),
    );
  }
}
