/*
 * Choices for money matters: how a payment stands, card brands, kinds of finance entry, and
 * packages with their monthly value rule. The constants give the values, a type of the same name
 * limits variables to them, and tables keyed by the values add colours and icons. opcoesEnum
 * builds the options from these objects, so tables come before the options that read them.
 */
import { opcoesEnum, type Tabela } from './opcoes-enum';

/** Pending, paid, or paid by a given means. */
export const SituacoesPagamento = {
  Pendente: 'Pendente',
  Pago: 'Pago',
  Dinheiro: 'Dinheiro',
  Pix: 'Pix',
  Online: 'Pagamento Online',
  CartaoDebito: 'Cartão Débito',
  CartaoCredito: 'Cartão Crédito',
  Boleto: 'Boleto',
  Convenio: 'Convênio',
  Cheque: 'Cheque',
  Pacote: 'Pacote',
} as const;
/**
 * One field answers two questions, whether and how it was paid. A test for "Pago" alone therefore
 * misses payments marked "Pix" or "Dinheiro".
 */
export type SituacoesPagamento = (typeof SituacoesPagamento)[keyof typeof SituacoesPagamento];

/**
 * Ionic has no default colours named pix, facebook, apple or whatsapp; used as Ionic colours, they
 * need a definition in the app's theme.
 */
export const SituacoesPagamentoCores: Tabela = {
  [SituacoesPagamento.Pendente]: 'warning',
  [SituacoesPagamento.Pago]: 'success',
  [SituacoesPagamento.Dinheiro]: 'success',
  [SituacoesPagamento.Pix]: 'pix',
  [SituacoesPagamento.Online]: 'facebook',
  [SituacoesPagamento.CartaoDebito]: 'facebook',
  [SituacoesPagamento.CartaoCredito]: 'dark',
  [SituacoesPagamento.Boleto]: 'apple',
  [SituacoesPagamento.Convenio]: 'tertiary',
  [SituacoesPagamento.Cheque]: 'medium',
  [SituacoesPagamento.Pacote]: 'whatsapp',
} satisfies Record<SituacoesPagamento, string>;

/**
 * A new situation needs an entry here as well, or satisfies stops the build; whether the picture
 * exists is not checked.
 */
export const SituacoesPagamentoIcones: Tabela = {
  [SituacoesPagamento.Pendente]: 'assets/situacao-pagamento-pendente.svg',
  [SituacoesPagamento.Pago]: 'assets/situacao-pagamento-pago.svg',
  [SituacoesPagamento.Dinheiro]: 'assets/situacao-pagamento-dinheiro.svg',
  [SituacoesPagamento.Pix]: 'assets/situacao-pagamento-pix.svg',
  [SituacoesPagamento.Online]: 'assets/situacao-pagamento-online.svg',
  [SituacoesPagamento.CartaoDebito]: 'assets/situacao-pagamento-cartao-debito.svg',
  [SituacoesPagamento.CartaoCredito]: 'assets/situacao-pagamento-cartao-credito.svg',
  [SituacoesPagamento.Boleto]: 'assets/situacao-pagamento-boleto.svg',
  [SituacoesPagamento.Convenio]: 'assets/situacao-pagamento-convenio.svg',
  [SituacoesPagamento.Cheque]: 'assets/situacao-pagamento-cheque.svg',
  [SituacoesPagamento.Pacote]: 'assets/situacao-pagamento-pacote.svg',
} satisfies Record<SituacoesPagamento, string>;

export const OpcoesSituacoesPagamento = opcoesEnum(SituacoesPagamento, {
  // Runs with the value, not the key: for Online it receives "Pagamento Online", which is how both
  // tables are keyed.
  extras: (situacao) => ({
    cor: SituacoesPagamentoCores[situacao],
    icone: SituacoesPagamentoIcones[situacao],
  }),
});

export const BandeirasCartao = {
  Visa: 'Visa',
  Mastercard: 'Mastercard',
  AmericanExpress: 'American Express',
  Sorocred: 'Sorocred',
  Outros: 'Outros',
} as const;
export type BandeirasCartao = (typeof BandeirasCartao)[keyof typeof BandeirasCartao];

export const OpcoesBandeirasCartao = opcoesEnum(BandeirasCartao);

/** Kind of a finance entry. */
export const TipoLancamento = {
  Entrada: 'Entrada',
  Pacote: 'Pacote',
  Saida: 'Saída',
  Pagamento: 'Pagamento Agenda',
} as const;
/**
 * "Pacote" is a payment situation too. The two constants are equal strings, so the compiler
 * doesn't notice when they are mixed up.
 */
export type TipoLancamento = (typeof TipoLancamento)[keyof typeof TipoLancamento];

/**
 * Money coming in is green and money going out red under Ionic's default theme; packages and
 * payouts have colours of their own.
 */
export const CoresTiposLancamento: Tabela = {
  [TipoLancamento.Entrada]: 'success',
  [TipoLancamento.Pacote]: 'tertiary',
  [TipoLancamento.Saida]: 'danger',
  [TipoLancamento.Pagamento]: 'facebook',
} satisfies Record<TipoLancamento, string>;

export const OpcoesTipoLancamento = opcoesEnum(TipoLancamento);

/**
 * A package is bounded either by a number of sessions or by the month.
 */
export const TipoPacote = {
  Sessoes: 'Quantidade Sessões',
  Mensal: 'Mensal',
} as const;
export type TipoPacote = (typeof TipoPacote)[keyof typeof TipoPacote];

export const OpcoesTiposPacote = opcoesEnum(TipoPacote);

/** How the value of a monthly package is spread over the bookings made with it. */
export const RegraValorMensal = {
  ValorProporcional: 'Valor Proporcional',
  SemValor: 'Sem Valor',
} as const;
export type RegraValorMensal = (typeof RegraValorMensal)[keyof typeof RegraValorMensal];

/**
 * Without labels of its own, so the texts in the object are all that opcoesEnum receives.
 */
export const OpcoesRegrasValorMensal = opcoesEnum(RegraValorMensal);
