/*
 * Drives the date field in a browser through a form control, typing and moving the focus as a user
 * would. One test has the form hold a record, the other a text. Within each test the steps build
 * on one another, since each starts from the date the step before has left.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { userEvent } from 'vitest/browser';
import { FormCampoDiaMesAnoComponent } from './form-campo-dia-mes-ano.component';

@Component({
  selector: 'app-teste',
  imports: [FormCampoDiaMesAnoComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<form-campo-dia-mes-ano [formControl]="data" [formatoString]="comoTexto()" />`,
})
class TesteComponent {
  readonly data = new FormControl<unknown>(null);
  readonly comoTexto = signal(false);
}

describe('form-campo-dia-mes-ano', () => {
  // The option is set before the first rendering, and the inputs come back in the order day,
  // month, year.
  const montar = async (comoTexto = false) => {
    const tela = TestBed.createComponent(TesteComponent);
    tela.componentInstance.comoTexto.set(comoTexto);
    await tela.whenStable();
    const inputs = [...(tela.nativeElement as HTMLElement).querySelectorAll('input')];
    return { tela, data: tela.componentInstance.data, inputs };
  };

  it('takes a birthday when a field is left, with or without a year', async () => {
    const { tela, data, inputs } = await montar();
    const mostrado = () => inputs.map(({ value }) => value);
    await userEvent.type(inputs[0], '4');
    // A day alone is no date, so the value is still null.
    expect(data.value).toBeNull();
    await userEvent.type(inputs[1], '5');
    // Tab leaves the month, which sets the value, and puts the focus on the year, where the next
    // keys go.
    await userEvent.tab();
    expect(data.value).toEqual({ dia: '04', mes: '05', ano: null });
    expect(data.touched).toBe(true);

    await userEvent.keyboard('1990');
    await userEvent.tab();
    expect(data.value).toEqual({ dia: '04', mes: '05', ano: '1990' });

    // The first key replaces what stood there, also what was brought back to the last day of the month just now.
    const entrar = async (campo: HTMLElement) => {
      await userEvent.click(campo);
      // The field selects its text in a timeout started by the focus. This later one lets that run
      // first, so the next key replaces the text.
      await new Promise((resolve) => setTimeout(resolve));
    };
    await entrar(inputs[0]);
    await userEvent.keyboard('31');
    await entrar(inputs[1]);
    await userEvent.keyboard('02');
    await entrar(inputs[0]);
    // Leaving the month has turned 31 February 1990 into the 28th.
    expect(mostrado()).toEqual(['28', '02', '1990']);
    await userEvent.keyboard('5');
    await entrar(inputs[1]);
    expect(data.value).toEqual({ dia: '05', mes: '02', ano: '1990' });
    // No month 00 exists, so the complete but unreadable date is emptied.
    await userEvent.keyboard('00');
    await userEvent.tab();
    await tela.whenStable();
    expect(mostrado()).toEqual(['', '', '']);
    expect(data.value).toBeNull();
  });

  it('speaks text with the form when asked to, and then needs the year', async () => {
    const { tela, data, inputs } = await montar(true);
    data.setValue('1990-05-04');
    await tela.whenStable();
    expect(inputs.map(({ value }) => value)).toEqual(['04', '05', '1990']);
    // Entering and leaving without typing must not touch the control.
    inputs[0].focus();
    inputs[0].blur();
    expect(data.touched).toBe(false);

    await userEvent.fill(inputs[0], '31');
    inputs[0].blur();
    expect(data.value).toBe('1990-05-31');
    // As text the date needs its year, so the value becomes null. Day 31 and month 05 stay in
    // place, and 2999 alone then completes the date again.
    await userEvent.fill(inputs[2], '');
    inputs[2].blur();
    expect(data.value).toBeNull();

    // Nobody is born ahead of today.
    const aviso = () => tela.nativeElement.querySelector('[role=status]')?.textContent;
    await userEvent.fill(inputs[2], '2999');
    inputs[2].blur();
    await vi.waitFor(() => expect(aviso()).toBe('Esta data ainda não chegou!'));

    // A date that is pasted as a whole.
    await userEvent.fill(inputs[0], ' 7/11/1985 ');
    inputs[0].blur();
    expect(data.value).toBe('1985-11-07');
  });
});
