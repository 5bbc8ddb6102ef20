import { inject, InjectionToken } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { Observable } from 'rxjs';
import { PushNativoService } from './push-nativo.service';
import { PushWebService } from './push-web.service';

/** How pushes reach this device. Whoever stops reading a stream stops listening. */
export interface PushService {
  /** Asks what has to be asked; false when this device can receive nothing. */
  preparar(): Promise<boolean>;
  readonly token$: Observable<string | null>;
  /** The data of each message, as it came. */
  readonly mensagens$: Observable<unknown>;
  /** Called once nobody reads the streams any more. */
  encerrar(): Promise<void>;
  /** Absent where a device cannot join topics. */
  readonly topicos?: {
    assinar(topico: string): Promise<void>;
    cancelar(topico: string): Promise<void>;
  };
}

export const PUSH = new InjectionToken<PushService>('PUSH', {
  providedIn: 'root',
  factory: () =>
    Capacitor.isNativePlatform() ? inject(PushNativoService) : inject(PushWebService),
});
