import type { Timestamp } from 'firebase/firestore';
import type { BlocoConteudo } from '../core/content/bloco-conteudo.model';

/** The platform's terms of use: document "/configuracoes/termosUso". */
export interface TermosUso {
  /** Older ones are plain HTML. */
  texto: BlocoConteudo | string | null;
  /** Who accepted earlier than this is asked again. */
  dataAtualizacao?: Timestamp | null;
}
