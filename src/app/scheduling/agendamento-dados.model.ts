import type { Observable } from 'rxjs';
import type { Cliente } from '../clients/cliente.model';
import type { Pet } from '../clients/pet.model';
import type { Agenda } from '../core/establishment/agenda.model';
import type { Estabelecimento } from '../core/establishment/estabelecimento.model';
import type { Servico } from '../core/establishment/servico.model';
import type { Agendamento } from './agendamento.model';

/** A booking with live reads of the records that it refers to; null is what is missing or has not arrived. */
export interface AgendamentoDados extends Agendamento {
  /** In the order of the ids, as the agendas; no value for a booking without any. */
  servicos$: Observable<(Servico | null)[]>;
  agendas$: Observable<(Agenda | null)[]>;
  usuario$: Observable<Cliente | null>;
  pet$: Observable<Pet | null>;
}

export interface AgendamentoDetalhado extends AgendamentoDados {
  estabelecimento$: Observable<Estabelecimento | null>;
}

/** The answer of the monthly and the continuous report. */
export interface RelatorioAgendamentos {
  registros?: LinhaRelatorioAgendamentos[];
}

/** Texts ready to be shown. */
export interface LinhaRelatorioAgendamentos {
  id: string;
  data: string;
  inicio: string;
  termino: string;
  cliente: string;
  agendas: string;
  servicos: string;
  situacao: string;
  valor: number | null;
  situacaoPagamento: string;
  dataSituacaoPagamento?: string | null;
  cobrado?: boolean;
  /** Number among the rows that are charged. */
  linha?: number;
}
