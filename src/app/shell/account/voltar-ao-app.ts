import type { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import {
  NavegarParaTelaInicial,
  VoltarParaTelaAnterior,
} from '../../core/navigation/navegacao.actions';
import { AuthState } from '../../core/identity/auth.state';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import type { PerfilUsuario } from '../../core/tokens';
import { SetarUsuario } from '../states/cadastro.actions';
import type { Cadastro } from './cadastro.model';

/**
 * Ends a sign-in: back to where the person was before, or home when there is no such place. The profile is there at
 * once, so that the screen below never shows somebody who is signed out; but not earlier, since what the app then asks
 * the person would go with this screen.
 */
export async function voltarAoApp(store: Store, perfil: PerfilUsuario): Promise<void> {
  const anterior = store.selectSnapshot(NavegacaoState.podeVoltar);
  const usuario = perfil as unknown as Cadastro;
  const token = store.selectSnapshot(AuthState.token);
  await firstValueFrom(
    store.dispatch([
      anterior ? new VoltarParaTelaAnterior() : new NavegarParaTelaInicial(),
      new SetarUsuario({ usuario, token }),
    ]),
  );
}
