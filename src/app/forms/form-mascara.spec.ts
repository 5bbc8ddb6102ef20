/*
 * Checks the mask on real inputs in a browser, with true key presses and compositions instead of
 * fake time. The tests compare the shown text with the control's value, since the mask has to keep
 * both alike.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { userEvent } from 'vitest/browser';
import type { ChaveMascara } from '../core/format/masks';
import { compor, mostrarCampos } from '../../testing/formulario';
import { FormMascaraDirective } from './form-mascara.directive';

@Component({
  imports: [FormMascaraDirective, IonInput, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <input [formControl]="documento" [formMascara]="mascara()" />
    <ion-input [formControl]="titular" formMascara="cardHolder" />
    <input class="duracao" [formControl]="duracao" formMascara="horasMinutos" />
  `,
})
class TesteComponent {
  readonly documento = new FormControl('529.982.247/25');
  readonly titular = new FormControl('');
  readonly duracao = new FormControl('01:00');
  /**
   * A signal, so that the pattern can change while the field stands.
   */
  readonly mascara = signal<ChaveMascara>('cpf');
}

it('puts what was typed into another pattern', async () => {
  const { fixture, tela, achar } = mostrarCampos(TesteComponent);
  await fixture.whenStable();
  tela.mascara.set('cnpj');
  const { documento } = tela;
  // The eleven digits 52998224725 stay and are only grouped anew. The change of pattern arrives
  // asynchronously and without a new value, hence the polling.
  await expect.poll(() => documento.value).toBe('52.998.224/725');
  expect(achar<HTMLInputElement>('input').value).toBe(documento.value);
});

it('leaves a word alone until the phone has put it together', async () => {
  const { fixture, tela, achar } = mostrarCampos(TesteComponent);
  await fixture.whenStable();
  const input = await achar<HTMLIonInputElement>('ion-input').getInputElement();
  input.focus();
  // The accent is taken off before the pattern applies; otherwise the é would be lost instead of
  // becoming E.
  await compor('José');
  await compor(' Souza');
  expect([input.value, tela.titular.value]).toEqual(['JOSE SOUZA', 'JOSE SOUZA']);
});

it('takes a new time wherever the one that stands there is tapped', async () => {
  const { fixture, tela, achar } = mostrarCampos(TesteComponent);
  await fixture.whenStable();
  const input = achar<HTMLInputElement>('.duracao');
  // Three places for the caret within the text. Entering selects the whole time, so 0230 replaces
  // it instead of pushing digits out.
  for (const x of [3, 12, 25]) {
    tela.duracao.setValue('01:00');
    await userEvent.click(input, { position: { x, y: 5 } });
    await userEvent.keyboard('0230');
    expect(tela.duracao.value, `${x} pixels from the left`).toBe('02:30');
    // Leaves the field, so that the next click enters it afresh.
    input.blur();
  }
});
