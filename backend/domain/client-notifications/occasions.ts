/*
 * Finds whom to tell something because time has passed, not because a record has changed. For the
 * kind at hand sendDue takes the function from DUE, adds rule and kind to what it found, and hands
 * that to post. These functions only read, and repeated calls may find the same things; the
 * occasion tells one message from another. It must therefore stay equal as long as the same
 * message is meant and differ when a new one is wanted. The values are functions, so prices and
 * dates are worked out when they are called for.
 */
import { SituacoesAgendamento } from '../../../src/app/core/enums/agendamento';
import { TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { TipoNotificacaoCliente } from '../../../src/app/core/enums/notificacao';
import { FormaRetirada, SituacoesPedido } from '../../../src/app/core/enums/pedido';
import { somarReais } from '../../../src/app/core/format/money';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import { clienteEsperado } from '../../../src/app/scheduling/cancelamento.rules';
import type { Documents } from '../../types';
import { addDays, type Clock, DAY, HOUR, MINUTE } from '../clock';
import { isPending } from '../finance/records';
import { INBOX } from '../notifications';
import { blockOf } from '../people';
import * as read from '../reading';
import {
  aboutBooking,
  aboutOrder,
  booking,
  type Booking,
  MOMENT,
  money,
  ofBooking,
  order,
  owed,
  packageEntry,
  type Person,
  personOf,
  readyAt,
} from './about';
import { type Message, toldAhead, toldSince, WHATSAPP } from './post';
import { coversBooking, type Kind, notice, type Rule } from './rules';

/** A forgotten cart is brought to mind so many times. */
const CART_REMINDERS = 3;

/** The establishment at this moment. */
export interface Shop {
  e: string;
  path: string;
  /**
   * Days and times of day are the establishment's own and come from here, while `now` is an
   * instant. Fields like data are compared with the former, dataHoraInicio with the latter.
   */
  clock: Clock;
  now: Date;
  db: Documents;
}

type Found = Omit<Message, 'rule' | 'kind'>;
type Due = (kind: Kind, shop: Shop, rule: Rule) => Found[];

/** What becomes due with time. What was sent is known by its occasion, so asking again sends nothing twice. */
export const DUE: Partial<Record<TipoNotificacaoCliente, Due>> = {
  [TipoNotificacaoCliente.LembreteAgendamento]: ({ horasAntecedencia }, shop, rule) =>
    expected(horasAntecedencia, shop, rule)
      .filter((one) => !hasJustMoved(one, shop))
      .map((one) => beforeStart(one, shop)),

  // The question is repeated until dataConfirmacaoPresenca is set or the booking starts.
  [TipoNotificacaoCliente.ConfirmacaoPresencaAgendamento]: (kind, shop, rule) =>
    expected(kind.horasAntecedencia, shop, rule)
      .filter(({ dataConfirmacaoPresenca }) => !dataConfirmacaoPresenca)
      .map((one) => {
        // For a start at 18:00, 24 hours ahead and a pause of 6, the count begins at 18:00 the day
        // before. At 01:00 seven hours have passed, so the round is 1 and its occasion a new one.
        const asked = one.start.getTime() - (kind.horasAntecedencia ?? 0) * HOUR;
        return beforeStart(one, shop, round(asked, (kind.frequenciaReenvio ?? 0) * HOUR, shop));
      }),

  [TipoNotificacaoCliente.LembretePagamentoAgendamento]: (kind, shop, rule) => {
    const pause = (kind.frequenciaReenvioDias ?? 0) * DAY;
    // toldSince knows what is stored, but nothing found in this call is stored yet. The set keeps
    // a client with two unpaid bookings from getting two reminders at once; without a pause both
    // are sent.
    const told = new Set<string | undefined>();
    return expected(kind.horasAntecedencia, shop, rule)
      .filter((one) => owed(one) > 0)
      .map((one) => {
        const found = beforeStart(one, shop);
        // The amounts are laid over the booking's own values, so of equal names these win.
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
        const person = personOf(found);
        const again = told.has(person) || toldSince({ ...found, rule, kind }, since, shop.db);
        told.add(person);
        return !again;
      });
  },

  [TipoNotificacaoCliente.LembretePagamentoPacote]: ({ diasAntecedencia }, shop, rule) => {
    const { clock, db, path } = shop;
    // Both ends count, and the days compare rightly as year-month-day text. With 5 days on
    // 2031-03-28, packages beginning up to 2031-04-02 are found; each message holds until the
    // midnight that ends the first day.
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
        info: { id },
        until: clock.moment(addDays(pacote!.inicio!, 1), '00:00') ?? undefined,
        // What remains is told: of 100 with 30 paid, 70. The date is turned round, 2031-03-31 to
        // 31/03/2031.
        values: () => ({
          valor: money(somarReais([valor, -valorPago])),
          dataInicio: (pacote?.inicio ?? '').split('-').reverse().join('/'),
          descricao,
        }),
      }));
  },

  [TipoNotificacaoCliente.AvisoRetornoServico]: (kind, shop, rule) => {
    const { clock, db, e, path } = shop;
    if (isClosed(shop)) return [];
    // The search starts at the day of the visit and has no end, because a later booking, even one
    // still ahead, also speaks against inviting.
    const day = addDays(clock.today, -(kind.diasAposUltimoAtendimento ?? 0));
    const since = read.all(db, `${path}/agendamentos`, booking, ['data', '>=', day]);
    // Whoever comes for something else is still missed here; who does it is all the same.
    const sameServices = { ...rule, agendas: [] };
    // With 6 days and visits on the 1st and the 3rd for the same service, the 7th brings nothing,
    // as the client has been back. The 9th brings the invitation for the 3rd.
    const back = new Set(
      since
        .filter(({ data, situacao }) => data! > day && COMING_OR_DONE.includes(situacao ?? ''))
        .filter((one) => coversBooking(sameServices, one))
        .map((one) => personOf(ofBooking(one))),
    );
    // Only a visit that took place on exactly that day counts. With the day as occasion, two of
    // them are not two invitations.
    return since
      .filter(({ data, situacao }) => data === day && situacao === SituacoesAgendamento.Realizado)
      .filter((one) => coversBooking(rule, one))
      .map((one) => ({ occasion: day, ...aboutBooking(e, one, db) }))
      .filter((found) => !back.has(personOf(found)) && !isBlocked(found, shop));
  },

  [TipoNotificacaoCliente.PedidoAndamento]: (kind, shop) => {
    const { clock, db, path, now } = shop;
    if (isClosed(shop)) return [];
    return read
      .all(db, `${path}/restaurante/pedidos/andamento`, order)
      .filter(({ id }) => !isBlocked({ client: id }, shop))
      .flatMap(({ id, dataCadastro }) => {
        const saved = dataCadastro?.getTime() ?? 0;
        // Saved at 10:00, with 30 minutes to wait and a pause of 60, a cart is due at 10:30, 11:30
        // and 12:30. From 13:30 the number is 3 and nothing more is found.
        const first = saved + (kind.minutosUltimaAtualizacao ?? 0) * MINUTE;
        const number = round(first, (kind.frequenciaReenvio ?? 0) * MINUTE, shop);
        if (first > now.getTime() || number >= CART_REMINDERS) return [];
        // The time of saving is part of the occasion, so a cart with a new dataCadastro begins its
        // reminders anew. The cart's id is that of its client.
        return {
          occasion: `${saved}-${number}`,
          client: id,
          info: { id },
          values: () => ({ dataCadastro: clock.read(dataCadastro, MOMENT) }),
        };
      });
  },

  [TipoNotificacaoCliente.AvisoRetiradaPedido]: (kind, shop, rule) => {
    const { clock, db, now } = shop;
    const orders = `${shop.path}/restaurante/pedidos/realizados`;
    const { until, covers } = notice(rule, kind.horasAntecedencia, clock);
    // Both bounds are included; orders that are ready by now are dropped further down.
    const between = (field: string, from: unknown, to: unknown) =>
      read.all(db, orders, order, [field, '>=', from], [field, '<=', to]);
    // Whoever was told of an earlier time would come in vain.
    const told = toldAhead({ rule, kind }, now, db);
    // These are fetched by id because their new time may lie outside the window searched below. An
    // order announced for 15:00 and put off until much later must still be found.
    const others = [...told].map((id) => ({ ...order(db.get(`${orders}/${id}`)), id }));
    // The expected delivery time decides; the day of the order is searched only for those without
    // one.
    const near = [
      ...between('dataPrevisaoEntrega', now, until),
      ...between('data', clock.today, clock.read(until)).filter((one) => !one.dataPrevisaoEntrega),
    ];
    // Orders already told of are left out of the first list, so that they do not appear twice.
    return [...near.filter(({ id }) => !told.has(id)), ...others]
      .filter(
        ({ situacao, formaRetirada }) =>
          situacao === SituacoesPedido.Confirmado && formaRetirada === FormaRetirada.Local,
      )
      .flatMap((one) => {
        const ready = readyAt(one, clock);
        // The window applies to orders not yet told of. The others only need a time that is still
        // ahead, and an unchanged time gives the same occasion as before.
        if (!ready || ready <= now || !(told.has(one.id) || covers(ready))) return [];
        // For another time it is ready anew.
        const occasion = `${one.id}-${ready.getTime()}`;
        return { occasion, ...aboutOrder(one, clock), until: ready };
      });
  },

  [TipoNotificacaoCliente.Aniversario]: ({ diasAntecedencia }, shop, rule) => {
    const { clock, db, path } = shop;
    // The year is that of the birthday, not of today. Five days ahead of 2032-01-04 it is still
    // 2031, but the occasion is 2032, so one birthday keeps one occasion across New Year.
    const [year, month, day] = addDays(clock.today, diasAntecedencia ?? 0).split('-');
    const data = `${day}/${month}`;
    const until = clock.moment(addDays(`${year}-${month}-${day}`, 1), '00:00') ?? undefined;
    // Who was born on a leap day is not forgotten in the other years.
    const leapDay = data === '28/02' && addDays(`${year}-02-28`, 1).endsWith('03-01');
    // In a year without 29 February, the day after the 28th is 1 March, and those born on the 29th
    // are then found with the 28th.
    return clientsOf(rule, shop, db.ids(`${path}/clientes`))
      .filter((client) => {
        const { diaMesAniversario } = birthday(db.get(`${path}/clientes/${client}`));
        return diaMesAniversario === data || (leapDay && diaMesAniversario === '29/02');
      })
      .map((client) => ({ occasion: year, client, until, values: () => ({ data }) }));
  },

  [TipoNotificacaoCliente.Avulsa]: ({ aprovada, dataEnvio }, shop, rule) => {
    // While approval is missing this finds nothing, and sendDue sets no mark for an empty result
    // of this kind, so it asks again on the next call.
    if (!aprovada || !dataEnvio || dataEnvio > shop.now) return [];
    return clientsOf(rule, shop, shop.db.ids(`${shop.path}/clientes`)).map((client) => ({
      occasion: String(dataEnvio.getTime()),
      client,
      values: () => ({}),
    }));
  },
};

/**
 * Any other situation, such as a cancelled booking, does not count as having come back. The list
 * may stand below DUE because it is read only when a function there runs.
 */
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
  // `until` bounds the search in the store, and `covers` then decides for each start that was
  // found. A booking that starts at this very instant is already out.
  const { until, covers } = notice(rule, hours, clock);
  return (
    read
      .all(
        db,
        `${path}/agendamentos`,
        booking,
        ['dataHoraInicio', '>', now],
        ['dataHoraInicio', '<=', until],
      )
      .filter((one) => clienteEsperado(one as Pick<Agendamento, 'situacao'>))
      // Who has just booked knows it.
      .filter(({ dataCadastro }) => !dataCadastro || +now - +dataCadastro >= HOUR)
      .filter((one) => coversBooking(rule, one) && covers(one.dataHoraInicio!))
      .map((one) => ({ ...one, start: one.dataHoraInicio! }))
  );
}

/** Whoever was told of the new time within the hour needs no reminder. */
const hasJustMoved = ({ id }: Booking, { db, now }: Shop): boolean =>
  [INBOX, WHATSAPP].some((collection) =>
    db
      .entries(collection, ['info.id', '==', id], ['data', '>', new Date(now.getTime() - HOUR)])
      .some(([, { tipo }]) => tipo === TipoNotificacaoCliente.HorarioAgendamento),
  );

/** A booking that is moved is another occasion. */
const beforeStart = (one: Booking & { start: Date }, { e, db }: Shop, number = 0) => ({
  occasion: `${one.id}-${one.start.getTime()}-${number}`,
  until: one.start,
  ...aboutBooking(e, one, db),
});

/** How many pauses have passed since the first time. */
const round = (first: number, pause: number, { now }: Shop): number =>
  pause ? Math.max(0, Math.floor((now.getTime() - first) / pause)) : 0;

/**
 * A missing monthly price counts as 0. Services of 80 and none give 80; only when the whole sum is
 * 0 does the price of the booking stand in.
 */
const service = read.record({ valorMensal: read.number(0) });

/** Of its services; one that is not sold by the month costs what the booking does. */
const monthlyPrice = ({ servicos = [], valor = 0 }: Booking, { path, db }: Shop): number =>
  somarReais(servicos.map((id) => service(db.get(`${path}/servicos/${id}`)).valorMensal ?? 0)) ||
  valor;

/** A rule for some agendas or services is for the clients who have booked them. */
function clientsOf(rule: Rule, { path, db }: Shop, all: string[]): string[] {
  // A rule without agendas and services is for everybody, which also spares the reading of all
  // bookings.
  if (!rule.agendas?.length && !rule.servicos?.length) return all;
  const served = new Set(
    read
      .all(db, `${path}/agendamentos`, booking)
      .filter((one) => coversBooking(rule, one))
      .map((one) => personOf(ofBooking(one))),
  );
  // The result keeps to the given list, so guests who have booked but have no client file there
  // are left out.
  return all.filter((client) => served.has(client));
}

const birthday = read.record({ diaMesAniversario: read.text });

/**
 * Only a stored false closes the establishment. Where the flag is missing, it counts as open.
 */
const settings = read.record({ admin: read.record({ ativo: read.flag }) });

/** Nobody is invited to what he would be refused. */
const isClosed = ({ db, path }: Shop): boolean => settings(db.get(path)).admin?.ativo === false;

function isBlocked(person: Person, { e, db }: Shop): boolean {
  // Either mark may be missing: a guest has no client id, and someone known by id may come without
  // a phone.
  return blockOf(e, { client: person.client ?? null, phone: person.guest?.telefone }, db) !== null;
}
