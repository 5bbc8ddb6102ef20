import { inject, Injectable } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import {
  catchError,
  defer,
  EMPTY,
  filter,
  of,
  shareReplay,
  switchMap,
  take,
  timer,
  type Observable,
} from 'rxjs';
import { PermissoesService } from '../../core/identity/permissoes.service';

/** The screen that the user looks at gets its data first. */
const ESPERA = 2_500;

/** Loads what is marked with `ConfigRotas.adiante` or `adianteEquipe` before anybody opens it. */
@Injectable({ providedIn: 'root' })
export class CarregarAdiante implements PreloadingStrategy {
  /** Once for all: what lies inside a route is asked for when that route has come. */
  private readonly calma$ = defer(() => timer(ESPERA)).pipe(shareReplay(1));
  private comecou = false;
  private readonly daEquipe$ = inject(PermissoesService).possuiPermissaoEstabelecimento();

  preload(rota: Route, carregar: () => Observable<unknown>): Observable<unknown> {
    const paraQuem: unknown = rota.data?.['adiante'];
    if (!paraQuem) return EMPTY;
    return (paraQuem === 'equipe' ? this.paraEquipe() : this.paraTodos()).pipe(
      switchMap(carregar),
      // The router tries again after the next change of screens.
      catchError(() => EMPTY),
    );
  }

  private paraEquipe(): Observable<unknown> {
    return this.calma$.pipe(
      switchMap(() => this.daEquipe$.pipe(take(1))),
      filter((daEquipe) => daEquipe),
    );
  }

  private paraTodos(): Observable<unknown> {
    // The first is what most people open next. All of them at once would keep a slow phone from answering.
    const logo = !this.comecou && guardadoNoAparelho();
    this.comecou = true;
    return logo ? of(0) : this.calma$;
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
