import { Injectable } from '@angular/core';
import { map, shareReplay, type Observable } from 'rxjs';
import { RecordService } from '../core/data/record-service';
import { parseServerOptions, type ServerOptions } from '../core/data/server-options';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';

/** The light and the dark tone of a category, as style-sheet colours. */
export interface CorCategoria {
  clara: string;
  escura: string;
}

export type OpcaoCategoria = Opcao<string, { cor?: CorCategoria | null }>;

/** The kinds of business under which establishments are listed. */
@Injectable({ providedIn: 'root' })
export class CategoriasService {
  private readonly opcoes = new RecordService<ServerOptions<OpcaoCategoria>>('/opcoes', {
    aguardar: true,
  });

  @Memoizar()
  obterTodasOpcoesCategorias(): Observable<OpcaoCategoria[]> {
    return this.opcoes
      .obter('categorias')
      .pipe(map(parseServerOptions), shareReplay({ bufferSize: 1, refCount: true }));
  }
}
