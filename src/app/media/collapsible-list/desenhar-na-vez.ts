const fila: (() => void)[] = [];
let desenhando = false;

/**
 * Lists whose records come together are drawn in one picture each, in the order in which they ask: the first is seen at
 * once, instead of all a little later.
 */
export function desenharNaVez(desenhar: () => void): void {
  if (desenhando) fila.push(desenhar);
  else comecar(desenhar);
}

function comecar(desenhar: () => void): void {
  desenhando = true;
  requestAnimationFrame(() => setTimeout(continuar));
  desenhar();
}

function continuar(): void {
  desenhando = false;
  const seguinte = fila.shift();
  if (seguinte) comecar(seguinte);
}
