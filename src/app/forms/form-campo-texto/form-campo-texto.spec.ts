/*
 * Binds the field to a FormControl that starts at null and follows text both ways in a real
 * browser: keystrokes reach the control late and trimmed, while a value written to the control
 * shows in the textarea and outlives typing that was still pending.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { digitar, mostrarCampos } from '../../../testing/formulario';
import { FormCampoTextoComponent } from './form-campo-texto.component';

@Component({
  imports: [FormCampoTextoComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-texto [formControl]="texto" />`,
})
class TesteComponent {
  readonly texto = new FormControl<string | null>(null);
}

it('gives a text trimmed, once the typing has paused, and never over what was written since', async () => {
  const { fixture, tela, achar } = mostrarCampos(TesteComponent);
  await fixture.whenStable();
  const area = await achar<HTMLIonTextareaElement>('ion-textarea').getInputElement();
  const valores: unknown[] = [];
  tela.texto.valueChanges.subscribe((valor) => valores.push(valor));
  area.focus();
  digitar(' Olá ');
  await expect.poll(() => valores).toEqual(['Olá']);
  expect(area.value).toBe(' Olá ');

  // Blank text trims to nothing and arrives as null, not as an empty string.
  await userEvent.fill(area, '  ');
  await expect.poll(() => tela.texto.value).toBeNull();

  digitar('rascunho');
  tela.texto.setValue('gravado');
  // Leaves time for a pending 'rascunho' to land, so the checks below would catch it replacing
  // 'gravado'.
  await new Promise((resolve) => setTimeout(resolve, 400));
  expect(tela.texto.value).toBe('gravado');
  expect(area.value).toBe('gravado');
});
