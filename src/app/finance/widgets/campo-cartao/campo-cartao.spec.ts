/*
 * Types a card into the real component through a host form, then checks what reaches the outer
 * control and what stays inside. It ends by disabling the outer control to see that the inner
 * inputs follow.
 */
import { ChangeDetectionStrategy, Component, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { montarNucleo } from '../../../../testing/nucleo';
import { CampoCartaoComponent } from './campo-cartao.component';

@Component({
  imports: [CampoCartaoComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<app-campo-cartao [formControl]="controle" />`,
})
class TelaComponent {
  /**
   * Starts with text, so that the null reported for a complete card can be told from no report at
   * all.
   */
  readonly controle = new FormControl<string | null>('antes');
  readonly campo = viewChild.required(CampoCartaoComponent);
}

it('tells the form that the card is complete, and none of its data', async () => {
  montarNucleo();
  const tela = TestBed.createComponent(TelaComponent);
  await tela.whenStable();
  const { controle } = tela.componentInstance;
  const entradas = [...tela.nativeElement.querySelectorAll('input')] as HTMLInputElement[];
  const textos = ['5555555555554444', '1239', '123', 'ana lima'];
  // Checked before each field is typed: with up to three fields filled, the outer control must
  // still be unchanged and untouched.
  for (const [i, texto] of textos.entries()) {
    expect([controle.value, controle.touched]).toEqual(['antes', false]);
    await userEvent.type(entradas[i], texto);
  }
  await vi.waitFor(() => expect([controle.value, controle.touched]).toEqual([null, true]));
  // The masks have added the spaces and the slash, and the holder's name is in capitals.
  expect(tela.componentInstance.campo().cartao).toEqual({
    CardNumber: '5555 5555 5555 4444',
    ExpirationDate: '12/39',
    SecurityCode: '123',
    Holder: 'ANA LIMA',
  });
  expect(tela.nativeElement.querySelector('.mastercard')).not.toBeNull();

  controle.disable();
  expect(entradas.map(({ disabled }) => disabled)).toEqual([true, true, true, true]);
});
