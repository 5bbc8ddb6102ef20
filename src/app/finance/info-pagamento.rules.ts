import type { Timestamp } from 'firebase/firestore';
import { SituacoesAgendamento } from '../core/enums/agendamento';
import { SituacoesPagamento } from '../core/enums/financeiro';
import { SituacoesPedido } from '../core/enums/pedido';
import type { Pedido } from '../restaurant/pedido.model';
import { valorRecebido } from '../restaurant/pedido.rules';
import type { Agendamento } from '../scheduling/agendamento.model';
import type { Lancamento } from './lancamento.model';
import type { OpcaoFormaPagamento } from './pagamento.model';
import type { TipoRegistro } from './registro-financeiro.model';

/** The payment fields that bookings, entries and orders share. */
export type RegistroPago = Partial<
  Pick<Agendamento, 'usuario'> &
    Pick<Lancamento, 'valor' | 'quitado' | 'agendamentos'> &
    Pick<Pedido, 'id' | 'pgto' | 'dataSituacaoPagamento' | 'valorPago' | 'fidelizacao'>
> & {
  situacaoPagamento?: string | null;
  /** Of a booking or an order; an entry has none. */
  situacao?: string | null;
  /** The establishment charges for a booking in its situation. */
  cobrado?: boolean;
  /** The client's file; of a booking, who came without one. */
  cliente?: unknown;
  /** When the staff refused the client's last proof. */
  dataComprovanteRejeitado?: Timestamp | null;
};

/** An order is paid as a whole or not at all, whatever its situation says. */
export function situacaoMostrada(tipo: TipoRegistro, registro: RegistroPago): string {
  if (tipo !== 'pedido') return registro.situacaoPagamento || SituacoesPagamento.Pendente;
  return registro.quitado ? SituacoesPagamento.Pago : SituacoesPagamento.Pendente;
}

/** Also of an order of which only a part was paid. */
export const podeSerDesfeito = (tipo: TipoRegistro, registro: RegistroPago): boolean =>
  situacaoMostrada(tipo, registro) !== SituacoesPagamento.Pendente ||
  (tipo === 'pedido' && valorRecebido(registro) > 0);

/** Called off without a charge: nobody is asked to pay for it. */
export const canceladoSemCobranca = (tipo: TipoRegistro, registro: RegistroPago): boolean =>
  tipo === 'pedido'
    ? registro.situacao === SituacoesPedido.Cancelado
    : registro.situacao === SituacoesAgendamento.Cancelado && !registro.cobrado;

/** Once a proof was accepted, when that made the record paid; until then, when it was sent. */
export function dataPagamentoMostrada({ pgto, dataSituacaoPagamento }: RegistroPago) {
  const { data, validacao } = pgto?.comprovante ?? {};
  return validacao?.data
    ? (dataSituacaoPagamento ?? validacao.data)
    : (data ?? dataSituacaoPagamento);
}

export const formaPagamentoDe = (
  { pgto }: RegistroPago,
  formas: readonly OpcaoFormaPagamento[],
): OpcaoFormaPagamento | null => formas.find(({ valor }) => valor === pgto?.formaPagamento) ?? null;

export const clienteDoRegistro = (tipo: TipoRegistro, registro: RegistroPago) =>
  (tipo === 'agendamento' ? registro.usuario : registro.cliente) ?? null;

/** An amount to paste into the app of a bank: with the comma that it reads, and nothing else. */
export const valorParaColar = (valor: number): string => valor.toFixed(2).replace('.', ',');

/** Receipts are for entries that pay visits. */
export const temRecibo = (tipo: TipoRegistro, { quitado, agendamentos }: RegistroPago): boolean =>
  tipo === 'lancamento' && !!quitado && !!agendamentos?.length;
