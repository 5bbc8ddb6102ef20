/*
 * Drives the checklist field through a small host form and compares the rendered check boxes with
 * the control's value. Each test calls `montar`, which builds the host under fake timers and hands
 * back helpers to click, wait and read. Clicks and new lists reach the value only after a
 * debounce, so the clock must be advanced before anything is checked.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { FormCampoMarcarItensComponent } from './form-campo-marcar-itens.component';

interface Registro {
  id: string;
  grupo: string;
  valor?: number;
}

/**
 * R1 and R3 share group A with R2 between them, so list order and group order differ.
 */
const R1: Registro = { id: 'r1', grupo: 'A' };
const R2: Registro = { id: 'r2', grupo: 'B' };
const R3: Registro = { id: 'r3', grupo: 'A' };

@Component({
  selector: 'app-teste',
  imports: [FormCampoMarcarItensComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-campo-marcar-itens
      [formControl]="controle"
      [itens]="itens()"
      [fnCabecalho]="grupos() ? porGrupo : null"
      [marcarTodosPadrao]="todosPadrao()"
    >
      <ng-template #marcarTodos>Todos</ng-template>
      <ng-template #itemListagem let-item="item">{{ item.id }}</ng-template>
      <ng-template #nenhumItem>Nenhum</ng-template>
    </form-campo-marcar-itens>
  `,
})
class TesteComponent {
  readonly controle = new FormControl<unknown>(null);
  readonly itens = signal<Registro[] | null>([R1, R2, R3]);
  readonly grupos = signal(false);
  readonly todosPadrao = signal(false);
  protected readonly porGrupo = ({ grupo }: Registro) => grupo;
}

describe('Item checklist field', () => {
  // Fake timers start before the component exists, so that its debounce timers run on them.
  // `preparar` acts before the first rendering, which lets a test begin with a null list or a
  // disabled control. `valores` is subscribed after the first wait and so holds later changes
  // only.
  const montar = async (preparar: (tela: TesteComponent) => void = () => undefined) => {
    vi.useFakeTimers();
    const fixture = TestBed.createComponent(TesteComponent);
    const tela = fixture.componentInstance;
    preparar(tela);
    fixture.autoDetectChanges();
    // 120 ms outlasts the 50 ms wait for a list as well as the one for clicks.
    const passar = (ms = 120) => vi.advanceTimersByTimeAsync(ms);
    await passar();
    const valores: unknown[] = [];
    tela.controle.valueChanges.subscribe((valor) => valores.push(valor));
    const elemento: HTMLElement = fixture.nativeElement;
    const linhas = () => [...elemento.querySelectorAll('label')];
    const nome = (linha: HTMLElement) => linha.textContent!.trim();
    // Gives every label in page order with a plus when it is checked, the mark-all row and the
    // group headers included.
    const mostrar = () =>
      linhas()
        .map((linha) => nome(linha) + (linha.querySelector('input')!.checked ? '+' : ''))
        .join(' ');
    const clicar = async (texto: string) => {
      linhas()
        .find((linha) => nome(linha) === texto)!
        .click();
      await passar();
    };
    return { tela, elemento, valores, mostrar, clicar, passar };
  };

  afterEach(() => vi.useRealTimers());

  // The second value is [R1, R3] although r3 was clicked first, because the value is filtered from
  // the rows. Unmarking everything gives null, not an empty list.
  it('gives the marked records in list order', async () => {
    const { tela, mostrar, clicar, valores } = await montar();
    await clicar('r3');
    await clicar('r1');
    expect(valores).toEqual([[R3], [R1, R3]]);
    await clicar('Todos');
    expect(mostrar()).toBe('Todos+ r1+ r2+ r3+');
    await clicar('Todos');
    expect(tela.controle.value).toBeNull();
    expect(tela.controle.touched).toBe(true);
  });

  it('marks groups by their headers, which stand above their first record', async () => {
    const { tela, mostrar, clicar } = await montar((t) => t.grupos.set(true));
    await clicar('A');
    expect(mostrar()).toBe('Todos A+ r1+ B r2 r3+');
    expect(tela.controle.value).toEqual([R1, R3]);
    await clicar('B');
    expect(mostrar()).toBe('Todos+ A+ r1+ B+ r2+ r3+');
    await clicar('Todos');
    expect(mostrar()).toBe('Todos A r1 B r2 r3');
  });

  // Ids written before the list arrives wait as marks, since a null list removes none.
  it('keeps what the form wrote while the list is on its way, and then follows the list', async () => {
    const { tela, elemento, valores, mostrar, passar } = await montar((t) => {
      t.itens.set(null);
      t.controle.setValue(['r2', 'r3']);
    });
    expect(elemento.textContent).toContain('Nenhum');
    const trocar = async (...itens: Registro[]) => {
      tela.itens.set(itens);
      await passar();
    };
    await trocar(R1, R2, R3);
    expect(mostrar()).toBe('Todos r1 r2+ r3+');
    // Copies with equal content bring no new value. Next, r2 leaves the list and loses its mark,
    // while the changed r3 is emitted as a new record under the same id.
    await trocar({ ...R1 }, { ...R2 }, { ...R3 });
    expect(valores).toEqual([[R2, R3]]);
    const r3 = { ...R3, valor: 10 };
    await trocar(R1, r3);
    expect(valores).toEqual([[R2, R3], [r3]]);
    await trocar();
    expect(tela.controle.value).toBeNull();
  });

  // The new list marks r1 again, although the click before had taken its mark away.
  it('marks every arriving list whole when asked to', async () => {
    const { tela, clicar, passar } = await montar((t) => t.todosPadrao.set(true));
    expect(tela.controle.value).toEqual([R1, R2, R3]);
    await clicar('r1');
    tela.itens.set([R1, R2]);
    await passar();
    expect(tela.controle.value).toEqual([R1, R2]);
  });

  it('changes nothing while disabled, but shows what the form writes', async () => {
    const { tela, mostrar, clicar, valores } = await montar((t) => {
      t.grupos.set(true);
      t.controle.disable();
    });
    tela.controle.setValue([R2], { emitEvent: false });
    for (const linha of ['Todos', 'A', 'r1']) await clicar(linha);
    // Header B stays unmarked although its only record is marked: headers follow clicks, not
    // written values.
    expect(mostrar()).toBe('Todos A r1 B r2+ r3');
    expect(valores).toEqual([]);
  });
});
