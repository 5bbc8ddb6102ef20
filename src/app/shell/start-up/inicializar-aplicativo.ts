import { inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Store } from '@ngxs/store';
import { filter, firstValueFrom } from 'rxjs';
import { PONTE_NATIVA } from '../../core/device/ponte-nativa';
import { AMBIENTE, I18N } from '../../core/tokens';
import {
  BuscarEstabelecimentoDominio,
  SetarEstabelecimentoPacote,
} from '../states/estabelecimentos.actions';
import { EstabelecimentosState } from '../states/estabelecimentos.state';

/**
 * Zone, language and country, then the establishment that the app belongs to: that of the installed phone app or of
 * the page's address. Without one it keeps what the device remembers, or shows the directory of establishments.
 */
export async function inicializarAplicativo(): Promise<void> {
  const i18n = inject(I18N);
  const store = inject(Store);
  const ponteNativa = inject(PONTE_NATIVA);
  const { hostsProprios = [] } = inject(AMBIENTE);

  i18n.setarTimeZone();
  await i18n.setarIdiomaLocalizacao();
  await i18n.setarOpPais();
  // The installed app has the last word over what the device remembers.
  await firstValueFrom(store.select(EstabelecimentosState.carregou).pipe(filter(Boolean)));

  const pacote = Capacitor.isNativePlatform() && (await ponteNativa?.getPackage())?.packageName;
  if (pacote) {
    await firstValueFrom(store.dispatch(new SetarEstabelecimentoPacote(pacote)));
  } else if (location.protocol === 'https:' && !hostsProprios.includes(location.hostname)) {
    await firstValueFrom(store.dispatch(new BuscarEstabelecimentoDominio(location.hostname)));
  }
}
