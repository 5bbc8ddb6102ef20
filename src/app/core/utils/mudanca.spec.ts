/*
 * Drives form controls under fake timers, since `mudanca` waits 50 ms after the last change before
 * it delivers. Tests step the clock by that pause and compare the list of values received.
 */
import { FormControl, FormGroup } from '@angular/forms';
import { mudanca } from './mudanca';

describe('mudanca', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  const opcao = (valor: string) => ({ valor, label: `Opção ${valor}` });

  it('delivers changes only, one for each burst', () => {
    const controle = new FormControl('inicial');
    const recebidos: unknown[] = [];
    mudanca(controle).subscribe((v) => recebidos.push(v));
    // Set before the initial value's zero timer fires, so it restarts the wait and becomes the
    // starting value, which is skipped.
    controle.setValue('junto com o inicial');
    vi.advanceTimersByTime(50);
    controle.setValue('a');
    controle.setValue('b');
    vi.advanceTimersByTime(49);
    expect(recebidos).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(recebidos).toEqual(['b']);
  });

  it('takes the same choices in another order, or as plain values, for no change', () => {
    const controle = new FormControl<unknown>([opcao('a'), opcao('b')]);
    const recebidos: unknown[] = [];
    mudanca(controle, true, true).subscribe((v) => recebidos.push(v));
    // Lets the starting value through first; otherwise the first change below would take its
    // place.
    vi.advanceTimersByTime(50);
    for (const valor of [[opcao('b'), opcao('a')], ['a', opcao('b')], [opcao('a')], 'a', []]) {
      controle.setValue(valor);
      vi.advanceTimersByTime(50);
    }
    // The first two changes still mean a and b. `[opcao('a')]` is new, the bare `'a'` after it is
    // the same choice, and the empty list converts to null.
    expect(recebidos).toEqual([['a', 'b'], ['a'], null]);
  });

  it('sees a new order when values are compared as they are', () => {
    const controle = new FormControl(['a', 'b']);
    const recebidos: unknown[] = [];
    mudanca(controle, false, false, false).subscribe((v) => recebidos.push(v));
    vi.advanceTimersByTime(50);
    controle.setValue(['b', 'a']);
    vi.advanceTimersByTime(50);
    expect(recebidos).toEqual([['b', 'a']]);
  });

  it('includes the disabled fields of a group', () => {
    const grupo = new FormGroup({ a: new FormControl(1), b: new FormControl(2) });
    // A group's `value` leaves out disabled controls, so `b` shows that the raw value is read.
    grupo.controls.b.disable();
    const recebidos: unknown[] = [];
    mudanca(grupo, true).subscribe((v) => recebidos.push(v));
    vi.advanceTimersByTime(50);
    expect(recebidos).toEqual([{ a: 1, b: 2 }]);
  });

  it('warns and delivers null without a control', () => {
    const aviso = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    const recebido = vi.fn();
    mudanca(null).subscribe(recebido);
    // No clock step is needed here: without a control the null comes synchronously.
    expect(recebido).toHaveBeenCalledExactlyOnceWith(null);
    expect(aviso).toHaveBeenCalledWith('AbstractControl inválido!');
    aviso.mockRestore();
  });
});
