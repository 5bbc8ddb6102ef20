import { SituacoesPagamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import { COLECOES_REGISTROS } from '../../../src/app/finance/registro-financeiro.rules';
import type { Documents } from '../../types';
import * as read from '../reading';

const amount = read.number(-1e12, 1e12);

const proof = read.record({ arquivo: read.anything, data: read.date, validacao: read.anything });
/** What bookings, entries and orders say about their payment. */
const payment = {
  valor: amount,
  situacaoPagamento: read.text,
  dataSituacaoPagamento: read.date,
  pgto: read.record({ formaPagamento: read.id, comprovante: proof }),
  quitado: read.flag,
};

export const booking = read.record({
  ...payment,
  usuario: read.id,
  cliente: read.named,
  data: read.day,
  inicio: read.time,
  termino: read.time,
  situacao: read.text,
  replica: read.record({ original: read.id, automatico: read.flag }),
  dataHoraInicio: read.date,
  agendas: read.listOf(read.id),
  servicos: read.listOf(read.id),
  etapas: read.listOf(read.whole({ servico: read.id, agenda: read.id }, {})),
  valores: read.mapOf(amount),
  pacote: read.id,
  cobrado: read.flag,
  fidelizacao: read.record({ pontos: amount }),
});
export type Booking = ReturnType<typeof booking> & { id: string };

const kinds = Object.values(TipoLancamento);

/** Half a year may be paid out at once: only the size of a document ends the list. */
const MOST_PAID = 50_000;
const idsPaid = read.listOf(read.id, MOST_PAID);

export const entry = read.record({
  ...payment,
  tipo: (value) => kinds.find((one) => one === value),
  categorias: read.listOf(read.id),
  descricao: read.text,
  mes: read.text,
  data: read.day,
  dataLancamento: read.date,
  valorPago: amount,
  valorPendente: amount,
  cliente: read.id,
  agendaDestino: read.id,
  agendas: read.listOf(read.id),
  agendamentos: idsPaid,
  itemExtra: read.flag,
  lancamentos: idsPaid,
  valores: read.mapOf(amount, MOST_PAID),
  pacote: read.record({
    servico: read.id,
    sessoes: amount,
    valorSessao: amount,
    sessoesSaldo: amount,
    valorSaldo: amount,
  }),
  pagamento: read.record({
    servicos: read.mapOf(read.listOf(read.id), MOST_PAID),
    vales: idsPaid,
    pedidos: idsPaid,
  }),
});
export type Entry = ReturnType<typeof entry> & { id: string };

export const order = read.record({
  ...payment,
  numero: amount,
  cliente: read.id,
  clienteNaoCadastrado: read.named,
  data: read.day,
  horario: read.time,
  situacao: read.text,
  dataSituacao: read.date,
  dataPrevisaoEntrega: read.date,
  formaRetirada: read.text,
  dataCadastro: read.date,
  usuarioCadastro: read.id,
  valorPago: amount,
  cashbackPago: amount,
  cancelado: read.flag,
  agenda: read.id,
  fidelizacao: read.record({ pontos: amount }),
  itens: read.mapOf(
    read.record({
      item: read.id,
      nome: read.text,
      categoria: read.id,
      nomeCategoria: read.text,
      quantidade: amount,
      valor: amount,
      total: amount,
      valorPago: amount,
      itemCombo: read.id,
    }),
  ),
});
export type Order = ReturnType<typeof order> & { id: string };

/** What was taken for an order, after the discount. */
export const orderPayment = read.record({
  pedido: read.id,
  valor: amount,
  desconto: read.number(0, 1e12),
  itens: read.mapOf(amount),
  formaPagamento: read.text,
  data: read.date,
  usuario: read.id,
});
export type OrderPayment = ReturnType<typeof orderPayment> & { id: string };

/** A piece of money: of one record, for one agenda, paid or owed in one way. Every report sums these. */
export interface Line {
  /** What the money is for. */
  tipo: TipoRegistro;
  id: string;
  /** Of an entry: what kind it is. */
  lancamento?: string;
  /** Of a booking. */
  service?: string;
  /** Of an order, when it is asked what these categories or items of the menu bring. */
  products?: string[];
  /** Null for what is the house's alone. */
  agenda: string | null;
  /** With a file. */
  client: string | null;
  /** Below 0 when it goes out. */
  cents: number;
  /** What the agenda gets of it; null when it has no commission. */
  share: number | null;
  /** "yyyy-MM-dd", the day of the visit, sale or order; null when that was cancelled. */
  serviceDay: string | null;
  /** The day on which the money came; null while it is owed. */
  paymentDay: string | null;
  situation: string;
  /** The entry that pays it, when that is another record. */
  payer: string | null;
  /** No money: the client's package pays the visit. */
  byPackage: boolean;
  /** Which of the record's payments, or what is left to pay. */
  part: number;
  /** Stands for the record where each is counted once. */
  first: boolean;
}

export const collectionOf = (e: string, kind: TipoRegistro): string =>
  `/estabelecimentos/${e}/${COLECOES_REGISTROS[kind]}`;

export const entriesOf = (e: string, db: Documents): Entry[] =>
  read.all(db, collectionOf(e, 'lancamento'), entry);

export const isPending = ({ situacaoPagamento }: { situacaoPagamento?: string }): boolean =>
  (situacaoPagamento ?? SituacoesPagamento.Pendente) === SituacoesPagamento.Pendente;

/** How a booking was paid. */
export const situationOf = ({ pacote, situacaoPagamento }: Partial<Booking>): string =>
  pacote ? SituacoesPagamento.Pacote : (situacaoPagamento ?? SituacoesPagamento.Pendente);

export const isPayout = ({ tipo }: Pick<Entry, 'tipo'>): boolean =>
  tipo === TipoLancamento.Pagamento;

/** Money that goes out counts below zero. */
export const signOf = ({ tipo }: Entry): 1 | -1 =>
  tipo === TipoLancamento.Saida || tipo === TipoLancamento.Pagamento ? -1 : 1;
