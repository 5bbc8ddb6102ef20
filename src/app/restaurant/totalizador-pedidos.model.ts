/** What a day's orders come to, as the server adds it up. */
export interface TotalizadorDiarioPedidos {
  /** By menu category; then the delivery fees, and the total. */
  itensPedidos: {
    quantidade: number;
    nmCategoria: string;
    vlPendente: number;
    vlPago: number;
    vlTotal: number;
  }[];
  formasPagamentoTipos: {
    cor: string;
    quantidade: number;
    tipo: string;
    formaPagamento: string;
    percentual: number;
    valor: number;
  }[];
  formasRetirada: {
    quantidade: number;
    formaRetirada: string;
    percentual: number;
    valor: number;
  }[];
}
