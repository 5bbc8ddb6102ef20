import { inject, Injectable } from '@angular/core';
import { AMBIENTE } from '../../core/tokens';
import { comLimite } from '../../core/utils/com-limite';

const ENDERECO = 'https://maps.googleapis.com/maps/api/js';
const AO_CARREGAR = 'aoCarregarGoogleMaps';
const LIMITE = 15_000;

/** Google's script, which draws the maps. It is loaded with the first map. */
@Injectable({ providedIn: 'root' })
export class GoogleMapsService {
  private readonly chave = inject(AMBIENTE).googleApiKey;
  private carregando?: Promise<boolean>;

  /** Without a key there are no maps. */
  readonly configurado = !!this.chave;

  /** False when the script did not come; the next call tries again. */
  async carregar(): Promise<boolean> {
    if (!this.chave) return false;
    if (window.google?.maps) return true;
    this.carregando ??= comLimite(inserirScript(this.chave), LIMITE, false);
    const carregou = await this.carregando;
    this.carregando = undefined;
    return carregou;
  }
}

function inserirScript(key: string): Promise<boolean> {
  return new Promise((resolve) => {
    Object.assign(window, { [AO_CARREGAR]: () => resolve(true) });
    const script = document.createElement('script');
    script.async = true;
    script.src = `${ENDERECO}?${new URLSearchParams({
      key,
      language: 'pt-BR',
      region: 'BR',
      loading: 'async',
      callback: AO_CARREGAR,
    })}`;
    script.onerror = () => {
      script.remove();
      resolve(false);
    };
    document.head.append(script);
  });
}
