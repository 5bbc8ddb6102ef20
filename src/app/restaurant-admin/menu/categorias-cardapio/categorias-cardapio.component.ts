/*
 * Creates or edits a category, and asks before saving when the change bears on prices. The route
 * decides which: its `categoria` is the record to edit or, with the `filha` flag, the parent of a
 * new one. `dados$` gathers the record and the choices for the fields, and follows the chosen
 * parent to read its variations and items. `salvar` first goes through `aceitarPrecos` and writes
 * only if that agrees. The fields build on one another, so the route must be read before the form,
 * and the form before the streams.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { combineLatest, firstValueFrom, map, of, switchMap } from 'rxjs';
import type { Imagem } from '../../../core/files/imagem.model';
import { comLimite } from '../../../core/utils/com-limite';
import { mudanca } from '../../../core/utils/mudanca';
import { converterOptionValor } from '../../../core/utils/opcoes';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import { AreasService } from '../../../restaurant/areas.service';
import type {
  CategoriaCardapio,
  LinhaIngrediente,
  Variacoes,
} from '../../../restaurant/cardapio.model';
import { CardapioService } from '../../../restaurant/cardapio.service';
import { CampoEdicaoIngredientesComponent } from '../campo-ingredientes/campo-edicao-ingredientes.component';
import { CampoVariacoesCriacaoComponent } from '../campo-variacoes/campo-variacoes-criacao.component';
import { ingredientesOferecidos } from '../ingredientes-oferecidos';
import { categoriasPai, perguntaPrecos } from '../menu-editor.rules';

const ESPERA_ITENS = 3_000;

/** A category of the menu, with what holds for all its items. */
@Component({
  selector: 'app-categorias',
  imports: [
    ArqCampoImagemComponent,
    CampoEdicaoIngredientesComponent,
    CampoVariacoesCriacaoComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoTextoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './categorias-cardapio.component.html',
})
export class CategoriasCardapioComponent extends TelaEdicao<CategoriaCardapio> {
  private readonly cardapio = inject(CardapioService);
  /**
   * A snapshot, read once on creation: the form below takes its first parent from it.
   */
  private readonly endereco = inject(ActivatedRoute).snapshot;
  /** Of the address: the one to edit, or the parent of a new one. */
  private readonly categoria = this.endereco.paramMap.get('categoria');
  /**
   * Compared strictly, so a route without the flag counts as editing.
   */
  private readonly filha = this.endereco.data['filha'] === true;

  /**
   * A new child starts with the parent from the address; otherwise the parent is empty until a
   * record fills it. The limits let null pass: a discount may be left out or lie from 0 to 100,
   * both included, and a minimum quantity may be left out but not be 1.
   */
  readonly formulario = new FormGroup({
    idCategoriaPai: escolha<string>(this.filha ? this.categoria : null),
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    descricao: new FormControl<string | null>(null),
    foto: new FormControl<Imagem | null>(null),
    variacoes: new FormControl<Variacoes | null>(null),
    area: escolha<string>(),
    upgrades: new FormControl<LinhaIngrediente[] | null>(null),
    combos: escolha<string[]>(),
    horasAntecedencia: new FormControl<number | null>(null),
    desconto: new FormControl<number | null>(null, [Validators.min(0), Validators.max(100)]),
    quantidadeMinimaItens: new FormControl<number | null>(null, Validators.min(2)),
    exibirBotaoTelaInicial: escolha<boolean>(false),
    exibirCampoObservacoes: escolha<boolean>(true),
    adicionarCarinho: escolha<boolean>(true),
    publica: escolha<boolean>(true),
    ativa: escolha<boolean>(true),
    ordem: new FormControl<number | null>(null),
  });

  /**
   * Feeds both `variacoesPai` and `itensPai`, which have to follow the same choice.
   */
  private readonly pai$ = mudanca<string | null>(
    this.formulario.controls.idCategoriaPai,
    true,
    true,
  );

  /**
   * With `filha` the id in the address is the parent's. Reading it as the record would edit the
   * parent, so `registro` is null then, and `categoriasPai` gets no id of its own either. The
   * ingredients use the address id in both cases. `switchMap` lets go of the former parent when
   * another is chosen, so a late answer for the old one can't replace the new; without a parent
   * the results are null and an empty list.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    registro: this.filha
      ? of(null)
      : this.lerRegistro('categoria', (id) => this.cardapio.obterCategoria(id)),
    categorias: combineLatest([
      this.cardapio.obterOpcoesCategoria(),
      this.cardapio.obterTodasCategorias(),
    ]).pipe(
      map(([opcoes, categorias]) =>
        categoriasPai(opcoes, this.filha ? null : this.categoria, categorias),
      ),
    ),
    areas: inject(AreasService).obterOpcoesArea(),
    ingredientes: ingredientesOferecidos(this.cardapio, of(this.categoria), [
      this.formulario.controls.upgrades,
    ]),
    combos: this.cardapio.obterOpcoesCombo(),
    variacoesPai: this.pai$.pipe(
      switchMap((pai) => (pai ? this.cardapio.obterVariacoesCategoria(pai) : of(null))),
    ),
    itensPai: this.pai$.pipe(switchMap((pai) => (pai ? this.cardapio.obterItens(pai) : of([])))),
  });

  /**
   * The order matters: a refusal ends in false before `salvarRegistro` is called, and nothing is
   * written.
   */
  protected async salvar(): Promise<boolean> {
    return (
      (await this.aceitarPrecos()) &&
      this.salvarRegistro((categoria) => this.cardapio.salvarCategoria(categoria))
    );
  }

  private async aceitarPrecos(): Promise<boolean> {
    const id = this.guardado()?.id;
    // A category not stored yet has no id, so there is nothing to ask.
    if (!id) return true;
    // A device that never read them can't ask for them without a connection.
    const [itens, categorias] = await comLimite(
      firstValueFrom(
        combineLatest([this.cardapio.obterItens(), this.cardapio.obterTodasCategorias()]),
      ),
      ESPERA_ITENS,
      [[], []],
    );
    const { idCategoriaPai, variacoes } = this.formulario.controls;
    // Asks about what the form holds now, not about what is stored. The parent is converted first,
    // because the rule takes a bare id or null.
    const pergunta = perguntaPrecos(itens, categorias, {
      id,
      idCategoriaPai: converterOptionValor(idCategoriaPai.value) as string | null,
      variacoes: variacoes.value,
    });
    // No question means agreement; otherwise only a confirmed answer lets the saving go on.
    return !pergunta || !!(await this.modais.confirmacao(pergunta));
  }
}
