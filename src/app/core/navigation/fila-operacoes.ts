const INTERVALO = 100;

/** Runs operations one at a time, in the order in which they came, with a short pause between those that queued. */
export class FilaOperacoes {
  private ocupada = false;
  private readonly esperando: { comecar: () => void; antes: boolean }[] = [];

  /** @param antes ahead of those that wait already, and without the pause: it belongs to the one that is running */
  async executar<T>(operacao: () => Promise<T>, antes = false): Promise<T> {
    if (this.ocupada) {
      await new Promise<void>((comecar) => {
        const vez = { comecar, antes };
        if (antes) this.esperando.unshift(vez);
        else this.esperando.push(vez);
      });
    }
    this.ocupada = true;
    try {
      return await operacao();
    } finally {
      const proxima = this.esperando.at(0);
      if (!proxima) this.ocupada = false;
      else setTimeout(() => this.esperando.shift()!.comecar(), proxima.antes ? 0 : INTERVALO);
    }
  }
}
