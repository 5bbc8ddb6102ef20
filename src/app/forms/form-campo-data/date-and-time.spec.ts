/*
 * Tests the date, time and date-time fields together in one reactive form, along with the calendar
 * dialog on its own. The dialog service is replaced by a single mock whose answers each case
 * queues before it clicks, while times are typed with real key presses. A shared helper configures
 * locale and time zone, renders the form and returns small actions for reading, typing and leaving
 * a field. The cases then compare the value in the form control with the text on the button, since
 * the two can differ.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { ptBR } from 'date-fns/locale/pt-BR';
import { userEvent } from 'vitest/browser';
import { ModaisService } from '../../core/dialogs/modais.service';
import { I18n } from '../../core/time/i18n';
import { I18N } from '../../core/tokens';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoDataHoraComponent } from '../form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoHorarioComponent } from '../form-campo-horario/form-campo-horario.component';
import { FormCampoDataModalComponent } from './form-campo-data-modal.component';
import { FormCampoDataComponent } from './form-campo-data.component';

/**
 * An option whose label says more than its time, which tells apart a form value that is the option
 * from one that is only the text.
 */
const DEZ: Opcao = { valor: '10:00', label: '10:00 com Ana' };

@Component({
  selector: 'app-teste',
  imports: [
    FormCampoDataComponent,
    FormCampoDataHoraComponent,
    FormCampoHorarioComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-campo-data [formControl]="data" />
    <form-campo-horario [formControl]="horario" [opcoes]="opcoes()" />
    <form-campo-data-hora [formControl]="dataHora" />
  `,
})
class TesteComponent {
  readonly data = new FormControl<string | null>('2027-01-14');
  /**
   * Not typed as a string, because the value becomes a whole option when the time is one of the
   * list.
   */
  readonly horario = new FormControl<unknown>('08:30');
  readonly dataHora = new FormControl<unknown>(null);
  readonly opcoes = signal<Opcao[]>([DEZ]);
}

describe('Date and time fields', () => {
  const abrirModal = vi.fn();

  const montar = async () => {
    TestBed.configureTestingModule({
      providers: [
        { provide: I18N, useExisting: I18n },
        { provide: ModaisService, useValue: { abrirModal } },
      ],
    });
    // The token resolves to this same instance, so the locale and zone set here reach the fields.
    // They are set before the form is first rendered.
    const i18n = TestBed.inject(I18n);
    i18n.LOCALE = ptBR;
    i18n.TIMEZONE = 'America/Manaus';
    const fixture = TestBed.createComponent(TesteComponent);
    await fixture.whenStable();
    const elemento: HTMLElement = fixture.nativeElement;
    // Takes the first match in the document. The single date and time fields come before the
    // combined one in the template, so "form-campo-data" means the single one; moving them would
    // change what is clicked.
    const botao = (campo: string) => elemento.querySelector<HTMLElement>(`${campo} .campo`)!;
    const texto = async (campo: string) => {
      await fixture.whenStable();
      return botao(campo).innerText.split(/\s+/).join(' ');
    };
    const digitar = async (campo: string, teclas: string) => {
      botao(campo).click();
      await userEvent.keyboard(teclas);
    };
    const sair = async () => {
      (document.activeElement as HTMLElement).blur();
      await fixture.whenStable();
    };
    return { tela: fixture.componentInstance, elemento, botao, texto, digitar, sair };
  };

  // The mock is shared, so calls and queued answers must not reach the next case.
  afterEach(() => abrirModal.mockReset());

  it('takes a date from the dialog only when one was picked or removed there', async () => {
    const { tela, botao, texto } = await montar();
    expect(await texto('form-campo-data')).toBe('Quinta 14/01/27');
    // The role decides, not the data: "navegacao" carries an "x" that must not become the value,
    // while "selecionou" with null is a removal.
    for (const [resultado, esperado] of [
      [{ role: 'fechar' }, '2027-01-14'],
      [{ role: 'navegacao', data: 'x' }, '2027-01-14'],
      [{ role: 'selecionou', data: '2027-01-15' }, '2027-01-15'],
      [{ role: 'selecionou', data: null }, null],
    ] as const) {
      const chamadas = abrirModal.mock.calls.length;
      abrirModal.mockResolvedValueOnce(resultado);
      botao('form-campo-data').click();
      // In the first two rounds the value stays as it was, so checking it alone would pass even
      // before the dialog was asked for.
      await expect.poll(() => abrirModal.mock.calls.length).toBe(chamadas + 1);
      await expect.poll(() => tela.data.value).toBe(esperado);
      // Lets the handling of this answer run to its end before the next click.
      await new Promise((resolve) => setTimeout(resolve));
    }
    expect(tela.data.touched).toBe(true);
    expect(await texto('form-campo-data')).toBe('Data');
  });

  it('closes its calendar with the first day picked', async () => {
    // Needed for its providers and locale; the form that it renders is not used here.
    await montar();
    const fechar = vi.fn(async () => undefined);
    const fixture = TestBed.createComponent(FormCampoDataModalComponent);
    fixture.componentRef.setInput('valor', '2020-02-10');
    fixture.componentRef.setInput('fechar', fechar);
    await fixture.whenStable();
    const dia = (nome: string) =>
      [...fixture.nativeElement.querySelectorAll('.dia')].find(
        (b) => b.textContent.trim() === nome,
      );
    // The 10th is already the value, so clicking it is no change and closes nothing. 2020 is a
    // leap year, so the 29th exists.
    dia('10').click();
    expect(fechar).not.toHaveBeenCalled();
    dia('29').click();
    expect(fechar).toHaveBeenCalledExactlyOnceWith({ role: 'selecionou', data: '2020-02-29' });
    // The spy does not really close anything, so the same dialog can still be used to remove the
    // date.
    fixture.nativeElement.querySelector('.limpar').click();
    expect(fechar).toHaveBeenLastCalledWith({ role: 'selecionou', data: null });
  });

  // Each row gives the keys, the value in the form, the text on the button after leaving, and the
  // warning if there is one. "1000" matches an entry of the list and yields the whole option.
  // "2500" runs past midnight to 01:00, and "1075" is 75 minutes after ten, 11:15; such readings
  // are only suggested, and 08:30 stays.
  it.each<[string, unknown, string, string?]>([
    ['0930', '09:30', '09:30'],
    ['1000', DEZ, '10:00'],
    ['2500', '08:30', '08:30', 'interpretado como 01:00!'],
    ['1075', '08:30', '08:30', 'interpretado como 11:15!'],
    ['093', '08:30', '08:30', 'Horário incompleto, ex: 00:00!'],
    ['{Backspace}', null, 'Horário'],
  ])('a time typed as %s', async (teclas, valor, mostrado, aviso) => {
    const { tela, elemento, texto, digitar, sair } = await montar();
    await digitar('form-campo-horario', teclas);
    // Checked before the field is left: a complete time reaches the form with its last key.
    expect(tela.horario.value).toEqual(valor);
    await sair();
    expect(await texto('form-campo-horario')).toBe(mostrado);
    const avisos = elemento.querySelector('form-campo-horario [role=status]')?.textContent;
    // With no warning expected both sides are undefined, so the status element must be absent, not
    // just empty.
    expect(avisos).toEqual(aviso && expect.stringContaining(aviso));
  });

  it('forgets what was wrong with the typed time once one is taken from the list', async () => {
    const { tela, elemento, digitar, sair } = await montar();
    const aviso = () => elemento.querySelector('form-campo-horario [role=status]');
    await digitar('form-campo-horario', '09');
    await sair();
    await expect.poll(aviso).not.toBeNull();
    // The time list answers with "selecionar", whereas the calendar uses "selecionou".
    abrirModal.mockResolvedValueOnce({ role: 'selecionar', data: DEZ });
    elemento.querySelector<HTMLElement>('form-campo-horario .opcoes')!.click();
    await expect.poll(aviso).toBeNull();
    expect(tela.horario.value).toEqual(DEZ);
  });

  it('joins date and time by the clock of the establishment', async () => {
    const { tela, texto, digitar, sair, botao } = await montar();
    const valores: unknown[] = [];
    tela.dataHora.valueChanges.subscribe((valor) => valores.push(valor));
    // The longer selectors are needed because the form also holds a date field and a time field of
    // their own.
    const data = 'form-campo-data-hora form-campo-data';
    const hora = 'form-campo-data-hora form-campo-horario';
    abrirModal.mockResolvedValueOnce({ role: 'selecionou', data: '2027-01-14' });
    botao(data).click();
    await expect.poll(() => valores).toEqual([null]);
    expect(tela.dataHora.touched).toBe(true);
    expect(tela.dataHora.invalid).toBe(true);
    await digitar(hora, '2230');
    expect(tela.dataHora.valid).toBe(true);
    // 22:30 in Manaus, four hours behind UTC, is 02:30 UTC on the next day.
    expect(valores).toEqual([null, new Date('2027-01-15T02:30:00Z')]);
    await sair();

    tela.dataHora.setValue(new Date('2027-03-01T03:15:00Z'), { emitEvent: false });
    expect(await texto(data)).toBe('Domingo 28/02/27');
    expect(await texto(hora)).toBe('23:15');
    tela.dataHora.reset();
    expect(await texto(data)).toBe('Data');
    expect(await texto(hora)).toBe('Horário');
    // The date alone, the joined moment and the reset have each emitted once; the write in between
    // was silent.
    expect(valores).toHaveLength(3);
  });
});
