import type { Store } from '@ngxs/store';
import type { ApplicationVerifier } from 'firebase/auth';
import { firstValueFrom } from 'rxjs';
import { LoginComTelefone } from '../../core/identity/auth.actions';
import { AuthState } from '../../core/identity/auth.state';
import type { Usuario } from '../../core/identity/usuario.model';
import { LoginTelefone } from '../states/cadastro.actions';

export interface DadosLoginTelefone {
  /** In the international form. */
  celular: string;
  /** The solved captcha; none in the phone app. */
  captcha: ApplicationVerifier | null;
  /** Who sends the code: 1 the identity service, 2 the platform itself. */
  metodo: 1 | 2;
}

/** The one under way: between its dialogs the form can be pressed again. */
let entrando = false;

/** Who has signed in now. Null when it failed, which has been shown, or was given up. */
export async function entrarComTelefone(
  store: Store,
  { celular, captcha, metodo }: DadosLoginTelefone,
): Promise<Usuario | null> {
  if (entrando) return null;
  entrando = true;
  const antes = store.selectSnapshot(AuthState.usuario);
  try {
    await firstValueFrom(
      store.dispatch(
        metodo === 2
          ? new LoginTelefone({ telefone: celular })
          : new LoginComTelefone({ numero: celular, captcha }),
      ),
    );
  } finally {
    entrando = false;
  }
  const agora = store.selectSnapshot(AuthState.usuario);
  return agora === antes ? null : agora;
}
