import { Capacitor } from '@capacitor/core';

/** Puts a text into the clipboard, or rejects. */
export async function copiarTexto(texto: string): Promise<void> {
  if (Capacitor.isNativePlatform()) {
    const { Clipboard } = await import('@capacitor/clipboard');
    await Clipboard.write({ string: texto });
  } else if (isSecureContext) {
    await navigator.clipboard.writeText(texto);
  } else {
    copiarSemHttps(texto);
  }
}

/** On a page without a safe address the browser has no clipboard, but asks the page what an ordinary copy shall hold. */
function copiarSemHttps(texto: string): void {
  const preencher = (evento: ClipboardEvent) => {
    evento.clipboardData?.setData('text/plain', texto);
    evento.preventDefault();
  };
  document.addEventListener('copy', preencher, { once: true });
  const copiou = document.execCommand('copy');
  document.removeEventListener('copy', preencher);
  if (!copiou) throw new Error('The browser did not copy.');
}
