import {
  OpcoesSituacoesPagamento,
  SituacoesPagamento,
  TipoLancamento,
} from '../core/enums/financeiro';
import { timestampToDate } from '../core/format/timestamps';
import type { Opcao } from '../core/utils/opcao.model';
import { pagamentoEditado } from '../finance/formas-pagamento.rules';
import type { Lancamento } from '../finance/lancamento.model';
import type {
  OpcaoSituacaoPagamento,
  Pagamento,
  RetornoPagamento,
} from '../finance/pagamento.model';
import { pendente } from '../finance/quem-deve.rules';
import type { InfoPagamento } from '../finance/registro-financeiro.model';
import type { Agendamento } from '../scheduling/agendamento.model';

/** What else can be done from the button that changes a payment. */
export const AcoesPagamento = {
  Financeiro: 'Financeiro do Cliente',
  ItemExtra: 'Adicionar item extra',
  Loja: 'Produtos / Loja',
  Associados: 'Lançamentos associados',
} as const;
export type AcoesPagamento = (typeof AcoesPagamento)[keyof typeof AcoesPagamento];

export type EscolhaPagamento = SituacoesPagamento | AcoesPagamento;

/** What differs between the records whose payment is changed from their row. */
export interface RegistroPagavel {
  tipo: 'agendamento' | 'lancamento';
  /** The entry itself, when it is one. */
  lancamento?: Lancamento;
  id: string;
  /** The client's file. */
  cliente: string | null | undefined;
  situacaoPagamento: string;
  dataSituacaoPagamento: unknown;
  pgto: Pagamento | null | undefined;
  /** The situations that it never has. */
  excluidas: SituacoesPagamento[];
  /** Its package pays it. */
  dePacote: boolean;
  /** These need no details. */
  semDetalhes: SituacoesPagamento[];
  /** What the details begin with. */
  detalhes: Omit<InfoPagamento, 'situacaoPagamento' | 'data' | 'pgto'>;
  semAssociados: string;
}

export function pagamentoAgendamento(agendamento: Agendamento): RegistroPagavel {
  const { id, usuario, pacote, pgto, situacaoPagamento, dataSituacaoPagamento } = agendamento;
  const { valores, valor, agendas, servicos, etapas, fidelizacao } = agendamento;
  return {
    tipo: 'agendamento',
    id,
    cliente: usuario,
    situacaoPagamento: situacaoPagamento || SituacoesPagamento.Pendente,
    dataSituacaoPagamento,
    pgto,
    excluidas: [SituacoesPagamento.Pacote],
    dePacote: !!pacote,
    semDetalhes: [SituacoesPagamento.Pendente, SituacoesPagamento.Convenio],
    detalhes: { valores, valor, agendas, servicos, etapas, fidelizacao },
    semAssociados: 'Nenhum lançamento/entrada associada a este agendamento!',
  };
}

export function pagamentoLancamento(lancamento: Lancamento): RegistroPagavel {
  const { id, cliente, pgto, situacaoPagamento, dataSituacaoPagamento } = lancamento;
  const { valor, valorPendente, tipo, pagamento } = lancamento;
  // Of a payout, or of an advance that one may have deducted, the amount is no matter of its row.
  const daAgenda = tipo === TipoLancamento.Pagamento && (!!pagamento || !pendente(lancamento));
  const devido = tipo === TipoLancamento.Entrada || tipo === TipoLancamento.Pacote;
  return {
    tipo: 'lancamento',
    lancamento,
    id,
    cliente,
    situacaoPagamento: situacaoPagamento || SituacoesPagamento.Pendente,
    dataSituacaoPagamento,
    pgto,
    excluidas: [SituacoesPagamento.Convenio, SituacoesPagamento.Pacote],
    dePacote: false,
    semDetalhes: [SituacoesPagamento.Pendente],
    detalhes: {
      valor,
      semPontos: true,
      valorFixo: daAgenda || !!valorPendente,
      emAberto: devido && pendente(lancamento) ? valor : null,
    },
    semAssociados: 'Nenhum lançamento/entrada associada a este lançamento!',
  };
}

/**
 * What the button offers, in this order.
 *
 * @param situacoes those that the establishment uses; none for who may not change payments
 */
export function escolhasPagamento(
  { tipo, cliente }: Pick<RegistroPagavel, 'tipo' | 'cliente'>,
  situacoes: readonly OpcaoSituacaoPagamento[],
  { pode, loja }: { pode: boolean; loja: boolean },
): Opcao<EscolhaPagamento>[] {
  const acao = (valor: AcoesPagamento, oferecida: boolean): Opcao<EscolhaPagamento>[] =>
    oferecida ? [{ valor, label: valor }] : [];
  const deAgendamento = tipo === 'agendamento';
  return [
    ...acao(AcoesPagamento.Financeiro, pode && !!cliente),
    ...situacoes,
    ...acao(AcoesPagamento.ItemExtra, deAgendamento),
    ...acao(AcoesPagamento.Loja, deAgendamento && !!cliente && loja),
    ...acao(AcoesPagamento.Associados, pode),
  ];
}

export const SITUACAO_PACOTE = OpcoesSituacoesPagamento.filter(
  ({ valor }) => valor === SituacoesPagamento.Pacote,
);

/** What the payment's details begin with: those of the present payment while it stays of the same kind. */
export function infoPagamento(
  registro: RegistroPagavel,
  situacaoPagamento: SituacoesPagamento,
  agora: Date,
): InfoPagamento {
  const { situacaoPagamento: atual, dataSituacaoPagamento, pgto, detalhes } = registro;
  const pago = atual !== SituacoesPagamento.Pendente;
  return {
    ...detalhes,
    situacaoPagamento,
    data: (pago && timestampToDate(dataSituacaoPagamento)) || agora,
    pgto: atual === situacaoPagamento ? pgto : null,
  };
}

/** What is stored without details. An entry keeps the date that it had. */
export const camposSemDetalhes = <D>(tipo: RegistroPagavel['tipo'], agora: D) => ({
  ...(tipo === 'agendamento' && { dataSituacaoPagamento: agora }),
  pgto: undefined,
});

/** What is stored of the details. An entry has neither services nor points; points that were taken out are gone. */
export function camposPagos(
  { tipo, detalhes, pgto: guardado }: Pick<RegistroPagavel, 'tipo' | 'detalhes' | 'pgto'>,
  situacao: SituacoesPagamento,
  { data, valores, valor, fidelizacao, pgto }: RetornoPagamento,
) {
  const pagamento = pgto && pagamentoEditado(pgto, guardado, situacao);
  const comuns = { dataSituacaoPagamento: data, valor, pgto: pagamento };
  if (tipo === 'lancamento') return comuns;
  return {
    ...comuns,
    valores: valores as Record<string, number>,
    ...((fidelizacao?.pontos || detalhes.fidelizacao?.pontos) && { fidelizacao }),
  };
}
