/*
 * Passes each profile, null after a sign-out included, to the state together with the token held
 * at that moment. The token is a snapshot: a change of it alone dispatches nothing. `concatMap`
 * keeps the order, so an older profile cannot overwrite a newer one.
 */
import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { concatMap } from 'rxjs';
import { AuthState } from '../../core/identity/auth.state';
import type { Cadastro } from '../../core/identity/cadastro.model';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { SetarUsuario } from '../states/cadastro.actions';

/** Keeps the signed-in person's profile in the state. */
export function setarUsuarioCadastro() {
  const store = inject(Store);
  return inject(PermissoesService)
    .obterUsuarioLogin()
    .pipe(
      concatMap((perfil) =>
        store.dispatch(
          new SetarUsuario({
            usuario: perfil as Cadastro | null,
            token: store.selectSnapshot(AuthState.token),
          }),
        ),
      ),
    );
}
