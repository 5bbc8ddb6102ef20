/*
 * A simulated month drives the triggers and sendDue against one store and compares what they wrote
 * with the visits as they stand. In each half-hour step, and for each house, a visit may be
 * changed, sendDue runs at that moment, and the checks read the message collections. The order
 * counts: checkSent finds messages by the exact time of the step, and checkBegun marks begun
 * visits as Realizado, on which the invitations six days later depend. The closures share two
 * maps: one holds the last change of each visit, the other how often each kind was sent.
 */
import { isDeepStrictEqual } from 'node:util';
import { afterEach, expect, test, vi } from 'vitest';
import { montarTipos } from '../../../src/app/admin/notifications/tipos-notificacao.rules';
import { TipoNotificacaoCliente as Tipo } from '../../../src/app/core/enums/notificacao';
import { openStores } from '../../documents/stores';
import { diceOf } from '../../testing/random-walk';
import type { Data, Documents } from '../../types';
import { addDays } from '../clock';
import { triggers } from '../triggers';
import { sendDue } from './due';

/**
 * A month of two houses in different zones, half an hour at a time. Visits are booked, moved, given to others, cancelled,
 * put back and paid at any hour, and clients look into their inboxes now and then. All that is said is held against the
 * visits as they are.
 */

const INBOX = '/notificacoes/metodos/aplicativo';
const WHATSAPP = '/notificacoes/metodos/whatsapp';
const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/**
 * This is midnight in São Paulo but still 23:00 of 28 February in Manaus, so the two houses begin
 * on different local days.
 */
const FIRST = Date.parse('2031-03-01T03:00:00Z');
const LAST = FIRST + 31 * DAY;

/** Neither changes its clocks. */
const HOUSES = [
  { id: 'sp', fusoHorario: 'America/Sao_Paulo', offset: 3 },
  { id: 'am', fusoHorario: 'America/Manaus', offset: 4 },
];
type House = (typeof HOUSES)[number];

/** Two use the app, the staff made a file for one, and the others are but a name and a phone on their visits. */
const APP = ['ana', 'bia'];
/**
 * The number must stay a single digit and belong to one person: a phone is the identity of whoever
 * has no user id. The app users get 0 and 1 by their index, Iris 3, and the five others 4 to 8.
 */
const phone = (number: number) => `+555191111000${number}`;
const PEOPLE: Data[] = [
  ...APP.map((usuario) => ({ usuario })),
  { usuario: phone(3) },
  ...['Rui', 'Leo', 'Eva', 'Ivo', 'Noa'].map((nome, i) => ({
    cliente: { nome, telefone: phone(4 + i) },
  })),
];
/**
 * These are the people with a client file at both houses. The rest have their name on the visit
 * alone, so nameOf falls back to it.
 */
const NAMES: Data = { ana: 'Ana', bia: 'Bia', [phone(3)]: 'Iris' };

/**
 * The user id goes before the phone, just as a message's usuario is expected to. For a visit that
 * is gone, an empty object gives the text "undefined", which equals nobody.
 */
const idOf = ({ usuario, cliente }: Data) =>
  String(usuario ?? (cliente as Data | undefined)?.['telefone']);
const nameOf = (visit: Data) => NAMES[idOf(visit)] ?? (visit['cliente'] as Data)['nome'];
/**
 * It must read exactly as the messages write it: 2031-03-05 with 09:00 gives "05/03 às 09:00".
 */
const whenOf = ({ data, inicio }: Data) =>
  `${String(data).slice(8)}/${String(data).slice(5, 7)} às ${inicio}`;
const isComing = ({ situacao }: Data) => situacao === 'Confirmado';
const isCancelled = ({ situacao }: Data) => situacao === 'Cancelado';
const isOwed = ({ situacaoPagamento }: Data) => situacaoPagamento === 'Pendente';
/**
 * The instant is shifted and then read as UTC, so the Z at its end is not true and only slices of
 * the text may be used. 03:00Z gives 00:00 for offset 3, and 23:00 of the day before for offset 4.
 */
const local = (now: number, { offset }: House) => new Date(now - offset * HOUR).toISOString();
const dayOf = (now: number, house: House) => local(now, house).slice(0, 10);
const timeOf = (now: number, house: House) => local(now, house).slice(11, 16);
/**
 * The way back from local to `Date.parse`: 09:00 at offset 3 is 12:00Z.
 */
const startOf = ({ data, inicio }: Data, { offset }: House) =>
  Date.parse(`${data}T${inicio}:00Z`) + offset * HOUR;

/**
 * These kinds speak of a visit still to come. The checks hold them to more than the others: the
 * visit is on, lies ahead and was booked at least an hour ago.
 */
const BEFORE: string[] = [
  Tipo.LembreteAgendamento,
  Tipo.ConfirmacaoPresencaAgendamento,
  Tipo.LembretePagamentoAgendamento,
];

/** By the app, and by WhatsApp to those who don't use it. */
const rules = ({ id }: House) =>
  ['Aplicativo', 'Whatsapp'].map((metodo) => ({
    set: `/notificacoes/info/configuracoes/${id}${metodo}`,
    value: {
      estabelecimento: id,
      metodo,
      horario: { inicio: '07:30', termino: '22:30' },
      servicos: ['corte'],
      tipos: montarTipos(
        [
          ...BEFORE,
          Tipo.AvisoRetornoServico,
          Tipo.SituacaoAgendamento,
          Tipo.HorarioAgendamento,
        ] as Tipo[],
        [],
      ).map((kind) => ({
        ...kind,
        ...(kind.tipo === Tipo.SituacaoAgendamento && { situacoes: ['Cancelado', 'Confirmado'] }),
        ...(kind.tipo === Tipo.LembretePagamentoAgendamento && { frequenciaReenvioDias: 7 }),
        ...(kind.tipo === Tipo.AvisoRetornoServico && { diasAposUltimoAtendimento: 6 }),
        notificacao: {
          titulo: kind.tipo,
          conteudo: `[cliente]|${kind.tipo === Tipo.HorarioAgendamento ? '[horarioNovo]' : '[horario]'}|[situacao]`,
        },
      })),
    },
  }));

/**
 * The store is opened with the triggers, so each later commit of a visit also runs the code that
 * tells of changes. The app users alone get a dataUltimoAcesso, and LAST keeps it ahead of every
 * step of the run.
 */
async function open(): Promise<Documents> {
  const db = (await openStores(null, triggers)).get('teste').documents;
  const credit = { metodo: 'Whatsapp', ativo: true, saldo: 100_000 };
  await db.commit([
    ...APP.map((id) => ({ set: `/usuarios/${id}`, value: { nome: NAMES[id] } })),
    ...HOUSES.flatMap((house) => [
      { set: `/estabelecimentos/${house.id}`, value: { ...house, nome: house.id } },
      {
        set: `/estabelecimentos/${house.id}/servicos/corte`,
        value: { nome: 'Corte', ativo: true },
      },
      ...Object.entries(NAMES).map(([id, nome]) => ({
        set: `/estabelecimentos/${house.id}/clientes/${id}`,
        value: {
          nome,
          telefone: id.startsWith('+') ? id : phone(APP.indexOf(id)),
          ...(APP.includes(id) && { dataUltimoAcesso: new Date(LAST) }),
        },
      })),
      {
        set: `/notificacoes/info/creditos/${house.id}`,
        value: { ...credit, estabelecimento: house.id },
      },
      ...rules(house),
    ]),
  ]);
  return db;
}

afterEach(() => void vi.useRealTimers());

test('all that clients are told in a month is true, reaches the right one, and comes once', async () => {
  // Only Date is faked. sendDue awaits setImmediate between its batches and needs it to go on as
  // usual.
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.setSystemTime(FIRST - DAY);
  const db = await open();
  const dice = diceOf(1);
  // The list must not be empty, as the remainder by 0 is NaN and nothing would be picked.
  const pick = <T>(list: readonly T[]): T => list[dice() % list.length];
  const visitsOf = ({ id }: House) => `/estabelecimentos/${id}/agendamentos`;
  /** When somebody last changed who comes, when, or whether. */
  const changed = new Map<string, number>();
  // Messages by kind, counted so that the end of the test can show that each kind was really met.
  const told = new Map<string, number>();

  const change = async (house: House, now: number) => {
    // Up to five days ahead and from 8 to 19 o'clock. A one-digit hour is padded, 9:00 to 09:00,
    // since the times are compared and parsed as text.
    const time = {
      data: addDays(dayOf(now, house), dice() % 6),
      inicio: `${8 + (dice() % 12)}:00`.padStart(5, '0'),
    };
    // Giving a visit away first empties both person fields. Otherwise a former usuario would stay
    // beside the new guest, and idOf would still name the former one.
    const steps: Record<string, Data | null> = {
      move: time,
      give: { usuario: null, cliente: null, ...pick(PEOPLE) },
      cancel: { situacao: 'Cancelado' },
      putBack: { situacao: 'Confirmado' },
      pay: { situacaoPagamento: 'Dinheiro' },
      remove: null,
    };
    const coming = db.entries<Data>(visitsOf(house), ['dataHoraInicio', '>', new Date(now)]);
    // A new visit is booked when none is ahead, and otherwise about every second time. A new one
    // in the past is dropped, but a move may land there; checkBegun then passes over it as freshly
    // changed.
    if (!coming.length || dice() % 2) {
      if (startOf(time, house) <= now) return;
      // Entries are never taken out of the map, even for removed visits, so its size gives an id
      // that was not used before in either house.
      const id = `visit${changed.size}`;
      const visit = { ...steps['give'], ...time, servicos: ['corte'], valor: 50 };
      const state = { situacao: 'Confirmado', situacaoPagamento: 'Pendente' };
      const value = { ...visit, ...state, dataCadastro: new Date() };
      await db.commit([{ set: `${visitsOf(house)}/${id}`, value }]);
      changed.set(id, now);
      return;
    }
    const [id] = pick(coming);
    const path = `${visitsOf(house)}/${id}`;
    const step = pick(Object.keys(steps));
    const value = steps[step];
    await db.commit([value ? { update: path, value } : { delete: path }]);
    // Payment alters neither person, time nor situation, so it must not excuse the visit from the
    // checks in checkBegun.
    if (step !== 'pay') changed.set(id, now);
  };

  /** What goes out at this moment. */
  const checkSent = (house: House, now: number) => {
    for (const collection of [INBOX, WHATSAPP]) {
      // The triggers take the faked clock and sendDue is given the same instant, so equality finds
      // what this step sent. Both houses share the collections and the instant, hence the
      // comparison of the establishment below.
      const sent = db.list<Data>(collection, ['data', '==', new Date(now)]);
      for (const { tipo, usuario, telefone, conteudo, info, estabelecimento } of sent) {
        if (estabelecimento !== house.id || !usuario) continue;
        told.set(String(tipo), (told.get(String(tipo)) ?? 0) + 1);
        const visit = db.get(`${visitsOf(house)}/${(info as Data)['id']}`)!;
        // The three parts follow the template in the rules. The second is the new time for a moved
        // visit and the present one otherwise.
        const [name, time, situation] = String(conteudo).split('|');
        expect([usuario, name, collection]).toEqual([
          idOf(visit),
          nameOf(visit),
          APP.includes(idOf(visit)) ? INBOX : WHATSAPP,
        ]);
        if (collection === WHATSAPP) expect(telefone).toBe(idOf(visit));
        // A cancelled visit is left out because its message names the time the client knew, which
        // may differ from the one now stored.
        if (!isCancelled(visit)) expect(time).toBe(whenOf(visit));
        if (tipo === Tipo.SituacaoAgendamento) expect(situation).toBe(visit['situacao']);
        if (tipo === Tipo.LembretePagamentoAgendamento) expect(isOwed(visit)).toBe(true);
        if (!BEFORE.includes(String(tipo))) continue;
        expect(isComing(visit)).toBe(true);
        expect(startOf(visit, house)).toBeGreaterThan(now);
        if (tipo === Tipo.LembreteAgendamento) {
          // A notice of a new time for this very visit within the last hour makes a reminder
          // needless. One exactly an hour old no longer counts.
          const moved = toldTo(house, visit, Tipo.HorarioAgendamento).filter(
            (one) => isDeepStrictEqual(one['info'], info) && now - Number(one['data']) < HOUR,
          );
          expect(moved, 'reminded of what was just told').toEqual([]);
        }
        expect(now - Number(visit['dataCadastro'])).toBeGreaterThanOrEqual(HOUR);
      }
    }
  };

  /** Whoever looks into the inbox now reads nothing that is no longer so. */
  const checkInbox = async (house: House, now: number) => {
    // A message without dataValidade is given LAST, which is later than any step, so it counts as
    // unread until it is seen or withdrawn.
    const unread = db
      .entries<Data>(INBOX, ['usuario', 'in', APP], ['estabelecimento', '==', house.id])
      .filter(([, one]) => !one['dataVisualizacao'] && Number(one['dataValidade'] ?? LAST) > now);
    for (const [id, { tipo, usuario, conteudo, info }] of unread) {
      // If a visit was removed, the empty object fails the next line, so this also proves that its
      // messages were withdrawn.
      const visit = db.get(`${visitsOf(house)}/${(info as Data)['id']}`) ?? {};
      const said = `${tipo} ${conteudo}`;
      expect(idOf(visit), said).toBe(usuario);
      if (!isCancelled(visit)) expect(said).toContain(whenOf(visit));
      if (BEFORE.includes(String(tipo))) expect(isCancelled(visit), said).toBe(false);
      if (tipo === Tipo.LembretePagamentoAgendamento) expect(isOwed(visit), said).toBe(true);
      if (tipo === Tipo.SituacaoAgendamento) expect(said).toContain(`|${visit['situacao']}`);
      // About one unread message in forty is opened here. From then on it is out of this check,
      // and a later change finds a client who has read it.
      if (dice() % 40) continue;
      await db.commit([{ update: `${INBOX}/${id}`, value: { dataVisualizacao: new Date() } }]);
    }
  };

  // It asks for the person who has the visit now, so what was sent to an earlier holder does not
  // count.
  const toldTo = (house: House, visit: Data, tipo: Tipo) =>
    [INBOX, WHATSAPP]
      .flatMap((collection) => db.list<Data>(collection, ['usuario', '==', idOf(visit)]))
      .filter((sent) => sent['estabelecimento'] === house.id && sent['tipo'] === tipo);

  /** Who comes was reminded and asked, and has heard of the payment lately. */
  const checkBegun = async (house: House, now: number) => {
    for (const [id, visit] of db.entries<Data>(
      visitsOf(house),
      ['situacao', '==', 'Confirmado'],
      ['dataHoraInicio', '<=', new Date(now)],
    )) {
      const path = `${visitsOf(house)}/${id}`;
      // A visit changed within 26 hours is not held to this: the rules are closed at night and
      // keep quiet for an hour after a booking, so there may have been no time left to tell.
      if (now - changed.get(id)! > 26 * HOUR) {
        for (const tipo of [Tipo.LembreteAgendamento, Tipo.ConfirmacaoPresencaAgendamento]) {
          // Id and time must both match, because a moved visit is rightly announced again. For one
          // and the same time, none is an omission and two a repetition.
          const own = toldTo(house, visit, tipo).filter(
            ({ info, conteudo }) =>
              (info as Data)['id'] === id && String(conteudo).includes(whenOf(visit)),
          );
          expect(own, `${tipo} ${idOf(visit)} ${whenOf(visit)}`).toHaveLength(1);
        }
        const payment = toldTo(house, visit, Tipo.LembretePagamentoAgendamento);
        // With a pause of seven days, a reminder for another visit may stand for this one. The
        // eighth day covers the time between that decision and the start.
        const lately = payment.filter(({ data }) => now - Number(data) < 8 * DAY);
        if (isOwed(visit)) expect(lately, `${idOf(visit)} ${whenOf(visit)}`).not.toEqual([]);
      }
      // This is done for unchecked visits too. It takes the visit out of the next search and makes
      // it one to be invited back for.
      await db.commit([{ update: path, value: { situacao: 'Realizado' } }]);
    }
  };

  /** Who was here six days ago, and neither since nor soon again, has been invited this morning. */
  const checkInvited = (house: House, now: number) => {
    // The six days must equal diasAposUltimoAtendimento in the rules above.
    const day = addDays(dayOf(now, house), -6);
    const since = db
      .list<Data>(visitsOf(house), ['data', '>=', day])
      .filter((visit) => !isCancelled(visit));
    for (const visit of since.filter(({ data }) => data === day)) {
      const back = since.some((one) => idOf(one) === idOf(visit) && one['data'] !== day);
      const today = toldTo(house, visit, Tipo.AvisoRetornoServico).filter(
        ({ data }) => now - Number(data) < HOUR,
      );
      // Two visits on that day still bring one invitation, since its occasion is the day and not
      // the visit.
      expect(today, `${idOf(visit)} ${day}`).toHaveLength(back ? 0 : 1);
    }
  };

  for (let now = FIRST; now < LAST; now += HOUR / 2) {
    vi.setSystemTime(now);
    for (const house of HOUSES) {
      if (dice() % 8 === 0) await change(house, now);
      await sendDue(house, new Date(now), db);
      checkSent(house, now);
      await checkInbox(house, now);
      await checkBegun(house, now);
      // The rules open at 07:30, so an invitation sent at 07:30 or 08:00 is within the hour that
      // checkInvited looks back.
      if (timeOf(now, house) === '08:00') checkInvited(house, now);
    }
  }
  // All of it has happened.
  expect(told.size).toBe(6);
  // Each of the six kinds has come at least four times; otherwise the checks above could pass
  // without having looked at anything.
  expect(Math.min(...told.values())).toBeGreaterThan(3);
});
