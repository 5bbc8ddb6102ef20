/*
 * Reads the position and its permission from the browser's own interfaces, or on a phone from the
 * Capacitor plug-in. Each method chooses by platform, and failures are passed on as rejections for
 * the caller to handle.
 */
import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { Localizacao } from '../../core/location/endereco.model';

const LIMITE_NAVEGADOR = 10_000;

/** The device's own position. A browser knows it without the phones' plug-in, which is one more thing to load. */
@Injectable({ providedIn: 'root' })
export class PosicaoAparelho {
  async permitida(): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) {
      // "prompt" counts as not granted, just like "denied".
      return (await navigator.permissions.query({ name: 'geolocation' })).state === 'granted';
    }
    // Imported after the platform check, so browsers never fetch it.
    const { Geolocation } = await import('@capacitor/geolocation');
    return (await Geolocation.checkPermissions()).location === 'granted';
  }

  async pedirPermissao(): Promise<void> {
    // Browsers ask when the position is read.
    if (!Capacitor.isNativePlatform()) return void (await this.ler());
    const { Geolocation } = await import('@capacitor/geolocation');
    await Geolocation.requestPermissions({ permissions: ['location'] });
  }

  /**
   * Does not check the permission first, so in a browser this call may bring up the question.
   */
  async ler(): Promise<Localizacao> {
    if (!Capacitor.isNativePlatform()) return (await lerDoNavegador()).coords;
    const { Geolocation } = await import('@capacitor/geolocation');
    return (await Geolocation.getCurrentPosition()).coords;
  }
}

/**
 * Turns the callbacks into a promise; a refusal or the 10-second timeout rejects it.
 */
const lerDoNavegador = () =>
  new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, { timeout: LIMITE_NAVEGADOR }),
  );
