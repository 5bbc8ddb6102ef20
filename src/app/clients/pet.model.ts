import type { Timestamp } from 'firebase/firestore';
import type { CategoriaControle, SexoPet } from '../core/enums/pet';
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

/** An entry of a pet's care record, in the collection "controleAnimal" below the pet. */
export interface ControleAnimal {
  id: string;
  /** Profile of who made the entry. */
  usuario?: string | null;
  data: Timestamp;
  categoria: CategoriaControle;
  /** The product or treatment. */
  nome: string;
  descricao?: string | null;
}
