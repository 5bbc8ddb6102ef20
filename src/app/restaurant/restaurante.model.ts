import type { FormaRetirada } from '../core/enums/pedido';

/** Where orders are prepared, such as the kitchen or the bar. */
export interface Area {
  id: string;
  nome: string;
  /** Profile ids of the staff who work in it. */
  profissionais?: string[] | null;
}

export interface Mesa {
  id: string;
  nome: string;
  ordem?: number | null;
  /** Tables, pick-up places and delivery options are never deleted: orders refer to them. */
  ativa: boolean;
}

export interface LocalRetirada {
  id: string;
  nome: string;
  ordem?: number | null;
  ativo: boolean;
}

export interface TeleEntrega {
  id: string;
  nome: string;
  /** The delivery fee. */
  valor?: number | null;
  /** Offered to customers. */
  publica?: boolean;
  ordem?: number | null;
  ativa: boolean;
}

/** When orders are taken, and which. */
export interface HorarioAtendimentoRestaurante {
  id: string;
  /** Weekdays, 0 for Sunday. */
  dias: number[];
  /** "HH:mm" */
  inicio: string;
  termino: string;
  /** Ids of menu categories. */
  categorias?: string[] | null;
  formasRetirada?: FormaRetirada[] | null;
  teleEntregas?: string[] | null;
}
