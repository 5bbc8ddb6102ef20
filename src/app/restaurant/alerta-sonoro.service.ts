import { Injectable, signal } from '@angular/core';

/** The sound of a new order. Browsers play none before somebody has touched the page: screens say so meanwhile. */
@Injectable({ providedIn: 'root' })
export class AlertaSonoroService {
  private readonly mudo = signal(navigator.userActivation?.hasBeenActive === false);
  private audio?: HTMLAudioElement;

  readonly bloqueado = this.mudo.asReadonly();

  constructor() {
    const liberar = () => this.mudo.set(false);
    for (const toque of ['click', 'keydown']) {
      document.addEventListener(toque, liberar, { capture: true });
    }
  }

  tocar(): void {
    this.audio ??= new Audio('/assets/beep.mp3');
    this.audio.play().then(
      () => this.mudo.set(false),
      (erro: Error) => erro.name === 'NotAllowedError' && this.mudo.set(true),
    );
  }
}
