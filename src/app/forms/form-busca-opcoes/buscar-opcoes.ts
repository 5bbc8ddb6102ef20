import { filter, type Observable } from 'rxjs';
import { buscarEnquantoDigita } from '../../core/format/search';
import type { Opcao } from '../../core/utils/opcao.model';

/** The options whose label fits the text; "nothing found" only after what resembles it was looked for too. */
export function buscarOpcoes(texto: string, opcoes: Opcao[]): Observable<Opcao[]> {
  return buscarEnquantoDigita(texto, opcoes, ['label']).pipe(
    filter((achadas, i) => !texto.trim() || i > 0 || achadas.length > 0),
  );
}
