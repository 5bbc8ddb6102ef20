/*
 * Reads and writes the categories through one RecordService and turns them into options for a
 * choice field. The lists hold active categories only, and the options are made from the same
 * list; reading a single one by its id has no such condition.
 */
import { Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { onde, type PassoConsulta } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import type { TipoLancamento } from '../core/enums/financeiro';
import { compararPor } from '../core/utils/comparar';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { CategoriaLancamento, OpcaoCategoria } from './lancamento.model';

/** The categories of the cash book's entries. */
@Injectable({ providedIn: 'root' })
export class CategoriasLancamentosService {
  private readonly categorias = new RecordService<CategoriaLancamento>('categoriasLancamentos', {
    ordem: compararPor('tipo', 'nome'),
  });

  @Memoizar()
  obterCategorias(tipo?: TipoLancamento | null): Observable<CategoriaLancamento[]> {
    return this.categorias.obterTodos(...this.categoriasAtivas(tipo));
  }

  @Memoizar()
  obterOpcoesCategorias(tipo?: TipoLancamento | null): Observable<OpcaoCategoria[]> {
    return this.obterCategorias(tipo).pipe(
      map((categorias) => categorias.map((categoria) => this.opcaoCategoria(categoria))),
      compartilhar(),
    );
  }

  obterCategoria(id: string | null | undefined): Observable<CategoriaLancamento | null> {
    return this.categorias.obter(id);
  }

  salvarCategoria(categoria: Editado<CategoriaLancamento>) {
    return this.categorias.salvar(categoria);
  }

  /**
   * Only the flag changes: the category leaves the lists, but obterCategoria can still find it for
   * entries that carry its id.
   */
  inativarCategoria(id: string) {
    return this.categorias.atualizar(id, { ativa: false });
  }

  /**
   * Two different things are called valor: the option's own is the id, the one in extras is the
   * category's amount.
   */
  opcaoCategoria({ id, nome, tipo, valor }: CategoriaLancamento): OpcaoCategoria {
    return { valor: id, label: nome, extras: { tipo, valor } };
  }

  private categoriasAtivas(tipo: TipoLancamento | null | undefined): PassoConsulta[] {
    // Without a type the second condition is left out, which gives the active categories of every
    // type.
    return [onde('ativa', '==', true), ...(tipo ? [onde('tipo', '==', tipo)] : [])];
  }
}
