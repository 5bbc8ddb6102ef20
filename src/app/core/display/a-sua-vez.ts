import { DestroyRef, inject, signal, type Signal } from '@angular/core';

/** What must be left of the time between two pictures, in ms. */
const TEMPO = 8;
/** A page that is never at rest has its turns, too. */
const ESPERAS = 10;
/** About as many pictures, in ms: the browser may find no rest for many seconds, also on a page where nothing moves. */
const ESPERA_DESCANSO = 160;

/** In the order in which they came. */
const fila = new Set<() => void>();
let chamando = false;
let esperas = 0;

function chamar(): void {
  chamando = fila.size > 0;
  if (chamando) requestAnimationFrame(() => aoDescansar(proximo));
}

/** One between two pictures. */
function proximo(prazo?: IdleDeadline): void {
  if (!prazo || prazo.didTimeout || prazo.timeRemaining() >= TEMPO || ++esperas > ESPERAS) {
    esperas = 0;
    const [primeiro] = fila;
    fila.delete(primeiro);
    primeiro?.();
  }
  chamar();
}

function aoDescansar(trabalho: (prazo?: IdleDeadline) => void): void {
  // Safari has none.
  if ('requestIdleCallback' in window) requestIdleCallback(trabalho, { timeout: ESPERA_DESCANSO });
  else setTimeout(trabalho);
}

/**
 * Turns true in a moment, for one component after the other. What the rows of a long list can show a little later then
 * holds up neither scrolling nor typing.
 */
export function aSuaVez(): Signal<boolean> {
  const vez = signal(false);
  const entrar = () => vez.set(true);
  fila.add(entrar);
  if (!chamando) chamar();
  inject(DestroyRef).onDestroy(() => fila.delete(entrar));
  return vez.asReadonly();
}
