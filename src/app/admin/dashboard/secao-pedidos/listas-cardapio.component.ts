import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, debounceTime, map, type Observable } from 'rxjs';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { Memoizar } from '../../../core/utils/memoizar';
import { InfoFidelizacaoComponent } from '../../../finance/widgets/info-fidelizacao/info-fidelizacao.component';
import { ImagemComponent } from '../../../media/files/imagem/imagem.component';
import type { ItemCardapio, LinhaIngrediente, Sabor } from '../../../restaurant/cardapio.model';
import { CardapioService } from '../../../restaurant/cardapio.service';
import { InfoVariacoesComponent } from '../../../restaurant/widgets/info-variacoes.component';
import { BotaoLinhaComponent } from '../botao-linha.component';
import { montarGrupos, nomesIngredientes } from '../grupos-cardapio.rules';
import { Secao, SECAO } from '../secao';
import { LinhaCategoriaComponent } from './linha-categoria.component';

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
  protected readonly grupos$ = this.cardapio.obterTodasCategorias().pipe(map(montarGrupos));
  /** How much there is, by item. */
  protected readonly estoque = toSignal(
    this.cardapio
      .obterItensEstoque()
      .pipe(map((estoque) => new Map(estoque.map(({ item, saldo }) => [item, saldo ?? 0])))),
  );

  @Memoizar()
  protected itens(categoria: string): Observable<ComNomes<ItemCardapio>[]> {
    return this.comIngredientes(categoria, this.cardapio.obterItens(categoria));
  }

  @Memoizar()
  protected sabores(categoria: string): Observable<ComNomes<Sabor>[]> {
    return this.comIngredientes(categoria, this.cardapio.obterSabores(categoria));
  }

  protected ingredientes(categoria: string) {
    return this.cardapio.obterIngredientes(categoria);
  }

  private comIngredientes<T extends { ingredientes?: LinhaIngrediente[] | null }>(
    categoria: string,
    registros$: Observable<T[]>,
  ): Observable<ComNomes<T>[]> {
    return combineLatest([registros$, this.cardapio.obterIngredientes(categoria)]).pipe(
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
