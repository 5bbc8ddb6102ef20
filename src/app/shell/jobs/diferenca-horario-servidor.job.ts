import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { switchMap, throttleTime } from 'rxjs';
import { InternetState } from '../../core/device/internet.state';
import { I18N } from '../../core/tokens';

/** Sets the app's clock by the server's. */
export function diferencaHorarioServidor() {
  const i18n = inject(I18N);
  return inject(Store)
    .select(InternetState.online)
    .pipe(
      throttleTime(60_000, undefined, { leading: true, trailing: true }),
      // Without an answer the last known difference stays.
      switchMap(async () => i18n.setarDiferencaHorarioServidor().catch(() => null)),
    );
}
