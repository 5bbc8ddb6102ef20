let liberadosEm = -Infinity;

/** Somebody has closed a dialog or come back to the screen: what is pressed after it is meant. */
export const liberarToques = (): void => void (liberadosEm = performance.now());

/** Of presses that follow each other quickly only the first acts: the others belong to a double tap. */
export class JanelaToques {
  private abertaEm = -Infinity;

  /** @param duracao in milliseconds */
  primeiro(duracao: number): boolean {
    const agora = performance.now();
    if (agora < this.abertaEm + duracao && liberadosEm < this.abertaEm) return false;
    this.abertaEm = agora;
    return true;
  }
}
