import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  inject,
  input,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Capacitor } from '@capacitor/core';
import type { ApplicationVerifier } from 'firebase/auth';
import { defer, retry, timer } from 'rxjs';
import { AuthService } from '../../core/identity/auth.service';
import { AMBIENTE } from '../../core/tokens';
import { isNull } from '../../core/utils/opcoes';
import { ValueControl } from '../value-control';
import { carregarRecaptcha, criarRecaptchaLocal, VERIFICADOR_LOCAL } from './recaptcha';
import { VerificadorUnico } from './verificador-unico';

const ESPERA_NOVA_TENTATIVA = 3_000;

/**
 * Tells people from programs, on the web only. The form gets the verifier that the phone sign-in needs, or, with
 * `firebase` false, the response that the server checks; null once the solved check has expired.
 */
@Component({
  selector: 'form-campo-captcha',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '',
  styles: `
    :host {
      display: flex;
      justify-content: center;
    }
  `,
})
export class FormCampoCaptchaComponent extends ValueControl<ApplicationVerifier | string> {
  private readonly ambiente = inject(AMBIENTE);
  private readonly authService = inject(AuthService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly elemento = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly firebase = input(true, { transform: booleanAttribute });
  readonly theme = input<'light' | 'dark'>('light');

  /** Starts the plain check anew, once it is on the page. */
  private reiniciar?: () => void;

  constructor() {
    super();
    afterNextRender(() => {
      if (!Capacitor.isNativePlatform()) this.mostrar();
    });
  }

  /** An emptied form wants a new answer; a verifier serves until it is used. */
  override writeValue(valor: unknown): void {
    if (isNull(valor)) this.reiniciar?.();
  }

  /** Without a value the form cannot be sent: after a failure, most often of the network, it tries again. */
  private mostrar(): void {
    defer(() => (this.firebase() ? this.mostrarVerificador() : this.mostrarRecaptcha()))
      .pipe(
        retry({
          delay: (erro) => {
            console.error('FormCampoCaptcha', erro);
            return timer(ESPERA_NOVA_TENTATIVA);
          },
        }),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe();
  }

  private async mostrarVerificador(): Promise<void> {
    if (this.ambiente.emulador) {
      this.relatar(VERIFICADOR_LOCAL);
      return;
    }
    const auth = await this.authService.obterAuth();
    if (this.destroyRef.destroyed) return;
    auth.languageCode = 'pt-BR';
    const lugar = document.createElement('div');
    this.elemento.replaceChildren(lugar);
    const verificador = new VerificadorUnico(
      auth,
      lugar,
      this.opcoes(() => this.relatar(verificador)),
    );
    verificador.aoUsar = () => this.relatar(null);
    await verificador.render();
  }

  private async mostrarRecaptcha(): Promise<void> {
    const recaptcha = this.ambiente.emulador ? criarRecaptchaLocal() : await carregarRecaptcha();
    if (this.destroyRef.destroyed) return;
    const id = recaptcha.render(this.elemento, {
      ...this.opcoes((resposta) => this.relatar(resposta)),
      sitekey: this.ambiente.chaveRecaptcha,
    });
    this.reiniciar = () => recaptcha.reset(id);
  }

  private opcoes(callback: (resposta: string) => void) {
    return {
      size: 'normal' as const,
      theme: this.theme(),
      callback,
      'expired-callback': () => this.relatar(null),
    };
  }

  /** Not a touch: nobody has left a field. */
  private relatar(valor: ApplicationVerifier | string | null): void {
    if (this.destroyRef.destroyed) return;
    this.valor.set(valor);
    this.propagarMudanca(valor);
  }
}
