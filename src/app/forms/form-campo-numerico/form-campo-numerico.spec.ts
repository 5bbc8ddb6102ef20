/*
 * Types, taps and pastes into the rendered field in a real browser, because selection and caret
 * decide what a digit does. The host binds one control and a kind that can be switched, and
 * `abrir` brings both to a starting point. The expectations compare the control's number, at times
 * with the text in the field.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { compor, mostrarCampos } from '../../../testing/formulario';
import { FormCampoNumericoComponent } from './form-campo-numerico.component';

@Component({
  imports: [FormCampoNumericoComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-numerico [formControl]="numero" [tipo]="tipo()" btnNegativoPositivo />`,
})
class TesteComponent {
  readonly numero = new FormControl<number | null>(null);
  readonly tipo = signal('valor');
}

it('reads a number digit by digit, with the decimals of its kind', async () => {
  const { fixture, tela, achar } = mostrarCampos(TesteComponent);
  await fixture.whenStable();
  // Keys and caret belong to the native input inside `ion-input`.
  const input = await achar<HTMLIonInputElement>('ion-input').getInputElement();
  const sinal = () => achar('form-campo-numerico ion-button');
  // The letter is dropped and the digits shift in from the right: 1234 with two decimals is 12,34.
  await userEvent.type(input, '12a34');
  expect([input.value, tela.numero.value]).toEqual(['12,34', 12.34]);

  sinal().click();
  await expect.poll(() => input.value).toBe('-12,34');
  expect(tela.numero.value).toBe(-12.34);

  // Another kind rewrites the text only; the third decimal is added as a zero.
  tela.tipo.set('peso');
  await expect.poll(() => input.value).toBe('-12,340');

  tela.numero.setValue(0);
  await expect.poll(() => input.value).toBe('0,000');
  await fixture.whenStable();
  expect(sinal()).toBeNull();

  // An emptied field is null, not 0.
  await userEvent.fill(input, '');
  expect(tela.numero.value).toBeNull();

  // A whole number ends at its comma.
  tela.tipo.set('inteiro-sf');
  await fixture.whenStable();
  // The comma closes a whole number, so the 5 after it is ignored.
  await userEvent.type(input, '12,5');
  expect([input.value, tela.numero.value]).toEqual(['12', 12]);
  // Deleting opens the number again: 12 becomes 1, then 134.
  await userEvent.type(input, '{Backspace}34');
  expect(tela.numero.value).toBe(134);
  // The comma closes the number once more, but typing over a selection also reopens it.
  await userEvent.type(input, ',{Control>}a{/Control}56');
  expect(tela.numero.value, 'in place of all that stood there').toBe(56);
});

async function abrir(valor: number | null, tipo = 'valor') {
  const { fixture, tela, achar } = mostrarCampos(TesteComponent);
  tela.tipo.set(tipo);
  tela.numero.setValue(valor);
  await fixture.whenStable();
  const input = await achar<HTMLIonInputElement>('ion-input').getInputElement();
  return { input, numero: tela.numero };
}

it.each([0, 35, 1234.56])(
  'takes a new amount wherever the field with %d is tapped',
  async (valor) => {
    const { input, numero } = await abrir(valor);
    // The taps land at different places of the text, from its start to beyond a short number, and
    // none may mix old digits with the new.
    for (const x of [1, 14, 22, 100]) {
      numero.setValue(valor);
      await userEvent.click(input, { position: { x, y: 5 } });
      await userEvent.keyboard('2500');
      expect(numero.value, `${x} pixels from the left`).toBe(25);
      // Leaving the field makes the next click a new entry, which selects everything again.
      input.blur();
    }
  },
);

it('corrects the digit that somebody goes to once the field is entered', async () => {
  const { input, numero } = await abrir(35);
  await userEvent.click(input);
  // In "35,00" three steps left from the end put the caret behind the 5. It is deleted and 9 takes
  // its place: 39.
  await userEvent.keyboard('{End}{ArrowLeft>3/}{Backspace}9');
  expect(numero.value).toBe(39);
  input.blur();
  await userEvent.click(input);
  // Slower than a double tap.
  await new Promise((depois) => setTimeout(depois, 600));
  await userEvent.click(input, { position: { x: 1, y: 5 } });
  // The second tap put the caret at the very start, so Delete removes the 3 of "39,00" and 4 makes
  // it 49.
  await userEvent.keyboard('{Delete}4');
  expect(numero.value).toBe(49);
});

it('takes the new amount also when another one arrives in the field meanwhile', async () => {
  const { input, numero } = await abrir(0);
  await userEvent.click(input);
  // New text from the form undoes the selection made on entry, yet the digits must still replace
  // the 35.
  numero.setValue(35);
  await expect.poll(() => input.value).toBe('35,00');
  await userEvent.keyboard('2500');
  expect(numero.value).toBe(25);
});

it('takes what a phone puts together from several keys', async () => {
  const { input, numero } = await abrir(35);
  await userEvent.click(input);
  await compor('2500');
  expect([input.value, numero.value]).toEqual(['25,00', 25]);
});

// A comma always starts decimals, a point only when too few digits follow for thousands: "1.250"
// is 1.25 with the three decimals of "peso" but 1250 as "inteiro". Text without a digit leaves the
// 7 alone.
it.each([
  [' R$ 1.234,5 ', 'valor', 1234.5],
  ['12.5', 'valor', 12.5],
  ['150', 'valor', 150],
  ['R$ 1.500', 'valor', 1500],
  ['-30 reais', 'valor', -30],
  ['sem valor', 'valor', 7],
  ['1.250', 'peso', 1.25],
  ['2', 'peso', 2],
  ['12,50', 'inteiro', 12],
  ['1.250', 'inteiro', 1250],
])('reads the pasted "%s" as the %s that it is', async (data, tipo, valor) => {
  const { input, numero } = await abrir(7, tipo);
  input.focus();
  // The caret stands inside the old number, to show that a paste replaces it as a whole.
  input.setSelectionRange(1, 1);
  // As a paste does, without the clipboard that all tests share.
  const colar = { inputType: 'insertFromPaste', data, cancelable: true };
  // `dispatchEvent` returns false once the event was cancelled, and a browser then sends no
  // `input` either.
  if (input.dispatchEvent(new InputEvent('beforeinput', colar))) {
    input.dispatchEvent(new InputEvent('input', colar));
  }
  expect(numero.value).toBe(valor);
});
