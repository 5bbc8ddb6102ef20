import type { Timestamp } from 'firebase/firestore';
import type { SituacoesPagamento } from '../core/enums/financeiro';
import type { Pedido } from '../restaurant/pedido.model';
import type { Agendamento } from '../scheduling/agendamento.model';
import type { Lancamento } from './lancamento.model';

/** What can be owed and paid, by kind. */
export interface RegistrosPagaveis {
  agendamento: Agendamento;
  lancamento: Lancamento;
  pedido: Pedido;
}

export type TipoRegistro = keyof RegistrosPagaveis;

/** One line of what a client, or a tab, has to pay. */
export type RegistroFinanceiro = {
  [T in TipoRegistro]: {
    tipo: T;
    id: string;
    data: Timestamp | Date | null | undefined;
    registro: RegistrosPagaveis[T];
    /** What is left of it to pay. */
    valor: number;
  };
}[TipoRegistro];

/** A record by its kind and id, as lists name it. */
export interface ReferenciaRegistro {
  tipo: TipoRegistro;
  id: string;
}

/** A record whose proof waits for the staff. */
export interface RegistroValidacaoComprovante {
  tipo: TipoRegistro;
  /** When the client sent it. */
  data: Date | null;
  registro: RegistrosPagaveis[TipoRegistro];
}

/** The booking or entry that is being paid, as its row knows it, with the situation that was chosen for it. */
export type InfoPagamento = Partial<
  Pick<
    Agendamento,
    'valores' | 'valor' | 'pgto' | 'servicos' | 'agendas' | 'etapas' | 'fidelizacao'
  >
> & {
  situacaoPagamento: SituacoesPagamento;
  data: Timestamp | Date;
  /** An entry brings its client neither points nor cashback. */
  semPontos?: boolean;
  /** Its amount is the sum of what it pays out. */
  valorFixo?: boolean;
  /** What is owed through an open entry: nobody owes the difference to a lower payment any more. */
  emAberto?: number | null;
};
