/*
 * Chooses the push channel by platform, native app or browser; only the chosen service is
 * injected, once for the whole app.
 */
import { inject, InjectionToken } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { CanalPush } from './canal-push';
import { PushNativoService } from './push-nativo.service';
import { PushWebService } from './push-web.service';

export const PUSH = new InjectionToken<CanalPush>('PUSH', {
  providedIn: 'root',
  factory: () =>
    Capacitor.isNativePlatform() ? inject(PushNativoService) : inject(PushWebService),
});
