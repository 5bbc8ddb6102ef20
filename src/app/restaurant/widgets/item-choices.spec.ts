/*
 * Tests the form fields for ingredients, flavours and variations through what a user sees and
 * presses. One host component binds them all to the same form control, and each test fills just
 * one of its signals, so that a single field is on the screen. montar builds the host and returns
 * helpers to press buttons and read the text; the tests then compare the control's value with the
 * expected choice.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import type { NoIngrediente, NoSabor, OpcoesVariacao } from '../cardapio-publicado.model';
import { CampoSaboresComponent } from '../item/campo-sabores.component';
import { CampoIngredientesComponent } from './campo-ingredientes.component';
import { CampoVariacoesComponent } from './campo-variacoes.component';

@Component({
  selector: 'app-teste',
  imports: [
    CampoIngredientesComponent,
    CampoSaboresComponent,
    CampoVariacoesComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (ingredientes(); as ingredientes) {
      <app-campo-ingredientes
        [formControl]="campo"
        [ingredientes]="ingredientes"
        [upgrade]="upgrade()"
      />
    }
    @if (sabores(); as sabores) {
      <app-campo-sabores
        [formControl]="campo"
        [sabores]="sabores"
        [quantidade]="3"
        [quantidadeObrigatoria]="2"
      />
    }
    @if (variacoes(); as variacoes) {
      <app-campo-variacoes
        [formControl]="campo"
        [opcoes]="variacoes"
        (valorVariacao)="preco = $event"
      />
    }
  `,
})
class TesteComponent {
  /**
   * Shared by the three fields, whose values differ in shape, hence unknown. Filling more than one
   * signal in a test would bind several fields to it at once.
   */
  readonly campo = new FormControl<unknown>(null);
  readonly ingredientes = signal<NoIngrediente[] | null>(null);
  readonly upgrade = signal(false);
  readonly sabores = signal<NoSabor[] | null>(null);
  readonly variacoes = signal<OpcoesVariacao | null>(null);
  /**
   * Catches the last price that the variations field has emitted; undefined until then.
   */
  preco?: number;
}

/**
 * preparar runs before the first change detection, so the field is created with its data already
 * in place instead of receiving it later.
 */
const montar = async (preparar: (tela: TesteComponent) => void) => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ mode: 'md' })] });
  const fixture = TestBed.createComponent(TesteComponent);
  const tela = fixture.componentInstance;
  preparar(tela);
  fixture.autoDetectChanges();
  await fixture.whenStable();
  const elemento: HTMLElement = fixture.nativeElement;
  // Matches the beginning of the aria-label or of the text, and the first hit in document order
  // wins. "Remover" therefore doesn't find "Adicionar ou Remover", but of several buttons that
  // begin with "Remover" it takes the topmost.
  const botao = (nome: string) =>
    [...elemento.querySelectorAll<HTMLElement>('button')].find((candidato) =>
      [candidato.ariaLabel, candidato.textContent].some((texto) => texto?.trim().startsWith(nome)),
    );
  const texto = () => elemento.textContent!.replace(/\s+/g, ' ').trim();
  return {
    tela,
    texto,
    botao,
    // Each button is looked up just before its click, because the click before it may have redrawn
    // the list. A name without a button makes the test fail here.
    apertar: async (...nomes: string[]) => {
      for (const nome of nomes) {
        botao(nome)!.click();
        await fixture.whenStable();
      }
    },
  };
};

const BACON = { id: 'b', nome: 'Bacon', valor: 2 };
const [MAIS, MENOS] = ['Mais Bacon', 'Menos Bacon'];

// Columns: case, ingredient, whether it is offered as an upgrade, buttons pressed, expected
// quantity and price, and the text after closing. With a min the first portion is free: three
// portions at 2 cost (3 - 1) * 2 = 4. Without one every portion is paid, so two cost 4.
it.each<[string, NoIngrediente, boolean, string[], [number, number] | null, string]>([
  ['is in the item once', { ...BACON, min: 0, max: 3 }, false, [], [1, 0], 'Contém: Bacon'],
  [
    'costs from the second portion on, and there is a most',
    { ...BACON, min: 0, max: 3 },
    false,
    [MAIS, MAIS, MAIS],
    [3, 4],
    'Contém: (3x) Bacon',
  ],
  [
    'may be left out',
    { ...BACON, min: 0, max: 3 },
    false,
    [MENOS, MENOS],
    [0, 0],
    'Removidos: Bacon',
  ],
  ['has a least', { ...BACON, min: 2, max: 3 }, false, [MAIS, MENOS, MENOS], [2, 2], '(2x) Bacon'],
  ['is an extra', { ...BACON, max: 2 }, true, [], null, 'Disponíveis: Bacon'],
  ['is paid as an extra', { ...BACON, max: 2 }, true, [MAIS, MAIS, MAIS], [2, 4], '(2x) Bacon'],
  ['is no extra after all', { ...BACON, max: 2 }, true, [MAIS, MENOS], null, 'Disponíveis: Bacon'],
])('an ingredient %s', async (_, no, upgrade, passos, esperado, resumo) => {
  const { tela, apertar, texto } = await montar((tela) => {
    tela.ingredientes.set([no]);
    tela.upgrade.set(upgrade);
  });
  // The list has to be opened first, as its plus and minus buttons are pressed next. Presses
  // beyond a limit are part of the cases: with max 3 the third plus leaves 3, and with min 2 the
  // second minus leaves 2.
  await apertar(upgrade ? 'Adicionar Upgrades' : 'Adicionar ou Remover', ...passos);
  // A null expectation passes through the && unchanged: with no portion of an extra the control
  // must hold null, not an empty list.
  expect(tela.campo.value).toEqual(
    esperado && [{ id: 'b', nome: 'Bacon', quantidade: esperado[0], valor: esperado[1] }],
  );
  await apertar('Ocultar');
  expect(texto()).toContain(resumo);
});

it('flavours: the form gets them once there are enough, each with what its own ingredients cost', async () => {
  const { tela, apertar, botao, texto } = await montar((tela) =>
    tela.sabores.set([
      { valor: 'm', label: 'Marguerita', extras: { valor: 10 } },
      {
        valor: 'c',
        label: 'Calabresa',
        extras: { ingredientes: [{ ...BACON, min: 0, max: 2 }] },
      },
    ]),
  );
  expect(texto()).toContain('Escolha de 2 à 3 sabores (que podem ser repetidos)');
  await apertar('Marguerita');
  expect(tela.campo.value).toBeNull();

  // The second press reaches the required two. The same flavour is charged once: the first entry
  // carries 10, the second null.
  await apertar('Marguerita');
  const marguerita = { id: 'm', nome: 'Marguerita', ingredientes: null };
  expect(tela.campo.value).toEqual([
    { ...marguerita, valor: 10 },
    { ...marguerita, valor: null },
  ]);

  // The third flavour fills the quantity of 3, so the options disappear. Bacon starts at one free
  // portion, and one more makes quantity 2 and price (2 - 1) * 2 = 2, which becomes the flavour's
  // own price.
  await apertar('Calabresa');
  expect(texto()).not.toContain('Opções de Sabores');
  await apertar('Adicionar ou Remover', MAIS);
  expect(tela.campo.value).toMatchObject([
    { valor: 10 },
    { valor: null },
    { valor: 2, ingredientes: [{ quantidade: 2, valor: 2 }] },
  ]);

  // The second Marguerita costs once the first is gone.
  await apertar('Remover');
  expect(tela.campo.value).toMatchObject([{ id: 'm', valor: 10 }, { id: 'c' }]);
  expect(botao('Marguerita')).toBeTruthy();

  // With Calabresa no longer offered only one Marguerita is left, fewer than the required two, so
  // the value falls back to null. No click is awaited here, hence the polling.
  tela.sabores.update((sabores) => sabores!.slice(0, 1));
  await expect.poll(() => tela.campo.value).toBeNull();
});

it('variations: the first ones are chosen, and their prices add up', async () => {
  const opcao = (label: string, valor?: number) => ({ valor: label, label, extras: { valor } });
  const { tela } = await montar((tela) =>
    tela.variacoes.set({
      0: { label: 'Massa', opcoes: [opcao('Talharim', 39.5), opcao('Espaguete', 38)] },
      1: { label: 'Molho', opcoes: [opcao('Pesto', 6.5), opcao('Pomodoro')] },
    }),
  );
  // Nothing is pressed: the first option of each group is taken by itself, keyed by the group's
  // label. The price is 39.5 + 6.5 = 46.
  await expect.poll(() => tela.campo.value).toEqual({ Massa: 'Talharim', Molho: 'Pesto' });
  expect(tela.preco).toBe(46);
});
