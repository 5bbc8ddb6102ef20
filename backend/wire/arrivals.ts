import type { IncomingMessage } from 'node:http';
import { HttpError } from './http';

/**
 * The requests that bring parts of one file, one after the other. A client that lost its connection goes on over a new one
 * while the old one may still deliver: that has ended before anything is said or written for the new one.
 */
export class Arrivals {
  private readonly latest = new Map<string, { req: IncomingMessage; ended: Promise<unknown> }>();

  async next<T>(file: string, req: IncomingMessage, work: () => Promise<T>): Promise<T> {
    const former = this.latest.get(file);
    former?.req.destroy();
    const result = Promise.resolve(former?.ended).then(() => {
      if (req.destroyed) throw new HttpError(409, 'O envio continua em outra conexão');
      return work();
    });
    const own = { req, ended: result.catch(() => undefined) };
    this.latest.set(file, own);
    try {
      return await result;
    } finally {
      if (this.latest.get(file) === own) this.latest.delete(file);
    }
  }
}
