/*
 * Runs the buttons against a real FormArray of four letters, so that the joined values show the
 * order after each step. The steps build on each other: each expected order is the start of the
 * next move. Fake timers pass the pause after which the component counts its rows again.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormArray, FormControl } from '@angular/forms';
import { mostrarCampos } from '../../../testing/formulario';
import { FormBotoesOrdemCamposComponent } from './form-botoes-ordem-campos.component';

@Component({
  imports: [FormBotoesOrdemCamposComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (linha of linhas.controls; track linha) {
      <form-botoes-ordem-campos [formArray]="linhas" [index]="$index" />
    }
  `,
})
class TesteComponent {
  /**
   * Tracked by control, a row keeps its component when it moves, and only its index changes.
   */
  readonly linhas = new FormArray(['a', 'b', 'c', 'd'].map((letra) => new FormControl(letra)));
}

it('moves a row by one or to a typed place, and knows the ends of the list', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { fixture, tela, elemento } = mostrarCampos(TesteComponent);
  fixture.autoDetectChanges();
  await vi.advanceTimersByTimeAsync(300);
  const barra = (linha: number) =>
    elemento.querySelectorAll<HTMLElement>('form-botoes-ordem-campos')[linha];
  const botoes = (linha: number) =>
    [...barra(linha).querySelectorAll('ion-button')].map(({ title }) => title);
  const clicar = async (linha: number, nome: string) => {
    barra(linha).querySelector<HTMLElement>(`[title="${nome}"]`)!.click();
    // Longer than the pause of 200 ms, so that the arrows fit the new list before the next step.
    await vi.advanceTimersByTimeAsync(250);
  };
  const levar = async (linha: number, posicao: string) => {
    const campo = barra(linha).querySelector('input')!;
    campo.dispatchEvent(new Event('focus'));
    expect(campo.value).toBe('');
    campo.value = posicao;
    campo.dispatchEvent(new Event('blur'));
    await vi.advanceTimersByTimeAsync(250);
    return tela.linhas.value.join('');
  };
  expect(botoes(0)).toEqual(['Mover para baixo', 'Remover']);
  expect(botoes(3)).toEqual(['Mover para cima', 'Remover']);

  // 2.7 is cut to place 2, an empty field moves nothing, and -4 and 99 end at the first and the
  // last place.
  expect(await levar(3, '2.7')).toBe('adbc');
  expect(await levar(1, '')).toBe('adbc');
  expect(await levar(2, '-4')).toBe('badc');
  expect(await levar(0, '99')).toBe('adcb');
  // What was typed is gone: each field shows its row's own place again.
  expect([...elemento.querySelectorAll('input')].map(({ value }) => value)).toEqual([
    '1',
    '2',
    '3',
    '4',
  ]);

  // "adcb" becomes "dacb", then "c" goes up from index 2 and gives "dcab".
  await clicar(0, 'Mover para baixo');
  await clicar(2, 'Mover para cima');
  // Ready for the next press, though the row has moved.
  expect(barra(1).contains(document.activeElement)).toBe(true);
  expect(tela.linhas.value.join('')).toBe('dcab');
  for (let i = 0; i < 3; i++) await clicar(0, 'Remover');
  expect(botoes(0)).toEqual(['Remover']);
});
