/*
 * Drives the quantity field in a browser through a small host form with limits 1 and 10. One test
 * takes a single field through written values, the step buttons, typing and leaving, so each step
 * starts from the state the last one left. The form control shows what the form holds, while the
 * host's list collects what the field emits.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { digitar, mostrarCampos } from '../../../testing/formulario';
import { FormCampoQuantidadeComponent } from './form-campo-quantidade.component';

@Component({
  imports: [FormCampoQuantidadeComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-quantidade
    [formControl]="quantidade"
    [valorMinimo]="1"
    [valorMaximo]="10"
    (mudanca)="quantidades.push($event)"
  />`,
})
class TesteComponent {
  readonly quantidade = new FormControl<number | null>(1);
  readonly quantidades: number[] = [];
}

it('keeps a quantity within its limits', async () => {
  const { fixture, tela, achar } = mostrarCampos(TesteComponent);
  await fixture.whenStable();
  const input = achar<HTMLInputElement>('form-campo-quantidade input');
  const desabilitados = () =>
    ['.menos', '.mais'].map((botao) => achar<HTMLIonButtonElement>(botao).disabled);
  expect(desabilitados()).toEqual([true, false]);

  // A written value is rounded for display only: 3.6 shows as 4 and the control keeps 3.6.
  tela.quantidade.setValue(3.6);
  await fixture.whenStable();
  expect(input.value).toBe('4');
  expect(tela.quantidade.value).toBe(3.6);

  // A step down lands on a whole number, 3 and not 2.6.
  achar('.menos').click();
  expect(tela.quantidade.value).toBe(3);

  await userEvent.click(input);
  expect(input.value).toBe('');
  digitar('25');
  await expect.poll(() => input.value).toBe('10');
  expect(tela.quantidade.value).toBe(10);
  expect(desabilitados()).toEqual([false, true]);

  // Entering empties the box, so leaving without typing has to bring the 10 back.
  input.blur();
  input.focus();
  input.blur();
  await fixture.whenStable();
  expect(input.value).toBe('10');

  // A digit typed and deleted again leaves the box empty, and on leaving it falls back to the
  // minimum.
  input.focus();
  await fixture.whenStable();
  digitar('5');
  document.execCommand('delete');
  input.blur();
  await fixture.whenStable();
  expect(input.value).toBe('1');
  // Neither the written 3.6 nor the visit without typing emitted anything.
  expect(tela.quantidades).toEqual([3, 10, 1]);
});
