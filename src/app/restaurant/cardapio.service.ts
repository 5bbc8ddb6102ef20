import { Injectable } from '@angular/core';
import { map, of, shareReplay, switchMap, type Observable } from 'rxjs';
import { onde, ordenar } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { compararPor } from '../core/utils/comparar';
import { Memoizar } from '../core/utils/memoizar';
import type {
  CategoriaCardapio,
  Combo,
  EstoqueItem,
  Ingrediente,
  ItemCardapio,
  Sabor,
  Variacoes,
} from './cardapio.model';
import { temVariacoes } from './cardapio.rules';

type Id = string | null | undefined;

/** The categories below it are read when somebody asks for them. */
export type CategoriaComFilhas = CategoriaCardapio & {
  filhas$: Observable<CategoriaComFilhas[] | null>;
};

/** The menu of the current establishment. */
@Injectable({ providedIn: 'root' })
export class CardapioService {
  private readonly categorias = new RecordService<CategoriaCardapio>(
    'restaurante/cardapio/categorias',
    { ordem: compararPor('ordem', 'nome', 'idCategoriaPai') },
  );
  private readonly itens = new RecordService<ItemCardapio>('restaurante/cardapio/itens', {
    ordem: compararPor('ordem', 'nome'),
  });
  private readonly sabores = new RecordService<Sabor>('restaurante/cardapio/sabores', {
    ordem: compararPor('ordem', 'nome'),
  });
  private readonly ingredientes = new RecordService<Ingrediente>(
    'restaurante/cardapio/ingredientes',
    { ordem: compararPor('ordem', 'nome') },
  );
  private readonly combos = new RecordService<Combo>('restaurante/cardapio/combos', {
    ordem: compararPor('ordem', 'nome'),
  });
  private readonly estoque = new RecordService<EstoqueItem>('restaurante/cardapio/estoque', {
    chave: 'item',
    filtro: [ordenar('quantidade', 'desc')],
  });

  obterTodasCategorias(): Observable<CategoriaCardapio[]> {
    return this.categorias.obterTodos();
  }

  /** Those directly below a category; at the top without one. */
  @Memoizar()
  obterCategorias(pai: string | null = null): Observable<CategoriaComFilhas[]> {
    return this.categorias.obterTodos(onde('idCategoriaPai', '==', pai)).pipe(
      map((categorias) =>
        categorias.map((categoria) => ({
          ...categoria,
          filhas$: categoria.possuiFilhas ? this.obterCategorias(categoria.id) : of(null),
        })),
      ),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  obterCategoria(id: Id): Observable<CategoriaCardapio | null> {
    return this.categorias.obter(id);
  }

  /** Its own variations, else those of the category or of the nearest one above that has some. */
  obterVariacoesCategoria(
    categoria: Id,
    proprias?: Variacoes | null,
  ): Observable<Variacoes | null> {
    return temVariacoes(proprias) ? of(proprias) : this.herdarVariacoes(categoria, []);
  }

  obterItens(categoria: string): Observable<ItemCardapio[]> {
    return this.itens.obterTodos(onde('categoria', '==', categoria));
  }

  obterSabores(categoria: string): Observable<Sabor[]> {
    return this.sabores.obterTodos(onde('categoria', '==', categoria));
  }

  obterIngredientes(categoria: string): Observable<Ingrediente[]> {
    return this.ingredientes.obterTodos(onde('categorias', 'array-contains', categoria));
  }

  obterCombos(): Observable<Combo[]> {
    return this.combos.obterTodos();
  }

  obterItensEstoque(): Observable<EstoqueItem[]> {
    return this.estoque.obterTodos();
  }

  private herdarVariacoes(id: Id, vistas: Id[]): Observable<Variacoes | null> {
    return this.obterCategoria(id).pipe(
      switchMap((categoria) => {
        if (temVariacoes(categoria?.variacoes)) return of(categoria.variacoes);
        const pai = categoria?.idCategoriaPai;
        // Two categories may have been put below each other.
        return pai && !vistas.includes(pai) ? this.herdarVariacoes(pai, [...vistas, id]) : of(null);
      }),
    );
  }
}
