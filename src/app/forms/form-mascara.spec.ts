import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import type { ChaveMascara } from '../core/format/masks';
import { mostrarCampos } from '../../testing/formulario';
import { FormMascaraDirective } from './form-mascara.directive';

@Component({
  imports: [FormMascaraDirective, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<input [formControl]="documento" [formMascara]="mascara()" />`,
})
class TesteComponent {
  readonly documento = new FormControl('529.982.247/25');
  readonly mascara = signal<ChaveMascara>('cpf');
}

it('puts what was typed into another pattern', async () => {
  const { fixture, tela, achar } = mostrarCampos(TesteComponent);
  await fixture.whenStable();
  tela.mascara.set('cnpj');
  const { documento } = tela;
  await expect.poll(() => documento.value).toBe('52.998.224/725');
  expect(achar<HTMLInputElement>('input').value).toBe(documento.value);
});
