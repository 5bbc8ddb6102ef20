import type { Imagem } from '../files/imagem.model';
import type { Opcao } from '../utils/opcao.model';

/** A bookable calendar: of a professional, a room or a resource. */
export interface Agenda {
  id: string;
  nome: string;
  foto?: Imagem | null;
  /** City where it serves, when the establishment is present in several. */
  cidade?: string | null;
  /** How many days ahead it opens; 30 unless set. */
  tamanhoAgenda?: number | null;
  /** How many bookings one slot takes at once. */
  atendimentosParalelos?: number | null;
  /** Customers see the prices of its services. */
  mostrarValor?: boolean;
  /** Slot length, "HH:mm"; without it the establishment's. */
  fatorHorariosAgenda?: string | null;
  /** "HH:mm" kept free between two bookings. */
  intervaloEntreAgendamentos?: string | null;
  /** The establishment's share in percent; the agenda gets the rest. */
  comissaoEstabelecimento?: number | null;
  /** The professional's percent of products sold. */
  comissaoPedidos?: number | null;
  ordem?: number | null;
  /** Not offered to customers. */
  oculta?: boolean;
  /** Agendas are never deleted: bookings refer to them. */
  ativa: boolean;
}

export interface ExtrasAgenda {
  /** Id of the city, when it exists. */
  cidade?: string | null;
  comissaoEstabelecimento?: number | null;
  comissaoPedidos?: number | null;
}

/** `valor` is true for the choice of all agendas. */
export type OpcaoAgenda = Opcao<string | true, ExtrasAgenda>;
