/**
 * A year of a large house: 50,000 bookings, 50,000 entries, 10,000 clients. How long each report takes, each time right
 * after somebody wrote, and how long everybody else waits meanwhile. Beside them an empty request.
 */
import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import { request, type IncomingMessage } from 'node:http';
import { DEFAULT_PROJECT } from '../backend/server';
import { address, stopApp } from './running-app';
import { median } from './timing';

const BOOKINGS = 50_000;
const ENTRIES = 50_000;
const CLIENTS = 10_000;
/** In milliseconds: the reports of a month, those of the whole year, and what others may wait for a document. */
const LIMITS = { month: 300, year: 2_000, others: 50 };

/**
 * Last year is over, so each of its months can be asked for in full, whatever day the benchmark
 * runs.
 */
const YEAR = new Date().getFullYear() - 1;
const HOUSE = 'casa-grande';
const E = `/estabelecimentos/${HOUSE}`;

type Data = Record<string, unknown>;

const ids = (name: string, count: number) => Array.from({ length: count }, (_, i) => `${name}${i}`);
const agendas = ids('agenda', 12);
const servicos = ids('servico', 30);
/**
 * Spreads neighbours over the list, yet gives the same choice at each run. 7919 is prime and
 * shares no factor with the lengths used here, so no element is left out: of 12 agendas, number 1
 * takes 7919 % 12 = 11 and number 2 takes 10.
 */
const pick = <T>(list: T[], number: number): T => list[(number * 7919) % list.length];
/**
 * From 30.00 to 149.99 in whole cents: number 1 gives 30.37.
 */
const valorDe = (number: number) => 30 + ((number * 37) % 12_000) / 100;

/** The records of a collection follow each other through the year. */
function dayAndTime(number: number, all: number) {
  // The hours run from 11 to 20 UTC, which is 8 to 17 in São Paulo and agrees with `inicio` in a
  // booking; the day is the same in both zones. Number 25,000 of 50,000 falls floor(182.5) = 182
  // days after January 1.
  const start = new Date(
    Date.UTC(YEAR, 0, 1, 11 + (number % 10)) + Math.floor((number * 365) / all) * 86_400_000,
  );
  return { data: start.toISOString().slice(0, 10), start };
}

function booking(number: number): Data {
  const { data, start } = dayAndTime(number, BOOKINGS);
  // Each third booking has a second service. It is never the same as the first, because
  // neighbouring numbers pick different ones, so `valores` keeps a key for each.
  const chosen = [pick(servicos, number), ...(number % 3 ? [] : [pick(servicos, number + 1)])];
  const paid = number % 5 > 0;
  return {
    data,
    dataHoraInicio: start,
    inicio: `${String(8 + (number % 10)).padStart(2, '0')}:00`,
    termino: `${String(9 + (number % 10)).padStart(2, '0')}:00`,
    usuario: `cliente${(number * 31) % CLIENTS}`,
    agendas: [pick(agendas, number)],
    servicos: chosen,
    valores: Object.fromEntries(chosen.map((servico) => [servico, valorDe(number)])),
    valor: valorDe(number) * chosen.length,
    situacao: number % 20 ? 'Realizado' : 'Cancelado',
    situacaoPagamento: paid ? 'Pix' : 'Pendente',
    dataSituacaoPagamento: start,
    ...(number % 50 === 0 && { replica: { automatico: true, original: `visita${number}` } }),
  };
}

/** Six of ten pay a visit, one is a payout; the others are what the house sells and spends. */
function entry(number: number): Data {
  const { data, start } = dayAndTime(number, ENTRIES);
  const kind = number % 10;
  const common = {
    data,
    mes: data.slice(0, 7),
    dataLancamento: start,
    dataSituacaoPagamento: start,
    situacaoPagamento: pick(['Pix', 'Dinheiro', 'Cartão Crédito'], number),
    categorias: [`categoria${number % 15}`],
    valor: valorDe(number),
  };
  const visit = `visita${number}`;
  if (kind < 6) {
    const valores = { [visit]: valorDe(number) };
    // The same formula as in `booking`, so the one who pays is the client of that visit. The day
    // agrees too, as long as there are as many entries as bookings.
    const cliente = `cliente${(number * 31) % CLIENTS}`;
    return { ...common, tipo: 'Entrada', cliente, agendamentos: [visit], valores };
  }
  if (kind === 6) {
    // The same picks as in `booking`, so the payout names the first service and the agenda of its
    // visit: entry 6 pays agenda6 for `visita6-servico24`.
    const servico = pick(servicos, number);
    return {
      ...common,
      tipo: 'Pagamento Agenda',
      agendaDestino: pick(agendas, number),
      valores: { [`${visit}-${servico}`]: 15 },
      pagamento: { servicos: { [visit]: [servico] }, vales: [], pedidos: [] },
    };
  }
  return { ...common, tipo: kind === 7 ? 'Saída' : 'Entrada', descricao: `Lançamento ${number}` };
}

/**
 * Reads the answer to its end but leaves it unparsed, so `readOne` times the whole transfer and no
 * JSON work of this process.
 */
async function post(path: string, body: Data): Promise<ArrayBuffer> {
  const answer = await fetch(address + path, { method: 'POST', body: JSON.stringify(body) });
  if (!answer.ok) throw new Error(await answer.text());
  return answer.arrayBuffer();
}
const json = async (path: string, body: Data) =>
  JSON.parse(Buffer.from(await post(path, body)).toString()) as Data;
const prepare = (body: Data) => json(`/testing/${DEFAULT_PROJECT}`, body);

async function seed(collection: string, count: number, record: (number: number) => Data) {
  // Batches keep each request body small; the last one takes what is left when the count is no
  // multiple of 5,000.
  for (let from = 0; from < count; from += 5_000) {
    const numbers = Array.from({ length: Math.min(5_000, count - from) }, (_, i) => from + i);
    // These prefixes must match the ids that `booking` and `entry` write into their records, or
    // the references between the collections would lead nowhere.
    const name = { agendamentos: 'visita', lancamentos: 'lancamento', clientes: 'cliente' }[
      collection
    ];
    await prepare({
      documents: Object.fromEntries(
        numbers.map((number) => {
          const id = `${name}${number}`;
          return [`${E}/${collection}/${id}`, { id, ...record(number) }];
        }),
      ),
    });
  }
}

/**
 * The phone yields an account, the documents tie that account to the user `dona` with her rights,
 * and the custom token is then exchanged for the ID token that the report requests carry in their
 * path.
 */
async function administrator(): Promise<string> {
  const { uid, customToken } = await prepare({ phone: '+5551988000098' });
  await prepare({
    documents: {
      [`/contas/${uid}`]: { usuario: 'dona' },
      '/usuarios/dona': { id: 'dona', nome: 'Dona' },
      '/permissoes/dona': { usuario: 'dona', administradorGeral: true },
    },
  });
  const { idToken } = await json(
    `/identitytoolkit.googleapis.com/v1/accounts:signInWithCustomToken?key=${DEFAULT_PROJECT}`,
    { token: customToken },
  );
  return String(idToken);
}

/** How long somebody waits for a document who asks for one after the other. */
const readOne = async () => {
  const start = performance.now();
  await post(`/testing/${DEFAULT_PROJECT}`, { read: [`${E}/clientes/cliente1`] });
  return performance.now() - start;
};

/**
 * Counts up so that each write really changes the booking; the same content twice would not be a
 * change.
 */
let changes = 0;
/** @returns how long the answer took, and the longest that others waited meanwhile */
async function measure(ask: () => Promise<unknown>) {
  await prepare({
    documents: { [`${E}/agendamentos/visita1`]: { ...booking(1), nota: ++changes } },
  });
  let answered = false;
  const start = performance.now();
  // The time is taken in the callback, not after the loop, so a read that is still under way when
  // the report ends does not lengthen it.
  const answer = ask().then(() => {
    answered = true;
    return performance.now() - start;
  });
  let others = 0;
  // The report is already under way at the first check, so at least one read is timed. Reads
  // follow one another without a pause, and the one that overlaps the end of the report counts in
  // full.
  while (!answered) others = Math.max(others, await readOne());
  return { ms: await answer, others };
}

const REPORTS: [name: string, path: string, question?: Data][] = [
  ['Agendamentos', 'agendamentos/mensal'],
  ['Agend. Contínuos', 'agendamentos/continuos'],
  ['Entradas / Saídas', 'financeiro/mensal/lancamentos'],
  ['Ranking de Clientes', 'financeiro/clientes/ranking'],
  ['Extrato Agendas', 'financeiro/extrato/agendas'],
  ['Financeiro, by payment', 'financeiro/mensal/caixa'],
  ['Financeiro, by service', 'financeiro/mensal'],
  ['Financeiro, by client', 'financeiro/mensal/cliente'],
  ['Totalizadores', 'financeiro/mensal/visao-financeira', { agrupamento: 'lancamento' }],
];
const MONTHS = ['01', '04', '08', '12'].map((month) => ({
  filtros: ['mensal'],
  mes: `${YEAR}-${month}`,
}));
const WHOLE_YEAR = {
  filtros: ['periodo'],
  periodo: { inicio: `${YEAR}-01-01`, termino: `${YEAR}-12-31` },
};

/**
 * A miss marks the process as failed but doesn't stop it, so the rest of the table still appears.
 * The blanks are as wide as the word, which keeps the columns aligned.
 */
function judged(value: number, limit: number): string {
  const met = value <= limit;
  if (!met) process.exitCode = 1;
  return `${value.toFixed(0).padStart(6)} ms ${met ? '      ' : 'MISSED'}`;
}

try {
  const named = (id: string, i: number): [string, Data] => [id, { id, nome: `Nome ${i}` }];
  await prepare({
    documents: Object.fromEntries([
      [E, { id: HOUSE, nome: 'Casa Grande', fusoHorario: 'America/Sao_Paulo' }],
      ...agendas.map((id, i) => [
        `${E}/agenda/${id}`,
        { ...named(id, i)[1], ativa: true, comissaoEstabelecimento: 40 },
      ]),
      ...servicos.map((id, i) => [`${E}/servicos/${id}`, named(id, i)[1]]),
      ...ids('categoria', 15).map((id, i) => [`${E}/categoriasLancamentos/${id}`, named(id, i)[1]]),
    ]),
  });
  await seed('clientes', CLIENTS, (number) => ({ nome: `Cliente ${number}` }));
  await seed('agendamentos', BOOKINGS, booking);
  await seed('lancamentos', ENTRIES, entry);
  const token = await administrator();
  // The server looks at a new house when its first minute is over, and then at all of it.
  await wait(Math.max(0, 70_000 - performance.now()));

  // What a read costs on the idle server, to hold against the waits in the table.
  const alone: number[] = [];
  for (let i = 0; i < 200; i++) alone.push(await readOne());
  console.log(`a document read, nobody else there: ${median(alone).toFixed(1)} ms\n`);

  // Up to 40 MB, which nobody looks at here.
  const ask = (path: string, question: Data) => async () => {
    const sent = request(`${address}/api/${path}/${HOUSE}/${token}`, { method: 'POST' });
    // `end` returns the request itself, so `once` listens on it for the response and resolves to
    // the list of the event's arguments.
    const [answer] = (await once(
      sent.end(JSON.stringify({ agenda: true, ...question })),
      'response',
    )) as [IncomingMessage];
    if (answer.statusCode !== 200) throw new Error(`${path}: ${answer.statusCode}`);
    // Without `resume` the body would not flow and `end` would never come. The chunks are dropped,
    // yet the time includes the last byte.
    await once(answer.resume(), 'end');
  };
  // Measured apart, so that what only the first report costs doesn't fall on the first row of the
  // table.
  const first = await measure(ask('agendamentos/mensal', MONTHS[0]));
  console.log(`the first report after a start: ${first.ms.toFixed(0)} ms`);
  console.log(`others wait meanwhile:   ${judged(first.others, LIMITS.others)}\n`);

  const heading = `a month (${LIMITS.month})    others (${LIMITS.others})      the year (${LIMITS.year})   others (${LIMITS.others})`;
  console.log(`${'slowest, and at most'.padEnd(26)}${heading}`);
  for (const [name, path, question] of REPORTS) {
    // The two maxima are independent: the slowest report and the longest wait may come from
    // different months.
    const slowest = { ms: 0, others: 0 };
    for (const month of MONTHS) {
      const { ms, others } = await measure(ask(path, { ...month, ...question }));
      slowest.ms = Math.max(slowest.ms, ms);
      slowest.others = Math.max(slowest.others, others);
    }
    const year = await measure(ask(path, { ...WHOLE_YEAR, ...question }));
    console.log(
      name.padEnd(24),
      judged(slowest.ms, LIMITS.month),
      judged(slowest.others, LIMITS.others),
      judged(year.ms, LIMITS.year),
      judged(year.others, LIMITS.others),
    );
  }
} finally {
  await stopApp();
}
