import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { requisitarJson } from '../../core/data/request';
import type { Localizacao } from '../../core/location/endereco.model';
import { AMBIENTE } from '../../core/tokens';
import { comLimite } from '../../core/utils/com-limite';
import { PosicaoAparelho } from './posicao-aparelho.service';

const LIMITE = 5_000;
const RAIO_TERRA_KM = 6_371;

/** Where the user is. Nothing here fails: what cannot be found out is null. */
@Injectable({ providedIn: 'root' })
export class Geolocalizacao {
  private readonly aparelho = inject(PosicaoAparelho);
  private readonly chave = inject(AMBIENTE).googleApiKey;

  async permissaoConcedida(): Promise<boolean> {
    return this.aparelho.permitida().catch(() => false);
  }

  /** Asks unless it is granted, and goes on without an answer after a while. */
  async solicitarPermissaoLocalizacao(): Promise<void> {
    if (await this.permissaoConcedida()) return;
    await comLimite(this.aparelho.pedirPermissao(), LIMITE, null);
  }

  /** Never asks for the permission. */
  async obterLocalizacaoDispositivo(): Promise<Localizacao | null> {
    if (!(await this.permissaoConcedida())) return null;
    const lida = await comLimite(this.aparelho.ler(), LIMITE, null);
    return ponto(lida?.latitude, lida?.longitude);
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
