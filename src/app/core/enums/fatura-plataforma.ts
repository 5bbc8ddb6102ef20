import { opcoesEnum, type Tabela } from './opcoes-enum';

/** The gateway that serves the platform's invoices. */
export const IntegracaoPagamento = {
  Safe2Pay: 'safe2pay',
  Inter: 'inter',
} as const;
export type IntegracaoPagamento = (typeof IntegracaoPagamento)[keyof typeof IntegracaoPagamento];

/** How an establishment pays a platform invoice. */
export const MetodoPagamento = {
  Pix: 1,
  Boleto: 2,
  CartaoCredito: 3,
  Recorrencia: 4,
} as const;
export type MetodoPagamento = (typeof MetodoPagamento)[keyof typeof MetodoPagamento];

export const OpcoesMetodoPagamento = opcoesEnum(MetodoPagamento, {
  labels: {
    [MetodoPagamento.Pix]: 'Pix',
    [MetodoPagamento.Boleto]: 'Boleto',
    [MetodoPagamento.CartaoCredito]: 'Cartão de Crédito',
    [MetodoPagamento.Recorrencia]: 'Recorrência (Cartão de Crédito)',
  },
});

/** Numbered as the payment gateway reports it. */
export const StatusTransacao = {
  Pendente: 1,
  Processamento: 2,
  Autorizado: 3,
  Emdisputa: 5,
  Devolvido: 6,
  Baixado: 7,
  Recusado: 8,
  Cancelamento: 12,
  Chargeback: 13,
} as const;
export type StatusTransacao = (typeof StatusTransacao)[keyof typeof StatusTransacao];

/** Neither done nor given up: such a payment can be cancelled, and keeps its invoices from being paid again. */
export const transacaoEmAndamento = (status: number | undefined): boolean =>
  status === StatusTransacao.Pendente || status === StatusTransacao.Processamento;

const LabelsStatusTransacao: Tabela = {
  [StatusTransacao.Pendente]: 'Pendente',
  [StatusTransacao.Processamento]: 'Em Processamento',
  [StatusTransacao.Autorizado]: 'Autorizado',
  [StatusTransacao.Emdisputa]: 'Em disputa',
  [StatusTransacao.Devolvido]: 'Devolvido',
  [StatusTransacao.Baixado]: 'Baixado',
  [StatusTransacao.Recusado]: 'Transação Recusada',
  [StatusTransacao.Cancelamento]: 'Transação Cancelada',
  [StatusTransacao.Chargeback]: 'Transação não Reconhecida (Titular Cartão)',
} satisfies Record<StatusTransacao, string>;

export const OpcoesStatusTransacao = opcoesEnum(StatusTransacao, { labels: LabelsStatusTransacao });
