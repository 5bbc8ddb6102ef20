/*
 * Puts the interface of the browser's request class on top of Node's `http`. `open` creates the
 * request, `setRequestHeader` adds to it and `send` ends it, in that order; the answer then moves
 * `readyState` from 2 through 3 to 4, with a call of the handler at each step.
 */
import { Agent, type ClientRequest, request } from 'node:http';

const agent = new Agent({ keepAlive: true });

/** As much of the browser's class as the database client uses. */
export class XmlHttpRequest {
  onreadystatechange: (() => void) | null = null;
  readyState = 0;
  status = 0;
  statusText = '';
  responseText = '';
  responseType = '';
  withCredentials = false;

  private request: ClientRequest | null = null;
  private headers: Record<string, string | string[] | undefined> = {};

  get response(): string {
    return this.responseText;
  }

  open(method: string, url: string): void {
    this.request = request(url, { method, agent });
    this.change(1);
  }

  setRequestHeader(name: string, value: string): void {
    this.request?.setHeader(name, value);
  }

  getResponseHeader(name: string): string | null {
    // Node keeps the names of received headers in lower case.
    return this.headers[name.toLowerCase()]?.toString() ?? null;
  }

  getAllResponseHeaders(): string {
    return Object.entries(this.headers)
      .map(([name, value]) => `${name}: ${String(value)}\r\n`)
      .join('');
  }

  send(body?: string | null): void {
    this.request
      ?.on('response', (answer) => {
        this.status = answer.statusCode ?? 0;
        this.statusText = answer.statusMessage ?? '';
        this.headers = answer.headers;
        this.change(2);
        // The decoder holds back a character whose bytes are split between two chunks.
        answer.setEncoding('utf8');
        answer.on('data', (text: string) => {
          this.responseText += text;
          // Reported for each chunk, so a long answer can be read while it is still arriving.
          this.change(3);
        });
        answer.on('end', () => this.change(4));
        answer.on('error', () => this.fail());
      })
      .on('error', () => this.fail())
      .end(body ?? undefined);
  }

  abort(): void {
    // Cleared first, so that the error which `destroy` may cause reaches nobody.
    this.onreadystatechange = null;
    this.request?.destroy();
  }

  private fail(): void {
    // Request and answer can both report one failure, and a finished answer keeps its status.
    if (this.readyState === 4) return;
    this.status = 0;
    this.change(4);
  }

  private change(state: number): void {
    this.readyState = state;
    this.onreadystatechange?.();
  }
}
