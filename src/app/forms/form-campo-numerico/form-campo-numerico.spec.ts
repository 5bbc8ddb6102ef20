import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { mostrarCampos } from '../../../testing/formulario';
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
  const input = await achar<HTMLIonInputElement>('ion-input').getInputElement();
  const sinal = () => achar('form-campo-numerico ion-button');
  await userEvent.type(input, '12a34');
  expect([input.value, tela.numero.value]).toEqual(['12,34', 12.34]);

  sinal().click();
  await expect.poll(() => input.value).toBe('-12,34');
  expect(tela.numero.value).toBe(-12.34);

  tela.tipo.set('peso');
  await expect.poll(() => input.value).toBe('-12,340');

  tela.numero.setValue(0);
  await expect.poll(() => input.value).toBe('0,000');
  await fixture.whenStable();
  expect(sinal()).toBeNull();

  await userEvent.fill(input, '');
  expect(tela.numero.value).toBeNull();

  // A whole number ends at its comma.
  tela.tipo.set('inteiro-sf');
  await fixture.whenStable();
  await userEvent.type(input, '12,5');
  expect([input.value, tela.numero.value]).toEqual(['12', 12]);
  await userEvent.type(input, '{Backspace}34');
  expect(tela.numero.value).toBe(134);
  await userEvent.type(input, ',{Control>}a{/Control}56');
  expect(tela.numero.value, 'in place of all that stood there').toBe(56);
});

it.each([
  [' R$ 1.234,5 ', 'valor', 1234.5],
  ['12.5', 'valor', 12.5],
  ['1.250', 'peso', 1.25],
  ['12,50', 'inteiro', 12],
  ['1.250', 'inteiro', 1250],
])('reads the pasted "%s" as the %s that it is', async (colado, tipo, valor) => {
  const { fixture, tela, achar } = mostrarCampos(TesteComponent);
  await fixture.whenStable();
  tela.tipo.set(tipo);
  await fixture.whenStable();
  const input = await achar<HTMLIonInputElement>('ion-input').getInputElement();
  input.focus();
  // As a paste does, without the clipboard that all tests share.
  const inputType = 'insertFromPaste';
  input.dispatchEvent(new InputEvent('beforeinput', { inputType, data: colado }));
  document.execCommand('insertText', false, colado);
  expect(tela.numero.value).toBe(valor);
});
