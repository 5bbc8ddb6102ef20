/*
 * Types, corrects and fills in a six-digit code in a real browser, comparing the boxes with what
 * the control reports. An incomplete code counts as null, so valueChanges stays silent between the
 * first digit and the sixth.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { mostrarCampos } from '../../../testing/formulario';
import { FormCampoCodigoComponent } from './form-campo-codigo.component';

@Component({
  imports: [FormCampoCodigoComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-codigo [formControl]="codigo" />`,
})
class TesteComponent {
  readonly codigo = new FormControl<string | null>(null);
}

it('takes a code typed, corrected or filled in as a whole', async () => {
  const { fixture, tela, elemento } = mostrarCampos(TesteComponent);
  await fixture.whenStable();
  const valores: unknown[] = [];
  tela.codigo.valueChanges.subscribe((valor) => valores.push(valor));
  const caixas = [...elemento.querySelectorAll('input')];
  const texto = () => caixas.map(({ value }) => value || '_').join('');
  await userEvent.click(caixas[0]);
  // The x is dropped and the focus stays in the third box, where the 3 then lands.
  await userEvent.keyboard('12x3456');
  expect(valores).toEqual(['123456']);

  // The first Backspace empties the last box; the second, from that empty box, clears the 5 and
  // moves back, so the 7 takes its place.
  await userEvent.keyboard('{Backspace}{Backspace}7');
  await fixture.whenStable();
  expect(texto()).toBe('12347_');
  expect(valores).toEqual(['123456', null]);

  caixas[0].focus();
  await userEvent.fill(caixas[0], '654 321');
  await fixture.whenStable();
  expect(texto()).toBe('654321');
  expect(tela.codigo.value).toBe('654321');

  tela.codigo.setValue(null);
  await fixture.whenStable();
  expect(texto()).toBe('______');
});
