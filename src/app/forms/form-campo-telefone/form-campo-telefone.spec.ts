/*
 * Runs the phone field in a browser with the real country list and formatting, and only the
 * popover service replaced. Each test builds a fresh field with Brazil as its country, then types,
 * writes, pastes or picks another country, and compares the visible text with the form's value,
 * since the two may rightly differ.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { userEvent } from 'vitest/browser';
import { ModaisService } from '../../core/dialogs/modais.service';
import { OpcoesPaisesTelefone } from '../../core/enums/geral';
import { I18n } from '../../core/time/i18n';
import { I18N } from '../../core/tokens';
import { FormCampoTelefoneComponent } from './form-campo-telefone.component';

/**
 * The cases rely on the list's order: the first entry has the code +55, the second +39.
 */
const [BRASIL, ITALIA] = OpcoesPaisesTelefone;

@Component({
  selector: 'app-teste',
  imports: [FormCampoTelefoneComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-telefone [formControl]="celular" />`,
})
class TesteComponent {
  readonly celular = new FormControl<string | null>(null);
}

describe('form-campo-telefone', () => {
  // Shared by the tests, so an answer is queued for one call only.
  const abrirPopover = vi.fn();

  const montar = async () => {
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular({ mode: 'md' }),
        { provide: I18N, useExisting: I18n },
        { provide: ModaisService, useValue: { abrirPopover } },
      ],
    });
    // The field reads the countries while it is being constructed, so they must be set before the
    // host is created.
    const i18n = TestBed.inject(I18n);
    i18n.OP_PAISES = OpcoesPaisesTelefone;
    i18n.OP_PAIS = BRASIL;

    const tela = TestBed.createComponent(TesteComponent);
    await tela.whenStable();
    const elemento: HTMLElement = tela.nativeElement;
    // Typing and reading need the native input inside ion-input, which is handed out
    // asynchronously.
    const input = await elemento.querySelector('ion-input')!.getInputElement();
    const { celular } = tela.componentInstance;
    const botao = () => elemento.querySelector('ion-button')!;
    const aviso = () => elemento.querySelector('.aviso')?.textContent?.trim();
    return { tela, input, celular, botao, aviso };
  };

  it('takes a number once it is complete, and says what is missing when left', async () => {
    const { tela, input, celular, aviso } = await montar();
    await userEvent.type(input, '11987654321');
    expect(input.value).toBe('(11) 98765-4321');
    expect(celular.value).toBe('+5511987654321');

    // One digit less makes the form's value null at once, but the warning waits until the field is
    // left.
    await userEvent.keyboard('{Backspace}');
    expect(celular.value).toBeNull();
    expect(aviso()).toBeUndefined();
    input.blur();
    await tela.whenStable();
    expect(aviso()).toBe('Informe o número completo! (00) 00000-0000');
  });

  // The ten-digit number is shown with an added 9, +39 switches the country, and the unlisted +1
  // shows nothing and keeps Brazil. In each case the form keeps the text it wrote, untouched.
  it.each([
    ['1188765432', '(11) 98876-5432', BRASIL],
    ['+393331234567', '333 123 4567', ITALIA],
    ['+1 555 123 4567', '', BRASIL],
  ])('shows the written %s and leaves it as it is in the form', async (escrito, texto, pais) => {
    const { tela, input, celular, botao } = await montar();
    celular.setValue(escrito);
    await tela.whenStable();
    await expect.poll(() => input.value).toBe(texto);
    expect(botao().textContent).toContain(pais.label);
    expect(celular.value).toBe(escrito);
    expect(celular.touched).toBe(false);
  });

  // The code may come with a plus sign, with 00 or bare, and a single leading zero is dropped. The
  // unlisted +1 stays visible in full but gives the form null, rather than being cut to fit the
  // Brazilian pattern.
  it.each([
    ['+55 11 98765-4321', '+5511987654321', '(11) 98765-4321'],
    [' 0055 (11) 98765-4321 ', '+5511987654321', '(11) 98765-4321'],
    ['5511987654321', '+5511987654321', '(11) 98765-4321'],
    ['011 98765 4321', '+5511987654321', '(11) 98765-4321'],
    ['+39 333 123 4567', '+393331234567', '333 123 4567'],
    ['+1 555 123 4567', null, '+1 555 123 4567'],
  ])('never cuts the pasted %s to another number', async (colado, valor, texto) => {
    const { input, celular } = await montar();
    input.focus();
    // Setting the whole text and sending one input event imitates a paste or autofill, where no
    // single keys arrive.
    input.value = colado;
    input.dispatchEvent(new InputEvent('input', { bubbles: true }));
    await expect.poll(() => input.value).toBe(texto);
    expect(celular.value).toBe(valor);
  });

  // Picking Brazil again keeps the number; picking Italy empties both the text and the form's
  // value.
  it.each([
    [BRASIL, '(11) 98765-4321', '+5511987654321'],
    [ITALIA, '', null],
  ])('starts anew only for another country', async (escolhido, texto, valor) => {
    const { input, celular, botao } = await montar();
    celular.setValue('+5511987654321');
    abrirPopover.mockResolvedValueOnce({ role: 'pais', data: escolhido });
    botao().click();
    await expect.poll(() => input.value).toBe(texto);
    expect(celular.value).toBe(valor);
  });
});
