import { Capacitor } from '@capacitor/core';

/**
 * Whether the server has another version of the app than this page by now: then the files that this one has not loaded
 * yet are gone.
 */
export async function outraVersaoPublicada(): Promise<boolean> {
  const programa = document.querySelector('script[type="module"]')?.getAttribute('src');
  if (!programa || Capacitor.isNativePlatform()) return false;
  const resposta = await fetch('/', { cache: 'no-store' }).catch(() => null);
  return !!resposta?.ok && !(await resposta.text()).includes(programa);
}
