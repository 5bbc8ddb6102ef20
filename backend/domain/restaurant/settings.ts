/*
 * Gives access to an establishment's order settings, order paths and derived lists. Settings pass
 * through a record reader, while `published` only parses the JSON text in `opcoes` and casts it,
 * so `T` is the caller's claim and is not checked at run time. A missing document or field yields
 * an empty list.
 */
import type { Documents } from '../../types';
import * as read from '../reading';

const settings = read.record({
  bloqueiarRealizacaoPedidos: read.flag,
  mgsBloqueioRealizacaoPedidos: read.text,
  msgForaHorarioAtendimento: read.text,
  bloquearPedidosForaHorarioAtendimento: read.flag,
  situacaoPedidoCliente: read.text,
  quantidadeOpcoesProximosDias: read.number(0, 60),
  opcoesRetiradaPedidos: read.listOf(read.text),
  opcoesRetiradaPedidosCliente: read.listOf(read.text),
  horasAntecedencia: read.number(0, 24),
  fatorHorariosEntrega: read.time,
  numeracaoPedidos: read.text,
});

/** How the establishment takes orders. */
export const settingsOf = (e: string, db: Documents) =>
  settings(db.get(`/estabelecimentos/${e}/restaurante/configuracoes`));

/**
 * These three helpers only build paths and read nothing; orders, carts and payments are siblings
 * under `pedidos`.
 */
export const ordersOf = (e: string) => `/estabelecimentos/${e}/restaurante/pedidos/realizados`;
export const cartsOf = (e: string) => `/estabelecimentos/${e}/restaurante/pedidos/andamento`;
export const paymentsOf = (e: string) => `/estabelecimentos/${e}/restaurante/pedidos/pagamentos`;

/** A list that is derived from the records of one kind, such as the tables. */
export const published = <T>(e: string, document: string, db: Documents): T[] =>
  JSON.parse(
    String(db.get(`/estabelecimentos/${e}/restaurante/${document}`)?.['opcoes'] ?? '[]'),
  ) as T[];
