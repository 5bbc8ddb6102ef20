/*
 * Checks the segment bar's timing on a fake clock: when it picks the first option, when it tells
 * the form, and what happens if the form writes in between. The setup function builds the host and
 * lets the opening pauses run out; the tests then move the clock by hand and send the bar's change
 * events themselves.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { mostrarCampos } from '../../../testing/formulario';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoSegmentosComponent } from './form-campo-segmentos.component';

const NUMERO: Opcao = { valor: 1, label: 'Número' };
const TEXTO: Opcao = { valor: '1', label: 'Texto' };
const OUTRA: Opcao = { valor: 'outra', label: 'Outra' };

@Component({
  imports: [FormCampoSegmentosComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-segmentos
    [formControl]="segmento"
    [opcoes]="opcoes()"
    [marcarPrimeiro]="marcarPrimeiro()"
  />`,
})
class TesteComponent {
  readonly opcoes = signal<Opcao[] | null>(null);
  readonly marcarPrimeiro = signal(true);
  readonly segmento = new FormControl<unknown>(null);
}

/** With its first pauses over. */
async function montar(preparar: (tela: TesteComponent) => void = () => undefined) {
  // The fake clock has to be in place before the component exists, or its pauses would run on real
  // time.
  vi.useFakeTimers();
  const { fixture, tela, elemento } = mostrarCampos(TesteComponent);
  preparar(tela);
  fixture.autoDetectChanges();
  // Long enough for the 200 ms wait for options and the 50 ms pause after a choice.
  await vi.advanceTimersByTimeAsync(300);
  return { fixture, tela, elemento };
}

// Runs after a failed test too, so a fake clock does not leak into the next one.
afterEach(() => vi.useRealTimers());

it('tells 1 from "1" and always holds a choice unless told otherwise', async () => {
  const { tela, elemento } = await montar(({ segmento }) => segmento.setValue('1'));
  const segmentos = elemento.querySelector('ion-segment')!;
  tela.opcoes.set([NUMERO, TEXTO]);
  await vi.advanceTimersByTimeAsync(300);
  // Keys are JSON text: the string has the key "1" with its quotes, the number the key 1 without.
  expect(segmentos.value).toBe('"1"');
  expect([tela.segmento.value, tela.segmento.touched]).toEqual(['1', false]);

  tela.opcoes.set([OUTRA, NUMERO]);
  // The first option is picked after 200 ms and reported 50 ms later, so at 249 ms the form still
  // holds the old value.
  await vi.advanceTimersByTimeAsync(249);
  expect(tela.segmento.value).toBe('1');
  await vi.advanceTimersByTimeAsync(20);
  expect([tela.segmento.value, tela.segmento.touched]).toEqual([OUTRA, true]);

  segmentos.dispatchEvent(new CustomEvent('ionChange', { detail: { value: '1' } }));
  await vi.advanceTimersByTimeAsync(50);
  expect(tela.segmento.value).toBe(NUMERO);

  // A screen that is drawn anew at that moment writes what it still knows.
  segmentos.dispatchEvent(new CustomEvent('ionChange', { detail: { value: '"outra"' } }));
  // The form repeats the key it was last told, so the pending choice survives the write and is
  // reported when its pause ends.
  tela.segmento.setValue(NUMERO);
  await vi.advanceTimersByTimeAsync(50);
  expect(tela.segmento.value).toBe(OUTRA);

  // Null does differ from the last reported key and clears the choice; with marcarPrimeiro off,
  // the new options put nothing in its place.
  tela.marcarPrimeiro.set(false);
  tela.segmento.setValue(null);
  tela.opcoes.set([OUTRA]);
  await vi.advanceTimersByTimeAsync(300);
  expect(tela.segmento.value).toBeNull();
});

it('leaves nothing of itself in a field that outlives it', async () => {
  const { fixture, tela } = await montar();
  tela.opcoes.set([NUMERO, TEXTO]);
  await vi.advanceTimersByTimeAsync(300);
  fixture.destroy();
  // A control normally inherits this method from its prototype. An own property would be a
  // leftover override of the destroyed field.
  expect(Object.hasOwn(tela.segmento, 'markAsTouched')).toBe(false);
});
