import { inject } from '@angular/core';
import { filter, fromEvent, map, merge, tap } from 'rxjs';
import { Conexao } from '../../core/data/conexao';

const daPagina = (evento: 'error' | 'load') =>
  fromEvent(document, evento, { capture: true }).pipe(
    map(({ target }) => target),
    filter((alvo) => alvo instanceof HTMLImageElement),
  );

/**
 * Where a picture could not be loaded the browser draws a broken frame, and leaves it there. Its place stays empty
 * instead, unless there is a text to be read in it, and with the network it is asked for again. (`app-imagem` shows an
 * icon meanwhile.)
 */
export function imagensPerdidas() {
  const perdidas = new WeakSet<HTMLImageElement>();
  return merge(
    daPagina('error').pipe(
      tap((imagem) => {
        perdidas.add(imagem);
        if (!imagem.alt) imagem.style.visibility = 'hidden';
      }),
    ),
    daPagina('load').pipe(
      tap((imagem) => {
        perdidas.delete(imagem);
        imagem.style.removeProperty('visibility');
      }),
    ),
    inject(Conexao).online$.pipe(
      filter(Boolean),
      tap(() => {
        for (const imagem of document.images) {
          if (perdidas.has(imagem)) imagem.setAttribute('src', imagem.src);
        }
      }),
    ),
  );
}
