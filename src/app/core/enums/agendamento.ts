/*
 * Fixed choices around bookings: their situation, how often they repeat, how they are replicated,
 * and rules for totals, payouts and display. A choice is a constant object together with a union
 * type of its values under the same name, so code can write both SituacoesAgendamento.Confirmado
 * and a parameter of that type. Tables keyed by the values add colours, icons or labels, and
 * opcoesEnum turns the objects into options.
 */
import { opcoesEnum, type Tabela } from './opcoes-enum';

/**
 * The values are the displayed texts themselves. Rewording one also changes what is compared, so
 * data that holds the former text would no longer match.
 */
export const SituacoesAgendamento = {
  AguardandoConfirmacao: 'Aguardando Confirmação',
  ValidacaoCliente: 'Validar com cliente',
  Confirmado: 'Confirmado',
  Cancelado: 'Cancelado',
  CanceladoComCobranca: 'Cancelado com cobrança',
  SaiuEntrega: 'Saiu p/ Entrega',
  Realizado: 'Realizado',
  NaoRealizado: 'Não Realizado',
  NaoCompareceu: 'Não Compareceu',
  Recuperado: 'Recuperado',
} as const;
/**
 * Derived from the object, so a new entry joins the type by itself, and the tables below then fail
 * to compile until they have it too.
 */
export type SituacoesAgendamento = (typeof SituacoesAgendamento)[keyof typeof SituacoesAgendamento];

/** In these a booking holds no time. */
export const SITUACOES_CANCELADAS: readonly SituacoesAgendamento[] = [
  SituacoesAgendamento.Cancelado,
  SituacoesAgendamento.CanceladoComCobranca,
];

/**
 * The satisfies clause demands a colour for each situation, while the Tabela annotation decides
 * the type that callers see. Keys are the texts: "Confirmado" leads to "success".
 */
export const SituacoesAgendamentoCores: Tabela = {
  [SituacoesAgendamento.AguardandoConfirmacao]: 'warning',
  [SituacoesAgendamento.ValidacaoCliente]: 'warning',
  [SituacoesAgendamento.Confirmado]: 'success',
  [SituacoesAgendamento.Cancelado]: 'warning',
  [SituacoesAgendamento.CanceladoComCobranca]: 'danger',
  [SituacoesAgendamento.SaiuEntrega]: 'facebook',
  [SituacoesAgendamento.Realizado]: 'success',
  [SituacoesAgendamento.NaoRealizado]: 'medium',
  [SituacoesAgendamento.NaoCompareceu]: 'danger',
  [SituacoesAgendamento.Recuperado]: 'success',
} satisfies Record<SituacoesAgendamento, string>;

/**
 * Both cancelled situations share one picture; their colours tell them apart.
 */
export const SituacoesAgendamentoIcones: Tabela = {
  [SituacoesAgendamento.AguardandoConfirmacao]: 'assets/aguardando-confirmacao.svg',
  [SituacoesAgendamento.ValidacaoCliente]: 'assets/valicacao-cliente.svg',
  [SituacoesAgendamento.Confirmado]: 'assets/confirmado.svg',
  [SituacoesAgendamento.Cancelado]: 'assets/cancelado.svg',
  [SituacoesAgendamento.CanceladoComCobranca]: 'assets/cancelado.svg',
  [SituacoesAgendamento.SaiuEntrega]: 'assets/entrega.svg',
  [SituacoesAgendamento.Realizado]: 'assets/realizado.svg',
  [SituacoesAgendamento.NaoRealizado]: 'assets/nao-realizado.svg',
  [SituacoesAgendamento.NaoCompareceu]: 'assets/nao-compareceu.svg',
  [SituacoesAgendamento.Recuperado]: 'assets/recuperado.svg',
} satisfies Record<SituacoesAgendamento, string>;

/**
 * Must stay below the two tables, since a const can't be read before its own line has run. For
 * "Realizado" the extras are the colour "success" and the icon assets/realizado.svg.
 */
export const OpcoesSituacoesAgendamento = opcoesEnum(SituacoesAgendamento, {
  extras: (situacao) => ({
    cor: SituacoesAgendamentoCores[situacao],
    icone: SituacoesAgendamentoIcones[situacao],
  }),
});

export const FrequenciaAgendamento = {
  Semanal: 'Semanal',
  Quinzenal: 'Quinzenal',
  Mensal: 'Mensal',
} as const;
/**
 * "Mensal" is also a value of FormaReplicacao, so the compiler accepts that member of one type
 * where the other is expected.
 */
export type FrequenciaAgendamento =
  (typeof FrequenciaAgendamento)[keyof typeof FrequenciaAgendamento];

/**
 * Longer texts for the same values. "Quinzenal" is spelled out as 14 days, not as half a month.
 */
export const LabelsFrequenciaAgendamento: Tabela = {
  [FrequenciaAgendamento.Semanal]: 'Semanal (1x por semana)',
  [FrequenciaAgendamento.Quinzenal]: 'Quinzenal (1x a cada 14 dias)',
  [FrequenciaAgendamento.Mensal]: 'Mensal (1x por mês)',
} satisfies Record<FrequenciaAgendamento, string>;

export const OpcoesFrequenciaAgendamento = opcoesEnum(FrequenciaAgendamento);

/** How bookings made in bulk are carried on. */
export const FormaReplicacao = {
  SemReplicacao: 'Sem Replicação',
  Mensal: 'Mensal',
  Continua: 'Contínua',
} as const;
export type FormaReplicacao = (typeof FormaReplicacao)[keyof typeof FormaReplicacao];

export const OpcoesFormaReplicacao = opcoesEnum(FormaReplicacao);

/** What a booking hands on to its replicas. */
export const CamposReplicacaoAgendamento = [
  'estabelecimento',
  'pacote',
  'agendas',
  'servicos',
  'valor',
  'usuario',
  'cliente',
  'inicio',
  'termino',
  'duracao',
  'etapas',
  'valores',
  'informativos',
  'extras',
  'pet',
] as const;

/** What the agenda's daily totals count. */
export const RegraTotalizadores = {
  Total: 'Previsão + Pacotes',
  Caixa: 'Caixa + Pacotes',
} as const;
/**
 * The type holds the long texts, such as "Caixa + Pacotes", and not the keys Total and Caixa.
 */
export type RegraTotalizadores = (typeof RegraTotalizadores)[keyof typeof RegraTotalizadores];

export const OpcoesRegraTotalizadores = opcoesEnum(RegraTotalizadores);

/** What a payout to agendas counts. */
export const RegraPagamentoAgendas = {
  Liberados: 'Apenas o recebido (Liberado)',
  Todos: 'Pagar também os registros não recebidos (Bloqueado)',
} as const;
export type RegraPagamentoAgendas =
  (typeof RegraPagamentoAgendas)[keyof typeof RegraPagamentoAgendas];

export const OpcoesRegraPagamentoAgendas = opcoesEnum(RegraPagamentoAgendas);

/**
 * Whether records and assessments start folded or unfolded is held as text, not as a boolean, so
 * compare with the constants: both values are truthy.
 */
export const RegraExibicaoProntuariosAvaliacoes = {
  Recolhidos: 'Recolhidos',
  Expandidos: 'Expandidos',
} as const;
export type RegraExibicaoProntuariosAvaliacoes =
  (typeof RegraExibicaoProntuariosAvaliacoes)[keyof typeof RegraExibicaoProntuariosAvaliacoes];

export const OpcoesRegraExibicaoProntuariosAvaliacoes = opcoesEnum(
  RegraExibicaoProntuariosAvaliacoes,
);
