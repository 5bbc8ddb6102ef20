import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { Localizacao } from '../../core/location/endereco.model';

/** The device's own position. Its plug-in is loaded with the first question. */
@Injectable({ providedIn: 'root' })
export class PosicaoAparelho {
  async permitida(): Promise<boolean> {
    const { Geolocation } = await import('@capacitor/geolocation');
    return (await Geolocation.checkPermissions()).location === 'granted';
  }

  async pedirPermissao(): Promise<void> {
    const { Geolocation } = await import('@capacitor/geolocation');
    // Browsers ask when the position is read.
    await (Capacitor.isNativePlatform()
      ? Geolocation.requestPermissions({ permissions: ['location'] })
      : Geolocation.getCurrentPosition());
  }

  async ler(): Promise<Localizacao> {
    const { Geolocation } = await import('@capacitor/geolocation');
    return (await Geolocation.getCurrentPosition()).coords;
  }
}
