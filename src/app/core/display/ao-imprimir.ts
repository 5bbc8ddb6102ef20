import { ApplicationRef, DestroyRef, inject } from '@angular/core';

/**
 * Calls back with true before the browser prints the page, and with false afterwards. What it changes is on the paper: the
 * browser takes the page as it stands when the event is over.
 */
export function aoImprimir(preparar: (imprimindo: boolean) => void): void {
  const app = inject(ApplicationRef);
  const aoMudar = ({ type }: Event) => {
    preparar(type === 'beforeprint');
    app.tick();
  };
  const eventos = ['beforeprint', 'afterprint'];
  for (const evento of eventos) addEventListener(evento, aoMudar);
  inject(DestroyRef).onDestroy(() => {
    for (const evento of eventos) removeEventListener(evento, aoMudar);
  });
}
