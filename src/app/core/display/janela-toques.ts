let respondidaEm = -Infinity;

/** Somebody has closed an alert or a list of choices: what is pressed after it is meant. */
export const dialogoRespondido = (): void => void (respondidaEm = performance.now());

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
