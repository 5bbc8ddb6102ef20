import { Injectable, signal } from '@angular/core';

/**
 * The sound of a new booking or order. Browsers play none before somebody has touched the page: screens say so meanwhile.
 * Safari moreover plays only what was loaded in a touch, so there is one sound for all.
 */
@Injectable({ providedIn: 'root' })
export class AlertaSonoroService {
  private readonly mudo = signal(navigator.userActivation?.hasBeenActive === false);
  private readonly audio = new Audio();

  readonly bloqueado = this.mudo.asReadonly();

  constructor() {
    this.audio.preload = 'none';
    this.audio.src = '/assets/beep.mp3';
    const liberar = () => {
      if (this.mudo()) this.audio.load();
      this.mudo.set(false);
    };
    for (const toque of ['click', 'keydown']) {
      document.addEventListener(toque, liberar, { capture: true });
    }
  }

  tocar(): void {
    this.audio.play().then(
      () => this.mudo.set(false),
      (erro: Error) => erro.name === 'NotAllowedError' && this.mudo.set(true),
    );
  }
}
