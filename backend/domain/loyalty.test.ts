/*
 * Books visits straight into the database of a test server and asks its API what cashback the
 * client has left. Balances are checked over HTTP, and what a booking was really allowed to spend
 * is read from its stored `fidelizacao`. Both tests share one server and one establishment: the
 * second only updates the validity and builds on the settings that the first has stored, so their
 * order matters.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import { startTestServer, type TestServer } from '../testing/server';
import type { Data, Write } from '../types';

let back: TestServer;
beforeAll(async () => void (back = await startTestServer()));
afterAll(() => back.stop());

const E = '/estabelecimentos/e';
/**
 * The 10th exists in every month. Keeping today's day would overflow in short ones: three months
 * before 31 May would become 3 March.
 */
const monthsAgo = (months: number) => {
  const date = new Date();
  date.setUTCMonth(date.getUTCMonth() - months, 10);
  return date;
};

/** Visits of a client that took place and are paid, unless the value says otherwise. */
const visitsOf =
  (usuario: string) =>
  (id: string, months: number, pontos: number, value: Data = {}): Write => ({
    set: `${E}/agendamentos/${id}`,
    value: {
      id,
      usuario,
      data: monthsAgo(months).toISOString().slice(0, 10),
      inicio: '09:00',
      dataCadastro: monthsAgo(months),
      situacao: 'Realizado',
      situacaoPagamento: 'Pix',
      valor: 50,
      fidelizacao: { pontos },
      ...value,
    },
  });

test('cashback is earned by paid visits, spent by bookings that cost something, and runs out', async () => {
  const client = await back.person({ e: { cliente: true } });
  const visit = visitsOf(client.id);
  const cashback = { utilizacaoCliente: true };
  await back.db.commit([
    { set: E, value: { id: 'e', funcionalidades: [Funcionalidades.fidelizacao] } },
    {
      set: `${E}/config/fidelizacao`,
      value: { formato: 'Cashback (R$)', mesesValidade: 6, cashback },
    },
    visit('old', 9, 10.1),
    visit('spends', 8, -4),
    visit('paid', 4, 7.35),
    visit('owed', 4, 5, { situacaoPagamento: 'Pendente' }),
    visit('cancelled', 3, -2, { situacao: 'Cancelado' }),
    visit('charged', 2, -1.15, { situacao: 'Cancelado com cobrança' }),
  ]);
  // "pontuacao" answers with each movement and the balance after it, "cashback" with the balance
  // alone.
  const ask = async (path: string) =>
    (await fetch(`${back.url}/api/fidelizacao/${path}/e/${client.id}/${client.token}`)).json();

  // The 4 come out of the old 10.1, whose other 6.1 run out three months ago: after the 7.35 were
  // earned, before the 1.15 were spent. The unpaid visit earns nothing and the cancelled one
  // spends nothing, but one cancelled with a charge counts.
  const rows = (await ask('pontuacao')) as { pontos: number; saldo: number }[];
  expect(rows.map(({ pontos, saldo }) => [pontos, saldo])).toEqual([
    [10.1, 10.1],
    [-4, 6.1],
    [7.35, 13.45],
    // After six months.
    [-6.1, 7.35],
    [-1.15, 6.2],
  ]);
  expect(await ask('cashback')).toEqual({ saldo: 6.2 });
  // What was spent while it was valid doesn't run out when the validity gets shorter.
  const months = (mesesValidade: number) =>
    back.db.commit([{ update: `${E}/config/fidelizacao`, value: { mesesValidade } }]);
  await months(1);
  const shorter = (await ask('pontuacao')) as { saldo: number }[];
  // With one month the 7.35 run out before the 1.15 are spent, which must not push the balance
  // below zero.
  expect(shorter.filter(({ saldo }) => saldo < 0)).toEqual([]);
  await months(6);

  // Late in the evening it is the next day elsewhere.
  await back.db.commit([
    {
      set: `${E}/restaurante/pedidos/realizados/late`,
      value: {
        cliente: client.id,
        data: '2026-03-09',
        dataCadastro: new Date('2026-03-10T01:30:00Z'),
        valor: 1,
        fidelizacao: { pontos: -1 },
      },
    },
  ]);
  // At 01:30 UTC on the 10th it is still 22:30 on the 9th in São Paulo.
  expect(await ask('pontuacao')).toContainEqual(
    expect.objectContaining({ descricao: 'Pedido 09/03/2026' }),
  );

  // Two devices take off what is there once; who pays nothing yet owes the rest.
  const { saldo } = (await ask('cashback')) as { saldo: number };
  // Unpaid visits earn nothing, but what they spend is taken off at once.
  const owed = { situacao: 'Confirmado', situacaoPagamento: 'Pendente' };
  await back.db.commit([visit('agenda', 0, -saldo + 1, owed)]);
  await back.db.commit([visit('reception', 0, -saldo, owed), visit('none', 0, -1, owed)]);
  const spent = ['agenda', 'reception', 'none'].map(
    (id) => back.db.get(`${E}/agendamentos/${id}`)!['fidelizacao'],
  );
  // The first leaves 1, so the second gets 1 of all it asked for and the third nothing, though
  // these two share a commit. A request that finds nothing is stored as null.
  expect(spent).toEqual([{ pontos: 1 - saldo }, { pontos: -1 }, null]);
  expect(await ask('cashback')).toEqual({ saldo: 0 });

  // Cancelled, it has left its cashback to another one.
  const change = (situacao: string) =>
    back.db.commit([{ update: `${E}/agendamentos/agenda`, value: { situacao } }]);
  await change('Cancelado');
  await back.db.commit([visit('instead', 0, 1 - saldo, owed)]);
  await change('Confirmado');
  // Confirming it again is like asking anew, and by now the other visit holds the cashback.
  expect(back.db.get(`${E}/agendamentos/agenda`)).toMatchObject({ fidelizacao: null });
  expect(await ask('cashback')).toEqual({ saldo: 0 });

  // The visit becomes somebody else's.
  const handOn = { update: `${E}/agendamentos/instead`, value: { usuario: 'other' } };
  await back.db.commit([handOn]);
  expect(back.db.get(`${E}/agendamentos/instead`)).toMatchObject({ fidelizacao: null });
  // The new client has none to spend, and the first one gets back what the visit had taken.
  expect(await ask('cashback')).toEqual({ saldo: saldo - 1 });

  // Somebody else's cashback may pay instead, as far as there is any.
  await back.db.commit([
    visit('earned', 1, 7, { usuario: 'other' }),
    visit('his', 0, 1 - saldo, owed),
  ]);
  // One more than the 7 that the other client has earned, so it is cut to 7.
  const fidelizacao = { pontos: -8 };
  await back.db.commit([
    { update: `${E}/agendamentos/his`, value: { usuario: 'other', fidelizacao } },
  ]);
  expect(back.db.get(`${E}/agendamentos/his`)).toMatchObject({ fidelizacao: { pontos: -7 } });

  // Nobody gives away more than a visit costs.
  await back.db.commit([visit('cheap', 0, -3, { ...owed, valor: 2 })]);
  // The client has enough again since the last visit was handed on, so it is the price of 2 that
  // limits the 3.
  expect(back.db.get(`${E}/agendamentos/cheap`)).toMatchObject({ fidelizacao: { pontos: -2 } });
});

test('a visit that was booked long before takes points that were earned meanwhile: they don’t run out as well', async () => {
  const client = await back.person({ e: { cliente: true } });
  const visit = visitsOf(client.id);
  const booked = (months: number) => ({ dataCadastro: monthsAgo(months) });
  await back.db.commit([
    { update: `${E}/config/fidelizacao`, value: { mesesValidade: 6 } },
    visit('early', 9, -8, booked(12)),
    visit('earns', 10, 10, booked(12)),
    visit('lately', 1, 5, booked(2)),
    visit('next', 0, 0, booked(5)),
  ]);
  const ask = async () =>
    (await fetch(`${back.url}/api/fidelizacao/cashback/e/${client.id}/${client.token}`)).json();
  // The 8 were booked before the 10 were earned, yet come out of them, so only 2 run out: 10 - 8 -
  // 2 + 5 = 5. If all 10 ran out as well, -3 would be left.
  expect(await ask()).toEqual({ saldo: 5 });

  // Those that ran out since the booking don't pay for it.
  const spends = { fidelizacao: { pontos: -5 } };
  // Booked five months ago, when the last 2 of the old points were valid for another month. If
  // they paid a part, 2 would remain instead of 0.
  await back.db.commit([{ update: `${E}/agendamentos/next`, value: spends }]);
  expect(await ask()).toEqual({ saldo: 0 });
});
