/*
 * Gathers the finance domain's four server functions into one record, each under the name it is
 * exported with.
 */
import type { ServerFunction } from '../call';
import { salvarPagamentosPedidos } from './order-payments';
import {
  salvarComprovantePagamentoOnline,
  validarRejeitarComprovantePagamentoOnline,
} from './proofs';
import { desfazerPagamento } from './undo';

export const functions: Record<string, ServerFunction> = {
  desfazerPagamento,
  salvarComprovantePagamentoOnline,
  salvarPagamentosPedidos,
  validarRejeitarComprovantePagamentoOnline,
};
