/*
 * Gathers the restaurant's server functions in one record under their own names; callers use these
 * keys, so renaming a function here also changes what they must call.
 */
import type { ServerFunction } from '../call';
import { concluirPedidoRestaurante, concluirPedidoSemCadastro } from './conclude';
import { cancelarNfce, emitirNfce } from './consumer-invoices';
import {
  atualizarValorItensPedido,
  itemPedidoProntoRealizado,
  notificarProfissionaisPedidoInternamente,
} from './staff';

export const functions: Record<string, ServerFunction> = {
  atualizarValorItensPedido,
  cancelarNfce,
  concluirPedidoRestaurante,
  concluirPedidoSemCadastro,
  emitirNfce,
  itemPedidoProntoRealizado,
  notificarProfissionaisPedidoInternamente,
};
