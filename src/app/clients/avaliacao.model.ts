import type { Timestamp } from 'firebase/firestore';
import type { Observable } from 'rxjs';
import type { Profissional } from '../core/establishment/profissional.model';
import type { Imagem } from '../core/files/imagem.model';

/** An assessment of a client, in a collection below the client's file. */
export interface Avaliacao {
  id: string;
  /** The member of the staff who assessed. */
  profissional?: string | null;
  dataAvaliacao?: Timestamp;
  diagnostico?: string | null;
  queixaPrincipal?: string | null;
  imagens?: Record<string, Imagem> | null;
}

export type AvaliacaoComProfissional = Avaliacao & {
  profissional$: Observable<Profissional | null>;
};
