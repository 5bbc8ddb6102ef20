import { Injectable } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import { catchError, EMPTY, switchMap, timer, type Observable } from 'rxjs';

/** The screen that the user looks at gets its data first. */
const ESPERA = 2_500;

/** Loads what is marked with `ConfigRotas.adiante` before anybody opens it. */
@Injectable({ providedIn: 'root' })
export class CarregarAdiante implements PreloadingStrategy {
  preload(rota: Route, carregar: () => Observable<unknown>): Observable<unknown> {
    if (!rota.data?.['adiante']) return EMPTY;
    return timer(ESPERA).pipe(
      switchMap(carregar),
      // The router tries again after the next change of screens.
      catchError(() => EMPTY),
    );
  }
}
