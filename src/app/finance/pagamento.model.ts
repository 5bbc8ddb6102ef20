import type { Timestamp } from 'firebase/firestore';
import type { Arquivo } from '../core/files/arquivo.model';
import type { Imagem } from '../core/files/imagem.model';

/** How a booking, an order or an entry was paid: its field `pgto`. */
export interface Pagamento {
  /** Id of the payment method. */
  formaPagamento?: string | null;
  comprovante?: Comprovante | null;
}

/** The proof of an online payment. */
export interface Comprovante {
  /** A new file until the record is saved. */
  arquivo?: Imagem | Arquivo | null;
  /** Null while it waits for the staff. */
  validacao?: { data: Timestamp; usuario: string | null } | null;
}
