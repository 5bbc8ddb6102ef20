import { TipoNotificacao } from '../../core/enums/notificacao';
import type { Notificacao } from '../../core/notifications/notificacao.model';

type Info = NonNullable<Notificacao['info']>;
type Partes = (string | undefined)[];

const agendaComFiltro =
  (filtro: string) =>
  ({ agenda }: Info): Partes => ['a/agenda/filtro', filtro, agenda];
const meuHorario = ({ id }: Info): Partes => ['a/meus-horarios', id];
const pedido = ({ id }: Info): Partes => ['r/pedido', id];

/** The screen of each kind, below the establishment's address. */
const TELAS: Partial<Record<TipoNotificacao, (info: Info) => Partes>> = {
  [TipoNotificacao.NovoAgendamento]: agendaComFiltro('alteracoesClientes'),
  [TipoNotificacao.AgendamentoCancelado]: agendaComFiltro('alteracoesClientes'),
  [TipoNotificacao.NovaMensagemAgendamentoProfissional]: agendaComFiltro('novasMensagens'),
  [TipoNotificacao.SituacaoAgendamento]: meuHorario,
  [TipoNotificacao.HorarioAgendamento]: meuHorario,
  [TipoNotificacao.NovaMensagemAgendamentoCliente]: meuHorario,
  [TipoNotificacao.ConfirmacaoPresencaAgendamento]: meuHorario,
  [TipoNotificacao.NovaMensagemCliente]: ({ cliente, ref }) => [
    'mensagens',
    cliente,
    ref?.tipo,
    ref?.id,
  ],
  [TipoNotificacao.NovaMensagemClienteWhatsapp]: ({ id }) => ['relatorios/notificacoes', id],
  [TipoNotificacao.NovoPedido]: () => ['r/gestao'],
  [TipoNotificacao.SituacaoPedido]: pedido,
  [TipoNotificacao.AvisoRetiradaPedido]: pedido,
  [TipoNotificacao.PedidoAndamento]: () => ['r/pedido'],
  [TipoNotificacao.NovoComprovantePagamento]: () => ['financeiro/comprovantes'],
};

/**
 * The screen that a notification is about. Those without one of their own lead to the establishment's home, but
 * nowhere in an app that belongs to an establishment: there the person is at home.
 */
export function caminhoNotificacao(
  { tipo, estabelecimento, info }: Pick<Notificacao, 'tipo' | 'estabelecimento' | 'info'>,
  appDeEstabelecimento: boolean,
): string | null {
  const tela = TELAS[tipo];
  if (!tela && appDeEstabelecimento) return null;
  return ['/e', estabelecimento, ...(tela?.(info ?? {}) ?? [])].filter(Boolean).join('/');
}

/**
 * Whether the screen shows it already: nobody is asked to open the conversation that he is reading, nor stopped by each
 * new order at the desk where all of them come in.
 */
export function estaNaTela(
  { tipo, estabelecimento, info }: Pick<Notificacao, 'tipo' | 'estabelecimento' | 'info'>,
  tela: string,
): boolean {
  const lugar = {
    [TipoNotificacao.NovaMensagemCliente]: `mensagens/${info?.cliente}`,
    [TipoNotificacao.NovoPedido]: 'r/gestao',
  }[tipo as string];
  return !!lugar && `${tela}/`.startsWith(`/e/${estabelecimento}/${lugar}/`);
}
