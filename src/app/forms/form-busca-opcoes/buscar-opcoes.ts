import type { Observable } from 'rxjs';
import { buscarEnquantoDigita } from '../../core/format/search';
import type { Opcao } from '../../core/utils/opcao.model';

/** The options whose label fits the text. */
export const buscarOpcoes = (texto: string, opcoes: Opcao[]): Observable<Opcao[]> =>
  buscarEnquantoDigita(texto, opcoes, ['label']);
