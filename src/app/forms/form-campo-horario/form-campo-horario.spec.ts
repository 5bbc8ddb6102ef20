import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { mostrarCampos } from '../../../testing/formulario';
import { ModaisDeTeste } from '../../../testing/modais';
import { ModaisService } from '../../core/dialogs/modais.service';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoHorarioComponent } from './form-campo-horario.component';

/**
 * The label says more than the time, so an option taken as the value can be told from a mere text.
 */
const DEZ: Opcao = { valor: '10:00', label: '10:00 com Ana' };

@Component({
  imports: [FormCampoHorarioComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-horario [formControl]="horario" [opcoes]="opcoes" />`,
})
class TesteComponent {
  readonly horario = new FormControl<unknown>('08:30');
  protected readonly opcoes = [DEZ];
}

async function montar() {
  const modais = new ModaisDeTeste();
  const { fixture, tela, achar } = mostrarCampos(TesteComponent, {
    provide: ModaisService,
    useValue: modais,
  });
  await fixture.whenStable();
  // The click selects the old time, so the keys replace it and a single Backspace empties it.
  const digitar = async (teclas: string) => {
    achar('.campo').click();
    await userEvent.keyboard(teclas);
  };
  const sair = async () => {
    (document.activeElement as HTMLElement).blur();
    await fixture.whenStable();
  };
  const aviso = () => achar('[role=status]')?.textContent;
  return { tela, achar, modais, digitar, sair, aviso };
}

// Each row holds the keys, the expected value, the text shown after leaving and part of the
// warning, if one is due. 25:00 is read as 01:00 and 10:75 as 11:15, an hour and a quarter after
// ten; both are explained but not taken, so 08:30 stays.
it.each<[string, unknown, string, string?]>([
  ['0930', '09:30', '09:30'],
  ['1000', DEZ, '10:00'],
  ['2500', '08:30', '08:30', 'interpretado como 01:00!'],
  ['1075', '08:30', '08:30', 'interpretado como 11:15!'],
  ['093', '08:30', '08:30', 'Horário incompleto, ex: 00:00!'],
  ['{Backspace}', null, 'Horário'],
])('a time typed as %s', async (teclas, valor, mostrado, esperado) => {
  const { tela, achar, digitar, sair, aviso } = await montar();
  await digitar(teclas);
  expect(tela.horario.value).toEqual(valor);
  await sair();
  expect(achar('.campo').innerText).toBe(mostrado);
  // Without an expected warning this compares with undefined, so no status element may be there.
  expect(aviso()).toEqual(esperado && expect.stringContaining(esperado));
});

it('forgets what was wrong with the typed time once one is taken from the list', async () => {
  const { tela, achar, modais, digitar, sair, aviso } = await montar();
  await digitar('09');
  await sair();
  expect(aviso()).toContain('Horário incompleto');
  // The answer has to be queued before the click that opens the list.
  modais.respostasModal.push({ role: 'selecionar', data: DEZ });
  achar('.opcoes').click();
  // The dialog answers asynchronously, so the warning goes a moment after the click.
  await expect.poll(aviso).toBeUndefined();
  expect(tela.horario.value).toEqual(DEZ);
});
