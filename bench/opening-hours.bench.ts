/**
 * Opening hours change for ten agendas and ninety days, with 50,000 stored bookings: how soon can the new times be
 * booked, and how long does a customer wait who books another one at that moment?
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { SituacoesAgendamento } from '../src/app/core/enums/agendamento';
import { horarioDosMinutos } from '../src/app/core/format/durations';
import { addDays, clockOf } from '../backend/domain/clock';
import { startServer } from '../backend/server';
import type { Data } from '../backend/types';
import { report, text } from './report';
import { median } from './timing';

const PROJECT = 'bench';
const SHOP = '/estabelecimentos/loja';
const BOOKINGS = 50_000;
const AGENDAS = Array.from({ length: 10 }, (_, i) => `agenda${i}`);
const DAYS = 90;
const TIMES = 7;
const { today } = clockOf(null);

const hours = (inicio: string, termino: string): Data => ({
  agendas: AGENDAS,
  dias: [0, 1, 2, 3, 4, 5, 6],
  inicio,
  termino,
});

/** The past holds most of them, as in an establishment that has been there for years; the days ahead are half full. */
function bookings(): [string, Data][] {
  // Counts back from the farthest day, 80 bookings a day: eight on each of ten agendas, on the
  // hour from 09:00 to 16:00. Booking 1234 falls on `agenda4` at 12:00, 75 days ahead. The last
  // ones lie 534 days back. Each lasts 30 minutes, so the second half of those hours stays free
  // for the bookings made in `measure`.
  return Array.from({ length: BOOKINGS }, (_, i) => {
    const agenda = AGENDAS[i % AGENDAS.length];
    const start = 9 * 60 + (Math.floor(i / AGENDAS.length) % 8) * 60;
    const data = addDays(today, DAYS - Math.floor(i / (AGENDAS.length * 8)));
    const inicio = horarioDosMinutos(start);
    const value = {
      id: `b${i}`,
      estabelecimento: 'loja',
      usuario: `cliente${i % 3000}`,
      data,
      inicio,
      termino: horarioDosMinutos(start + 30),
      duracao: '00:30',
      duracaoCliente: '00:30',
      agendas: [agenda],
      servicos: ['corte'],
      valor: 50,
      situacao: SituacoesAgendamento.Confirmado,
      situacaoPagamento: 'Pendente',
      dataHoraInicio: new Date(`${data}T${inicio}:00-03:00`),
      dataCadastro: new Date(),
    };
    return [`${SHOP}/agendamentos/b${i}`, value];
  });
}

/**
 * Runs in the child process, so that the server's work does not hold up the clock and requests of
 * `measure`.
 */
async function serve(dataFolder: string): Promise<void> {
  const server = await startServer({
    port: 0,
    host: '127.0.0.1',
    dataFolder,
    smsCode: '123456',
    appFolder: dataFolder,
    log: () => undefined,
    testing: true,
  });
  const documents: [string, Data][] = [
    ...bookings(),
    [SHOP, { id: 'loja', nome: 'Loja', fusoHorario: 'America/Sao_Paulo', admin: { ativo: true } }],
    ...AGENDAS.map((id): [string, Data] => [
      `${SHOP}/agenda/${id}`,
      { id, nome: id, ativa: true, tamanhoAgenda: DAYS },
    ]),
    [
      `${SHOP}/servicos/corte`,
      {
        id: 'corte',
        nome: 'Corte',
        idServicoPai: null,
        ativo: true,
        publico: true,
        duracao: '00:30',
        agendas: AGENDAS,
      },
    ],
    [`${SHOP}/horariosAtendimento/h`, hours('08:00', '18:00')],
  ];
  const { documents: db } = server.stores.get(PROJECT);
  // One commit straight into the store, before the address is sent. The parent waits for that
  // address, so filling the store is not part of any time.
  await db.commit(documents.map(([set, value]) => ({ set, value })));
  process.send!(server.url);
  // The channel closes when the parent ends, and the server must not outlive it.
  process.on('disconnect', () => process.exit());
}

/**
 * Plays the customer and the shop over HTTP: signs in, books on a quiet server, then saves new
 * hours while booking. Each booking needs a free time of its own, so the three groups below use
 * different agendas and a new day in each round.
 */
async function measure(url: string): Promise<void> {
  const post = async (path: string, data: unknown, token?: string) => {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` };
    const answer = await fetch(url + path, {
      method: 'POST',
      headers: token ? headers : { 'Content-Type': 'application/json' },
      body: JSON.stringify(data),
    });
    const body = (await answer.json()) as Data;
    // The answer's body goes into the message, where `tryAgain` looks for the reason of a refusal.
    if (!answer.ok) throw new Error(`${path}: ${JSON.stringify(body)}`);
    return body;
  };
  const write = (documents: Record<string, Data>) => post(`/testing/${PROJECT}`, { documents });

  const { uid, customToken } = await post(`/testing/${PROJECT}`, { phone: '+5551999990000' });
  await write({
    [`/contas/${uid}`]: { id: uid, usuario: 'ana' },
    '/usuarios/ana': { id: 'ana', nome: 'Ana' },
    '/permissoes/ana': { usuario: 'ana' },
  });
  const { idToken } = await post(
    `/identitytoolkit.googleapis.com/v1/accounts:signInWithCustomToken?key=${PROJECT}`,
    { token: customToken },
  );

  // Counts attempts, not successes, so a repeated try gets a new id as well.
  let made = 0;
  // Gives the time of the whole round trip. A refused booking rejects and gives none.
  const book = async (day: number, agenda: string, inicio: string, termino: string) => {
    const start = performance.now();
    const extras = { agendas: [agenda], termino };
    const params = {
      id: `novo${++made}`,
      estabelecimento: 'loja',
      data: addDays(today, day),
      horario: { valor: inicio, extras },
      servicos: [{ valor: 'corte', extras: { agenda } }],
    };
    const call = { data: { funcao: 'realizarAgendamento', params } };
    await post(`/${PROJECT}/executarFuncao`, call, String(idToken));
    return performance.now() - start;
  };

  const alone: number[] = [];
  // Days 1 to 7 on the first agenda. 09:30 is free because the stored booking of 09:00 ends then.
  for (let i = 0; i < TIMES; i++) alone.push(await book(i + 1, AGENDAS[0], '09:30', '10:00'));

  const [bookable, meanwhile]: number[][] = [[], []];
  for (let i = 0; i < TIMES; i++) {
    const start = performance.now();
    // Each time an hour more in the evening, which is booked at once.
    const end = 18 + (i % 5);
    // Round 2 saves 08:00 to 21:00 and then books 20:00, which was closed until then. Round 5
    // starts the evening again at 19:00, so it opens at 07:00 instead and books that.
    const open = i < 5 ? '08:00' : '07:00';
    const saved = write({ [`${SHOP}/horariosAtendimento/h`]: hours(open, `${end + 1}:00`) });
    // The server has begun with the hours when the booking arrives.
    await new Promise((resolve) => setTimeout(resolve, 2));
    // Started but not awaited, so that it meets the save under way. `book` takes its own time, so
    // waiting for `saved` first does not lengthen the figure.
    const other = book(i + 20, AGENDAS[1], '10:30', '11:00');
    await saved;
    meanwhile.push(await other);
    // Far ahead, where the new times come last.
    const [from, to] = i < 5 ? [`${end}:00`, `${end}:30`] : ['07:00', '07:30'];
    // Only the refusal that the time is not available leads to another try, 50 ms later; other
    // errors end the run. Nothing limits the number of tries. The pause makes the result coarse by
    // about that much.
    const tryAgain = async (): Promise<unknown> =>
      book(DAYS - i, AGENDAS[2], from, to).catch((error: Error) => {
        if (!error.message.includes('não está mais disponível')) throw error;
        return new Promise((resolve) => setTimeout(resolve, 50)).then(tryAgain);
      });
    await tryAgain();
    // Counted from before the save, so it covers the save, the other booking and all tries.
    bookable.push(performance.now() - start);
  }

  const tell = (what: string, times: number[], atMost?: number) =>
    report(what, median(times), 'ms', { atMost, beside: `at worst ${text(Math.max(...times))}` });
  tell('a booking while nothing else happens', alone);
  tell('hours saved, and one of the new times booked', bookable, 2000);
  tell('a booking sent while the hours are saved', meanwhile, 100);
}

// `process.send` exists only in a process that was forked with a channel. The same module is thus
// the server in the child and the measurement in the parent.
if (process.send) await serve(process.argv[2]);
else {
  const folder = mkdtempSync(join(tmpdir(), 'hours-bench-'));
  // Passes on the parent's Node options, so that the child can load the same TypeScript. The
  // folder arrives as `process.argv[2]`.
  const server = fork(fileURLToPath(import.meta.url), [folder], { execArgv: process.execArgv });
  const [url] = (await once(server, 'message')) as [string];
  // The server is stopped when a measurement fails, too.
  await measure(url).finally(() => server.kill());
  // The folder is removed only after the exit, since a server that still runs could be using it.
  await once(server, 'exit');
  rmSync(folder, { recursive: true });
}
