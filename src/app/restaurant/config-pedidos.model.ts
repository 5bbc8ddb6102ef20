import type {
  FormaRetirada,
  NumeracaoPedidos,
  OrdenacaoPedidos,
  SeparacaoItens,
  SituacoesPedido,
} from '../core/enums/pedido';
import type { LayoutCardapio } from '../core/enums/restaurante';
import type { SituacoesPagamento } from '../core/enums/financeiro';

/** Document "restaurante/configuracoes" below the establishment: how it takes and shows orders. */
export interface ConfigPedidos {
  /** What the menu, the orders and a new one are called. */
  labelCardapio?: string | null;
  labelPedidos?: string | null;
  labelNovoPedido?: string | null;
  /** The menu's button on the home page; none without it. */
  labelBotaoCardapioTelaInicial?: string | null;

  /** Shown before an order is sent. */
  msgConclusaoPeido?: string | null;
  bloqueiarRealizacaoPedidos?: boolean | null;
  mgsBloqueioRealizacaoPedidos?: string | null;
  /** Without it orders are taken at any hour. */
  msgForaHorarioAtendimento?: string | null;
  bloquearPedidosForaHorarioAtendimento?: boolean | null;

  /** How orders are handed over: for the staff, and for customers. */
  opcoesRetiradaPedidos?: FormaRetirada[] | null;
  opcoesRetiradaPedidosCliente?: FormaRetirada[] | null;
  /** Of a delivery. */
  formasPagamento?: SituacoesPagamento[] | null;
  /** That a customer's order begins with. */
  situacaoPedidoCliente?: SituacoesPedido | null;
  clienteObrigatorio?: boolean | null;
  /** Ids of the information fields asked for with each order. */
  informativos?: string[] | null;

  /** How many delivery options are shown at once; all without it. */
  quantidadeOpcoesTeleEntrega?: number | null;
  /** How many dates are offered; without it none is asked for. */
  quantidadeOpcoesProximosDias?: number | null;
  /** Before closing time, the last orders are taken. */
  horasAntecedencia?: number | null;
  /** "HH:mm" between two delivery times. */
  fatorHorariosEntrega?: string | null;

  /** Several units of an item are one entry. */
  agruparItens?: boolean | null;
  /** Stored for others who read the settings; this app doesn't. */
  sempreMostrarModalAdicao?: boolean | null;
  /** The staff may type prices. */
  permiteAtualizacaoValores?: boolean | null;
  notificarProfissionaisInternamente?: boolean | null;

  mostrarEndereco?: boolean | null;
  exibirInformacoesExtrasPedidos?: boolean | null;
  separarPainelAreas?: boolean | null;
  exibirItensPrivadosCardapioPublicoProfissional?: boolean | null;
  layoutCardapio?: LayoutCardapio | null;
  separacaoItens?: SeparacaoItens | null;
  separacaoSabores?: SeparacaoItens | null;
  numeracaoPedidos?: NumeracaoPedidos | null;
  ordenacaoPedidos?: OrdenacaoPedidos | null;
}
