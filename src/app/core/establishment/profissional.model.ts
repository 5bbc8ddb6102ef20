import type { PermissoesProfissional } from '../enums/profissional';
import type { Imagem } from '../files/imagem.model';

export interface Profissional {
  /** Profile id, also the document's. */
  usuario: string;
  nome?: string | null;
  foto?: Imagem | null;
  /** The agendas that the member works on, in the member's own order. */
  agendas?: string[] | null;
  permissoes?: PermissoesProfissional[] | null;
  ordem?: number | null;
}
