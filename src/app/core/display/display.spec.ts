/*
 * Tests the display pipes, the step indicator and two directives through what they return or
 * render. Pipes that need no injection are built with a plain new, the others inside an injection
 * context. The component tests read the DOM, and the click tests count the calls that arrive while
 * a faked clock is moved by hand.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { IonButton } from '@ionic/angular/ion-button';
import { radioButtonOn } from 'ionicons/icons';
import { I18N } from '../tokens';
import { I18n } from '../time/i18n';
import { BotaoIconeDirective } from './botao-icone.directive';
import { UniquePipe } from './unique.pipe';
import { UtilsClickDirective } from './utils-click.directive';
import { UtilsEtapasComponent } from './utils-etapas.component';
import { UtilsFormatarDataPipe } from './utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from './utils-formatar-valor.pipe';
import { UtilsMascaraPipe } from './utils-mascara.pipe';
import { UtilsObjToArrayPipe } from './utils-obj-to-array.pipe';
import { UtilsPalavrasPipe } from './utils-palavras.pipe';

// useExisting makes the token give the same I18n instance that a test injects, so a method
// replaced on it also holds for code that asks for the token.
beforeEach(() =>
  TestBed.configureTestingModule({ providers: [{ provide: I18N, useExisting: I18n }] }),
);

it('converts dates, ages and days without a date', async () => {
  const i18n = TestBed.inject(I18n);
  await i18n.setarIdiomaLocalizacao();
  // Fixes today at 10 July 2024, from which the ages below are counted.
  i18n.obterHorarioAtual = () => new Date('2024-07-10T12:00:00Z');
  // Angular's inject() throws outside an injection context, which a plain new does not provide.
  const pipe = TestBed.runInInjectionContext(() => new UtilsFormatarDataPipe());

  // Months count from 1 here, unlike in a JavaScript Date: 3 is March.
  expect(pipe.transform({ dia: 5, mes: 3, ano: 2024 }, 'dd/MM/yyyy')).toBe('05/03/2024');
  // The weekday is short when it is the whole pattern, and complete within a longer one.
  expect(pipe.transform('2024-07-08', 'EEEE')).toBe('Segunda');
  expect(pipe.transform('2024-07-08', 'EEEE, dd/MM')).toBe('Segunda-Feira, 08/07');
  expect(pipe.transform('2021-05-10', 'idade')).toBe('3 anos');
  expect(pipe.transform('2021-05-10', 'idadeCompleta')).toBe('3 anos 2 meses');
  // From 9 June to 10 July is one month and one day; the years are left out when there are none.
  expect(pipe.transform('2024-06-09', 'idadeCompleta')).toBe('1 mes 1 dia');
  expect(['idade', 'distancia', undefined].map((modo) => pipe.transform(null, modo))).toEqual([
    '',
    '',
    '',
  ]);
});

it('converts values, masks, words and collections', () => {
  // The prefix is passed with an ordinary space, but the result holds a non-breaking one.
  expect(new UtilsFormatarValorPipe().transform(1500, 'valor', 'R$ ')).toBe('R$\u00a01.500,00');
  // Without a value the prefix is not shown either.
  expect(new UtilsFormatarValorPipe().transform(null, 'valor', 'R$ ')).toBe('');
  const mascara = TestBed.runInInjectionContext(() => new UtilsMascaraPipe());
  // A 7 is padded to two digits, while 0 counts as no number and gives an empty text.
  expect([mascara.transform(7, 'comanda'), mascara.transform(0, 'comanda')]).toEqual(['07', '']);
  expect(new UtilsPalavrasPipe().transform('Maria da Silva', 2)).toBe('Maria da');
  // The first occurrence stays in its place; nothing is sorted.
  expect(new UniquePipe().transform(['b', 'a', 'b'])).toEqual(['b', 'a']);
  const objeto = { x: { ordem: 2 }, y: { ordem: 1 } };
  expect(new UtilsObjToArrayPipe().transform(objeto, 'ordem')).toEqual([objeto.y, objeto.x]);
});

// Each row holds the steps, the steps done and the expected icons, 1 for a filled one. Without a
// number done, all three are filled; with zero steps there is still one empty icon.
it.each([
  [4, 1, '1000'],
  [3, undefined, '111'],
  [0, 0, '0'],
])('shows %s steps with %s done', async (etapas, etapa, esperado) => {
  const tela = TestBed.createComponent(UtilsEtapasComponent);
  tela.componentRef.setInput('etapas', etapas);
  tela.componentRef.setInput('etapa', etapa);
  await tela.whenStable();
  const icones = [...tela.nativeElement.querySelectorAll('ion-icon')] as { icon: string }[];
  expect(icones.map(({ icon }) => (icon === radioButtonOn ? '1' : '0')).join('')).toBe(esperado);
});

it('names an icon button for everybody, clear unless it says otherwise', async () => {
  @Component({
    imports: [BotaoIconeDirective, IonButton],
    changeDetection: ChangeDetectionStrategy.OnPush,
    template: `<ion-button [icone]="icone()" [nome]="nome()" />
      <ion-button icone="assets/nfce.svg" nome="Nota" fill="outline" />`,
  })
  class Tela {
    readonly icone = signal(radioButtonOn);
    readonly nome = signal('Ocultar');
  }
  const tela = TestBed.createComponent(Tela);
  document.body.append(tela.nativeElement);
  // The label is read from the inner button in the shadow root, the element that takes the focus.
  const botoes = () =>
    [...(tela.nativeElement as HTMLElement).querySelectorAll('ion-button')].map((botao) => [
      botao.title,
      botao.shadowRoot?.querySelector('button')?.ariaLabel,
      botao.querySelector('ion-icon')?.icon,
      ['clear', 'outline'].find((fill) => botao.classList.contains(`button-${fill}`)),
    ]);
  const nota = ['Nota', 'Nota', 'assets/nfce.svg', 'outline'];
  await expect.poll(botoes).toEqual([['Ocultar', 'Ocultar', radioButtonOn, 'clear'], nota]);

  tela.componentInstance.nome.set('Mostrar');
  await expect.poll(() => botoes()[0].slice(0, 2)).toEqual(['Mostrar', 'Mostrar']);
});

// The row has a window of 0 ms and the button inside it one of 500 ms, so a click that gets
// through to the row would show in abertos.
describe('utilsClick', () => {
  @Component({
    imports: [UtilsClickDirective],
    changeDetection: ChangeDetectionStrategy.OnPush,
    template: `<div (utilsClick)="abrir()" [delay]="0">
      <button (utilsClick)="salvar($event)" [delay]="500">Salvar</button>
    </div>`,
  })
  class Tela {
    salvos = 0;
    abertos = 0;
    salvar(evento: Event) {
      // Runs only for clicks that are passed on. For the swallowed ones nothing here stops the
      // event, so abertos staying at 0 also tests that the directive keeps them from the row.
      evento.stopPropagation();
      this.salvos++;
    }
    abrir() {
      this.abertos++;
    }
  }

  it('passes on the first click of a window only, and never to the row around it', async () => {
    // Only performance is faked; real timers keep running, so that whenStable can resolve.
    vi.useFakeTimers({ toFake: ['performance'] });
    const tela = TestBed.createComponent(Tela);
    await tela.whenStable();
    const botao: HTMLElement = tela.nativeElement.querySelector('button');
    // Takes the clock well beyond 500 ms from its start before the first click.
    vi.advanceTimersByTime(1000);

    // The waits add up: the clicks come 0, 100 and 400 ms after the first, all within its window.
    [0, 100, 300].forEach((espera) => {
      vi.advanceTimersByTime(espera);
      botao.click();
    });
    expect(tela.componentInstance).toMatchObject({ salvos: 1, abertos: 0 });
    // Now 500 ms after the first click, but only 100 after the last swallowed one: the window runs
    // from the click that was passed on, and swallowed clicks do not extend it.
    vi.advanceTimersByTime(100);
    botao.click();
    expect(tela.componentInstance).toMatchObject({ salvos: 2, abertos: 0 });
    vi.useRealTimers();
  });
});
