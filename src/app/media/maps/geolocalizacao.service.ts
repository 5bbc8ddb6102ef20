import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { firstValueFrom } from 'rxjs';
import { requisitarJson } from '../../core/data/request';
import type { Localizacao } from '../../core/location/endereco.model';
import { AMBIENTE } from '../../core/tokens';
import { comLimite } from '../../core/utils/com-limite';

const LIMITE = 5_000;
const RAIO_TERRA_KM = 6_371;

/** Where the user is. Nothing here fails: what cannot be found out is null. */
@Injectable({ providedIn: 'root' })
export class Geolocalizacao {
  private readonly chave = inject(AMBIENTE).googleApiKey;

  async permissaoConcedida(): Promise<boolean> {
    try {
      const { Geolocation } = await import('@capacitor/geolocation');
      return (await Geolocation.checkPermissions()).location === 'granted';
    } catch {
      return false;
    }
  }

  /** Asks unless it is granted, and goes on without an answer after a while. */
  async solicitarPermissaoLocalizacao(): Promise<void> {
    if (await this.permissaoConcedida()) return;
    const pedir = async () => {
      const { Geolocation } = await import('@capacitor/geolocation');
      // Browsers ask when the position is read.
      await (Capacitor.isNativePlatform()
        ? Geolocation.requestPermissions({ permissions: ['location'] })
        : Geolocation.getCurrentPosition());
    };
    await comLimite(pedir(), LIMITE, null);
  }

  /** Never asks for the permission. */
  async obterLocalizacaoDispositivo(): Promise<Localizacao | null> {
    if (!(await this.permissaoConcedida())) return null;
    const ler = async () => {
      const { Geolocation } = await import('@capacitor/geolocation');
      const { coords } = await Geolocation.getCurrentPosition();
      return ponto(coords.latitude, coords.longitude);
    };
    return comLimite(ler(), LIMITE, null);
  }

  /** As the network address suggests it: good for the city, not for the street. */
  async obterLocalizacaoPorGeoIp(): Promise<Localizacao | null> {
    if (!this.chave) return null;
    const url = `https://www.googleapis.com/geolocation/v1/geolocate?key=${this.chave}`;
    try {
      const { location } = await firstValueFrom(
        requisitarJson<{ location: { lat: unknown; lng: unknown } }>(url, { considerIp: true }),
      );
      return ponto(location.lat, location.lng);
    } catch {
      return null;
    }
  }

  /** In kilometres; NaN without both points. */
  distancia(origem: Localizacao, destino: Localizacao | null | undefined): number {
    if (!origem || !destino) return NaN;
    const rad = (graus: number) => (graus * Math.PI) / 180;
    const dLat = rad(destino.latitude - origem.latitude);
    const dLng = rad(destino.longitude - origem.longitude);
    const a =
      Math.sin(dLat / 2) ** 2 +
      Math.cos(rad(origem.latitude)) * Math.cos(rad(destino.latitude)) * Math.sin(dLng / 2) ** 2;
    return 2 * RAIO_TERRA_KM * Math.asin(Math.min(1, Math.sqrt(a)));
  }
}

const ponto = (latitude: unknown, longitude: unknown): Localizacao | null =>
  typeof latitude === 'number' && typeof longitude === 'number' ? { latitude, longitude } : null;
