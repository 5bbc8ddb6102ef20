import { filter, fromEvent, map, merge, tap } from 'rxjs';

const daPagina = (evento: 'error' | 'load') =>
  fromEvent(document, evento, { capture: true }).pipe(
    map(({ target }) => target),
    filter((alvo) => alvo instanceof HTMLImageElement),
  );

/**
 * Where a picture could not be loaded the browser draws a broken frame, and leaves it there. Its place stays empty
 * instead, and with the network it is asked for again. (`app-imagem` shows an icon meanwhile.)
 */
export function imagensPerdidas() {
  return merge(
    daPagina('error').pipe(tap((imagem) => (imagem.style.visibility = 'hidden'))),
    daPagina('load').pipe(tap((imagem) => imagem.style.removeProperty('visibility'))),
    fromEvent(window, 'online').pipe(
      tap(() => {
        for (const imagem of document.images) {
          if (imagem.style.visibility === 'hidden') imagem.setAttribute('src', imagem.src);
        }
      }),
    ),
  );
}
