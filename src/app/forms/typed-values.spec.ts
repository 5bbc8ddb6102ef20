/*
 * Checks how the form's fields turn keystrokes, pastes and button presses into form values, and
 * how written values come back onto the screen. One host component binds all the fields to
 * controls of its own, and every test builds a fresh one with `montar`. A test then acts on the
 * real inputs and compares the text on show with the value of the control, which often differ on
 * purpose. Where a field reacts later, the test polls or waits for the fixture to be stable before
 * it compares.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { userEvent } from 'vitest/browser';
import type { ChaveMascara } from '../core/format/masks';
import { I18n } from '../core/time/i18n';
import { I18N } from '../core/tokens';
import { FormCampoCodigoComponent } from './form-campo-codigo/form-campo-codigo.component';
import { FormCampoNumericoComponent } from './form-campo-numerico/form-campo-numerico.component';
import { FormCampoQuantidadeComponent } from './form-campo-quantidade/form-campo-quantidade.component';
import { FormCampoSelecaoComponent } from './form-campo-selecao/form-campo-selecao.component';
import { FormCampoTextoComponent } from './form-campo-texto/form-campo-texto.component';
import { FormMascaraDirective } from './form-mascara.directive';

@Component({
  selector: 'app-teste',
  imports: [
    FormCampoCodigoComponent,
    FormCampoNumericoComponent,
    FormCampoQuantidadeComponent,
    FormCampoSelecaoComponent,
    FormCampoTextoComponent,
    FormMascaraDirective,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-campo-texto [formControl]="texto" />
    <form-campo-numerico [formControl]="numero" [tipo]="tipo()" btnNegativoPositivo />
    <form-campo-quantidade
      [formControl]="quantidade"
      [valorMinimo]="1"
      [valorMaximo]="10"
      (mudanca)="quantidades.push($event)"
    />
    <form-campo-codigo [formControl]="codigo" />
    <form-campo-selecao [formControl]="selecao" [opcoes]="numeros" />
    <input class="documento" [formControl]="documento" [formMascara]="mascara()" />
  `,
})
class TesteComponent {
  /**
   * JavaScript lists whole-number keys in ascending order, so 1 comes before 2 although it is
   * written second; the selection test relies on that.
   */
  protected readonly numeros = { 2: 'Dois', 1: 'Um' };
  readonly texto = new FormControl<string | null>(null);
  readonly numero = new FormControl<number | null>(null);
  readonly tipo = signal('valor');
  readonly quantidade = new FormControl<number | null>(1);
  /**
   * Collects what the quantity field reports through `mudanca`, so that a test can also see
   * reports that should not have come.
   */
  readonly quantidades: number[] = [];
  readonly codigo = new FormControl<string | null>(null);
  readonly selecao = new FormControl<unknown>(null);
  /**
   * Eleven digits with a slash where a CPF has a dash: the mask test needs the digits, not this
   * punctuation.
   */
  readonly documento = new FormControl('529.982.247/25');
  readonly mascara = signal<ChaveMascara>('cpf');
}

/** Key by key into the field with the focus, with no pause between the keys however busy the machine is. */
function digitar(texto: string): void {
  for (const tecla of texto) document.execCommand('insertText', false, tecla);
}

describe('Typed values', () => {
  const montar = async () => {
    // Providers must be set before `createComponent`, because TestBed refuses changes once it has
    // created something.
    TestBed.configureTestingModule({
      providers: [provideIonicAngular({ mode: 'md' }), { provide: I18N, useExisting: I18n }],
    });
    const fixture = TestBed.createComponent(TesteComponent);
    await fixture.whenStable();
    const elemento: HTMLElement = fixture.nativeElement;
    // The `!` is for the type alone: without a match the result is still null, which the number
    // test uses to show that a button is gone.
    const achar = <E extends HTMLElement>(seletor: string) => elemento.querySelector<E>(seletor)!;
    return { fixture, tela: fixture.componentInstance, achar };
  };

  it('gives a text trimmed, once the typing has paused, and never over what was written since', async () => {
    const { tela, achar } = await montar();
    const area = await achar<HTMLIonTextareaElement>('ion-textarea').getInputElement();
    const valores: unknown[] = [];
    tela.texto.valueChanges.subscribe((valor) => valores.push(valor));
    area.focus();
    digitar(' Olá ');
    // The list holds one entry, so neither the first letters nor the untrimmed text reached the
    // form on the way.
    await expect.poll(() => valores).toEqual(['Olá']);
    expect(area.value).toBe(' Olá ');

    // Blanks alone count as empty, so the form gets null and not an empty text.
    await userEvent.fill(area, '  ');
    await expect.poll(() => tela.texto.value).toBeNull();

    digitar('rascunho');
    // Written in the same turn as the typing, while "rascunho" is still waiting to be reported.
    // The pause that follows gives such a late report time to show itself.
    tela.texto.setValue('gravado');
    await new Promise((resolve) => setTimeout(resolve, 400));
    expect(tela.texto.value).toBe('gravado');
    expect(area.value).toBe('gravado');
  });

  it('reads a number digit by digit, with the decimals of its kind', async () => {
    const { fixture, tela, achar } = await montar();
    const input = await achar<HTMLIonInputElement>('ion-input').getInputElement();
    // A function, because the button is looked up anew at each use: it leaves the page when the
    // value is 0.
    const sinal = () => achar('form-campo-numerico ion-button');
    // The letter is dropped and the digits fill up from the right: 1234 with two decimals reads
    // 12,34.
    await userEvent.type(input, '12a34');
    expect([input.value, tela.numero.value]).toEqual(['12,34', 12.34]);

    sinal().click();
    await expect.poll(() => input.value).toBe('-12,34');
    expect(tela.numero.value).toBe(-12.34);

    // The number stays and its text is written anew with three decimals. Reading the old digits
    // again would have made -1,234 of -12,34.
    tela.tipo.set('peso');
    await expect.poll(() => input.value).toBe('-12,340');

    // Zero has no sign to turn, so the button goes.
    tela.numero.setValue(0);
    await expect.poll(() => input.value).toBe('0,000');
    await fixture.whenStable();
    expect(sinal()).toBeNull();

    await userEvent.fill(input, '');
    expect(tela.numero.value).toBeNull();
  });

  // The kind decides what a lone dot means: "1.250" is 1.25 as a "peso" but 1250 as an "inteiro",
  // which has no decimals. A comma does mark decimals there, and they are cut off: "12,50" gives
  // 12.
  it.each([
    [' R$ 1.234,5 ', 'valor', 1234.5],
    ['12.5', 'valor', 12.5],
    ['1.250', 'peso', 1.25],
    ['12,50', 'inteiro', 12],
    ['1.250', 'inteiro', 1250],
  ])('reads the pasted "%s" as the %s that it is', async (colado, tipo, valor) => {
    const { fixture, tela, achar } = await montar();
    tela.tipo.set(tipo);
    // The new kind must have reached the field before the text does, or it would be read as a
    // "valor".
    await fixture.whenStable();
    const input = await achar<HTMLIonInputElement>('ion-input').getInputElement();
    input.focus();
    // As a paste does, without the clipboard that all tests share.
    const inputType = 'insertFromPaste';
    // An event made by a script inserts nothing; it just announces a paste. The next line puts the
    // text in as one piece.
    input.dispatchEvent(new InputEvent('beforeinput', { inputType, data: colado }));
    document.execCommand('insertText', false, colado);
    expect(tela.numero.value).toBe(valor);
  });

  it('keeps a quantity within its limits', async () => {
    const { fixture, tela, achar } = await montar();
    const input = achar<HTMLInputElement>('form-campo-quantidade input');
    const desabilitados = () =>
      ['.menos', '.mais'].map((botao) => achar<HTMLIonButtonElement>(botao).disabled);
    expect(desabilitados()).toEqual([true, false]);

    // The field shows a whole number, but the form keeps its 3.6: showing a written value must not
    // change it.
    tela.quantidade.setValue(3.6);
    await fixture.whenStable();
    expect(input.value).toBe('4');
    expect(tela.quantidade.value).toBe(3.6);

    achar('.menos').click();
    expect(tela.quantidade.value).toBe(3);

    // Entering the field empties it, so the digits typed next replace the old number and do not
    // join it.
    await userEvent.click(input);
    expect(input.value).toBe('');
    digitar('25');
    await expect.poll(() => input.value).toBe('10');
    expect(tela.quantidade.value).toBe(10);
    expect(desabilitados()).toEqual([false, true]);

    // Leaving, entering and leaving again without typing brings the 10 back, and adds nothing to
    // the reports.
    input.blur();
    input.focus();
    input.blur();
    await fixture.whenStable();
    expect(input.value).toBe('10');

    input.focus();
    await fixture.whenStable();
    // Typing and then deleting differs from not typing: the field is left empty by the user and
    // falls back to the minimum, 1.
    digitar('5');
    document.execCommand('delete');
    input.blur();
    await fixture.whenStable();
    expect(input.value).toBe('1');
    // One report each for the button, the capped 25 and the emptied field. The written 3.6 and the
    // passing 2 and 5 are absent.
    expect(tela.quantidades).toEqual([3, 10, 1]);
  });

  it('takes a code typed, corrected or filled in as a whole', async () => {
    const { fixture, tela, achar } = await montar();
    const valores: unknown[] = [];
    tela.codigo.valueChanges.subscribe((valor) => valores.push(valor));
    const caixas = [
      ...(fixture.nativeElement as HTMLElement).querySelectorAll<HTMLInputElement>(
        'form-campo-codigo input',
      ),
    ];
    // An underscore stands for an empty box, so a gap shows its position.
    const texto = () => caixas.map(({ value }) => value || '_').join('');
    await userEvent.click(caixas[0]);
    // The keys go to whichever box has the focus, so this also proves that the focus moves on and
    // that "x" takes up no box. The form hears of the code once, when it is complete.
    await userEvent.keyboard('12x3456');
    expect(valores).toEqual(['123456']);

    // Removes 6 and 5, then puts 7 in the fifth box. An incomplete code is null for the form,
    // reported once and not again for the later keys.
    await userEvent.keyboard('{Backspace}{Backspace}7');
    await fixture.whenStable();
    expect(texto()).toBe('12347_');
    expect(valores).toEqual(['123456', null]);

    achar('form-campo-codigo input').focus();
    // The first box receives the whole code, as when it is filled in automatically; the space is
    // dropped and the digits spread over the boxes.
    await userEvent.fill(caixas[0], '654 321');
    await fixture.whenStable();
    expect(texto()).toBe('654321');
    expect(tela.codigo.value).toBe('654321');

    tela.codigo.setValue(null);
    await fixture.whenStable();
    expect(texto()).toBe('______');
  });

  it('selects among whole numbers', async () => {
    const { fixture, tela, achar } = await montar();
    const select = achar<HTMLIonSelectElement>('ion-select');
    // Stands in for a choice in the picker, which hands over the key as text; the field has to
    // make a number of it.
    const escolher = (value: string) =>
      select.dispatchEvent(new CustomEvent('ionChange', { detail: { value } }));
    expect(
      [...select.querySelectorAll('ion-select-option')].map((opcao) => opcao.textContent!.trim()),
    ).toEqual(['', 'Um', 'Dois']);
    escolher('2');
    expect(tela.selecao.value).toBe(2);
    escolher('');
    expect(tela.selecao.value).toBeNull();

    // Each pair is a written value and the key then selected: 2 as text and 1 as a number both
    // find their option, while an option object selects nothing.
    for (const [escrito, chave] of [
      ['2', '2'],
      [{ valor: 1, label: 'Um' }, null],
      [1, '1'],
    ]) {
      tela.selecao.setValue(escrito);
      await fixture.whenStable();
      expect(select.value).toBe(chave);
    }
  });

  it('puts what was typed into another pattern', async () => {
    const { tela, achar } = await montar();
    // No key is pressed: the change of pattern alone must rewrite field and control. The eleven
    // digits fill the CNPJ pattern as far as 52.998.224/725 and stop before its dash.
    tela.mascara.set('cnpj');
    const { documento } = tela;
    await expect.poll(() => documento.value).toBe('52.998.224/725');
    expect(achar<HTMLInputElement>('.documento').value).toBe(documento.value);
  });
});
