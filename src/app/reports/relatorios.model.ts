import type { SituacoesPagamento } from '../core/enums/financeiro';
import type { Figura } from './totalizador-diario.model';

type Texto = string | null | undefined;

/** What a monthly report is asked for. All fields travel; `filtros` says which of them were chosen. */
export interface RelatorioMensal {
  tipo: string;
  /** True for all. */
  agenda: string | true;
  filtros: string[];
  /** "yyyy-MM" */
  mes: string | null;
  /** Days "yyyy-MM-dd", both included. */
  periodo: { inicio: string | null; termino: string | null };
  servico: string[] | null;
  produto: string[] | null;
  cliente: string | null;
  situacaoPagamento: string | null;
  tipoLancamento: string | null;
  categorias: string[] | null;
  agrupamento: string | null;
  /** Worked out again, whatever the server remembers. */
  atualizar: boolean;
}

/** Moments of all rows are texts by the establishment's clock. */
export interface LinhaRelatorioPedidos {
  id: string;
  data: Texto;
  horario: Texto;
  numero?: number;
  nmCliente: string;
  formaRetirada: Texto;
  situacao: Texto;
  dataSituacao: Texto;
  dataPrevisaoEntrega: Texto;
  qtItens: number;
  vlItens: number;
  total: number;
  dataPagamento: string | null;
  formaPagamento: string | null;
  nmUsuarioPagamento: string | null;
  valor: number | null;
  desconto: number | null;
  dataCadastro: Texto;
  nmUsuarioCadastro: string;
}

export interface LinhaRelatorioLancamentos {
  id: string;
  dataLancamento: Texto;
  tipo: string;
  categorias: string;
  nmAgenda: string;
  nmCliente: string;
  descricao: Texto;
  /** Never signed: its kind says whether it comes in or goes out. */
  valor: number;
  situacaoPagamento: SituacoesPagamento | string;
  dataSituacaoPagamento: Texto;
}

export interface LinhaRankingClientes {
  nmCliente: string;
  vlTotal: number;
  agendamentos: { qtAgendamentos: number; qtServicos: number; vlTotal: number };
  pacotes: { qtPacotes: number; qtAgendamentos: number; qtServicos: number; vlTotal: number };
  pedidos: { qtPedidos: number; qtItens: number; vlTotal: number };
}

// The cash report

export interface RelatorioFinanceiro {
  /** Null when nothing was found. */
  totais: TotalAgenda[] | null;
  totaisItensPedidos: ItemVendido[];
  semanas?: (GrupoFinanceiro & { semana: string })[];
  clientes?: (GrupoFinanceiro & { nmCliente: string })[];
}

export interface Totais {
  vlTotal: number;
  vlPago: number | null;
  totais: TotalAgenda[];
  totaisItensPedidos: ItemVendido[];
}
export interface GrupoFinanceiro extends Totais {
  dias: DiaFinanceiro[];
}
export interface DiaFinanceiro extends Totais {
  data: string;
  registros: RegistroDoDia[];
}

export interface ItemVendido {
  quantidade: number;
  nome: string;
  total: number;
}

/** The last row sums them up, with `ordem` 3; its `vlPacote` is null when no package paid anything. */
export interface TotalAgenda extends Record<Exclude<Figura, 'vlCaixa'>, number | null> {
  nmAgenda: string;
  ordem: number;
}

export interface RegistroDoDia {
  tipo: 'agendamento' | 'lancamento' | 'pedido';
  id: string;
  dataLancamento: string;
  nmCliente: string;
  /** Below 0 for money that goes out. */
  vlTotalRegistro: number;
  vlTotalPago: number | null;
  // Of a booking
  nmAgendas?: string;
  /** Null unless a package pays it. */
  vlTotalPacote?: number | null;
  vlTotalAgendas?: number;
  /** The entries that pay it. */
  lancamentos?: string[];
  registros?: ServicoFinanceiro[];
  // Of an entry or an order
  dsLancamento?: string;
  vlTotal?: number | null;
  vlPago?: number | null;
}

export interface ServicoFinanceiro {
  nmServico: string;
  nmAgenda: string;
  vlTotal: number;
  vlPacote: number | null;
  vlAgenda: number;
  dataPagamento?: string;
}

// The overview

/** Each list ends with its total, that of the ordered items with the delivery fees and the total. */
export interface VisaoFinanceira {
  /** Absent when nothing was found. */
  categorias?: Record<SecaoVisao, CategoriaFinanceira[]>;
  totalizadores: Omit<CategoriaFinanceira, 'quantidade'>[];
  formasPagamentoReceita: TotalFormaPagamento[];
  formasPagamentoTipos: (TotalFormaPagamento & { tipo: string; cor: string })[];
  formasRetirada: {
    quantidade: number;
    formaRetirada: string;
    percentual: number;
    valor: number;
  }[];
}
export type SecaoVisao =
  | 'entradas'
  | 'pacotes'
  | 'saidas'
  | 'pagamentos'
  | 'agendamentos'
  | 'agendamentosPacotes'
  | 'itensPedidos';

export interface CategoriaFinanceira {
  quantidade: number;
  nmCategoria: string;
  vlPendente: number;
  vlPago: number;
  vlTotal: number;
}

export interface TotalFormaPagamento {
  quantidade: number;
  formaPagamento: string;
  percentual: number;
  valor: number;
}
