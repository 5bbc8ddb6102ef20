import { SituacoesPedido } from '../../core/enums/pedido';

/** One of the lists in which the staff follows the orders. */
export interface ListaGestao {
  titulo: string;
  /** Shown when there is none. */
  vazio: string;
  situacao?: SituacoesPedido;
  /** Only paid ones, or only others. */
  quitado?: boolean;
  /** Of every day; else of the chosen one. */
  todosDias?: boolean;
  /** The latest first. */
  recentes?: boolean;
  fechada?: boolean;
  /** Its header blinks while somebody waits. */
  avisa?: boolean;
  /** Which orders of yesterday stay on it after midnight. */
  ontem?: 'todos' | 'aPagar';
}

const { AguardandoConfirmacao, Confirmado, SaiuEntrega, Realizado, Cancelado } = SituacoesPedido;

const AGUARDANDO: ListaGestao = {
  titulo: 'Aguardando Confirmação',
  vazio: 'Nenhum pedido aguardando confirmação!',
  situacao: AguardandoConfirmacao,
  todosDias: true,
  avisa: true,
};
const FILA: ListaGestao = {
  titulo: 'Fila de Pedidos',
  vazio: 'Nenhum pedido na fila',
  situacao: Confirmado,
  ontem: 'todos',
};
const REALIZADOS: ListaGestao = {
  titulo: 'Pedidos Realizados',
  vazio: 'Nenhum pedido realizado até o momento',
  situacao: Realizado,
  ontem: 'aPagar',
};

/** Of the panel; the highlighted orders stand after the first. */
export const LISTAS_PAINEL: readonly ListaGestao[] = [
  AGUARDANDO,
  FILA,
  {
    titulo: 'Pedidos em Entrega',
    vazio: 'Nenhum pedido em entrega no momento',
    situacao: SaiuEntrega,
    ontem: 'todos',
  },
  REALIZADOS,
  {
    titulo: 'Pedidos Pagos',
    vazio: 'Nenhum pedido pago até o momento',
    quitado: true,
    recentes: true,
    fechada: true,
  },
  {
    titulo: 'Pedidos Cancelados',
    vazio: 'Nenhum pedido cancelado até o momento',
    situacao: Cancelado,
    quitado: false,
    recentes: true,
    fechada: true,
  },
];

/** Of the cash desk, which has no use for what is done and paid. */
export const LISTAS_CAIXA: readonly ListaGestao[] = [
  AGUARDANDO,
  FILA,
  { ...REALIZADOS, quitado: false },
];
