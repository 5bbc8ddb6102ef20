/*
 * Mounts the radio, the segments and the order buttons in one host component and checks what they
 * do to the form controls bound to them. Both choice fields read the same `opcoes` signal, so
 * setting it once feeds the two of them. Time is faked: after each change a test moves the clock
 * on by hand before it looks at the result. `montar` has to run first in each test, since it fakes
 * the clock and creates the host.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormArray, FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import type { Opcao } from '../core/utils/opcao.model';
import { FormBotoesOrdemCamposComponent } from './form-botoes-ordem-campos/form-botoes-ordem-campos.component';
import { FormCampoRadioComponent } from './form-campo-radio/form-campo-radio.component';
import { FormCampoSegmentosComponent } from './form-campo-segmentos/form-campo-segmentos.component';

/**
 * This option and the next differ only in the type of `valor`, 1 against '1', so a comparison by
 * text would confuse them.
 */
const NUMERO: Opcao = { valor: 1, label: 'Número' };
const TEXTO: Opcao = { valor: '1', label: 'Texto' };
const OUTRA: Opcao = { valor: 'outra', label: 'Outra' };

@Component({
  selector: 'app-teste',
  imports: [
    FormBotoesOrdemCamposComponent,
    FormCampoRadioComponent,
    FormCampoSegmentosComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-campo-radio [formControl]="radio" [opcoes]="opcoes()" />
    <form-campo-segmentos
      [formControl]="segmento"
      [opcoes]="opcoes()"
      [marcarPrimeiro]="marcarPrimeiro()"
    />
    @for (linha of linhas.controls; track linha) {
      <form-botoes-ordem-campos [formArray]="linhas" [index]="$index" />
    }
  `,
})
class TesteComponent {
  /**
   * Null stands for options that are still on their way, which is how each test begins.
   */
  readonly opcoes = signal<Opcao[] | null>(null);
  readonly marcarPrimeiro = signal(true);
  readonly radio = new FormControl<unknown>(null);
  readonly segmento = new FormControl<unknown>(null);
  readonly linhas = new FormArray(['a', 'b', 'c', 'd'].map((letra) => new FormControl(letra)));
}

describe('Small choices', () => {
  // `preparar` runs before the first change detection, so a value set there is in the control
  // before the fields are bound to it. The clock is faked before the component exists, so that its
  // timers can be moved by hand.
  const montar = async (preparar: (tela: TesteComponent) => void = () => undefined) => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: [provideIonicAngular({ mode: 'md' })] });
    const fixture = TestBed.createComponent(TesteComponent);
    const tela = fixture.componentInstance;
    preparar(tela);
    fixture.autoDetectChanges();
    await vi.advanceTimersByTimeAsync(300);
    const elemento: HTMLElement = fixture.nativeElement;
    const textos = (seletor: string) =>
      [...elemento.querySelectorAll(seletor)].map((item) => item.textContent!.trim());
    return { fixture, tela, elemento, textos };
  };

  // A clock left faked would stop the timers of whatever runs next.
  afterEach(() => vi.useRealTimers());

  it('radio: waits for its options, clears by a second tap, drops what is no longer offered', async () => {
    const { tela, elemento, textos } = await montar(({ radio }) => radio.setValue('1'));
    const marcadas = () => textos('form-campo-radio [aria-pressed=true]');
    tela.opcoes.set([NUMERO, TEXTO]);
    await vi.advanceTimersByTimeAsync(50);
    // The stored '1' marks "Texto" and not "Número". The control keeps the plain '1' and stays
    // untouched, as the arrival of options is nothing the user did.
    expect(marcadas()).toEqual(['Texto']);
    expect([tela.radio.value, tela.radio.touched]).toEqual(['1', false]);

    const [numero, texto] = elemento.querySelectorAll<HTMLElement>('form-campo-radio button');
    // "Texto" is the marked one, so this press takes the choice back.
    texto.click();
    expect(tela.radio.value).toBeNull();
    numero.click();
    // `toBe` demands the option object itself: a press stores the whole option, not its `valor`.
    expect(tela.radio.value).toBe(NUMERO);

    // `reset` also clears `touched`, so the true found below comes from the dropped choice and not
    // from the clicks above.
    tela.radio.reset(NUMERO);
    tela.opcoes.set([TEXTO]);
    await vi.advanceTimersByTimeAsync(50);
    expect([tela.radio.value, tela.radio.touched]).toEqual([null, true]);
  });

  it('segments: tell 1 from "1" and always hold a choice unless told otherwise', async () => {
    const { tela, elemento } = await montar(({ segmento }) => segmento.setValue('1'));
    const segmentos = elemento.querySelector('ion-segment')!;
    tela.opcoes.set([NUMERO, TEXTO]);
    await vi.advanceTimersByTimeAsync(300);
    // The segment's value carries the type: '"1"', with quotes, is the text, while the number
    // would be '1'.
    expect(segmentos.value).toBe('"1"');
    expect([tela.segmento.value, tela.segmento.touched]).toEqual(['1', false]);

    tela.opcoes.set([OUTRA, NUMERO]);
    // The old choice is no longer offered, but the field waits before it moves to the first
    // option: at 249 ms '1' is still there, at 269 ms OUTRA has taken its place.
    await vi.advanceTimersByTimeAsync(249);
    expect(tela.segmento.value).toBe('1');
    await vi.advanceTimersByTimeAsync(20);
    expect([tela.segmento.value, tela.segmento.touched]).toEqual([OUTRA, true]);

    // Without quotes, '1' leads back to the option with the number.
    segmentos.dispatchEvent(new CustomEvent('ionChange', { detail: { value: '1' } }));
    await vi.advanceTimersByTimeAsync(50);
    expect(tela.segmento.value).toBe(NUMERO);

    // With `marcarPrimeiro` off, an empty field stays empty even when a single option is offered.
    tela.marcarPrimeiro.set(false);
    tela.segmento.setValue(null);
    tela.opcoes.set([OUTRA]);
    await vi.advanceTimersByTimeAsync(300);
    expect(tela.segmento.value).toBeNull();
  });

  it('leaves nothing of itself in a field that outlives it', async () => {
    const { fixture, tela } = await montar();
    tela.opcoes.set([NUMERO, TEXTO]);
    await vi.advanceTimersByTimeAsync(300);
    fixture.destroy();
    // An own `markAsTouched` on the control would hide the one of its class, and would stay behind
    // after the component has gone.
    expect(Object.hasOwn(tela.segmento, 'markAsTouched')).toBe(false);
  });

  it('order buttons: move a row by one or to a typed place, and know the ends of the list', async () => {
    const { tela, elemento } = await montar();
    const barra = (linha: number) =>
      elemento.querySelectorAll<HTMLElement>('form-botoes-ordem-campos')[linha];
    const botoes = (linha: number) =>
      [...barra(linha).querySelectorAll('ion-button')].map(({ title }) => title);
    const clicar = async (linha: number, nome: string) => {
      barra(linha).querySelector<HTMLElement>(`[title="${nome}"]`)!.click();
      await vi.advanceTimersByTimeAsync(250);
    };
    // Types a place, counted from 1, into the row's field and returns the new order. The focus
    // empties the field, and the blur is what carries out the move.
    const levar = async (linha: number, posicao: string) => {
      const campo = barra(linha).querySelector('input')!;
      campo.dispatchEvent(new Event('focus'));
      expect(campo.value).toBe('');
      campo.value = posicao;
      campo.dispatchEvent(new Event('blur'));
      await vi.advanceTimersByTimeAsync(250);
      return tela.linhas.value.join('');
    };
    expect(botoes(0)).toEqual(['Mover para baixo', 'Remover']);
    expect(botoes(3)).toEqual(['Mover para cima', 'Remover']);

    // 2.7 is cut to 2, so d goes to second place; rounding to 3 would give "abdc". An empty text
    // moves nothing. -4 is held to the first place and 99 to the last.
    expect(await levar(3, '2.7')).toBe('adbc');
    expect(await levar(1, '')).toBe('adbc');
    expect(await levar(2, '-4')).toBe('badc');
    expect(await levar(0, '99')).toBe('adcb');
    expect([...elemento.querySelectorAll('input')].map(({ value }) => value)).toEqual([
      '1',
      '2',
      '3',
      '4',
    ]);

    // From "adcb", a moves down to give "dacb", then c moves up to give "dcab". `click()` from a
    // script moves no focus, so the focus found in row 1 was put there by the component.
    await clicar(0, 'Mover para baixo');
    await clicar(2, 'Mover para cima');
    // Ready for the next press, though the row has moved.
    expect(barra(1).contains(document.activeElement)).toBe(true);
    expect(tela.linhas.value.join('')).toBe('dcab');
    // Three of four rows go; the one left is both first and last and has no button to move it.
    for (let i = 0; i < 3; i++) await clicar(0, 'Remover');
    expect(botoes(0)).toEqual(['Remover']);
  });
});
