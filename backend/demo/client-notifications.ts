/*
 * Builds the notification documents of an establishment in two parts that run at different times.
 * The first makes rules and credits from the establishment's own data, so it needs nothing from
 * the store. The second reads bookings and profiles from `db`, so it must follow their commits,
 * and pairs the visits it finds with the rows of `DELIVERIES`. Both just return writes, which the
 * caller commits.
 */
import { montarTipos } from '../../src/app/admin/notifications/tipos-notificacao.rules';
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import {
  MetodoNotificacao,
  TipoNotificacaoCliente,
  VexaStatus,
} from '../../src/app/core/enums/notificacao';
import { SituacoesPedido } from '../../src/app/core/enums/pedido';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import type { Data, Write } from '../types';
import type { Making } from './client-records';
import type { Estabelecimento } from './records';

const { Cancelado, Confirmado, SaiuEntrega } = SituacoesPedido;

/** What clients are told by itself: reminders by WhatsApp with their credits, and a message that waits for its approval. */
export function demoClientNotifications(
  { key, funcionalidades }: Estabelecimento,
  { id }: Pick<Making, 'id'>,
): Write[] {
  const record = (kind: string, name: string, value: object): Write => {
    const own = { id: id(`${key} ${name}`), estabelecimento: id(key) };
    return { set: `/notificacoes/info/${kind}/${own.id}`, value: { ...own, ...value } };
  };
  // `more` is spread last into the entries of `tipos`, so it wins over what montarTipos gives. An
  // entry that has `dataEnvio` gets a moment seven days ahead; for the others, spreading `false`
  // adds nothing.
  const rule = (
    nome: string,
    tipos: TipoNotificacaoCliente[],
    metodo: MetodoNotificacao = MetodoNotificacao.Whatsapp,
    more: object = {},
  ) =>
    record('configuracoes', nome, {
      nome,
      metodo,
      horario: { inicio: '07:30', termino: '22:30' },
      agendas: null,
      servicos: null,
      clientes: null,
      whatsapp: { somenteNaoCadastrados: false, contato: null, telefone: null },
      anexo: null,
      tiposNotificacao: tipos,
      tipos: montarTipos(tipos, []).map((tipo) => ({
        ...tipo,
        ...('dataEnvio' in tipo && { dataEnvio: new Date(Date.now() + WEEK) }),
        ...more,
      })),
    });
  const credit = (quantidade: number, ativo: boolean, weeksAgo: number) =>
    record('creditos', `${quantidade} mensagens`, {
      metodo: MetodoNotificacao.Whatsapp,
      dataCadastro: new Date(Date.now() - weeksAgo * WEEK),
      quantidade,
      saldo: ativo ? quantidade : 0,
      ativo,
    });
  // The rule for orders depends on `funcionalidades`; the two other rules and both credits are
  // made for every establishment.
  return [
    rule('Lembretes', [TipoNotificacaoCliente.LembreteAgendamento]),
    rule('Promoção do mês', [TipoNotificacaoCliente.Avulsa]),
    ...(funcionalidades.includes(Funcionalidades.restaurantes)
      ? [
          rule('Pedidos', [TipoNotificacaoCliente.SituacaoPedido], MetodoNotificacao.Aplicativo, {
            situacoes: [Confirmado, SaiuEntrega, Cancelado],
            notificacao: {
              titulo: 'Seu pedido',
              conteudo: '[cliente], a situação do seu pedido [numero] agora é: [situacao]',
            },
          }),
        ]
      : []),
    credit(100, false, 20),
    credit(250, true, 2),
  ];
}

/** What some of them were sent about their latest visits, in every state of delivery. */
export function demoSentNotifications({ key }: Estabelecimento, { db, id }: Making): Write[] {
  const estabelecimento = id(key);
  // Newest first, then cut to one visit for each row of `DELIVERIES`; with fewer visits the last
  // rows go unused. The days are year-month-day text, so comparing strings orders them by date.
  const visits = db
    .list<Agendamento>(`/estabelecimentos/${estabelecimento}/agendamentos`)
    // Those who can sign in begin with an empty inbox.
    .filter(({ usuario }) => usuario && !db.get(`/usuarios/${usuario}`))
    .filter(({ situacao }) => situacao === 'Realizado')
    .sort((a, b) => (a.data > b.data ? -1 : 1))
    .slice(0, DELIVERIES.length);
  return visits.map(({ id: visit, usuario, data, inicio }, i) => {
    // `metodo` is taken out because it belongs in the path. The slice above keeps `i` within the
    // rows.
    const { metodo, ...delivery } = DELIVERIES[i];
    // Eight in the morning of the visit's day at UTC-3, which is 11:00 UTC.
    const sent = new Date(`${data}T08:00:00-03:00`);
    const own = id(`${key} mensagem ${i}`);
    // For 2026-03-05 the message reads 05/03.
    const [, month, day] = data.split('-');
    return {
      set: `/notificacoes/metodos/${metodo}/${own}`,
      value: {
        id: own,
        estabelecimento,
        usuario,
        tipo: TipoNotificacaoCliente.LembreteAgendamento,
        titulo: 'Lembrete do seu horário',
        conteudo: `Esperamos você em ${day}/${month}, às ${inicio}.`,
        info: { id: visit },
        data: sent,
        ...(metodo === 'whatsapp' && { dataStatus: sent }),
        ...delivery,
      },
    };
  });
}

/**
 * The order counts: the newest visit gets the first row, and one more row here means one more
 * visit used. The `new Date()` is taken once, when the module loads.
 */
const DELIVERIES: (Data & { metodo: 'aplicativo' | 'whatsapp' })[] = [
  { metodo: 'whatsapp', status: VexaStatus.Resposta, respostas: ['Combinado!', 'Até lá.'] },
  { metodo: 'whatsapp', status: VexaStatus.Visualizada },
  { metodo: 'whatsapp', status: VexaStatus.Recebida },
  { metodo: 'whatsapp', status: VexaStatus.Enviada },
  { metodo: 'whatsapp', status: VexaStatus.SemSaldo },
  { metodo: 'aplicativo', dataVisualizacao: new Date() },
  { metodo: 'aplicativo', dataVisualizacao: null },
];

const WEEK = 7 * 24 * 60 * 60 * 1000;
