import { randomBytes } from 'node:crypto';
import type { ServerResponse } from 'node:http';
import { SILENT_FOR, UNCONFIRMED, UNCONFIRMED_BY_ALL } from './limits';
import type { Turns } from './turns';

/** One end of a stream: what the client sends arrives here. */
export interface StreamHandler {
  message(message: unknown): void;
  /** A message was over the limit and is lost. */
  tooLarge(): void;
  closed(): void;
}

const NOTHING_NEW_AFTER = 30_000;
/** A client that has been away for so long starts anew. */
const GONE_AFTER = 60_000;
const FRAME = 64 * 1024;

/** What all channels share. */
export interface Shared {
  turns: Turns;
  /** How much text waits for a word from the clients that they have it. */
  unconfirmed: number;
}

interface Message {
  number: number;
  text: string;
}

/**
 * Messages in both directions over plain requests: the client posts its own and keeps one request open for ours. Ours are
 * made when it takes them, so that those who never do fill no memory.
 */
export class Channel {
  readonly id = randomBytes(12).toString('base64url');
  readonly handler: StreamHandler;

  /** Of the client's messages, those that nobody has looked at yet. */
  private readonly inbox: unknown[] = [];
  private whenHandled: (() => void)[] = [];
  /** How many of them have arrived; a repeated request brings some again. */
  private received = 0;

  /** What is to be said, not yet made into text. */
  private readonly outbox: Iterator<unknown>[] = [];
  /** Text that the client may not have. */
  private readonly queue: Message[] = [];
  private queued = 0;
  private last = 0;

  private answer: ServerResponse | null = null;
  private written = 0;
  private single = false;
  private blocked = false;
  private progress = Date.now();
  private isClosed = false;
  private timer: NodeJS.Timeout | undefined;

  constructor(
    connect: (channel: Channel) => StreamHandler,
    private readonly shared: Shared,
    private readonly remove: () => void,
  ) {
    this.handler = connect(this);
    this.wait(GONE_AFTER, () => this.close());
  }

  /** Says these messages in their order, each after all that was said before. A text is JSON already. */
  send(messages: Iterable<unknown>): void {
    if (this.isClosed) return;
    this.outbox.push(messages[Symbol.iterator]());
    this.shared.turns.take(this.work);
  }

  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    clearTimeout(this.timer);
    this.remove();
    this.answer?.end();
    this.answer = null;
    this.acknowledge(this.last);
    this.outbox.length = this.inbox.length = 0;
    this.tellHandled();
    this.handler.closed();
  }

  /** Takes messages, of which the first has this number, and resolves when all of them were looked at. */
  async receive(messages: unknown[], first: number): Promise<void> {
    this.inbox.push(...messages.slice(Math.max(0, this.received - first)));
    this.received = Math.max(this.received, first + messages.length);
    await this.handled();
  }

  async handled(): Promise<void> {
    if (!this.inbox.length || this.isClosed) return;
    this.shared.turns.take(this.work);
    await new Promise<void>((resolve) => this.whenHandled.push(resolve));
  }

  /** What a posted message is answered with. */
  get state(): unknown {
    return [this.answer ? 1 : 0, this.last, this.queued];
  }

  /** The client has everything up to `number`. */
  acknowledge(number: number): void {
    let known = 0;
    let length = 0;
    while (known < this.queue.length && this.queue[known].number <= number)
      length += this.queue[known++].text.length;
    if (!known) return;
    this.queue.splice(0, known);
    this.queued -= length;
    this.shared.unconfirmed -= length;
    this.progress = Date.now();
    this.shared.turns.take(this.work);
  }

  /** Takes the request that stays open; whatever the client lacks is sent (again). */
  open(answer: ServerResponse, acknowledged: number, single: boolean): void {
    this.answer?.end();
    this.acknowledge(acknowledged);
    this.answer = answer;
    this.written = Math.min(Math.max(acknowledged, this.last - this.queue.length), this.last);
    this.single = single;
    this.blocked = false;
    answer.writeHead(200, { 'Content-Type': 'text/plain; charset=utf-8' });
    answer.on('drain', () => {
      if (this.answer !== answer) return;
      this.blocked = false;
      this.progress = Date.now();
      this.shared.turns.take(this.work);
    });
    answer.on('close', () => {
      if (this.answer === answer) this.leave();
    });
    // It tells a client that answers reach it bit by bit. Who takes one at a time would come again at once, for ever.
    if (!single && this.written === this.last && !this.outbox.length) this.enqueue('["noop"]');
    this.keepAlive();
    this.shared.turns.take(this.work);
  }

  private keepAlive(): void {
    this.wait(NOTHING_NEW_AFTER, () => {
      if (this.blocked && Date.now() - this.progress > SILENT_FOR) {
        this.answer?.destroy();
        return this.close();
      }
      this.enqueue('["noop"]');
      this.shared.turns.take(this.work);
      this.keepAlive();
    });
  }

  /** Ends the open request, or takes it as ended. The client comes again, and says what it has. */
  private leave(): void {
    this.answer?.end();
    this.answer = null;
    this.wait(GONE_AFTER, () => this.close());
  }

  private wait(time: number, then: () => void): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(then, time);
    this.timer.unref();
  }

  private enqueue(text: string): void {
    this.queue.push({ number: ++this.last, text });
    this.queued += text.length;
    this.shared.unconfirmed += text.length;
  }

  /** One message of the client, or one piece of what it is to hear. */
  private readonly work = (): boolean => {
    if (this.isClosed) return false;
    try {
      if (!this.inbox.length) return this.write();
      this.handler.message(this.inbox.shift());
      if (!this.inbox.length) this.tellHandled();
      return true;
    } catch (error) {
      // The client starts anew and gets everything again.
      console.error('A stream failed:', error);
      this.close();
      return false;
    }
  };

  private tellHandled(): void {
    for (const tell of this.whenHandled.splice(0)) tell();
  }

  private get isFull(): boolean {
    return this.queued > (this.shared.unconfirmed > UNCONFIRMED_BY_ALL ? FRAME : UNCONFIRMED);
  }

  /** As much as makes one frame: what the client lacks, then what is new. */
  private write(): boolean {
    if (!this.answer || this.blocked) return false;
    const parts: string[] = [];
    let next = this.written - this.last + this.queue.length;
    for (let length = 0; length < FRAME && (next < this.queue.length || this.make()); next++) {
      const { number, text } = this.queue[next];
      parts.push(`[${number},${text}]`);
      length += text.length;
      this.written = number;
    }
    if (parts.length) this.blocked = !this.answer.write(frame(`[${parts.join(',')}]`));
    if (this.isFull || (this.single && parts.length)) this.leave();
    return parts.length > 0;
  }

  /** The next message; false when there is none, or the client has to confirm others first. */
  private make(): boolean {
    while (this.outbox.length && !this.isFull) {
      const { done, value } = this.outbox[0].next();
      if (!done) {
        this.enqueue(`[${typeof value === 'string' ? value : JSON.stringify(value)}]`);
        return true;
      }
      this.outbox.shift();
    }
    return false;
  }
}

/** The text's length in characters, a newline, the text. */
export function frame(text: string): string {
  return `${text.length}\n${text}`;
}
