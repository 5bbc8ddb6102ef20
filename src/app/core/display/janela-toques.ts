let respondidaEm = -Infinity;

/** Somebody has closed an alert: what is pressed after it is meant. */
export const alertaRespondido = (): void => void (respondidaEm = performance.now());

/** Of presses that follow each other quickly only the first acts: the others belong to a double tap. */
export class JanelaToques {
  private abertaEm = -Infinity;

  /** @param duracao in milliseconds */
  primeiro(duracao: number): boolean {
    const agora = performance.now();
    if (agora < this.abertaEm + duracao && respondidaEm < this.abertaEm) return false;
    this.abertaEm = agora;
    return true;
  }
}
