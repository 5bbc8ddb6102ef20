import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import {
  distinctUntilChanged,
  filter,
  finalize,
  map,
  merge,
  of,
  share,
  skip,
  switchMap,
  take,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import { AtualizarAutenticacao } from '../identity/auth.actions';
import { AuthState } from '../identity/auth.state';

const ESPERA_A_MAIS = 30_000;

/** The refresh of the sign-in that all reads share which the server has denied. */
@Injectable({ providedIn: 'root' })
export class RenovacaoLogin {
  private readonly store = inject(Store);
  private espera = 0;
  private emCurso$: Observable<unknown> | null = null;

  /** The first one most often helps; what is denied again is a fault. */
  get repetida(): boolean {
    return this.espera > 0;
  }

  /**
   * Emits when the reads may be tried again: after the first refresh at once, after each later one 30 seconds later
   * than the last time. Who signs in meanwhile does not wait.
   */
  renovar(): Observable<unknown> {
    return (this.emCurso$ ??= this.iniciar());
  }

  private iniciar(): Observable<unknown> {
    const { espera } = this;
    const outraIdentidade$ = this.store.select(AuthState.usuario).pipe(
      map((usuario) => usuario?.id),
      distinctUntilChanged(),
      skip(1),
      filter(Boolean),
    );
    return this.store.dispatch(new AtualizarAutenticacao()).pipe(
      switchMap(() => (espera ? merge(timer(espera), outraIdentidade$) : of(0))),
      take(1),
      tap(() => (this.espera += ESPERA_A_MAIS)),
      finalize(() => (this.emCurso$ = null)),
      share(),
    );
  }
}
