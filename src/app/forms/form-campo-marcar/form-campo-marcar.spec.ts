/*
 * Drives the two pickers through one host component with real reactive form controls, but with
 * fake timers and a mocked dialog service. A test first shapes the host's signals by way of
 * `montar`, then clicks chips or changes the signals, and reads the outcome from the control's
 * value and from the rendered text. The pickers answer to changes with a delay, so a step is
 * followed by moving the fake clock before anything is expected. What a dialog answers is queued
 * on the shared mock before the click that opens it.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { ModaisService } from '../../core/dialogs/modais.service';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoMarcarAlternativasComponent } from '../form-campo-marcar-alternativas/form-campo-marcar-alternativas.component';
import { FormCampoMarcarComponent } from './form-campo-marcar.component';

/**
 * The options are constants because identity counts: `toBe(B)` passes only if the picker hands
 * back this very object for the plain value 'b'.
 */
const A: Opcao = { valor: 'a', label: 'A' };
const B: Opcao = { valor: 'b', label: 'B' };
const C: Opcao = { valor: 'c', label: 'C' };
const D1: Opcao = { valor: 'd1', label: 'D1' };
/**
 * The one option that leads to others. Its chip carries `labelCompleto`, so tests look for "D
 * inteira" and not for "D".
 */
const D: Opcao = { valor: 'd', label: 'D', labelCompleto: 'D inteira', filhos: [D1] };

@Component({
  selector: 'app-teste',
  imports: [FormCampoMarcarAlternativasComponent, FormCampoMarcarComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-campo-marcar
      [formControl]="controle()"
      [opcoes]="opcoes()"
      [marcarSomenteUm]="um()"
      [marcarPrimeiro]="primeiro()"
      [sempreMarcada]="sempre()"
      [numeroMaximoItens]="maximo()"
    />
    <form-campo-marcar-alternativas
      [formControl]="alternativas"
      [opcoes]="[A, B, D]"
      [marcarSomenteUm]="um()"
    />
  `,
})
class TesteComponent {
  /**
   * A template reaches only members of its class, so the constants are repeated here.
   */
  protected readonly A = A;
  protected readonly B = B;
  protected readonly D = D;
  /**
   * The control itself sits in a signal, so that a test can swap it for another while the picker
   * stays alive.
   */
  readonly controle = signal(new FormControl<unknown>(null));
  readonly alternativas = new FormControl<unknown>(null);
  readonly opcoes = signal<unknown[] | null>([A, B, C]);
  readonly um = signal(true);
  readonly primeiro = signal(false);
  readonly sempre = signal(false);
  readonly maximo = signal<number | null>(null);
}

describe('Option picker and alternatives', () => {
  // One mock serves all the tests; its answers are queued per test and cleared after each.
  const abrirModal = vi.fn();

  // Runs `preparar` before the first change detection, so that the first render already sees the
  // host as the test wants it.
  const montar = async (preparar: (tela: TesteComponent) => void = () => undefined) => {
    // Must come before the component is created, or timers started by it would run on the real
    // clock.
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [{ provide: ModaisService, useValue: { abrirModal } }],
    });
    const fixture = TestBed.createComponent(TesteComponent);
    const tela = fixture.componentInstance;
    preparar(tela);
    fixture.autoDetectChanges();
    await vi.advanceTimersByTimeAsync(100);
    const elemento: HTMLElement = fixture.nativeElement;
    // Looked up anew on each call, since chips come and go. The selector keeps to the first picker
    // and takes in the button that opens the dialog as well.
    const chips = () => [
      ...elemento.querySelectorAll<HTMLElement>('form-campo-marcar :is(button, ion-button)'),
    ];
    const textos = () => chips().map((chip) => chip.textContent!.trim());
    const marcados = () =>
      chips()
        .filter((chip) => chip.ariaPressed === 'true')
        .map((chip) => chip.textContent!.trim());
    // Finds a chip by its exact text. If there is none, the click on undefined throws and the test
    // fails there.
    const clicar = async (texto: string) => {
      chips()
        .find((chip) => chip.textContent!.trim() === texto)!
        .click();
      await vi.advanceTimersByTimeAsync(100);
    };
    // Reads the control through the signal, so it follows a control that was swapped in.
    const valor = () => tela.controle().value;
    return { tela, elemento, textos, marcados, clicar, valor };
  };

  afterEach(() => {
    vi.useRealTimers();
    // Resetting also drops answers that were queued and not used, which would otherwise reach the
    // next test.
    abrirModal.mockReset();
  });

  it('gives plain values back as options, also when the form puts another control in place', async () => {
    const { tela, marcados, valor, clicar } = await montar((t) => t.controle().setValue('b'));
    expect(valor()).toBe(B);
    expect(marcados()).toEqual(['B']);

    // The new control starts with a plain 'c', so the conversion has to happen again for it and
    // not just once per picker.
    tela.controle.set(new FormControl<unknown>('c'));
    await vi.advanceTimersByTimeAsync(100);
    expect(valor()).toBe(C);
    expect(marcados()).toEqual(['C']);
    // A click on the marked chip takes the mark away: the value goes from C to null.
    await clicar('C');
    expect(valor()).toBeNull();
    expect(tela.controle().touched).toBe(true);
  });

  it('keeps what is marked where there must be a choice', async () => {
    const { valor, clicar } = await montar((t) => t.sempre.set(true));
    await clicar('C');
    // Without `sempreMarcada` this second click would leave null, as in the test before.
    await clicar('C');
    expect(valor()).toBe(C);
  });

  it('marks several in the order of the clicks and drops what is no longer offered', async () => {
    const { tela, clicar, valor } = await montar((t) => t.um.set(false));
    await clicar('C');
    await clicar('A');
    // C comes first because it was clicked first, although the options are offered as A, B, C.
    expect(valor()).toEqual([C, A]);
    tela.opcoes.set([A, B]);
    // Pins the delay from both sides: 40 ms after C is gone from the options it is still in the
    // value, and at 60 ms it has been dropped.
    await vi.advanceTimersByTimeAsync(40);
    expect(valor()).toEqual([C, A]);
    await vi.advanceTimersByTimeAsync(20);
    expect(valor()).toEqual([A]);
    // No list at all is not an empty offer: with null the value stays [A], while the next list,
    // which lacks A, empties it.
    tela.opcoes.set(null);
    await vi.advanceTimersByTimeAsync(100);
    expect(valor()).toEqual([A]);
    tela.opcoes.set(['x', 'y']);
    await vi.advanceTimersByTimeAsync(100);
    expect(valor()).toEqual([]);
    // Options may be plain strings as well. The 'y' written here comes back as an option with 'y'
    // for both `valor` and `label`, with no need to move the clock on by 50 ms.
    tela.controle().setValue(['y']);
    await vi.advanceTimersByTimeAsync(0);
    expect(valor()).toEqual([{ valor: 'y', label: 'y' }]);
  });

  it('tells of a choice once, however often the same options come', async () => {
    const { tela, clicar, valor } = await montar();
    const escolhas: unknown[] = [];
    // Subscribed after `montar`, so only what happens from the click onwards is counted.
    tela.controle().valueChanges.subscribe((escolha) => escolhas.push(escolha));
    await clicar('A');
    // Copies are equal in content but are other objects. They must not cause a second event, so
    // `escolhas` still holds A alone.
    tela.opcoes.set([{ ...A }, { ...B }]);
    await vi.advanceTimersByTimeAsync(100);
    expect(escolhas).toEqual([A]);
    // The same `valor` under a new label does replace the option held by the control.
    tela.opcoes.set([{ ...A, label: 'Outro nome' }]);
    await vi.advanceTimersByTimeAsync(100);
    expect(valor()).toEqual({ ...A, label: 'Outro nome' });
  });

  it('marks an only option again whenever nothing is marked, but none that leads to others', async () => {
    const { tela, clicar, valor } = await montar((t) => {
      t.primeiro.set(true);
      t.opcoes.set([A]);
    });
    expect(valor()).toBe(A);
    // The click would unmark A, but within the 100 ms the only option is marked again; the same
    // goes for the reset below.
    await clicar('A');
    expect(valor()).toBe(A);
    tela.controle().reset();
    await vi.advanceTimersByTimeAsync(100);
    expect(valor()).toBe(A);
    // A is no longer offered and D has children, so the value ends as null, and no dialog opens by
    // itself.
    tela.opcoes.set([D]);
    await vi.advanceTimersByTimeAsync(200);
    expect(valor()).toBeNull();
    expect(abrirModal).not.toHaveBeenCalled();
  });

  it('opens the children of an option; only a choice there changes the value', async () => {
    const { clicar, valor, textos } = await montar((t) => t.opcoes.set([A, D]));
    // Answers are used up in order: the first dialog is closed without a choice, the second
    // returns the child D1.
    abrirModal.mockResolvedValueOnce({ role: 'fechar' }).mockResolvedValueOnce({
      role: 'selecionar',
      data: D1,
    });
    await clicar('D inteira');
    await vi.waitFor(() => expect(abrirModal).toHaveBeenCalledTimes(1));
    expect(abrirModal.mock.lastCall![1]).toMatchObject({ titulo: 'D inteira' });
    // Leaves time for a wrong change to show before the value is expected to be still null.
    await vi.advanceTimersByTimeAsync(100);
    expect(valor()).toBeNull();
    await clicar('D inteira');
    await vi.waitFor(() => expect(valor()).toBe(D1));
    await vi.advanceTimersByTimeAsync(100);
    // D1 is not among the options [A, D], yet as the chosen value it gets a chip of its own in
    // front of them.
    expect(textos()).toEqual(['D1', 'A', 'D inteira']);
  });

  it('offers in a dialog what it does not show, except while disabled', async () => {
    // With a maximum of 0 no option gets a chip, and only the button to the dialog remains.
    const { tela, clicar, valor, textos } = await montar((t) => t.maximo.set(0));
    expect(textos()).toEqual(['Veja todas as opções']);
    abrirModal.mockResolvedValueOnce({ role: 'selecionar', data: B });
    await clicar('Veja todas as opções');
    await vi.waitFor(() => expect(valor()).toBe(B));
    await vi.advanceTimersByTimeAsync(3000);
    expect(textos()).toEqual(['B', 'Veja todas as opções']);

    abrirModal.mockResolvedValueOnce({ role: 'navegacao' });
    await clicar('Veja todas as opções');
    await vi.waitFor(() => expect(abrirModal).toHaveBeenCalledTimes(2));
    const oferecidas = vi.fn();
    // The dialog's second argument carries its search function. An empty search gives A and C,
    // since B is already shown as a chip.
    abrirModal.mock.lastCall![1].fnBusca('').subscribe(oferecidas);
    await vi.waitFor(() => expect(oferecidas).toHaveBeenCalledExactlyOnceWith([A, C]));

    tela.controle().disable();
    await vi.advanceTimersByTimeAsync(100);
    expect(textos()).toEqual(['B']);
  });

  it('ticks alternatives by the same rules', async () => {
    const { tela, elemento } = await montar((t) => t.alternativas.setValue('b'));
    const caixas = () => [...elemento.querySelectorAll('ion-checkbox')];
    const ticar = async (indice: number) => {
      // A user's tick changes the box and sends the event, so both are imitated here.
      const checked = !caixas()[indice].checked;
      caixas()[indice].checked = checked;
      caixas()[indice].dispatchEvent(new CustomEvent('ionChange', { detail: { checked } }));
      await vi.advanceTimersByTimeAsync(50);
    };
    const ticadas = () => caixas().map(({ checked }) => checked);

    expect(tela.alternativas.value).toBe(B);
    expect(ticadas()).toEqual([false, true, false]);
    // Index 2 is D. Here an option with children is taken as the value itself, whereas its chip in
    // the other picker opens a dialog.
    await ticar(2);
    expect(tela.alternativas.value).toBe(D);
    expect(ticadas()).toEqual([false, false, true]);
    await ticar(2);
    expect(tela.alternativas.value).toBeNull();
  });
});
