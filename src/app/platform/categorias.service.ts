import { Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { type Editado, RecordService } from '../core/data/record-service';
import { parseServerOptions, type ServerOptions } from '../core/data/server-options';
import { compararTextos } from '../core/utils/comparar';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';

/** The light and the dark tone of a category, as style-sheet colours. */
export interface CorCategoria {
  clara: string;
  escura: string;
}

/** A kind of business: document "/categorias/" and its id. */
export interface CategoriaPlataforma {
  id: string;
  nome: string;
  /** Words and sentences for the search, separated by commas. */
  palavrasChaves?: string | null;
  cor: CorCategoria;
}

export type OpcaoCategoria = Opcao<string, { cor?: CorCategoria | null }>;

/** The kinds of business under which establishments are listed. */
@Injectable({ providedIn: 'root' })
export class CategoriasService {
  private readonly opcoes = new RecordService<ServerOptions<OpcaoCategoria>>('/opcoes', {
    aguardar: true,
  });

  private readonly categorias = new RecordService<CategoriaPlataforma>('/categorias', {
    ordem: (a, b) => compararTextos(a.nome, b.nome),
    aguardar: true,
  });

  obterTodasCategorias(): Observable<CategoriaPlataforma[]> {
    return this.categorias.obterTodos();
  }

  @Memoizar()
  obterTodasOpcoesCategorias(): Observable<OpcaoCategoria[]> {
    return this.opcoes.obter('categorias').pipe(map(parseServerOptions), compartilhar());
  }

  obterCategoria(id: string | null | undefined): Observable<CategoriaPlataforma | null> {
    return this.categorias.obter(id);
  }

  salvarCategoria(categoria: Editado<CategoriaPlataforma>) {
    return this.categorias.salvar(categoria);
  }

  excluirCategoria(id: string) {
    return this.categorias.excluir(id);
  }
}
