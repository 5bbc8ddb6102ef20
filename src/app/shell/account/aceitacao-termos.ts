/*
 * Has the store look up the person's location, then returns it together with the device.
 */
import type { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { DeviceState } from '../../core/device/device.state';
import type { AceitacaoTermos } from '../../core/identity/cadastro.model';
import { ConsultarLocalizacaoUsuario } from '../states/estabelecimentos.actions';
import { EstabelecimentosState } from '../states/estabelecimentos.state';

/** What is kept as evidence when somebody accepts the terms. */
export async function registrarAceitacao(store: Store): Promise<AceitacaoTermos> {
  // Snapshots do not wait: read any earlier, they would give the location from before the lookup.
  // If the action fails, the promise rejects and no evidence is returned.
  await firstValueFrom(store.dispatch(new ConsultarLocalizacaoUsuario()));
  return {
    device: store.selectSnapshot(DeviceState.device),
    localizacao: store.selectSnapshot(EstabelecimentosState.localicacao),
  };
}
