import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { combineLatest, debounceTime, switchMap, timer } from 'rxjs';
import { AtualizarAutenticacao } from '../../core/identity/auth.actions';
import { PermissoesService } from '../../core/identity/permissoes.service';

const INTERVALO = 15 * 60_000;

/** Renews the identity token in time, and at once when the person's roles, which it carries, have changed. */
export function atualizarToken() {
  const store = inject(Store);
  return combineLatest([inject(PermissoesService).permissoes$, timer(0, INTERVALO)]).pipe(
    debounceTime(300),
    switchMap(() => store.dispatch(new AtualizarAutenticacao())),
  );
}
