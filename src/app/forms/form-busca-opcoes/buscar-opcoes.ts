import { defer, switchMap, type Observable } from 'rxjs';
import type { Opcao } from '../../core/utils/opcao.model';

/** The options whose label fits the text. The search loads with the dialog that shows them. */
export const buscarOpcoes = (texto: string, opcoes: Opcao[]): Observable<Opcao[]> =>
  defer(() => import('../../core/format/search')).pipe(
    switchMap(({ buscarEnquantoDigita }) => buscarEnquantoDigita(texto, opcoes, ['label'])),
  );
