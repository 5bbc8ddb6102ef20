/*
 * Prepares the menu for the dashboard: the category tree, groups under which items, ingredients
 * and flavours are listed, and sets of ids for warnings. Groups and records are read apart:
 * lerGrupos decides which groups exist, and itens, sabores and ingredientes give the records of
 * one category. The warnings all pass through noCardapio, which applies a rule to the menu
 * options. Most fields are built from others, so their order matters.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  combineLatest,
  debounceTime,
  defaultIfEmpty,
  distinctUntilChanged,
  map,
  type Observable,
  switchMap,
} from 'rxjs';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { iguais } from '../../../core/utils/diff-objetos';
import { Memoizar } from '../../../core/utils/memoizar';
import { InfoFidelizacaoComponent } from '../../../finance/widgets/info-fidelizacao/info-fidelizacao.component';
import { ImagemComponent } from '../../../media/files/imagem/imagem.component';
import type { ItemCardapio, LinhaIngrediente, Sabor } from '../../../restaurant/cardapio.model';
import type { Cardapio } from '../../../restaurant/cardapio-publicado.model';
import { CardapioService } from '../../../restaurant/cardapio.service';
import { categoriasSemSabores, combosNoCardapio } from '../../../restaurant/oferta-cardapio.rules';
import { itensSemPreco } from '../../../restaurant/precos-cardapio.rules';
import { InfoVariacoesComponent } from '../../../restaurant/widgets/info-variacoes.component';
import { BotaoLinhaComponent } from '../botao-linha.component';
import { montarGrupos, nomesIngredientes } from '../grupos-cardapio.rules';
import { Secao, SECAO } from '../secao';
import { LinhaCategoriaComponent } from './linha-categoria.component';

/**
 * The record as read, plus the names of its ingredients in one text ready for display.
 */
type ComNomes<T> = T & { nomesIngredientes: string };

/** The menu: its categories, and what stands in each of them. */
@Component({
  selector: 'app-listas-cardapio',
  imports: [
    BotaoLinhaComponent,
    ImagemComponent,
    InfoFidelizacaoComponent,
    InfoVariacoesComponent,
    LinhaCategoriaComponent,
    SECAO,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './listas-cardapio.component.html',
  styleUrl: '../painel.css',
})
export class ListasCardapioComponent extends Secao {
  private readonly cardapio = inject(CardapioService);

  protected readonly caminho = computed(() => `${this.url()}/r/cardapio`);
  protected readonly categorias$ = this.cardapio.obterCategorias();
  protected readonly combos$ = this.cardapio.obterCombos();
  /**
   * Has to stand above the three groups, since lerGrupos reads it as soon as it is called.
   */
  private readonly todas$ = this.cardapio.obterTodasCategorias();
  protected readonly gruposItens$ = this.lerGrupos((id) => this.cardapio.obterItens(id));
  protected readonly gruposIngredientes$ = this.lerGrupos((id) => this.ingredientes(id));
  protected readonly gruposSabores$ = this.lerGrupos((id) => this.cardapio.obterSabores(id));
  /** How much there is, by item. */
  protected readonly estoque = toSignal(
    this.cardapio
      .obterItensEstoque()
      .pipe(map((estoque) => new Map(estoque.map(({ item, saldo }) => [item, saldo ?? 0])))),
  );
  /** Items that nobody can order until they have a price. */
  protected readonly semPreco = this.noCardapio(itensSemPreco);
  /** Categories with flavours that nobody can choose. */
  protected readonly semSabores = this.noCardapio(categoriasSemSabores);
  /**
   * As a set, so the template can ask for one combo without a search through a list.
   */
  protected readonly combosOferecidos = this.noCardapio(combosNoCardapio);

  @Memoizar()
  protected itens(categoria: string): Observable<ComNomes<ItemCardapio>[]> {
    // Each run of this body builds a new stream, and a template that got another one at every
    // check would subscribe over and over. The decorator must stay for that reason.
    return this.comIngredientes(this.cardapio.obterItens(categoria));
  }

  @Memoizar()
  protected sabores(categoria: string): Observable<ComNomes<Sabor>[]> {
    return this.comIngredientes(this.cardapio.obterSabores(categoria));
  }

  protected ingredientes(categoria: string) {
    // Has no names to add, so the stream of the service goes out as it is; lerGrupos uses it as
    // well.
    return this.cardapio.obterIngredientes(categoria);
  }

  /**
   * Called from field initialisers because toSignal needs an injection context. The signal is
   * undefined until the menu options arrive, so the template must allow for that.
   */
  private noCardapio(regra: (cardapio: Cardapio) => string[]) {
    const cardapio$ = this.cardapio.obterOpcoesCardapio();
    return toSignal(cardapio$.pipe(map((cardapio) => new Set(regra(cardapio)))));
  }

  /** With the categories that hold other categories now, and still such records of their own. */
  private lerGrupos(ler: (categoria: string) => Observable<unknown[]>) {
    // Parents null, a, b, b give [a, b]: an empty list in flatMap drops the null, and the Set
    // drops the repeat. The comparison keeps an equal list from starting all reads again.
    // combineLatest waits for every parent and keeps their order, so index i fits both lists: [[],
    // [item]] leaves just b. With no parents it ends without a value, and defaultIfEmpty then
    // gives the empty list without which no group would ever appear.
    const pais$ = this.todas$.pipe(
      map((todas) => [...new Set(todas.flatMap(({ idCategoriaPai }) => idCategoriaPai || []))]),
      distinctUntilChanged<string[]>(iguais),
      switchMap((pais) =>
        combineLatest(pais.map(ler)).pipe(
          defaultIfEmpty<unknown[][], unknown[][]>([]),
          map((registros) => pais.filter((_, i) => registros[i].length)),
        ),
      ),
    );
    // Categories without children need no read, as montarGrupos finds them by itself; pais adds
    // those that hold both children and records. After a change of the categories this can run
    // first with the former parents, then again once the new reads are in.
    return combineLatest([this.todas$, pais$]).pipe(
      map(([todas, pais]) => montarGrupos(todas, pais)),
    );
  }

  private comIngredientes<T extends { ingredientes?: LinhaIngrediente[] | null }>(
    registros$: Observable<T[]>,
  ): Observable<ComNomes<T>[]> {
    // Joined with all ingredients, so a renamed one shows without a new read of the records.
    // Nothing comes out before both have arrived. debounceTime(0) waits for the next timer turn,
    // so changes to both sides at once give one result. Records are copied, never changed.
    return combineLatest([registros$, this.cardapio.obterTodosIngredientes()]).pipe(
      debounceTime(0),
      map(([registros, ingredientes]) =>
        registros.map((registro) => ({
          ...registro,
          nomesIngredientes: nomesIngredientes(registro.ingredientes, ingredientes),
        })),
      ),
    );
  }
}
