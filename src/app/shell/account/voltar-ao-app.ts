import type { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import type { ComLoading } from '../../core/dialogs/com-loading';
import { AuthState } from '../../core/identity/auth.state';
import type { Cadastro } from '../../core/identity/cadastro.model';
import type { PermissoesService } from '../../core/identity/permissoes.service';
import {
  NavegarParaTelaInicial,
  VoltarParaTelaAnterior,
} from '../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import type { PerfilUsuario } from '../../core/tokens';
import { SetarUsuario } from '../states/cadastro.actions';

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

/**
 * Ends the sign-in of who has a profile already, and says whether that was so. Null when it could not be found out,
 * which has been shown.
 */
export async function voltarSeCadastrado(
  store: Store,
  permissoes: PermissoesService,
  comLoading: ComLoading,
): Promise<boolean | null> {
  const verificado = await comLoading('Verificando...', async () => ({
    perfil: await permissoes.verificarUsuarioCadastrado(),
  }));
  if (!verificado) return null;
  if (verificado.perfil) await voltarAoApp(store, verificado.perfil);
  return !!verificado.perfil;
}
