import type { SexoPet } from '../core/enums/pet';
import type { Imagem } from '../core/files/imagem.model';

/** Document "/estabelecimentos/", its id, "/pets/" and its own. */
export interface Pet {
  id: string;
  /** Client files of the people who look after it. */
  responsaveis: string[];
  nome: string;
  foto?: Imagem | null;
  raca?: string | null;
  pelagem?: string | null;
  /** "yyyy-MM-dd" */
  dataNascimento?: string | null;
  sexo?: SexoPet | null;
  castrado?: boolean;
  racao?: string | null;
  observacoes?: string | null;
  /** Kept by the server. */
  nomeResponsaveis?: string | null;
}
