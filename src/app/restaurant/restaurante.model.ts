import type { FormaRetirada } from '../core/enums/pedido';
import type { Opcao } from '../core/utils/opcao.model';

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
  /** Where its orders are prepared. */
  area?: string | null;
  ordem?: number | null;
  ativo: boolean;
}

export interface TeleEntrega {
  id: string;
  nome: string;
  /** The delivery fee. */
  valor?: number | null;
  /** From this value of an order on there is no fee; the text is shown below it. */
  gratis?: { valorMinimo?: number | null; mensagem?: string | null } | null;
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
  /** How many dates it offers, beyond those that everybody gets. */
  quantidadeOpcoes?: number | null;
}

/** Document "restaurante/horarios/data/atual": the hours of single days. Closed is "00:00" to "00:00". */
export interface HorarioAtendimentoDia {
  datas: Record<string, { data: string; inicio: string; termino: string }>;
}

/** A delivery option as the server publishes it. */
export type OpcaoTeleEntrega = Opcao<
  string,
  Pick<TeleEntrega, 'valor' | 'gratis' | 'publica'> & { strValor?: string }
>;
