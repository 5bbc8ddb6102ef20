import { invalid } from './value';

/** The fields and list entries that the writes of one commit copy or look through: others wait meanwhile. */
export class Effort {
  private spent = 0;

  constructor(private readonly most: number) {}

  spend(entries: number): void {
    this.spent += entries;
    if (this.spent > this.most) throw invalid('the writes change too much at once');
  }
}
