import type { Timestamp } from 'firebase/firestore';
import type { Imagem } from '../core/files/imagem.model';

/** What was done at an appointment; its id is the booking's. */
export interface Prontuario {
  id: string;
  cliente?: string | null;
  data?: Timestamp;
  descricao?: string | null;
  imagens?: Record<string, Imagem> | null;
  /**
   * What was written offline, when nobody could tell whether a colleague had begun the record: each text under an id of its
   * own, so that none takes the place of another. Who reads the record finds them in `descricao`.
   */
  textos?: Record<string, string>;
  /** Profile of the author. */
  usuario?: string | null;
}

/** A text that the staff begins records and assessments with. */
export interface ModeloProntuario {
  id: string;
  nome: string;
  descricao: string;
}
