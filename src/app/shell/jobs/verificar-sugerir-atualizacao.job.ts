import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { EMPTY, switchMap, take, timer } from 'rxjs';
import { InternetState } from '../../core/device/internet.state';
import { VerificarSugerirAtualizacao } from '../states/versao-aplicativo.actions';

/** Looks for a newer version once, as soon as the connection has held for a while. */
export function verificarSugerirAtualizacao() {
  const store = inject(Store);
  return store.select(InternetState.online).pipe(
    switchMap((online) => (online ? timer(10_000) : EMPTY)),
    take(1),
    switchMap(() => store.dispatch(new VerificarSugerirAtualizacao())),
  );
}
