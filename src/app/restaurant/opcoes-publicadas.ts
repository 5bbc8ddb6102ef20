import { map, type Observable } from 'rxjs';
import { RecordService } from '../core/data/record-service';
import { parseServerOptions, type ServerOptions } from '../core/data/server-options';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';

/** A list that the server keeps ready in a document of the restaurant: what is in use, in its order. */
export class OpcoesPublicadas<O extends Opcao<string>> {
  private readonly documentos = new RecordService<ServerOptions<O>>('restaurante', {
    aguardar: true,
  });

  constructor(private readonly documento: string) {}

  /** For who reads it along with what it decides; `parseServerOptions` reads the list. */
  caminhoAtual(): string | null {
    return this.documentos.caminhoAtual(this.documento);
  }

  @Memoizar()
  obterTodas(): Observable<O[]> {
    return this.documentos.obter(this.documento).pipe(map(parseServerOptions), compartilhar());
  }

  /** Null while the establishment never had any, which is something else than none in use. */
  obterPublicadas(): Observable<O[] | null> {
    return this.documentos
      .obter(this.documento)
      .pipe(map((documento) => documento && parseServerOptions(documento)));
  }

  /** Nothing once it is out of use. */
  @Memoizar()
  obter(id: string | null | undefined): Observable<O | null> {
    return this.obterTodas().pipe(
      map((opcoes) => opcoes.find(({ valor }) => valor === id) ?? null),
      compartilhar(),
    );
  }
}
