/*
 * Runs the date and time field inside a reactive form in a browser, with dates answered by a
 * dialog double and times typed on the keyboard. One case passes through half a value, a whole
 * one, an incomplete time, a value written by the form and a reset. The steps build on each other,
 * and the values emitted along the way are collected and counted at the end.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { mostrarCampos } from '../../../testing/formulario';
import { ModaisDeTeste } from '../../../testing/modais';
import { ModaisService } from '../../core/dialogs/modais.service';
import { PORTUGUES } from '../../core/time/portugues';
import { I18N } from '../../core/tokens';
import { FormCampoDataHoraComponent } from './form-campo-data-hora.component';

@Component({
  imports: [FormCampoDataHoraComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-data-hora [formControl]="dataHora" />`,
})
class TesteComponent {
  readonly dataHora = new FormControl<unknown>(null);
}

it('joins date and time by the clock of the establishment', async () => {
  const modais = new ModaisDeTeste();
  const { fixture, tela, achar } = mostrarCampos(TesteComponent, {
    provide: ModaisService,
    useValue: modais,
  });
  // Manaus is four hours behind UTC, so 22:30 on the 14th is 02:30 UTC on the 15th.
  Object.assign(TestBed.inject(I18N), { LOCALE: PORTUGUES, TIMEZONE: 'America/Manaus' });
  await fixture.whenStable();
  const data = () => achar('form-campo-data .campo');
  const hora = () => achar('form-campo-horario .campo');
  const textos = async () => {
    await fixture.whenStable();
    return [data(), hora()].map((campo) => campo.innerText.split(/\s+/).join(' '));
  };

  const valores: unknown[] = [];
  tela.dataHora.valueChanges.subscribe((valor) => valores.push(valor));
  modais.respostasModal.push({ role: 'selecionou', data: '2027-01-14' });
  data().click();
  await expect.poll(() => valores).toEqual([null]);
  expect(tela.dataHora.touched).toBe(true);
  // Null alone would look like an empty field; the missing time has to make the control invalid.
  expect(tela.dataHora.invalid).toBe(true);
  hora().click();
  await userEvent.keyboard('2230');
  expect(tela.dataHora.valid).toBe(true);
  expect(valores).toEqual([null, new Date('2027-01-15T02:30:00Z')]);
  (document.activeElement as HTMLElement).blur();
  await fixture.whenStable();
  hora().click();
  await userEvent.keyboard('99');
  (document.activeElement as HTMLElement).blur();
  await expect.poll(() => achar('form-campo-horario').innerText).toContain('incompleto');

  // What was wrong with the time before says nothing about another one.
  tela.dataHora.setValue(new Date('2027-03-01T03:15:00Z'), { emitEvent: false });
  // 03:15 UTC on 1 March is still 23:15 on 28 February in Manaus, so both the day and the hour
  // must be converted.
  expect(await textos()).toEqual(['Domingo 28/02/27', '23:15']);
  expect(achar('form-campo-horario').innerText.trim()).toBe('23:15');
  tela.dataHora.reset();
  expect(await textos()).toEqual(['Data', 'Horário']);
  // The third value is the null of the reset. Neither the incomplete "99" nor the silent write has
  // emitted anything.
  expect(valores).toHaveLength(3);
});
