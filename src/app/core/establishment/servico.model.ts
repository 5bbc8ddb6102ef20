import type { Opcao } from '../utils/opcao.model';

/** A service, or a specialisation of one. */
export interface Servico {
  id: string;
  nome: string;
  /** With the parent's name. */
  nomeCompleto?: string | null;
  /** Null for a service at the top. */
  idServicoPai: string | null;
  /** The agendas that perform it. */
  agendas: string[];
  /** A room or resource that is occupied as well. */
  agendaAmbiente?: string | null;
  etapas?: string[] | null;
  informativos?: string[] | null;
  /** "HH:mm" on the agenda; with stages, the sum of those that occupy one. */
  duracao: string;
  /** "HH:mm" as customers see it. */
  duracaoCliente?: string | null;
  /** How many clients one agenda serves at the same time. */
  atendimentosSimultaneos?: number | null;
  /** The establishment's share in percent, where it differs from the agenda's. */
  comissaoEstabelecimento?: number | null;
  ordem?: number | null;
  valor?: number | null;
  valorMensal?: number | null;
  /** Otherwise only the staff books it. */
  publico: boolean;
  /** Services are never deleted: bookings refer to them. */
  ativo: boolean;
  fidelizacao?: { pontos?: number | null } | null;
  /** Kept by the server: it has specialisations. */
  possuiEspecializacaoAdmin?: boolean;
}

export interface EtapaServico {
  id: string;
  nome: string;
  /** "HH:mm" */
  duracao: string;
  /** 0 for an interval, 2 for what is done in pairs. */
  ocupaQuantasAgendas: number;
  /** Those that perform it, the preferred one first. */
  agendas?: string[] | null;
  /** All of these must be free. */
  agendasObrigatorias?: string[] | null;
}

/** A notice shown with a service, or a field that the client fills in. */
export interface InformativoServico {
  id: string;
  titulo: string;
  descricao?: string | null;
  campoPreenchimento?: boolean;
  /** Input type of the field. */
  tipo?: string | null;
  obrigatorio?: boolean;
  /** The field of the client's file that it shows and updates. */
  campoCliente?: string | null;
  /** Shown after the names of the services. */
  mostrarJuntoLabelServico?: boolean;
}

/** An answer to what a service asks. */
export interface RespostaInformativo {
  id: string;
  titulo: string;
  tipo?: string | null;
  mostrar?: boolean;
  valor?: unknown;
}

export interface HorarioAtendimento {
  id: string;
  agendas: string[];
  /** Weekdays, 0 for Sunday, in order. */
  dias: number[];
  /** "HH:mm" */
  inicio: string;
  termino: string;
  servicos?: string[] | null;
  /** True: only these services; false: all but these. */
  atendeServicos?: boolean | null;
}

export interface Feriado {
  /** "yyyy-MM-dd", also the document's id. */
  data: string;
  nome: string;
}

/** A service as it can be chosen, with its specialisations as children; made by the server. */
export type OpcaoServico = Opcao<string, ExtrasServico>;

export interface ExtrasServico {
  publico?: boolean;
  agendas?: string[] | null;
  /** "HH:mm" */
  duracao: string;
  duracaoCliente: string;
  valor?: number | null;
  fidelizacao?: { pontos?: number | null } | null;
  /** A fixed agenda. */
  agenda?: string | null;
  agendaAmbiente?: string | null;
  etapas?: Opcao<string, ExtrasEtapa>[];
  informativos?: InformativoServico[] | null;
}

export interface ExtrasEtapa {
  /** "HH:mm" on the agenda, and as customers see it where that differs. */
  duracao: string;
  duracaoCliente?: string | null;
  ocupa: number;
  agendas?: string[] | null;
}
