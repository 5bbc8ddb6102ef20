import { Injectable } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import { catchError, defer, EMPTY, shareReplay, switchMap, timer, type Observable } from 'rxjs';

/** The screen that the user looks at gets its data first. */
const ESPERA = 2_500;

/** Loads what is marked with `ConfigRotas.adiante` before anybody opens it. */
@Injectable({ providedIn: 'root' })
export class CarregarAdiante implements PreloadingStrategy {
  /** Once for all: what lies inside a route is asked for when that route has come. */
  private readonly calma$ = defer(() => timer(guardadoNoAparelho() ? 0 : ESPERA)).pipe(
    shareReplay(1),
  );

  preload(rota: Route, carregar: () => Observable<unknown>): Observable<unknown> {
    if (!rota.data?.['adiante']) return EMPTY;
    return this.calma$.pipe(
      switchMap(carregar),
      // The router tries again after the next change of screens.
      catchError(() => EMPTY),
    );
  }
}

/** On later visits the browser has the app's files: they hold up no data. */
const guardadoNoAparelho = () =>
  performance
    .getEntriesByType('resource')
    .some(
      (arquivo) =>
        arquivo instanceof PerformanceResourceTiming &&
        /\/main-[^/]+\.js$/.test(arquivo.name) &&
        arquivo.transferSize === 0,
    );
