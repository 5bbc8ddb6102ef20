/*
 * Reuses the icon link that the document already has, or creates one, and points it at the given
 * address.
 */
import { DOCUMENT, inject, Injectable } from '@angular/core';

/** The page's icon in the browser's tab. */
@Injectable({ providedIn: 'root' })
export class FaviconService {
  private readonly documento = inject(DOCUMENT);

  setFavicon(url: string): void {
    const link =
      this.documento.querySelector<HTMLLinkElement>('link[rel*="icon"]') ??
      this.documento.createElement('link');
    link.type = 'image/x-icon';
    link.rel = 'shortcut icon';
    link.href = url;
    // Appending a link that is already in the head moves it, so repeated calls add no second one.
    this.documento.head.append(link);
  }
}
