import { Capacitor } from '@capacitor/core';
import { podeGuardar } from '../core/device/local-storage';
import { decodificarCaminho } from '../core/navigation/navegacao.rules';

const RETOMADO = 'RETOMADO';

/** Starts the app anew, on a phone behind the splash screen. */
export async function recarregarApp(endereco = '/'): Promise<void> {
  if (Capacitor.isNativePlatform()) {
    const { SplashScreen } = await import('@capacitor/splash-screen');
    await SplashScreen.show({ autoHide: false });
  }
  if (podeGuardar()) sessionStorage.setItem(RETOMADO, decodificarCaminho(endereco));
  location.assign(endereco);
}

/** Whether the app has just started itself anew at this address: somebody was on the way there. */
export function retomado(caminho: string): boolean {
  if (!podeGuardar()) return false;
  const endereco = sessionStorage.getItem(RETOMADO);
  sessionStorage.removeItem(RETOMADO);
  return endereco === caminho;
}
