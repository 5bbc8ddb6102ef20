/*
 * Sets out the kinds, channels and delivery states of notifications, with the option lists for
 * choosing a client kind or a channel. The client kinds are written once and spread into the wider
 * set, so a kind added there reaches both the list and the union. Delivery states are short codes,
 * which a table turns into readable text.
 */
import { opcoesEnum, type Tabela } from './opcoes-enum';

/** What an establishment sends to its clients. */
export const TipoNotificacaoCliente = {
  HorarioAgendamento: 'Horário do Agendamento',
  SituacaoAgendamento: 'Situação do Agendamento',
  SituacaoPedido: 'Situação do Pedido',
  PedidoAndamento: 'Pedido em Andamento',
  LembreteAgendamento: 'Lembrete do Agendamento',
  ConfirmacaoPresencaAgendamento: 'Confirmação de Presença Agendamento',
  LembretePagamentoAgendamento: 'Lembrete p/ Pagamento Agendamento',
  LembretePagamentoPacote: 'Lembrete p/ Pagamento Pacote',
  AvisoRetornoServico: 'Aviso de Retorno p/ Serviço',
  AvisoRetiradaPedido: 'Aviso p/ Retirada do Pedido',
  Aniversario: 'Felicitação p/ Aniversariante',
  Avulsa: 'Notificação Avulsa',
} as const;
export type TipoNotificacaoCliente =
  (typeof TipoNotificacaoCliente)[keyof typeof TipoNotificacaoCliente];

/**
 * Staff kinds stay out of this list. No labels are passed, so the text shown is the member's value
 * itself, as "Aviso de Retorno p/ Serviço".
 */
export const OpcoesTiposNotificacao = opcoesEnum(TipoNotificacaoCliente);

/** Kind of a notification: what the staff is told, and all that clients are sent. */
export const TipoNotificacao = {
  NovoAgendamento: 'NOVO_AGENDAMENTO',
  NovoPedido: 'NOVO_PEDIDO',
  NovaMensagemCliente: 'NOVA_MENSAGEM_CLIENTE',
  NovaMensagemAgendamentoProfissional: 'NOVA_MENSAGEM_AGENDAMENTO_PROFISSIONAL',
  NovaMensagemAgendamentoCliente: 'NOVA_MENSAGEM_AGENDAMENTO_CLIENTE',
  AgendamentoCancelado: 'AGENDAMENTO_CANCELADO',
  NovaMensagemClienteWhatsapp: 'NOVA_MENSAGEM_CLIENTE_WHATSAPP',
  NovoComprovantePagamento: 'NOVO_COMPROVANTE_PAGAMENTO',
  CardapioNaoPublicado: 'CARDAPIO_NAO_PUBLICADO',
  ...TipoNotificacaoCliente,
} as const;
/**
 * The spread comes last in the object above, so a client kind with the same key as a staff kind
 * would replace it.
 */
export type TipoNotificacao = (typeof TipoNotificacao)[keyof typeof TipoNotificacao];

export const MetodoNotificacao = {
  Aplicativo: 'Aplicativo',
  Whatsapp: 'Whatsapp',
} as const;
export type MetodoNotificacao = (typeof MetodoNotificacao)[keyof typeof MetodoNotificacao];

export const OpcoesMetodo = opcoesEnum(MetodoNotificacao);

/** Delivery of a WhatsApp notification, as the sending service reports it. */
export const VexaStatus = {
  AguardandoEnvio: '0',
  Enviada: '1',
  Recebida: '2',
  Visualizada: '3',
  Resposta: '-1',
  SemSaldo: '-2',
} as const;
/**
 * The codes are strings: a strict comparison of `VexaStatus.AguardandoEnvio` with the number 0 is
 * false.
 */
export type VexaStatus = (typeof VexaStatus)[keyof typeof VexaStatus];

/**
 * `satisfies` demands a text for each status, while the `Tabela` type lets any code be looked up:
 * '-2' gives 'Não enviada, sem créditos p/ envio', an unlisted '7' gives undefined.
 */
export const VexaLabelStatus: Tabela = {
  [VexaStatus.AguardandoEnvio]: 'Aguardando envio',
  [VexaStatus.Enviada]: 'Enviada',
  [VexaStatus.Recebida]: 'Recebida',
  [VexaStatus.Visualizada]: 'Visualizada',
  [VexaStatus.Resposta]: 'Resposta do cliente',
  [VexaStatus.SemSaldo]: 'Não enviada, sem créditos p/ envio',
} satisfies Record<VexaStatus, string>;
