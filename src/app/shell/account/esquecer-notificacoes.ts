import type { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import type { BancoDadosService } from '../../core/data/banco-dados.service';
import { onde } from '../../core/data/query';
import { RemoverTodosTopicos } from '../../core/push/messaging.actions';
import { MessagingState } from '../../core/push/messaging.state';

/**
 * Ends the pushes of who signs out, so that the next user of the device does not get them. The record of a device that
 * the person went on to use stays.
 *
 * @param usuario profile id; none once the account is gone, and its records with it
 */
export async function esquecerNotificacoes(
  store: Store,
  bancoDados: BancoDadosService,
  usuario: string | undefined,
): Promise<void> {
  const esquecerToken = async () => {
    const token = store.selectSnapshot(MessagingState.token);
    if (!usuario || !token) return;
    const colecao = '/notificacoes/info/tokens';
    const registros = await firstValueFrom(
      bancoDados.obterDocs<{ id: string; token: string }>(
        colecao,
        [onde('usuario', '==', usuario)],
        false,
      ),
    );
    for (const registro of registros ?? []) {
      if (registro.token === token) {
        await bancoDados.removerValor(`${colecao}/${registro.id}`, { silencioso: true });
      }
    }
  };
  await Promise.all([firstValueFrom(store.dispatch(new RemoverTodosTopicos())), esquecerToken()]);
}
