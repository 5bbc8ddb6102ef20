/*
 * Serves the HTTP side of the channels, told apart by the SID in the query. A POST without a SID
 * starts a channel, a POST with one delivers messages to it, a GET opens it for reading and
 * `TYPE=terminate` closes it. A posted form is read and parsed before a channel is made, so a
 * malformed first form leaves nothing in the map. A channel stays there until the callback given
 * to it at its start removes it.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { Channel, frame, type Shared, type StreamHandler } from './channel';
import { BodyTooLarge, parseJson, readBody } from './http';
import { CALL_LENGTH, FORM_LENGTH, MESSAGES } from './limits';
import { Turns } from './turns';

export interface Opening {
  /** The path's last part but one: "Listen" or "Write". */
  stream: string;
  query: URLSearchParams;
  token: string | null;
}

/** Serves the channels below `/google.firestore.v1.Firestore/`. */
export class Channels {
  private readonly channels = new Map<string, Channel>();
  private readonly shared: Shared = { turns: new Turns(), unconfirmed: 0 };

  constructor(private readonly connect: (opening: Opening, channel: Channel) => StreamHandler) {}

  async handle(request: IncomingMessage, answer: ServerResponse, url: URL): Promise<void> {
    answer.setHeader('X-Content-Type-Options', 'nosniff');
    const { searchParams: query } = url;
    const id = query.get('SID');
    // Null means that no SID was sent, as when a channel starts; undefined means one that is not
    // in the map, which is refused below.
    const channel = id === null ? null : this.channels.get(id);
    if (channel === undefined) return refuse(answer, 400, 'Unknown SID');

    if (query.get('TYPE') === 'terminate') {
      // What was written just before counts.
      await channel?.handled();
      channel?.close();
      answer.end();
    } else if (request.method === 'GET' && channel) {
      // A missing or non-numeric AID counts as 0.
      channel.open(answer, Number(query.get('AID')) || 0, query.get('CI') === '1');
    } else if (request.method === 'POST') {
      await this.post(request, answer, url, channel);
    } else refuse(answer, 400, 'Expected a POST, or a GET with a SID');
  }

  private async post(
    request: IncomingMessage,
    answer: ServerResponse,
    url: URL,
    known: Channel | null,
  ): Promise<void> {
    let body: string;
    try {
      body = await readBody(request, FORM_LENGTH);
    } catch (error) {
      // On a known channel, a body that is too large is a matter for its handler, and the POST is
      // answered as usual. Without a channel there is nobody to tell, so the error goes to the
      // caller of `handle`.
      if (!(error instanceof BodyTooLarge) || !known) throw error;
      known.handler.tooLarge();
      answer.end(frame(JSON.stringify(known.state)));
      return;
    }
    // Whatever `readForm` throws, a bad escape or too many fields alike, becomes null and so a
    // 400.
    const sent = await this.shared.turns.once(() => readForm(body)).catch(() => null);
    if (!sent) return refuse(answer, 400, 'The form is malformed, or a message in it');

    const { form, messages } = sent;
    const channel = known ?? this.start(url, form);
    channel.acknowledge(Number(url.searchParams.get('AID')) || 0);
    // The client sends no more before this is answered.
    await channel.receive(messages, Number(form.get('ofs') ?? 0));
    if (known) {
      answer.end(frame(JSON.stringify(channel.state)));
    } else {
      answer.setHeader('X-HTTP-Session-Id', channel.id);
      // The client learns the id here and sends it as SID from then on.
      answer.end(frame(`[[0,["c","${channel.id}","",8,12,30000]]]`));
    }
  }

  private start(url: URL, form: ReadonlyMap<string, string>): Channel {
    const token = /^authorization: *bearer (.+)$/im.exec(form.get('headers') ?? '')?.[1].trim();
    // `/google.firestore.v1.Firestore/Listen/channel` gives "Listen".
    const stream = url.pathname.split('/').at(-2)!;
    const opening = { stream, query: url.searchParams, token: token ?? null };
    // The last callback reads `channel` when it is called, so it must not run before the
    // constructor has returned.
    const channel: Channel = new Channel(
      (self) => this.connect(opening, self),
      this.shared,
      () => this.channels.delete(channel.id),
    );
    this.channels.set(channel.id, channel);
    return channel;
  }
}

/** Each message is a field of its form, beside a few others. */
const MOST_FIELDS = MESSAGES + 10;

function readForm(body: string) {
  // One piece beyond the limit is enough to notice an excess, without splitting the rest of a long
  // body.
  const fields = body.split('&', MOST_FIELDS + 1);
  if (fields.length > MOST_FIELDS) throw new SyntaxError('Too many fields');
  // As `URLSearchParams` does it, in a tenth of the time.
  const decode = (text: string) => decodeURIComponent(text.replaceAll('+', ' '));
  const form = new Map(
    fields.map((field) => {
      const end = field.indexOf('=');
      return [decode(field.slice(0, end)), decode(field.slice(end + 1))];
    }),
  );
  // A count that is not a number gives NaN, and the loop then reads no message.
  const count = Math.min(Number(form.get('count') ?? 0), MESSAGES);
  const messages: unknown[] = [];
  for (let i = 0; i < count; i++) {
    const text = form.get(`req${i}___data__`) ?? '';
    if (text.length > CALL_LENGTH) throw new SyntaxError('Too long');
    messages.push(parseJson(text));
  }
  return { form, messages };
}

function refuse(answer: ServerResponse, status: number, message: string): void {
  answer.writeHead(status, { 'Content-Type': 'text/plain; charset=utf-8' }).end(message);
}
