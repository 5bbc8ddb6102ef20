const INTERVALO = 100;

/** Runs operations one at a time, in the order in which they came, with a short pause between those that queued. */
export class FilaOperacoes {
  private ocupada = false;
  private readonly esperando: (() => void)[] = [];

  /** @param antes ahead of those that wait already */
  async executar<T>(operacao: () => Promise<T>, antes = false): Promise<T> {
    if (this.ocupada) {
      await new Promise<void>((comecar) =>
        antes ? this.esperando.unshift(comecar) : this.esperando.push(comecar),
      );
    }
    this.ocupada = true;
    try {
      return await operacao();
    } finally {
      if (this.esperando.length) setTimeout(() => this.esperando.shift()!(), INTERVALO);
      else this.ocupada = false;
    }
  }
}
