/*
 * Mounts the treeview in a host component whose signals feed its options and settings and whose
 * FormControl carries the value. Helpers from montar click, search and read the rows back as text.
 * Time is faked, so after each step passar has to run the timers before anything is read. The
 * checks compare what the rows show with what the control holds, in both directions.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import type { Opcao } from '../../core/utils/opcao.model';
import type { NoTreeview, StatusTreeview } from './arvore.rules';
import { FormCampoTreeviewComponent } from './form-campo-treeview.component';

const A1 = { id: 'a1', nome: 'Ana' };
const A2 = { id: 'a2', nome: 'Bia' };
const B1 = { id: 'b1', nome: 'João' };
const grupo = (nome: string, ...registros: object[]): NoTreeview => ({
  valor: { id: nome, nome },
  filhos: registros.map((valor) => ({ valor, filhos: null })),
});

@Component({
  selector: 'app-teste',
  imports: [FormCampoTreeviewComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-campo-treeview
      [formControl]="controle"
      [opcoes]="opcoes()"
      [camposBusca]="['nome', 'label']"
      [labelMarcarTodos]="todas()"
      [statusExibicao]="status()"
    >
      <ng-template #tplItem let-item="item">{{ item.nome ?? item.label }}</ng-template>
      <ng-template #tplNenhumItem let-regrasFiltro="regrasFiltro">
        {{ regrasFiltro ? 'Nada achado' : 'Nada' }}
      </ng-template>
    </form-campo-treeview>
  `,
})
class TesteComponent {
  readonly controle = new FormControl<unknown>(null);
  readonly opcoes = signal<(NoTreeview | Opcao)[] | null>([grupo('A', A1, A2), grupo('B', B1)]);
  readonly todas = signal<string | null>(null);
  readonly status = signal<StatusTreeview | null>(null);
}

describe('Tree view field', () => {
  // Fake timers come before the component, so that its search pause is faked too. What preparar
  // sets is in place before the first change detection, as if the form had its value from the
  // start.
  const montar = async (preparar: (tela: TesteComponent) => void = () => undefined) => {
    vi.useFakeTimers();
    const fixture = TestBed.createComponent(TesteComponent);
    const tela = fixture.componentInstance;
    preparar(tela);
    fixture.autoDetectChanges();
    const passar = (ms = 100) => vi.advanceTimersByTimeAsync(ms);
    await passar();
    const elemento: HTMLElement = fixture.nativeElement;
    // The list scrolls virtually, so these are the rows rendered at the moment, not all there are.
    const itens = () => [...elemento.querySelectorAll<HTMLElement>('[role=treeitem]')];
    const nome = (item: HTMLElement) => item.querySelector('.label')!.textContent!.trim();
    /** Rows with their boxes: "A~ Ana+ Bia". */
    const linhas = () =>
      itens()
        .map((i) => nome(i) + { true: '+', mixed: '~', false: '' }[i.ariaChecked!])
        .join(' ');
    const clicar = async (texto: string, alvo = '.conteudo') => {
      itens()
        .find((i) => nome(i) === texto)!
        .querySelector<HTMLElement>(alvo)!
        .click();
      await passar();
    };
    const apertar = async (texto: string) => {
      [...elemento.querySelectorAll<HTMLElement>('.filtros button')]
        .find((b) => b.textContent!.trim() === texto)!
        .click();
      await passar();
    };
    const buscar = async (value: string) => {
      elemento
        .querySelector('ion-searchbar')!
        .dispatchEvent(new CustomEvent('ionInput', { detail: { value } }));
      // Gets past the component's own pause of 500 ms; an ionInput dispatched by hand skips the
      // searchbar's.
      await passar(800);
    };
    const texto = () => elemento.textContent!.trim();
    return { tela, elemento, linhas, clicar, apertar, buscar, passar, texto };
  };

  afterEach(() => vi.useRealTimers());

  it('gives the form the marked leaves', async () => {
    const { tela, linhas, clicar } = await montar((t) => t.todas.set('Todas'));
    await clicar('Ana');
    expect(linhas()).toBe('Todas~ A~ Ana+ Bia B João');
    expect(tela.controle.value).toEqual([A1]);
    // Todas holds 1 of 3, so this click fills up the rest; at 3 of 3 the next one clears them, and
    // no marks at all give null, not an empty list.
    await clicar('Todas');
    expect(tela.controle.value).toEqual([A1, A2, B1]);
    await clicar('Todas');
    expect(tela.controle.value).toBeNull();
    expect(tela.controle.touched).toBe(true);
  });

  it('gives back the records on offer for what the form wrote', async () => {
    // No record has the id 'x', so it drops out; the others come back as records in tree order, a2
    // before b1.
    const { tela, linhas, passar } = await montar((t) => t.controle.setValue(['x', 'b1', 'a2']));
    expect(tela.controle.value).toEqual([A2, B1]);
    expect(linhas()).toBe('A~ Ana Bia+ B+ João+');

    const valores: unknown[] = [];
    tela.controle.valueChanges.subscribe((valor) => valores.push(valor));
    tela.controle.setValue([{ ...A1 }]);
    await passar();
    // The one entry is the form's own write. The copy equals the record on offer, so devolverValor
    // has nothing to give back.
    expect(valores).toEqual([[A1]]);

    const opcao: Opcao = { valor: 'a1', label: 'Ana' };
    // The control writes while the field still has its old options. The value is handed back from
    // an effect, once the new input has arrived, so 'a1' becomes the new option and not the old
    // record A1.
    tela.opcoes.set([{ valor: 'g', label: 'Grupo', filhos: [opcao] }]);
    tela.controle.setValue(['a1']);
    await passar();
    expect(tela.controle.value).toEqual([opcao]);
    expect(linhas()).toBe('Grupo+ Ana+');
  });

  it('waits for options, and keeps the value until they are there', async () => {
    const { tela, texto, passar } = await montar((t) => {
      t.opcoes.set(null);
      t.controle.setValue(['a1']);
    });
    expect(texto()).toContain('Carregando...');
    // While itens is null the effect stops early; otherwise the unmatched id would be handed back
    // as null.
    expect(tela.controle.value).toEqual(['a1']);
    tela.opcoes.set([grupo('A', A1)]);
    await passar();
    expect(tela.controle.value).toEqual([A1]);
  });

  it('searches a second after the typing, and a group then stands for what is shown', async () => {
    const { tela, linhas, clicar, buscar, texto } = await montar();
    await buscar('joao');
    expect(linhas()).toBe('João B');
    await buscar('ana');
    expect(linhas()).toBe('Ana A');
    // Bia is hidden, so the click on A reaches Ana alone: 1 of 2, partial. The second click finds
    // the only visible leaf marked and takes it back.
    await clicar('A');
    expect(tela.controle.value).toEqual([A1]);
    expect(linhas()).toBe('Ana+ A~');
    await clicar('A');
    expect(tela.controle.value).toBeNull();
    await buscar('xyzw');
    expect(texto()).toContain('Nada achado');
    await buscar('');
    expect(linhas()).toBe('A Ana Bia B João');
  });

  it('filters by state, also when the record comes later, and rows stay while they are clicked', async () => {
    const { tela, linhas, apertar, clicar, passar } = await montar((t) => t.status.set(2));
    expect(linhas()).toBe('');
    // writeValue raises escritas, which makes the filter run again on the new marks.
    tela.controle.setValue([A1]);
    await passar();
    expect(linhas()).toBe('A~ Ana+');
    await apertar('Desmarcados');
    expect(linhas()).toBe('A~ Bia B João');
    // A click changes the marks but does not recompute the hidden rows, so Bia stays on screen
    // though 'Desmarcados' no longer fits it.
    await clicar('Bia');
    expect(linhas()).toBe('A+ Bia+ B João');
  });

  it('shows only the marked rows while disabled, and changes nothing', async () => {
    const { tela, elemento, linhas, clicar } = await montar((t) => {
      t.controle.setValue([A1]);
      t.controle.disable();
    });
    expect(linhas()).toBe('A~ Ana+');
    expect(elemento.querySelector('ion-searchbar')).toBeNull();
    await clicar('Ana');
    expect(tela.controle.value).toEqual([A1]);
  });

  it('opens and closes groups; the row above all stays open', async () => {
    const { linhas, clicar, apertar } = await montar((t) => t.todas.set('Todas'));
    await clicar('A', '.abrir');
    expect(linhas()).toBe('Todas A B João');
    // Marking a closed group also opens it, so its two leaves are back.
    await clicar('A');
    expect(linhas()).toBe('Todas~ A+ Ana+ Bia+ B João');
    // Collapsing starts at row 1, past Todas; closing that row would hide the whole tree.
    await apertar('Colapsar');
    expect(linhas()).toBe('Todas~ A+ B');
    await apertar('Expandir');
    expect(linhas()).toBe('Todas~ A+ Ana+ Bia+ B João');
  });

  it('is one stop for Tab, and works with the keys of a tree', async () => {
    const { tela, elemento, linhas, passar } = await montar();
    const arvore = elemento.querySelector<HTMLElement>('[role=tree]')!;
    arvore.focus();
    const teclar = async (...teclas: string[]) => {
      for (const key of teclas) arvore.dispatchEvent(new KeyboardEvent('keydown', { key }));
      await passar();
    };
    const atual = () => document.getElementById(arvore.getAttribute('aria-activedescendant')!);
    // Focus has already put the list on A, so two steps down reach Bia.
    await teclar('ArrowDown', 'ArrowDown', ' ');
    expect(tela.controle.value).toEqual([A2]);
    // On a leaf the first press goes to the parent A; on that open group the second closes it.
    await teclar('ArrowLeft', 'ArrowLeft');
    expect(linhas()).toBe('A~ B João');
    await teclar('End');
    expect(atual()!.textContent).toContain('João');
  });

  it('stays where it was scrolled to when a press focuses it', async () => {
    const { elemento, passar } = await montar((t) =>
      t.opcoes.set(Array.from({ length: 100 }, (_, n) => ({ valor: n, label: `Opção ${n}` }))),
    );
    const arvore = elemento.querySelector<HTMLElement>('[role=tree]')!;
    // Row 25 starts at 1000 and is cut off at the top, so Math.ceil(1010 / 40) picks 26, which
    // starts at 1040. Rounding down would pick 25 and scroll back to 1000.
    arvore.scrollTop = 1010;
    await passar();
    arvore.focus();
    await passar();
    expect(arvore.scrollTop).toBe(1010);
    // The rows of the place come with the next frame.
    const atual = () => document.getElementById(arvore.getAttribute('aria-activedescendant')!);
    await expect.poll(() => atual()?.textContent).toContain('Opção 26');
  });
});
