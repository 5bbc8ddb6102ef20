import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { filter, switchMap, type Observable } from 'rxjs';
import type { Cadastro } from '../../core/identity/cadastro.model';
import { CadastroState } from '../states/cadastro.state';

/** The signed-in person's profile, or null, once it is known which. */
export function perfilCarregado(): Observable<Cadastro | null> {
  const store = inject(Store);
  return store.select(CadastroState.carregando).pipe(
    filter((carregando) => !carregando),
    switchMap(() => store.select(CadastroState.usuario)),
  );
}
