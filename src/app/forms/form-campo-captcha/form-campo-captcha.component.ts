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
import { Capacitor } from '@capacitor/core';
import { type ApplicationVerifier, RecaptchaVerifier } from 'firebase/auth';
import { AuthService } from '../../core/identity/auth.service';
import { AMBIENTE } from '../../core/tokens';
import { isNull } from '../../core/utils/opcoes';
import { ValueControl } from '../value-control';
import { carregarRecaptcha, criarRecaptchaLocal } from './recaptcha';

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
      if (Capacitor.isNativePlatform()) return;
      const pronto = this.firebase() ? this.mostrarVerificador() : this.mostrarRecaptcha();
      // Without a value the form cannot be sent.
      pronto.catch((erro) => console.error('FormCampoCaptcha', erro));
    });
  }

  /** An emptied form wants a new answer; a verifier serves again. */
  override writeValue(valor: unknown): void {
    if (isNull(valor)) this.reiniciar?.();
  }

  private async mostrarVerificador(): Promise<void> {
    const auth = await this.authService.obterAuth();
    if (this.destroyRef.destroyed) return;
    auth.languageCode = 'pt-BR';
    const verificador = new RecaptchaVerifier(
      auth,
      this.elemento,
      this.opcoes(() => this.relatar(verificador)),
    );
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
