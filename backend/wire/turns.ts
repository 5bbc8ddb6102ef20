/** In milliseconds. Whoever asks for something small gets it in between. */
const SLICE = 4;

/** Does one piece of work, and says whether there is more to do now. */
export type Work = () => boolean;

/** The work of all devices, one piece of each in turn: nobody keeps the others waiting with very much of it. */
export class Turns {
  private readonly waiting = new Set<Work>();
  private running = false;

  take(work: Work): void {
    this.waiting.add(work);
    if (this.running) return;
    this.running = true;
    setImmediate(this.round);
  }

  /** Something that is done in one piece. */
  once<T>(work: () => T): Promise<T> {
    return new Promise((resolve, reject) => {
      this.take(() => {
        try {
          resolve(work());
        } catch (error) {
          reject(error);
        }
        return false;
      });
    });
  }

  private readonly round = (): void => {
    const start = performance.now();
    // Who has more to do comes again, behind all others.
    for (const work of this.waiting) {
      this.waiting.delete(work);
      if (work()) this.waiting.add(work);
      if (performance.now() - start > SLICE) break;
    }
    this.running = this.waiting.size > 0;
    if (this.running) setImmediate(this.round);
  };
}
