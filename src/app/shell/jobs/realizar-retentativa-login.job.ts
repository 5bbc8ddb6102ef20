/*
 * Takes only the first answer about who is signed in: without an id the retry is dispatched once,
 * with one the job ends, and a later sign-out does not start it.
 */
import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { filter, switchMap, take } from 'rxjs';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { RealizarRetentativaLogin } from '../states/cadastro.actions';

/** Ends a sign-in that the last run had to leave open. */
export function realizarRetentativaLogin() {
  const store = inject(Store);
  return inject(PermissoesService)
    .obterUsuarioLogin()
    .pipe(
      take(1),
      filter((perfil) => !perfil?.id),
      switchMap(() => store.dispatch(new RealizarRetentativaLogin())),
    );
}
