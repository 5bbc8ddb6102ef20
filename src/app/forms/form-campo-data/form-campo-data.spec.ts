/*
 * Tests the date field in a reactive form and its calendar dialog separately. A helper renders the
 * form with a dialog service double, whose queued answers take the place of a user's choice. The
 * first case compares the form value after each kind of answer; the second works the calendar
 * directly and watches what its closing function is called with.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { mostrarCampos } from '../../../testing/formulario';
import { ModaisDeTeste } from '../../../testing/modais';
import { ModaisService } from '../../core/dialogs/modais.service';
import { PORTUGUES } from '../../core/time/portugues';
import { I18N } from '../../core/tokens';
import { FormCampoDataModalComponent } from './form-campo-data-modal.component';
import { FormCampoDataComponent } from './form-campo-data.component';

@Component({
  imports: [FormCampoDataComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-data [formControl]="data" />`,
})
class TesteComponent {
  readonly data = new FormControl<string | null>('2027-01-14');
}

function montar() {
  const modais = new ModaisDeTeste();
  const { fixture, tela, achar } = mostrarCampos(TesteComponent, {
    provide: ModaisService,
    useValue: modais,
  });
  TestBed.inject(I18N).LOCALE = PORTUGUES;
  const texto = async () => {
    await fixture.whenStable();
    // The weekday and the date stand on separate lines, so line breaks and runs of spaces are
    // folded into single spaces.
    return achar('.campo').innerText.split(/\s+/).join(' ');
  };
  return { tela, achar, modais, texto };
}

it('takes a date from the dialog only when one was picked or removed there', async () => {
  const { tela, achar, modais, texto } = montar();
  expect(await texto()).toBe('Quinta 14/01/27');
  // Only "selecionou" may change the value. "navegacao" brings data as well, which must be
  // ignored.
  for (const [resultado, esperado] of [
    [{ role: 'fechar' }, '2027-01-14'],
    [{ role: 'navegacao', data: 'x' }, '2027-01-14'],
    [{ role: 'selecionou', data: '2027-01-15' }, '2027-01-15'],
    [{ role: 'selecionou', data: null }, null],
  ] as const) {
    modais.respostasModal.push(resultado);
    achar('.campo').click();
    // Called for its wait until the field has settled; the text is not needed here.
    await texto();
    // An empty queue proves that the dialog was opened. Without this the first two rounds would
    // pass even if the click did nothing.
    expect(modais.respostasModal).toEqual([]);
    expect(tela.data.value).toBe(esperado);
  }
  expect(tela.data.touched).toBe(true);
  expect(await texto()).toBe('Data');
});

it('closes its calendar with the first day picked', async () => {
  montar();
  const fechar = vi.fn(async () => undefined);
  const fixture = TestBed.createComponent(FormCampoDataModalComponent);
  fixture.componentRef.setInput('valor', '2020-02-10');
  fixture.componentRef.setInput('fechar', fechar);
  await fixture.whenStable();
  const dia = (nome: string) =>
    [...fixture.nativeElement.querySelectorAll('.dia')].find((b) => b.textContent.trim() === nome);
  // Already the value, so clicking it changes nothing and the dialog stays open.
  dia('10').click();
  expect(fechar).not.toHaveBeenCalled();
  dia('29').click();
  expect(fechar).toHaveBeenCalledExactlyOnceWith({ role: 'selecionou', data: '2020-02-29' });
  fixture.nativeElement.querySelector('.limpar').click();
  expect(fechar).toHaveBeenLastCalledWith({ role: 'selecionou', data: null });
});
