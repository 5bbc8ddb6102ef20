/**
 * A busy evening: 200 devices of the staff show the same day, and its bookings change 150 times a second. How old the news
 * is when it arrives, beside that of a server which only hands on what it gets. The devices speak the plain protocol and
 * cost next to nothing.
 */
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { Agent, type IncomingMessage, request } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { DEFAULT_PROJECT } from '../backend/server';
import { report } from './report';
import { address, stopApp } from './running-app';

const DEVICES = 200;
const STAFF = 20;
const WRITES_PER_SECOND = 150;
const SECONDS = 10;
const BOOKINGS = 100;

const HOUSE = 'casa-cheia';
const E = `/estabelecimentos/${HOUSE}`;
/**
 * The day in UTC, as `YYYY-MM-DD`. Bookings and query share this one value, so a run that passes
 * midnight still matches.
 */
const DAY = new Date().toISOString().slice(0, 10);
const database = `projects/${DEFAULT_PROJECT}/databases/(default)`;
const root = `${database}/documents`;
const channel = `/google.firestore.v1.Firestore/Listen/channel?database=${encodeURIComponent(database)}`;
/**
 * Sockets are reused between requests. Node sets no limit on them by default, so the 200 answers
 * that stay open do not hold up the writes.
 */
const agent = new Agent({ keepAlive: true });

/**
 * Resolves as soon as the headers are in, while the body may still be streaming. That lets
 * `listen` read an answer that stays open; `post` collects the body itself.
 */
async function open(method: string, path: string, body = '', headers = {}) {
  const sent = request(new URL(path, address), { method, agent, headers }).end(body);
  const [answer] = (await once(sent, 'response')) as [IncomingMessage];
  return answer.setEncoding('utf8');
}

/**
 * A string goes out as it is, which the form in `listen` and the plain text for `handOn` need;
 * anything else becomes JSON. A status other than 200 throws with the body as its message.
 */
async function post(path: string, body: unknown, headers = {}): Promise<string> {
  const text = typeof body === 'string' ? body : JSON.stringify(body);
  const answer = await open('POST', path, text, headers);
  const parts: string[] = await answer.toArray();
  if (answer.statusCode !== 200) throw new Error(parts.join(''));
  return parts.join('');
}

/**
 * Makes one administrator and gives the token to sign requests with. The phone comes first because
 * its `uid` is part of a path written next. Adding 10,000 keeps the number at five digits: member
 * 7 gets +5551998810007.
 */
async function member(number: number): Promise<string> {
  const phone = `+55519988${10_000 + number}`;
  const { uid, customToken } = JSON.parse(await post(`/testing/${DEFAULT_PROJECT}`, { phone }));
  const usuario = `equipe${number}`;
  const documents = {
    [`/contas/${uid}`]: { usuario },
    [`/permissoes/${usuario}`]: { estabelecimentos: { [HOUSE]: { administrador: true } } },
    [`${E}/administradores/${usuario}`]: { usuario },
  };
  await post(`/testing/${DEFAULT_PROJECT}`, { documents });
  const signIn = `/identitytoolkit.googleapis.com/v1/accounts:signInWithCustomToken`;
  return JSON.parse(await post(`${signIn}?key=${DEFAULT_PROJECT}`, { token: customToken })).idToken;
}

let delays: number[] = [];
const SENT = /enviado (\d+\.?\d*)/g;

/**
 * Sender and devices live in this one process, so both times come from the same clock and can be
 * subtracted. One piece of text may carry several changes, and each counts.
 */
function hear(text: string): void {
  const now = performance.now();
  for (const [, sent] of text.matchAll(SENT)) delays.push(now - Number(sent));
}

/** Each change tells when it was made. Gives how old the news was on the devices, the newest first. */
async function measure(change: (number: number, text: string) => Promise<unknown>) {
  // A new array rather than an emptied one: the result of an earlier call is the old array and
  // must survive.
  delays = [];
  const changes: Promise<unknown>[] = [];
  const start = performance.now();
  for (let i = 0; i < WRITES_PER_SECOND * SECONDS; i++) {
    // Waits for a moment counted from the start, not from the last change, so lateness does not
    // add up: change 150 is due after 1000 ms. A change that is overdue goes out almost at once.
    await wait(start + (i * 1000) / WRITES_PER_SECOND - performance.now());
    changes.push(change(i, `enviado ${performance.now()}`));
  }
  await Promise.all(changes);
  // Changes may be stored before they are heard. This gives the devices up to 5 seconds more, and
  // stops early once 1500 × 200 = 300,000 arrivals are counted.
  for (let i = 0; i < 10 && delays.length < changes.length * DEVICES; i++) await wait(500);
  return delays.sort((a, b) => a - b);
}

/** Shows the day on one more device. */
async function listen(token: string): Promise<void> {
  const structuredQuery = {
    from: [{ collectionId: 'agendamentos' }],
    where: {
      fieldFilter: { field: { fieldPath: 'data' }, op: 'EQUAL', value: { stringValue: DAY } },
    },
  };
  const addTarget = { targetId: 2, query: { parent: root + E, structuredQuery } };
  const form = new URLSearchParams({
    headers: `Authorization: Bearer ${token}`,
    count: '1',
    req0___data__: JSON.stringify({ database, addTarget }),
  });
  // The first answer names the session, which each later GET must carry. Without a match this line
  // throws.
  const [, id] = /"c","([^"]+)"/.exec(await post(channel, form.toString()))!;
  // The number of the last message received, sent back as `AID` when the device asks again. From
  // `[[5,[…]],[6,[…]]]` the pattern takes 5 and then 6, so 6 stays.
  let known = 0;
  const more = async () => {
    const answer = await open('GET', `${channel}&SID=${id}&RID=rpc&AID=${known}`);
    answer.on('data', (text: string) => {
      hear(text);
      for (const [, number] of text.matchAll(/(?:^|\n|,)\[+(\d+),\[/g)) known = Number(number);
    });
    // The server ends a long answer, and the device asks on.
    answer.on('end', () => void more());
  };
  await more();
}

/**
 * The mask limits the write to `observacoes`. The booking keeps its `data`, and so remains in the
 * result that the devices listen to.
 */
async function change(token: string, booking: number, text: string): Promise<void> {
  const name = `${root}${E}/agendamentos/visita${booking}`;
  const fields = { observacoes: { stringValue: text } };
  const write = { update: { name, fields }, updateMask: { fieldPaths: ['observacoes'] } };
  const headers = { Authorization: `Bearer ${token}` };
  await post(`/v1/${root}:commit`, { writes: [write] }, headers);
}

/**
 * All bookings are on `DAY`, so each one matches the query. With 1500 changes over 100 bookings,
 * each is changed 15 times.
 */
const visits = Array.from({ length: BOOKINGS }, (_, i) => [
  `${E}/agendamentos/visita${i}`,
  { data: DAY, agendas: ['a'], situacao: 'Agendado', cliente: `Cliente ${i}`, inicio: '10:00' },
]);
const house = { [E]: { id: HOUSE, nome: 'Casa cheia' }, [`${E}/agenda/a`]: { ativa: true } };
await post(`/testing/${DEFAULT_PROJECT}`, {
  documents: { ...house, ...Object.fromEntries(visits) },
});

const tokens: string[] = [];
for (let i = 0; i < STAFF; i++) tokens.push(await member(i));
// Ten devices share each member's token: device 27 uses that of member 7.
for (let i = 0; i < DEVICES; i++) await listen(tokens[i % STAFF]);
await wait(1000);

const news = await measure((i, text) => change(tokens[0], i % BOOKINGS, text));
// The app stops before the floor is measured, so that it takes no processor time from it.
await stopApp();

const bare = fork(new URL('hand-on.ts', import.meta.url), { execArgv: ['--import', 'tsx'] });
const [handOn] = (await once(bare, 'message')) as [string];
// `handOn` replaces the app's address when it is a full URL. These answers are left open and feed
// `hear` directly, without the session that `listen` keeps.
for (let i = 0; i < DEVICES; i++) (await open('GET', handOn)).on('data', hear);
/**
 * The text is filled up with spaces to 1000 characters; they end the number, so `SENT` still reads
 * it whole.
 */
const floor = await measure((_, text) => post(handOn, text.padEnd(1000)));
bare.kill();

/**
 * Needs times in ascending order, as `measure` gives them, and a share below 1. Of 300,000 times,
 * 0.9 picks index 270,000.
 */
const part = (times: number[], share: number) => times[Math.floor(times.length * share)];
const all = WRITES_PER_SECOND * SECONDS * DEVICES;
report('floor: news that is only handed on, nine of ten', part(floor, 0.9), 'ms');
report('changes that did not reach a device', all - news.length, '', { atMost: 0 });
report('how old news is on arrival, median', part(news, 0.5), 'ms');
report('the same, nine of ten', part(news, 0.9), 'ms', { atMost: 50 });
report('the same, 99 of 100', part(news, 0.99), 'ms');
// Ends the process even if connections are still open.
process.exit();
