import type { Timestamp } from 'firebase/firestore';

/** An order. The one that a customer is putting together has the same shape. */
export interface Pedido {
  id: string;
  /** Given by the server. */
  numero?: number;
  dataCadastro?: Timestamp;
  itens?: Record<string, ItemPedido> | null;
}

export interface ItemPedido {
  id: string;
  /** The combo that it is a part of. */
  itemCombo?: string | null;
}
