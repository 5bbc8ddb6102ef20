/*
 * Checks the select in both directions: chosen keys must reach the form as numbers, and written
 * values must show as text keys. The options come as a record, in a field that is not mandatory.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { mostrarCampos } from '../../../testing/formulario';
import { FormCampoSelecaoComponent } from './form-campo-selecao.component';

@Component({
  imports: [FormCampoSelecaoComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-selecao [formControl]="selecao" [opcoes]="numeros" />`,
})
class TesteComponent {
  protected readonly numeros = { 2: 'Dois', 1: 'Um' };
  readonly selecao = new FormControl<unknown>(null);
}

it('selects among whole numbers', async () => {
  const { fixture, tela, achar } = mostrarCampos(TesteComponent);
  await fixture.whenStable();
  const select = achar<HTMLIonSelectElement>('ion-select');
  // The change event is sent by hand, so no popover has to open; the field reads nothing but the
  // value in its detail.
  const escolher = (value: string) =>
    select.dispatchEvent(new CustomEvent('ionChange', { detail: { value } }));
  // The leading blank is the clearing option; trim also removes its non-breaking space.
  expect(
    [...select.querySelectorAll('ion-select-option')].map((opcao) => opcao.textContent!.trim()),
  ).toEqual(['', 'Um', 'Dois']);
  escolher('2');
  expect(tela.selecao.value).toBe(2);
  escolher('');
  expect(tela.selecao.value).toBeNull();

  // Number text and numbers are understood, but a whole option object shows as no choice.
  for (const [escrito, chave] of [
    ['2', '2'],
    [{ valor: 1, label: 'Um' }, null],
    [1, '1'],
  ]) {
    tela.selecao.setValue(escrito);
    await fixture.whenStable();
    expect(select.value).toBe(chave);
  }
});
