const INTERVALO = 100;

/** Runs operations one at a time, in the order in which they came, with a short pause between those that queued. */
export class FilaOperacoes {
  private readonly emAndamento: Promise<void>[] = [];

  async executar<T>(operacao: () => Promise<T>): Promise<T> {
    const anterior = this.emAndamento.at(-1);
    let liberar!: () => void;
    this.emAndamento.push(new Promise((resolve) => (liberar = resolve)));
    try {
      if (anterior) await anterior;
      return await operacao();
    } finally {
      this.emAndamento.shift();
      setTimeout(liberar, INTERVALO);
    }
  }
}
