/*
 * Gives access to the menu in its two forms: the published tree, which is only read here, and the
 * records behind it, which the staff edits. Each kind of record has its own RecordService, and the
 * methods mostly add filters, choices and inherited values to it. Saving writes to the records
 * alone; ordering screens see a change once the published tree arrives anew. Categories refer to
 * their parents by id, so full names and inherited variations are worked out from the whole list
 * of categories.
 */
import { inject, Injectable } from '@angular/core';
import { combineLatest, distinctUntilChanged, map, of, type Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { onde, ordenar } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import type { Arquivo } from '../core/files/arquivo.model';
import { galeriaDoRegistro } from '../core/files/galeria.rules';
import type { Imagem } from '../core/files/imagem.model';
import { ImagensService } from '../core/files/imagens.service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compararPor } from '../core/utils/comparar';
import { iguais } from '../core/utils/diff-objetos';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import type {
  CategoriaCardapio,
  Combo,
  EstoqueItem,
  Ingrediente,
  ItemCardapio,
  Sabor,
  Variacoes,
} from './cardapio.model';
import {
  hierarquia,
  opcaoComFoto,
  opcaoIngrediente,
  opcoesComNomeCompleto,
  porId,
  somentePublicos,
  temVariacoes,
  variacoesEfetivas,
} from './cardapio.rules';
import type { Cardapio, NoCardapio, NoCategoria, NoItem } from './cardapio-publicado.model';
import { OpcoesPublicadas } from './opcoes-publicadas';
import { obterCategoria, obterItem } from './precos.rules';

type Id = string | null | undefined;

/** The categories below it are read when somebody asks for them. */
export type CategoriaComFilhas = CategoriaCardapio & {
  /**
   * Emits null, not an empty list, for a category that is not marked as having any below it.
   */
  filhas$: Observable<CategoriaComFilhas[] | null>;
};

/** Pictures may be new ones, which are stored along with the item. */
export type ItemEditado = Omit<Editado<ItemCardapio>, 'imagens'> & {
  imagens?: readonly (Arquivo | Imagem)[] | null;
};

/**
 * Shared by items, flavours and combos: sorted by `ordem`, then by name where that is equal, with
 * the picture used as the avatar of the choice.
 */
const COM_FOTO = {
  ordem: compararPor<{ ordem?: number | null; nome: string }>('ordem', 'nome'),
  opcao: (registro: Parameters<typeof opcaoComFoto>[0]) => opcaoComFoto(registro)!,
  imagens: ['foto' as const],
};

/** The menu of the current establishment. */
@Injectable({ providedIn: 'root' })
export class CardapioService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly imagens = inject(ImagensService);
  private readonly permissoes = inject(PermissoesService);

  private readonly categorias = new RecordService<CategoriaCardapio>(
    'restaurante/cardapio/categorias',
    {
      ordem: compararPor('ordem', 'nome', 'idCategoriaPai'),
      opcao: (categoria) => this.opcaoCategoria(categoria)!,
      imagens: ['foto'],
    },
  );
  private readonly itens = new RecordService<ItemCardapio>('restaurante/cardapio/itens', COM_FOTO);
  private readonly sabores = new RecordService<Sabor>('restaurante/cardapio/sabores', COM_FOTO);
  private readonly ingredientes = new RecordService<Ingrediente>(
    'restaurante/cardapio/ingredientes',
    { ordem: compararPor('ordem', 'nome'), opcao: (registro) => opcaoIngrediente(registro)! },
  );
  private readonly combos = new RecordService<Combo>('restaurante/cardapio/combos', COM_FOTO);
  /**
   * Stock is keyed by the item's id, so obterEstoque and excluirEstoque take that id and there is
   * one stock record for an item.
   */
  private readonly estoque = new RecordService<EstoqueItem>('restaurante/cardapio/estoque', {
    chave: 'item',
    filtro: [ordenar('quantidade', 'desc')],
  });
  private readonly publicado = new OpcoesPublicadas<NoCardapio>('cardapio');

  // The published menu, from which everybody orders

  /** @param publicas without what customers don't see; the staff sees it all the same */
  @Memoizar()
  obterCategoriasCardapio(publicas = false): Observable<NoCardapio[]> {
    // The permission is only asked for when `publicas` is set; otherwise `of(true)` lets the whole
    // tree through. With `publicas` and no permission, private nodes are dropped, and so are
    // categories left without content. Nothing is emitted until both the tree and the permission
    // have arrived.
    return combineLatest([
      this.publicado.obterTodas(),
      publicas ? this.permissoes.possuiPermissaoEstabelecimento(false, true) : of(true),
    ]).pipe(
      map(([nos, tudo]) => (tudo ? nos : somentePublicos(nos))),
      compartilhar(),
    );
  }

  @Memoizar()
  obterDadosCardapio(publicas = false): Observable<{ opcoes: NoCardapio[] }> {
    return this.obterCategoriasCardapio(publicas).pipe(map((opcoes) => ({ opcoes })));
  }

  /** Every category and item by its id, private ones included. */
  @Memoizar()
  obterOpcoesCardapio(): Observable<Cardapio> {
    // The index is shared among subscribers, so the tree need not be walked again for each single
    // category or item that is looked up.
    return this.publicado.obterTodas().pipe(map(porId), compartilhar());
  }

  @Memoizar()
  obterCategoriaOpcoesCardapio(id: Id): Observable<NoCategoria | null> {
    // Without an id the answer is null at once, with no need to wait for the published menu.
    if (!id) return of(null);
    return this.obterOpcoesCardapio().pipe(map((cardapio) => obterCategoria(cardapio, id)));
  }

  @Memoizar()
  obterItemOpcoesCardapio(id: Id): Observable<NoItem | null> {
    if (!id) return of(null);
    return this.obterOpcoesCardapio().pipe(map((cardapio) => obterItem(cardapio, id)));
  }

  // Its records, which the staff edits

  obterTodasCategorias(): Observable<CategoriaCardapio[]> {
    return this.categorias.obterTodos();
  }

  /** Those directly below a category; at the top without one. */
  @Memoizar()
  obterCategorias(pai: string | null = null): Observable<CategoriaComFilhas[]> {
    // A null parent is a condition like any other here and finds the top level, not all
    // categories. The call for the level below only prepares its stream: the next recursion sits
    // inside that stream's `map`, so it goes no deeper until somebody subscribes to `filhas$`.
    return this.categorias.obterTodos(onde('idCategoriaPai', '==', pai)).pipe(
      map((categorias) =>
        categorias.map((categoria) => ({
          ...categoria,
          filhas$: categoria.possuiFilhas ? this.obterCategorias(categoria.id) : of(null),
        })),
      ),
      compartilhar(),
    );
  }

  obterCategoria(id: Id): Observable<CategoriaCardapio | null> {
    return this.categorias.obter(id);
  }

  /** Those with a button on the restaurant's home page. */
  @Memoizar()
  obterCategoriasTelaInicial(): Observable<CategoriaCardapio[]> {
    // All three conditions must hold, so a category that is inactive or private loses its button
    // even while the button's own flag stays on.
    return this.categorias.obterTodos(
      onde('exibirBotaoTelaInicial', '==', true),
      onde('publica', '==', true),
      onde('ativa', '==', true),
    );
  }

  /** All of them, by their full names. */
  @Memoizar()
  obterOpcoesCategoria(): Observable<Opcao<string>[]> {
    return this.obterTodasCategorias().pipe(map(opcoesComNomeCompleto), compartilhar());
  }

  @Memoizar()
  obterOpcaoCategoria(id: Id): Observable<Opcao<string> | null> {
    return this.obterCategoria(id).pipe(map((categoria) => this.opcaoCategoria(categoria)));
  }

  /** With the names of the categories above it. */
  @Memoizar()
  obterNomeCompletoCategoria(id: Id): Observable<string> {
    // The hierarchy comes nearest first and is reversed for reading: 'Pizzas' below 'Jantar' gives
    // ['Pizzas', 'Jantar'] and then 'Jantar - Pizzas'. An unknown id gives an empty text. Any
    // change to a category runs this again, but only a different name is passed on.
    return this.obterTodasCategorias().pipe(
      map((categorias) =>
        hierarquia(id, categorias)
          .map(({ nome }) => nome)
          .reverse()
          .join(' - '),
      ),
      distinctUntilChanged(),
    );
  }

  /** Its own variations, else those of the category or of the nearest one above that has some. */
  @Memoizar()
  obterVariacoesCategoria(
    categoria: Id,
    proprias?: Variacoes | null,
  ): Observable<Variacoes | null> {
    // An empty list or object counts as having none and goes on to the categories. Past this line
    // own variations are ruled out, hence the null given to variacoesEfetivas.
    if (temVariacoes(proprias)) return of(proprias);
    return this.obterTodasCategorias().pipe(
      map((categorias) => variacoesEfetivas(null, categoria, categorias)),
      distinctUntilChanged<Variacoes | null>(iguais),
    );
  }

  /**
   * Here `labelCompleto` is just the category's own name; obterOpcoesCategoria is the one that
   * puts the names above it in front.
   */
  opcaoCategoria(categoria: CategoriaCardapio | null): Opcao<string> | null {
    return (
      categoria && { valor: categoria.id, label: categoria.nome, labelCompleto: categoria.nome }
    );
  }

  salvarCategoria(categoria: Editado<CategoriaCardapio>) {
    return this.categorias.salvar(categoria);
  }

  /**
   * The record stays and is only marked inactive, so items and categories that refer to its id can
   * still find it.
   */
  inativarCategoria(id: string) {
    return this.categorias.atualizar(id, { ativa: false });
  }

  /** Without a category, all items. */
  obterItens(categoria?: Id): Observable<ItemCardapio[]> {
    return this.itens.obterTodos(...daCategoria(categoria));
  }

  obterOpcoesItem(): Observable<Opcao[]> {
    return this.itens.obterOpcoes();
  }

  obterItem(id: Id): Observable<ItemCardapio | null> {
    return this.itens.obter(id);
  }

  @Memoizar()
  obterOpcaoItem(id: Id): Observable<Opcao<string> | null> {
    return this.obterItem(id).pipe(map(opcaoComFoto));
  }

  /** @param guardado as it is stored by now */
  async salvarItem(item: ItemEditado, guardado?: ItemCardapio | null) {
    // The id is settled before anything is stored, because the pictures go under the item's path
    // and a new item has none yet.
    const id = item.id || this.bancoDados.gerarNovoId();
    // A missing `imagens` key means that the gallery was not edited, and the item is saved without
    // touching on it. Null or an empty list does have the key and goes on as a gallery without
    // pictures.
    if (!('imagens' in item)) return this.itens.salvar({ ...(item as Editado<ItemCardapio>), id });
    const imagens: Imagem[] = [];
    for (const imagem of item.imagens ?? []) {
      // Pictures are stored one after another, which keeps their order, and one that yields no
      // result is left out. If storing one fails, the error leaves this method before the item is
      // saved.
      const guardada = await this.imagens.salvarImagem(this.itens.caminhoAtual(id)!, imagem);
      if (guardada) imagens.push(guardada);
    }
    // The list has to become the record's form, pictures under the keys "0", "1" and so on; the
    // stored item is passed along for that step.
    return this.itens.salvar({ ...item, id, imagens: galeriaDoRegistro(imagens, guardado) });
  }

  /**
   * Like a category, an item is only marked inactive, whereas combos, flavours and ingredients go
   * through `excluir`.
   */
  inativarItem(id: string) {
    return this.itens.atualizar(id, { ativo: false });
  }

  obterCombos(): Observable<Combo[]> {
    return this.combos.obterTodos();
  }

  obterOpcoesCombo(): Observable<Opcao[]> {
    return this.combos.obterOpcoes();
  }

  obterCombo(id: Id): Observable<Combo | null> {
    return this.combos.obter(id);
  }

  @Memoizar()
  obterOpcaoCombo(id: Id): Observable<Opcao<string> | null> {
    return this.obterCombo(id).pipe(map(opcaoComFoto));
  }

  salvarCombo(combo: Editado<Combo>) {
    return this.combos.salvar(combo);
  }

  excluirCombo(id: string): Promise<true | null> {
    return this.combos.excluir(id);
  }

  /** Without a category, all flavours. */
  obterSabores(categoria?: Id): Observable<Sabor[]> {
    return this.sabores.obterTodos(...daCategoria(categoria));
  }

  obterOpcoesSabor(categoria?: Id): Observable<Opcao[]> {
    return this.sabores.obterOpcoes(...daCategoria(categoria));
  }

  obterSabor(id: Id): Observable<Sabor | null> {
    return this.sabores.obter(id);
  }

  @Memoizar()
  obterOpcaoSabor(id: Id): Observable<Opcao<string> | null> {
    return this.obterSabor(id).pipe(map(opcaoComFoto));
  }

  salvarSabor(sabor: Editado<Sabor>) {
    return this.sabores.salvar(sabor);
  }

  excluirSabor(id: string): Promise<true | null> {
    return this.sabores.excluir(id);
  }

  obterTodosIngredientes(): Observable<Ingrediente[]> {
    return this.ingredientes.obterTodos();
  }

  obterIngredientes(categoria: Id): Observable<Ingrediente[]> {
    // No category means no ingredients here, unlike items and flavours, where it means all of
    // them.
    if (!categoria) return of([]);
    // An ingredient lists several categories, so the test is whether the list contains this one,
    // not whether they are equal.
    return this.ingredientes.obterTodos(onde('categorias', 'array-contains', categoria));
  }

  obterIngrediente(id: Id): Observable<Ingrediente | null> {
    return this.ingredientes.obter(id);
  }

  @Memoizar()
  obterOpcaoIngrediente(id: Id): Observable<Opcao<string> | null> {
    return this.obterIngrediente(id).pipe(map(opcaoIngrediente));
  }

  salvarIngrediente(ingrediente: Editado<Ingrediente>) {
    return this.ingredientes.salvar(ingrediente);
  }

  excluirIngrediente(id: string): Promise<true | null> {
    return this.ingredientes.excluir(id);
  }

  obterItensEstoque(): Observable<EstoqueItem[]> {
    return this.estoque.obterTodos();
  }

  /** Null while the item never runs out. */
  obterEstoque(item: Id): Observable<EstoqueItem | null> {
    return this.estoque.obter(item);
  }

  /** Orders count anew from here. */
  salvarEstoque({ item, nome, quantidade }: Pick<EstoqueItem, 'item' | 'nome' | 'quantidade'>) {
    // Setting a quantity of 20 also sets `saldo` to 20 and the count of orders to 0. The three
    // belong together: with an old balance or count, orders from before this moment would still
    // weigh on the new quantity. The date comes from dataServidor rather than from the device's
    // clock.
    return this.estoque.salvar({
      item,
      nome,
      quantidade,
      saldo: quantidade,
      pedidosAposAtualizacao: 0,
      dataAtualizacao: this.bancoDados.dataServidor(),
    });
  }

  /**
   * Removing the record does not mean sold out: an item without one has no limit.
   */
  excluirEstoque(item: string): Promise<true | null> {
    return this.estoque.excluir(item);
  }
}

/**
 * An empty or missing category gives no condition at all, so the spread adds nothing to the query.
 * As a constant it is only set once the module has run through, which is early enough because the
 * methods use it when called.
 */
const daCategoria = (categoria: Id) => (categoria ? [onde('categoria', '==', categoria)] : []);
