import { Capacitor } from '@capacitor/core';

/** Starts the app anew, on a phone behind the splash screen. */
export async function recarregarApp(endereco = '/'): Promise<void> {
  if (Capacitor.isNativePlatform()) {
    const { SplashScreen } = await import('@capacitor/splash-screen');
    await SplashScreen.show({ autoHide: false });
  }
  location.assign(endereco);
}
