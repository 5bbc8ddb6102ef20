import type { ServerFunction } from '../call';
import {
  salvarComprovantePagamentoOnline,
  validarRejeitarComprovantePagamentoOnline,
} from './proofs';
import { desfazerPagamento } from './undo';

export const functions: Record<string, ServerFunction> = {
  desfazerPagamento,
  salvarComprovantePagamentoOnline,
  validarRejeitarComprovantePagamentoOnline,
};
