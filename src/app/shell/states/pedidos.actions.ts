/** The order to be paid, or a record with only its client. */
export class SetarPedidoPagamento {
  static readonly type = '[Pedidos] Setar pedido p/ pagamento]';
  constructor(readonly payload: object | null) {}
}

/** The item of the menu that goes into the order. */
export class AdicionarItemPedido {
  static readonly type = '[Pedidos] Adicionar Item Pedido]';
  constructor(readonly payload: object | null) {}
}
