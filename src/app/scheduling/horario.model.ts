import type { ExtrasServico } from '../core/establishment/servico.model';
import type { Opcao } from '../core/utils/opcao.model';
import type { Lancamento } from '../finance/lancamento.model';
import type { Agendamento, EtapaAgendamento, ExcecaoAgenda } from './agendamento.model';

/** What an agenda has free on one day; made by the server, and absent on a day without free times. */
export interface DiaAgenda {
  /** "yyyy-MM-dd", also the document's id. */
  data: string;
  /** The list of `HorarioAgenda` as JSON text. */
  horarios: string;
  /** With `atende`, restricts the whole day. */
  servicos?: string[] | null;
  /** True: only the listed services; false: all but those. */
  atende?: boolean | null;
}

/**
 * What a day of an agenda is made of, while somebody is booked: document "/ocupacao/", the day, below the agenda. It tells
 * the staff what would be free without one of the visits.
 */
export interface OcupacaoAgenda {
  data: string;
  /** The `DiaTrabalho` as JSON text. */
  dia: string;
}

/** A free slot; it lasts the agenda's slot length. */
export interface HorarioAgenda {
  data?: string;
  horario: string;
  /** Free for this service alone, for the time `disponivel`. */
  servico?: string | null;
  disponivel?: string | null;
  /** With `atende`, restricts the slot as a day is restricted. */
  servicos?: string[] | null;
  atende?: boolean | null;
}

/** A service as the booking form chose it: `extras.agenda` is the agenda that was chosen with it. */
export type ServicoEscolhido = Opcao<string, Partial<ExtrasServico> & { nomeAgenda?: string }>;

/** Time that counts as free although the day does not list it; without an agenda on every one. */
export interface PeriodoLivre {
  agenda?: string | null;
  inicio: string;
  termino: string;
}

/** A start that is on offer. */
export type OpcaoHorario = Opcao<string, ExtrasHorario>;

export interface ExtrasHorario {
  /** Null when one agenda does everything and no service has stages. */
  etapas: EtapaAgendamento[] | null;
  agendas: string[];
  inicio: string;
  /** As the client sees it, like `duracaoCliente`. */
  termino: string;
  duracaoCliente: string;
  /** Of all services together. */
  duracao: string;
}

/** A row of the staff's agenda. */
export type RegistroAgenda = LinhaAgendamentos | LinhaAgenda;

export interface LinhaAgendamentos<A extends Agendamento = Agendamento> {
  /** Tells the rows of a list apart: several may have the same kind and time. */
  id: string;
  tipo: 'agendamento';
  horario: string;
  /** Several when bookings share date, start and services. */
  registros: { agendamento: A; etapa: EtapaAgendamento | null }[];
  /** From 1, where a row of several was parted for a list. */
  parte?: number;
}

export type LinhaAgenda =
  LinhaLancamento | LinhaDe<'disponivel', HorarioAgenda> | LinhaDe<'excecao', ExcecaoAgenda>;
export type LinhaLancamento = LinhaDe<'entrada-saida', Lancamento>;

interface LinhaDe<T, R> {
  id: string;
  tipo: T;
  horario: string;
  registro: R;
}
