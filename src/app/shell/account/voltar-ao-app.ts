import type { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import {
  NavegarParaTelaInicial,
  VoltarParaTelaAnterior,
} from '../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../core/navigation/navegacao.state';

/** Back to where the person was before signing in; home when there is no such place. */
export async function voltarAoApp(store: Store): Promise<void> {
  const anterior = store.selectSnapshot(NavegacaoState.podeVoltar);
  await firstValueFrom(
    store.dispatch(anterior ? new VoltarParaTelaAnterior() : new NavegarParaTelaInicial()),
  );
}
