import { DOCUMENT, inject, Injectable } from '@angular/core';

/** The establishment's colour theme. */
@Injectable({ providedIn: 'root' })
export class DesignCores {
  private readonly documento = inject(DOCUMENT);
  private estilo?: HTMLStyleElement;

  /** Replaces the theme by the given custom properties, or by none. */
  carregarDesignCores(css?: string | null): void {
    this.estilo ??= this.documento.head.appendChild(this.documento.createElement('style'));
    this.estilo.textContent = css ?? '';
  }

  /** Brightness of "#rrggbb", from 0 to 255. */
  obterNivelBrilhoRGB(cor: string): number {
    const [vermelho, verde, azul] = [1, 3, 5].map((i) => parseInt(cor.slice(i, i + 2), 16));
    return 0.2126 * vermelho + 0.7152 * verde + 0.0722 * azul;
  }
}
