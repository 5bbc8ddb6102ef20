import { setImmediate } from 'node:timers/promises';
import { SituacoesAgendamento } from '../../../src/app/core/enums/agendamento';
import { TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { TipoNotificacaoCliente } from '../../../src/app/core/enums/notificacao';
import { FormaRetirada, SituacoesPedido } from '../../../src/app/core/enums/pedido';
import { somarReais } from '../../../src/app/core/format/money';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import { clienteEsperado } from '../../../src/app/scheduling/cancelamento.rules';
import type { Documents } from '../../types';
import { addDays, type Clock, clockOf, DAY, HOUR, MINUTE } from '../clock';
import { isPending } from '../finance/records';
import * as read from '../reading';
import {
  aboutBooking,
  aboutOrder,
  booking,
  type Booking,
  MOMENT,
  money,
  order,
  owed,
  readyAt,
} from './about';
import { release } from './news';
import { type Message, post, toldSince } from './post';
import { coversBooking, isOpen, type Kind, notice, type Rule, rulesOf } from './rules';

/** A forgotten cart is brought to mind so many times. */
const CART_REMINDERS = 3;
/** One commit's worth, so that a message to thousands holds nobody up. */
const BATCH = 50;
const SENT = '/notificacoes/info/envios';

interface Shop {
  e: string;
  path: string;
  clock: Clock;
  now: Date;
  db: Documents;
}

type Found = Omit<Message, 'rule' | 'kind'>;
type Due = (kind: Kind, shop: Shop, rule: Rule) => Found[];

/** What becomes due with time. What was sent is known by its occasion, so asking again sends nothing twice. */
const DUE: Partial<Record<TipoNotificacaoCliente, Due>> = {
  [TipoNotificacaoCliente.LembreteAgendamento]: ({ horasAntecedencia }, shop, rule) =>
    expected(horasAntecedencia, shop, rule)
      // Who has just booked needs no reminder.
      .filter(({ dataCadastro }) => !dataCadastro || +shop.now - +dataCadastro >= HOUR)
      .map((one) => beforeStart(one, shop)),

  [TipoNotificacaoCliente.ConfirmacaoPresencaAgendamento]: (kind, shop, rule) =>
    expected(kind.horasAntecedencia, shop, rule)
      .filter(({ dataConfirmacaoPresenca }) => !dataConfirmacaoPresenca)
      .map((one) => {
        const asked = one.start.getTime() - (kind.horasAntecedencia ?? 0) * HOUR;
        return beforeStart(one, shop, round(asked, (kind.frequenciaReenvio ?? 0) * HOUR, shop));
      }),

  [TipoNotificacaoCliente.LembretePagamentoAgendamento]: (kind, shop, rule) => {
    const pause = (kind.frequenciaReenvioDias ?? 0) * DAY;
    const told = new Set<string | undefined>();
    return expected(kind.horasAntecedencia, shop, rule)
      .filter((one) => owed(one) > 0)
      .map((one) => {
        const found = beforeStart(one, shop);
        const values = () => ({
          ...found.values(),
          valor: money(owed(one)),
          valorMensal: money(monthlyPrice(one, shop)),
        });
        return { ...found, values };
      })
      .filter((found) => {
        if (!pause) return true;
        const since = new Date(shop.now.getTime() - pause);
        const again = told.has(found.client) || toldSince({ ...found, rule, kind }, since, shop.db);
        told.add(found.client);
        return !again;
      });
  },

  [TipoNotificacaoCliente.LembretePagamentoPacote]: ({ diasAntecedencia }, shop, rule) => {
    const { clock, db, path } = shop;
    const until = addDays(clock.today, diasAntecedencia ?? 0);
    return read
      .all(
        db,
        `${path}/lancamentos`,
        packageEntry,
        ['tipo', '==', TipoLancamento.Pacote],
        ['pacote.inicio', '>=', clock.today],
        ['pacote.inicio', '<=', until],
      )
      .filter((one) => isPending(one) && !one.quitado)
      .filter(({ agendas, pacote }) =>
        coversBooking(rule, { agendas, servicos: pacote?.servico ? [pacote.servico] : [] }),
      )
      .map(({ id, cliente, valor = 0, valorPago = 0, descricao = '', pacote }) => ({
        occasion: id,
        client: cliente,
        values: () => ({
          valor: money(somarReais([valor, -valorPago])),
          dataInicio: (pacote?.inicio ?? '').split('-').reverse().join('/'),
          descricao,
        }),
      }));
  },

  [TipoNotificacaoCliente.AvisoRetornoServico]: (kind, shop, rule) => {
    const { clock, db, e, path } = shop;
    const day = addDays(clock.today, -(kind.diasAposUltimoAtendimento ?? 0));
    const since = read.all(db, `${path}/agendamentos`, booking, ['data', '>=', day]);
    const back = new Set(
      since
        .filter(({ data, situacao }) => data! > day && COMING_OR_DONE.includes(situacao ?? ''))
        .map(({ usuario }) => usuario),
    );
    return since
      .filter(({ data, situacao }) => data === day && situacao === SituacoesAgendamento.Realizado)
      .filter((one) => coversBooking(rule, one) && !back.has(one.usuario))
      .map((one) => ({ occasion: `${one.usuario ?? one.id}-${day}`, ...aboutBooking(e, one, db) }));
  },

  [TipoNotificacaoCliente.PedidoAndamento]: (kind, shop) => {
    const { clock, db, path, now } = shop;
    return read
      .all(db, `${path}/restaurante/pedidos/andamento`, order)
      .flatMap(({ id, dataCadastro }) => {
        const saved = dataCadastro?.getTime() ?? 0;
        const first = saved + (kind.minutosUltimaAtualizacao ?? 0) * MINUTE;
        const number = round(first, (kind.frequenciaReenvio ?? 0) * MINUTE, shop);
        if (first > now.getTime() || number >= CART_REMINDERS) return [];
        return {
          occasion: `${id}-${saved}-${number}`,
          client: id,
          values: () => ({ dataCadastro: clock.read(dataCadastro, MOMENT) }),
        };
      });
  },

  [TipoNotificacaoCliente.AvisoRetiradaPedido]: ({ horasAntecedencia }, shop, rule) => {
    const { clock, db, path, now } = shop;
    const { until, covers } = notice(rule, horasAntecedencia, clock);
    const between = (field: string, from: unknown, to: unknown) =>
      read.all(
        db,
        `${path}/restaurante/pedidos/realizados`,
        order,
        [field, '>=', from],
        [field, '<=', to],
      );
    return [
      ...between('dataPrevisaoEntrega', now, until),
      ...between('data', clock.today, clock.read(until)).filter((one) => !one.dataPrevisaoEntrega),
    ]
      .filter(
        ({ situacao, formaRetirada }) =>
          situacao === SituacoesPedido.Confirmado && formaRetirada === FormaRetirada.Local,
      )
      .flatMap((one) => {
        const ready = readyAt(one, clock);
        if (!ready || ready <= now || !covers(ready)) return [];
        return { occasion: one.id, ...aboutOrder(one, clock), until: ready };
      });
  },

  [TipoNotificacaoCliente.Aniversario]: ({ diasAntecedencia }, shop, rule) => {
    const { clock, db, path } = shop;
    const [year, month, day] = addDays(clock.today, diasAntecedencia ?? 0).split('-');
    const data = `${day}/${month}`;
    // Who was born on a leap day is not forgotten in the other years.
    const leapDay = data === '28/02' && addDays(`${year}-02-28`, 1).endsWith('03-01');
    return clientsOf(rule, shop, db.ids(`${path}/clientes`))
      .filter((client) => {
        const { diaMesAniversario } = birthday(db.get(`${path}/clientes/${client}`));
        return diaMesAniversario === data || (leapDay && diaMesAniversario === '29/02');
      })
      .map((client) => ({ occasion: `${client}-${year}`, client, values: () => ({ data }) }));
  },

  [TipoNotificacaoCliente.Avulsa]: ({ aprovada, dataEnvio }, shop, rule) => {
    if (!aprovada || !dataEnvio || dataEnvio > shop.now) return [];
    return clientsOf(rule, shop, shop.db.ids(`${shop.path}/clientes`)).map((client) => ({
      occasion: `${client}-${dataEnvio.getTime()}`,
      client,
      values: () => ({}),
    }));
  },
};

/** Kinds that are looked for once: at their hour of a day, or when the one message to all is due. */
function onceKey({ id }: Rule, kind: Kind, { clock }: Shop): string | null {
  if (kind.horarioEnvio) return `${id}-${kind.tipo}-${clock.today}`;
  if (kind.dataEnvio) return `${id}-${kind.dataEnvio.getTime()}`;
  return null;
}

/** To be called every minute for each establishment. */
export async function sendDue(
  establishment: { id: string; fusoHorario?: string },
  now: Date,
  db: Documents,
): Promise<void> {
  const { id: e } = establishment;
  const clock = clockOf(establishment, now);
  const shop: Shop = { e, path: `/estabelecimentos/${e}`, clock, now, db };
  const kept = release(e, now, db);
  if (kept.length) await db.commit(kept);

  const time = clock.read(now, 'HH:mm');
  for (const rule of rulesOf(e, db).filter((one) => isOpen(one, time))) {
    for (const kind of rule.tipos ?? []) {
      const due = DUE[kind.tipo];
      if (!due || !hasCome(kind, rule, time)) continue;
      const key = onceKey(rule, kind, shop);
      const mark = key && `${SENT}/${key.replaceAll('/', '')}`;
      if (mark && db.get(mark)) continue;
      // Others are served between the looks through all bookings.
      await setImmediate();
      const messages = due(kind, shop, rule).map((found) => ({ ...found, rule, kind }));
      for (let from = 0; from < messages.length; from += BATCH) {
        const writes = post(e, messages.slice(from, from + BATCH), now, db);
        if (writes.length) await db.commit(writes);
        await setImmediate();
      }
      const waitsForApproval = kind.tipo === TipoNotificacaoCliente.Avulsa && !messages.length;
      if (mark && !waitsForApproval) {
        await db.commit([{ set: mark, value: { estabelecimento: e, data: now } }]);
      }
    }
  }
}

/** An hour after the rule's own hours would never come: such a message goes out at their end. */
function hasCome({ horarioEnvio }: Kind, { horario }: Rule, time: string): boolean {
  if (!horarioEnvio) return true;
  const { inicio = '', termino = '23:59' } = horario ?? {};
  return time >= (inicio <= termino && horarioEnvio > termino ? termino : horarioEnvio);
}

const COMING_OR_DONE: string[] = [
  SituacoesAgendamento.AguardandoConfirmacao,
  SituacoesAgendamento.ValidacaoCliente,
  SituacoesAgendamento.Confirmado,
  SituacoesAgendamento.SaiuEntrega,
  SituacoesAgendamento.Realizado,
  SituacoesAgendamento.Recuperado,
];

/** Bookings to be announced by now, and to which the client is expected. */
function expected(hours: number | null | undefined, shop: Shop, rule: Rule) {
  const { clock, path, now, db } = shop;
  const { until, covers } = notice(rule, hours, clock);
  return read
    .all(
      db,
      `${path}/agendamentos`,
      booking,
      ['dataHoraInicio', '>', now],
      ['dataHoraInicio', '<=', until],
    )
    .filter((one) => clienteEsperado(one as Pick<Agendamento, 'situacao'>))
    .filter((one) => coversBooking(rule, one) && covers(one.dataHoraInicio!))
    .map((one) => ({ ...one, start: one.dataHoraInicio! }));
}

/** A booking that is moved is another occasion. */
const beforeStart = (one: Booking & { start: Date }, { e, db }: Shop, number = 0) => ({
  occasion: `${one.id}-${one.start.getTime()}-${number}`,
  until: one.start,
  ...aboutBooking(e, one, db),
});

/** How many pauses have passed since the first time. */
const round = (first: number, pause: number, { now }: Shop): number =>
  pause ? Math.max(0, Math.floor((now.getTime() - first) / pause)) : 0;

const service = read.record({ valorMensal: read.number(0) });

/** Of its services; one that is not sold by the month costs what the booking does. */
const monthlyPrice = ({ servicos = [], valor = 0 }: Booking, { path, db }: Shop): number =>
  somarReais(servicos.map((id) => service(db.get(`${path}/servicos/${id}`)).valorMensal ?? 0)) ||
  valor;

/** A rule for some agendas or services is for the clients who have booked them. */
function clientsOf(rule: Rule, { path, db }: Shop, all: string[]): string[] {
  if (!rule.agendas?.length && !rule.servicos?.length) return all;
  const served = new Set(
    read
      .all(db, `${path}/agendamentos`, booking)
      .filter((one) => coversBooking(rule, one))
      .map(({ usuario }) => usuario),
  );
  return all.filter((client) => served.has(client));
}

const birthday = read.record({ diaMesAniversario: read.text });

const packageEntry = read.record({
  cliente: read.id,
  descricao: read.text,
  valor: read.number(),
  valorPago: read.number(),
  situacaoPagamento: read.text,
  quitado: read.flag,
  agendas: read.listOf(read.id),
  pacote: read.record({ inicio: read.day, servico: read.id }),
});
