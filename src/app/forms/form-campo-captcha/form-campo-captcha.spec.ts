/*
 * Checks what the captcha field hands to a required form control, in its plain form and as a
 * verifier for the phone sign-in. The plain tests supply a bare environment, while the others
 * build the core through montarNucleo. An answer makes the control valid, and use, expiry or a
 * reset makes it invalid again. Two tests also look at the browser's resource entries to see that
 * nothing came over https.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { type ApplicationVerifier, signInWithPhoneNumber } from 'firebase/auth';
import { montarNucleo } from '../../../testing/nucleo';
import { AuthService } from '../../core/identity/auth.service';
import { AMBIENTE } from '../../core/tokens';
import { FormCampoCaptchaComponent } from './form-campo-captcha.component';
import type { OpcoesRecaptcha } from './recaptcha';

@Component({
  selector: 'app-teste',
  imports: [FormCampoCaptchaComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-captcha [formControl]="captcha" [firebase]="firebase()" />`,
})
class TesteComponent {
  readonly captcha = new FormControl<unknown>(null, Validators.required);
  readonly firebase = signal(false);
}

describe('form-campo-captcha', () => {
  const montar = async (firebase = false) => {
    const fixture = TestBed.createComponent(TesteComponent);
    fixture.componentInstance.firebase.set(firebase);
    await fixture.whenStable();
    return fixture.componentInstance.captcha;
  };
  // AuthService can be null here because the plain check never calls it.
  const montarSimples = (emulador?: string) => {
    TestBed.configureTestingModule({
      providers: [
        { provide: AMBIENTE, useValue: { emulador, chaveRecaptcha: 'chave' } },
        { provide: AuthService, useValue: null },
      ],
    });
    return montar();
  };
  const externos = () =>
    performance.getEntriesByType('resource').filter(({ name }) => name.startsWith('https:'));

  // The loader takes a grecaptcha that is already on the page, so a fake left behind would serve
  // the next test too.
  afterEach(() => Object.assign(globalThis, { grecaptcha: undefined }));

  it('solves itself beside the local back end, again after each reset, and loads nothing', async () => {
    const captcha = await montarSimples('http://localhost');
    await expect.poll(() => captcha.value).toBeTruthy();
    captcha.reset();
    expect(captcha.valid).toBe(false);
    await expect.poll(() => captcha.valid).toBe(true);
    expect(captcha.touched).toBe(false);
    expect(externos()).toEqual([]);
  });

  it('lets the phone sign-in begin at once, and again, beside the local back end', async () => {
    montarNucleo();
    const auth = await TestBed.inject(AuthService).obterAuth();
    const captcha = await montar(true);
    // The local verifier is one constant that stays in the control after use, so a second number
    // needs no new answer.
    for (const numero of ['+5511987650001', '+5511987650002']) {
      await signInWithPhoneNumber(auth, numero, captcha.value as ApplicationVerifier);
    }
    expect(externos()).toEqual([]);
  });

  it('wants a new answer after each phone sign-in', async () => {
    const { ambiente } = montarNucleo();
    await TestBed.inject(AuthService).obterAuth();
    // The identity client itself stands in for the real check.
    Object.assign(ambiente, { emulador: undefined });
    // Mounted after emulador is cleared, since the field reads it when it is first shown and would
    // otherwise take the local verifier.
    const captcha = await montar(true);
    await expect.poll(() => captcha.valid).toBe(true);
    // Using the verifier calls aoUsar, which reports null, and the required control turns invalid.
    await (captcha.value as ApplicationVerifier).verify();
    expect(captcha.valid).toBe(false);
  });

  it('follows the widget: solved, expired, reset', async () => {
    let opcoes!: OpcoesRecaptcha;
    const reset = vi.fn();
    const render = vi.fn((_, recebidas: OpcoesRecaptcha) => {
      // The widget id; the field has to pass the same number to reset.
      opcoes = recebidas;
      return 7;
    });
    // Set before mounting, so that the loader finds render and adds no script.
    Object.assign(globalThis, { grecaptcha: { render, reset } });
    const captcha = await montarSimples();
    await expect.poll(() => render).toHaveBeenCalledOnce();
    expect(opcoes).toMatchObject({ sitekey: 'chave', size: 'normal', theme: 'light' });

    opcoes.callback('resposta');
    expect(captcha.value).toBe('resposta');
    opcoes['expired-callback']();
    expect(captcha.valid).toBe(false);
    // Writing null reaches writeValue, which restarts the widget.
    captcha.setValue(null);
    expect(reset).toHaveBeenCalledWith(7);
  });
});
