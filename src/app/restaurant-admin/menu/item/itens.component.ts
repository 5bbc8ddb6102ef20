/*
 * Edits one item of the menu, or begins a new one, empty or as a copy of another. The address
 * decides which, by the parameters categoria, duplicar and item. The streams in dados$ feed the
 * choices on the screen, and several of them also change the form as they run: they clear or
 * restore the price, switch fields on and off, and fill in the stock. The stock has a control
 * outside the form, so it takes part separately in the check for changes and in saving, where it
 * follows the item.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { combineLatest, distinctUntilChanged, filter, map, of, switchMap, tap } from 'rxjs';
import { BancoDadosService } from '../../../core/data/banco-dados.service';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { Funcionalidades } from '../../../core/enums/estabelecimento';
import type { Imagem } from '../../../core/files/imagem.model';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { isNull } from '../../../core/utils/opcoes';
import { compartilhar } from '../../../core/utils/fluxos';
import { mudanca } from '../../../core/utils/mudanca';
import { FidelizacaoService } from '../../../finance/fidelizacao.service';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { FormMascaraDirective } from '../../../forms/form-mascara.directive';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { permitir } from '../../../forms/regras-campos';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import type { ItemCardapio, LinhaIngrediente, Variacoes } from '../../../restaurant/cardapio.model';
import { CardapioService } from '../../../restaurant/cardapio.service';
import { temPrecoProprio } from '../../../restaurant/precos-cardapio.rules';
import { CampoEdicaoIngredientesComponent } from '../campo-ingredientes/campo-edicao-ingredientes.component';
import { CampoVariacoesCriacaoComponent } from '../campo-variacoes/campo-variacoes-criacao.component';
import { ingredientesOferecidos } from '../ingredientes-oferecidos';
import { saboresObrigatorios } from '../menu-editor.rules';

/** The item with its pictures as a list, as the image field has them. */
type ItemEditavel = Omit<ItemCardapio, 'imagens'> & { imagens?: Imagem[] | null };

/**
 * The record keeps pictures under numbers, and the list drops these: { 0: a, 2: b } becomes [a,
 * b]. That is why the item as stored is kept in atual for saving. An item without pictures gets an
 * empty list.
 */
const emEdicao = (item: ItemCardapio): ItemEditavel => ({
  ...item,
  imagens: Object.values(item.imagens ?? {}),
});

/** Digits that are no number; some are stored as one. */
const codigo = (valor: unknown): string | null => (isNull(valor) ? null : String(valor));

/** One thing that the menu sells. The list of them is the dashboard's: `admin/dashboard/secao-pedidos`. */
@Component({
  selector: 'app-itens',
  imports: [
    ArqCampoImagemComponent,
    CampoEdicaoIngredientesComponent,
    CampoVariacoesCriacaoComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoTextoComponent,
    FormMascaraDirective,
    IMPORTS_EDICAO,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './itens.component.html',
})
export class ItensComponent extends TelaEdicao<ItemEditavel> {
  private readonly cardapio = inject(CardapioService);
  /**
   * Read once, when the screen is made. The routes of an item carry one parameter each, so at
   * least two of categoria, duplicar and item are null.
   */
  private readonly endereco = inject(ActivatedRoute).snapshot.paramMap;
  private readonly duplicar = this.endereco.get('duplicar');
  /** One for every attempt to save a new item: its stock may be refused after it. */
  private readonly idNovo = inject(BancoDadosService).gerarNovoId();
  /** As it is stored by now, with the numbers of its pictures. */
  private atual: ItemCardapio | null = null;

  /**
   * The fields below take their streams from these controls, so the form must be initialized
   * before them. The price and the number of required flavours have validators that suit them
   * while in use; dados$ switches both fields as category, variations and flavours change.
   */
  readonly formulario = new FormGroup({
    categoria: escolha<string>(this.endereco.get('categoria'), Validators.required),
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    codigo: new FormControl<string | null>(null),
    descricao: new FormControl<string | null>(null),
    foto: new FormControl<Imagem | null>(null),
    imagens: new FormControl<Imagem[] | null>([]),
    variacoes: new FormControl<Variacoes | null>(null),
    ingredientes: new FormControl<LinhaIngrediente[] | null>(null),
    upgrades: new FormControl<LinhaIngrediente[] | null>(null),
    sabores: new FormControl<number | null>(null),
    saboresObrigatorios: new FormControl<number | null>(1, Validators.min(1)),
    combos: escolha<string[]>(),
    valor: new FormControl<number | null>(null, [Validators.required, Validators.min(0)]),
    fidelizacao: new FormGroup({ pontos: new FormControl<number | null>(null) }),
    nfce: new FormGroup({
      codigoProduto: new FormControl<number | null>(null),
      nrCFOP: new FormControl<string | null>(null, Validators.maxLength(4)),
      nrNCM: new FormControl<string | null>(null, Validators.maxLength(8)),
    }),
    publico: escolha<boolean>(true, Validators.required),
    ativo: escolha<boolean>(true, Validators.required),
    ordem: new FormControl<number | null>(null),
  });
  /** Kept beside the item; it moves with every order, also while somebody looks at it. */
  protected readonly estoque = new FormControl<number | null>(null);

  /** Not while its variations carry the price. */
  protected readonly comPreco = signal(true);

  /**
   * Nearly everything that depends on the category hangs on this stream: flavours, ingredients,
   * inherited variations, child categories and the price.
   */
  private readonly categoria$ = mudanca<string | null>(
    this.formulario.controls.categoria,
    true,
    true,
  );
  /**
   * Used twice in dados$, for the ingredients and again for the upgrades that are left over from
   * them. Both controls are passed because either can hold rows of ingredients.
   */
  private readonly ingredientes$ = ingredientesOferecidos(this.cardapio, this.categoria$, [
    this.formulario.controls.ingredientes,
    this.formulario.controls.upgrades,
  ]).pipe(compartilhar());

  /**
   * The side effects in these streams run only while dados$ is subscribed, so an entry that seems
   * unused on the screen may still be needed. Upgrades leave out what is an ingredient already:
   * with queijo and alho on offer and queijo in use, only alho remains. The number of required
   * flavours is switched on when the category has flavours to offer and the item allows some;
   * comFilhas is true when another category names the chosen one as its parent.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    item: this.lerRegistro('item', (id) =>
      this.cardapio.obterItem(id).pipe(
        tap((item) => (this.atual = item)),
        map((item) => item && emEdicao(item)),
      ),
    ),
    copia: this.duplicar
      ? this.cardapio.obterItem(this.duplicar).pipe(tap((item) => this.duplicarItem(item)))
      : of(null),
    categorias: this.cardapio.obterOpcoesCategoria(),
    comFilhas: combineLatest([this.cardapio.obterTodasCategorias(), this.categoria$]).pipe(
      map(([todas, id]) => !!id && todas.some(({ idCategoriaPai }) => idCategoriaPai === id)),
    ),
    sabores: combineLatest([
      this.categoria$.pipe(switchMap((id) => this.cardapio.obterOpcoesSabor(id))),
      mudanca<number | null>(this.formulario.controls.sabores, true),
    ]).pipe(
      // What is not on the screen must not keep anybody from saving.
      tap(([opcoes, sabores]) =>
        permitir(this.formulario.controls.saboresObrigatorios, !!opcoes.length && !!sabores),
      ),
      map(([opcoes]) => opcoes),
    ),
    combos: this.cardapio.obterOpcoesCombo(),
    ingredientes: this.ingredientes$,
    upgrades: combineLatest([
      this.ingredientes$,
      mudanca<LinhaIngrediente[] | null>(this.formulario.controls.ingredientes, true, true),
    ]).pipe(
      map(([opcoes, usados]) =>
        opcoes.filter(({ valor }) => !usados?.some(({ id }) => id === valor)),
      ),
    ),
    variacoesCategoria: this.categoria$.pipe(
      switchMap((id) => this.cardapio.obterVariacoesCategoria(id)),
    ),
    preco: combineLatest([
      this.categoria$,
      mudanca<Variacoes | null>(this.formulario.controls.variacoes, true, true),
    ]).pipe(
      switchMap(([categoria, variacoes]) => {
        // Taken before the categories are read, since the first answer may clear the field. A
        // later answer to the same choice can then still bring the price back.
        const antes = this.formulario.controls.valor.value;
        // The comparison with the previous result lies within switchMap and so begins anew with
        // each change of category or variations. The field is therefore adjusted for each choice,
        // even when the result is the same as for the one before.
        return this.cardapio.obterTodasCategorias().pipe(
          // A category that is not known yet says nothing about the price.
          filter((todas) => !categoria || todas.some(({ id }) => id === categoria)),
          map((todas) => temPrecoProprio({ categoria: categoria ?? '', variacoes }, todas)),
          distinctUntilChanged(),
          tap((comPreco) => this.ajustarValidacaoCampoValor(comPreco, antes)),
        );
      }),
    ),
    estoque: this.cardapio.obterEstoque(this.endereco.get('item')).pipe(
      tap((estoque) => {
        // A typed quantity is not overwritten by what arrives later. setValue does not make the
        // control dirty, so until somebody types it goes on following the stock. No stock gives
        // null, which is an empty field; a stock without a balance gives 0.
        if (!this.estoque.dirty) this.estoque.setValue(estoque && (estoque.saldo ?? 0));
      }),
    ),
    nfce: inject(PermissoesService)
      .funcionalidadeHabilitada(Funcionalidades.pedidosEmissaoNFCe)
      .pipe(tap((emite) => permitir(this.formulario.controls.nfce, emite))),
    fidelizacao: inject(FidelizacaoService).pontuarCliente(),
  });

  /**
   * A copy stays in the loading state until duplicarItem has dealt with the other item. The stream
   * that calls it is not subscribed yet at this point, so the flag cannot be set after it was
   * cleared.
   */
  constructor() {
    super();
    if (this.duplicar) this.carregando.set(true);
  }

  /**
   * The stock is no part of the form, so a typed quantity counts as a change here. duplicarItem
   * asks this method too before it fills the form.
   */
  override mudanca(): boolean {
    return super.mudanca() || this.estoque.dirty;
  }

  /**
   * Puts the values into the shape that is saved. The number of required flavours is taken out and
   * comes back only when the item allows flavours: 5 required of 3 becomes 3, and with no flavours
   * the field is left out. The local name obrigatorios keeps the imported function of the same
   * name as the field within reach. Fiscal codes go out as text, so a number 5102 becomes '5102'.
   */
  protected override registro(): ItemEditavel {
    const { saboresObrigatorios: obrigatorios, nfce, ...item } = super.registro();
    return {
      ...item,
      ...saboresObrigatorios(item.sabores, obrigatorios),
      nfce: { ...nfce, nrCFOP: codigo(nfce?.nrCFOP), nrNCM: codigo(nfce?.nrNCM) },
    };
  }

  /**
   * Saves the item first, since the stock needs the id that comes back. The stock is left alone
   * when no item was returned.
   */
  protected salvar() {
    return this.salvarRegistro(async (item) => {
      // The record is spread after idNovo, so an id of its own takes precedence. The stored item
      // goes along as second argument.
      const salvo = await this.cardapio.salvarItem({ id: this.idNovo, ...item }, this.atual);
      // Null from the stock makes the whole result null, even though the item has been saved. An
      // untouched stock answers true and so does not count as refused.
      return salvo && (await this.salvarEstoque(salvo.id)) !== null ? salvo : null;
    });
  }

  /**
   * @param antes the price when category and variations were chosen. What the device remembers of a category may be out
   * of date: once the server says otherwise, the price is there again.
   */
  protected ajustarValidacaoCampoValor(comPreco: boolean, antes: number | null): void {
    const { valor } = this.formulario.controls;
    this.comPreco.set(comPreco);
    // Compared with null because 0 is a price as well and has to be cleared too.
    if (!comPreco && valor.value !== null) this.derivar({ valor: null });
    // With 30 in the field, a first answer against an own price empties it, and a second one in
    // favour puts 30 back. If there was no price before, the field stays empty and the required
    // validator asks for one.
    if (comPreco && valor.value === null && antes !== null) this.derivar({ valor: antes });
    permitir(valor, comPreco);
  }

  /** Begins a new item with all that another has, but its name. */
  private duplicarItem(item: ItemCardapio | null): void {
    // What somebody has changed already is not replaced by the copy. The empty name comes after
    // the spread so that it wins over the copied one.
    if (item && !this.mudanca()) this.copiar({ ...emEdicao(item), nome: '' });
    // Stands outside the condition, so that the form also opens when the other item does not exist
    // or was not copied.
    this.carregando.set(false);
  }

  /** Only what somebody typed: orders have moved it meanwhile. */
  private async salvarEstoque(item: string): Promise<unknown> {
    // Any answer but null will do for salvar; true says that there was nothing to store.
    if (!this.estoque.dirty) return true;
    const quantidade = this.estoque.value;
    const { nome } = this.formulario.getRawValue();
    // An emptied field removes the stock of the item, while 0 is stored as a quantity.
    return quantidade === null
      ? this.cardapio.excluirEstoque(item)
      : this.cardapio.salvarEstoque({ item, nome, quantidade });
  }
}
