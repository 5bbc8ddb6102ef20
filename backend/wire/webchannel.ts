import { randomBytes } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { BodyTooLarge, readBody } from './http';

/** One end of a stream: what the client sends arrives here. */
export interface StreamHandler {
  message(message: unknown): void;
  /** A message was over the limit and is lost. */
  tooLarge(): void;
  closed(): void;
}

export interface Opening {
  /** The path's last part but one: "Listen" or "Write". */
  stream: string;
  query: URLSearchParams;
  token: string | null;
}

/** Of the encoded form, which is up to three times as long as the messages in it. */
const BODY_LIMIT = 32 * 2 ** 20;
const NOTHING_NEW_AFTER = 30_000;
/** A client that has been away for so long starts anew. */
const GONE_AFTER = 60_000;
/** Messages stay in memory until the client says that it has them, which it does when it asks for more. */
const ANSWER_ENDS_AFTER = 4 * 2 ** 20;
const FRAME = 256 * 1024;
const TOO_MUCH_WAITING = 32 * 2 ** 20;
const SLOW_FOR = 10_000;
/** No list of the app is so long: who asks for more would fill the memory. */
const FAR_TOO_MUCH = 256 * 2 ** 20;
/** In one request; each is a field of its form, beside a few others. */
const MOST_MESSAGES = 1000;

interface Message {
  number: number;
  text: string;
}

/** Messages in both directions over plain requests: the client posts its own and keeps one request open for ours. */
export class Channel {
  readonly id = randomBytes(12).toString('base64url');
  readonly handler: StreamHandler;

  private readonly queue: Message[] = [];
  private queued = 0;
  private last = 0;
  /** How many of the client's messages have arrived; a repeated request brings some again. */
  private received = 0;

  private answer: ServerResponse | null = null;
  private written = 0;
  private answerLength = 0;
  private single = false;
  private blocked = false;
  private pumping = false;
  private progress = Date.now();
  private isClosed = false;
  private timer: NodeJS.Timeout | undefined;

  constructor(
    connect: (channel: Channel) => StreamHandler,
    private readonly remove: () => void,
  ) {
    this.handler = connect(this);
    this.wait(GONE_AFTER, () => this.close());
  }

  send(message: unknown): void {
    if (this.isClosed) return;
    const isSlow = this.queued > TOO_MUCH_WAITING && Date.now() - this.progress > SLOW_FOR;
    if (isSlow || this.queued > FAR_TOO_MUCH) {
      // The client reads nothing: it gets everything anew when it comes back.
      this.answer?.destroy();
      this.close();
      return;
    }
    this.enqueue(JSON.stringify([message]));
    // What is said in one breath goes out as one piece.
    if (!this.pumping) {
      this.pumping = true;
      queueMicrotask(() => {
        this.pumping = false;
        this.pump();
      });
    }
  }

  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    clearTimeout(this.timer);
    this.remove();
    this.answer?.end();
    this.answer = null;
    this.queue.length = 0;
    this.queued = 0;
    this.handler.closed();
  }

  receive(form: URLSearchParams): void {
    const first = Number(form.get('ofs') ?? 0);
    const count = Number(form.get('count') ?? 0);
    for (let i = 0; i < count && i < MOST_MESSAGES; i++) {
      const text = form.get(`req${i}___data__`);
      if (text === null || first + i < this.received) continue;
      this.received = first + i + 1;
      this.handler.message(JSON.parse(text));
    }
  }

  /** What a posted message is answered with. */
  get state(): unknown {
    return [this.answer ? 1 : 0, this.last, this.queued];
  }

  /** The client has everything up to `number`. */
  acknowledge(number: number): void {
    let known = 0;
    while (known < this.queue.length && this.queue[known].number <= number)
      this.queued -= this.queue[known++].text.length;
    if (!known) return;
    this.queue.splice(0, known);
    this.progress = Date.now();
  }

  /** Takes the request that stays open; whatever the client lacks is sent (again). */
  open(answer: ServerResponse, acknowledged: number, single: boolean): void {
    this.answer?.end();
    this.acknowledge(acknowledged);
    this.answer = answer;
    this.written = Math.min(Math.max(acknowledged, this.last - this.queue.length), this.last);
    this.answerLength = 0;
    this.single = single;
    this.blocked = false;
    answer.writeHead(200, { 'Content-Type': 'text/plain; charset=utf-8' });
    answer.on('drain', () => {
      if (this.answer !== answer) return;
      this.blocked = false;
      this.progress = Date.now();
      this.pump();
    });
    answer.on('close', () => {
      if (this.answer !== answer) return;
      this.answer = null;
      this.wait(GONE_AFTER, () => this.close());
    });
    if (this.written === this.last) this.enqueue('["noop"]');
    this.keepAlive();
    this.pump();
  }

  private keepAlive(): void {
    this.wait(NOTHING_NEW_AFTER, () => {
      this.enqueue('["noop"]');
      this.pump();
      this.keepAlive();
    });
  }

  private wait(time: number, then: () => void): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(then, time);
    this.timer.unref();
  }

  private enqueue(text: string): void {
    if (this.written === this.last) this.progress = Date.now();
    this.queue.push({ number: ++this.last, text });
    this.queued += text.length;
  }

  private pump(): void {
    while (this.answer && !this.blocked && this.written < this.last) {
      const parts: string[] = [];
      let length = 0;
      let next = this.written - this.last + this.queue.length;
      for (; next < this.queue.length && length < FRAME; next++) {
        const { number, text } = this.queue[next];
        parts.push(`[${number},${text}]`);
        length += text.length;
        this.written = number;
      }
      const { answer } = this;
      this.answerLength += length;
      this.blocked = !answer.write(frame(`[${parts.join(',')}]`));
      if (this.single || this.answerLength > ANSWER_ENDS_AFTER) {
        this.answer = null;
        answer.end();
        this.wait(GONE_AFTER, () => this.close());
      }
    }
  }
}

/** The text's length in characters, a newline, the text. */
function frame(text: string): string {
  return `${text.length}\n${text}`;
}

/** Serves the channels below `/google.firestore.v1.Firestore/`. */
export class Channels {
  private readonly channels = new Map<string, Channel>();

  constructor(private readonly connect: (opening: Opening, channel: Channel) => StreamHandler) {}

  async handle(request: IncomingMessage, answer: ServerResponse, url: URL): Promise<void> {
    answer.setHeader('X-Content-Type-Options', 'nosniff');
    const { searchParams: query } = url;
    const id = query.get('SID');
    const channel = id === null ? null : this.channels.get(id);
    if (channel === undefined) return refuse(answer, 400, 'Unknown SID');

    if (query.get('TYPE') === 'terminate') {
      channel?.close();
      answer.end();
    } else if (request.method === 'GET' && channel) {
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
      body = await readBody(request, BODY_LIMIT);
    } catch (error) {
      if (!(error instanceof BodyTooLarge) || !known) throw error;
      known.handler.tooLarge();
      answer.end(frame(JSON.stringify(known.state)));
      return;
    }
    const most = MOST_MESSAGES + 10;
    if (body.split('&', most + 1).length > most) return refuse(answer, 400, 'Too many messages');
    const form = new URLSearchParams(body);
    try {
      const channel = known ?? this.start(url, form);
      channel.acknowledge(Number(url.searchParams.get('AID')) || 0);
      channel.receive(form);
      if (known) {
        answer.end(frame(JSON.stringify(channel.state)));
      } else {
        answer.setHeader('X-HTTP-Session-Id', channel.id);
        answer.end(frame(`[[0,["c","${channel.id}","",8,12,30000]]]`));
      }
    } catch (error) {
      if (!(error instanceof SyntaxError)) throw error;
      refuse(answer, 400, 'A message is not JSON');
    }
  }

  private start(url: URL, form: URLSearchParams): Channel {
    const token = /^authorization: *bearer (.+)$/im.exec(form.get('headers') ?? '')?.[1].trim();
    const stream = url.pathname.split('/').at(-2)!;
    const opening = { stream, query: url.searchParams, token: token ?? null };
    const channel: Channel = new Channel(
      (self) => this.connect(opening, self),
      () => this.channels.delete(channel.id),
    );
    this.channels.set(channel.id, channel);
    return channel;
  }
}

function refuse(answer: ServerResponse, status: number, message: string): void {
  answer.writeHead(status, { 'Content-Type': 'text/plain; charset=utf-8' }).end(message);
}
