/*
 * Checks the radio row against a form that already holds a value before the options arrive. The
 * host starts with null options; the test then sets them, taps the buttons, and finally withdraws
 * the chosen option.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { mostrarCampos } from '../../../testing/formulario';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoRadioComponent } from './form-campo-radio.component';

/**
 * The two values differ only in type, so a loose comparison would mark both.
 */
const NUMERO: Opcao = { valor: 1, label: 'Número' };
const TEXTO: Opcao = { valor: '1', label: 'Texto' };

@Component({
  imports: [FormCampoRadioComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-radio [formControl]="radio" [opcoes]="opcoes()" />`,
})
class TesteComponent {
  readonly opcoes = signal<Opcao[] | null>(null);
  readonly radio = new FormControl<unknown>('1');
}

it('waits for its options, clears by a second tap, drops what is no longer offered', async () => {
  const { fixture, tela, elemento } = mostrarCampos(TesteComponent);
  await fixture.whenStable();
  const marcadas = () =>
    [...elemento.querySelectorAll('[aria-pressed=true]')].map((item) => item.textContent!.trim());
  tela.opcoes.set([NUMERO, TEXTO]);
  await fixture.whenStable();
  expect(marcadas()).toEqual(['Texto']);
  // Finding the option fills in only the field's own label; the form is neither rewritten nor
  // touched.
  expect([tela.radio.value, tela.radio.touched]).toEqual(['1', false]);

  const [numero, texto] = elemento.querySelectorAll<HTMLElement>('button');
  texto.click();
  expect(tela.radio.value).toBeNull();
  numero.click();
  // A tap hands the form the option object itself, not its bare value.
  expect(tela.radio.value).toBe(NUMERO);

  // The reset also clears the touched mark left by the taps, so the true below comes from the
  // dropped choice alone.
  tela.radio.reset(NUMERO);
  tela.opcoes.set([TEXTO]);
  await fixture.whenStable();
  expect([tela.radio.value, tela.radio.touched]).toEqual([null, true]);
});
