/*
 * Puts fields of different kinds into one real form and checks what only shows between them: the
 * way Enter takes, the message that wins, and whether half-typed text stops the form from being
 * sent. Toasts are collected in a list instead of being shown, and two counters tell a submit by
 * the browser from one that the form directive lets through. The waits are needed because fields
 * register, move the focus and report errors with a delay.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { provideIonicAngular } from '@ionic/angular/provide';
import type { ToastOptions } from '@ionic/core';
import { userEvent } from 'vitest/browser';
import { ModaisService } from '../core/dialogs/modais.service';
import { OpcoesPaisesTelefone } from '../core/enums/geral';
import { I18n } from '../core/time/i18n';
import { I18N } from '../core/tokens';
import { FormCampoCodigoComponent } from './form-campo-codigo/form-campo-codigo.component';
import { FormCampoDataHoraComponent } from './form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoDiaMesAnoComponent } from './form-campo-dia-mes-ano/form-campo-dia-mes-ano.component';
import { FormCampoHorarioComponent } from './form-campo-horario/form-campo-horario.component';
import { FormCampoQuantidadeComponent } from './form-campo-quantidade/form-campo-quantidade.component';
import { FormCampoTelefoneComponent } from './form-campo-telefone/form-campo-telefone.component';
import { IMPORTS_FORMULARIO } from './imports-formulario';

@Component({
  selector: 'app-teste',
  imports: [
    IMPORTS_FORMULARIO,
    IonInput,
    FormCampoCodigoComponent,
    FormCampoDataHoraComponent,
    FormCampoDiaMesAnoComponent,
    FormCampoHorarioComponent,
    FormCampoQuantidadeComponent,
    FormCampoTelefoneComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form
      formFormulario
      [formGroup]="formulario"
      (submit)="enviados = enviados + 1"
      (formSubmit)="salvos = salvos + 1"
    >
      <form-campo-horario formControlName="horario" formCampoFormulario />
      <form-campo-data-hora formControlName="pagamento" formCampoFormulario />
      @if (comTelefone()) {
        <form-campo-telefone formControlName="telefone" formCampoFormulario />
      }
      <ion-input formControlName="nome" formCampoFormulario />
      <form-campo-dia-mes-ano formControlName="nascimento" formCampoFormulario />
      <form-campo-quantidade formControlName="quantidade" formCampoFormulario />
      <form-campo-codigo formControlName="codigo" formCampoFormulario />
      <button>Salvar</button>
    </form>
  `,
})
class TesteComponent {
  /**
   * Counts the browser's submits, including those the form then holds back; `salvos` counts the
   * ones that get through.
   */
  enviados = 0;
  salvos = 0;
  /**
   * Takes the phone field off the page while its control stays in the group.
   */
  readonly comTelefone = signal(true);
  /**
   * No control has a validator at first, so an error in these tests comes from typed text unless a
   * test adds one.
   */
  readonly formulario = new FormGroup({
    horario: new FormControl('09:00'),
    pagamento: new FormControl(new Date()),
    telefone: new FormControl(null),
    nome: new FormControl(null),
    nascimento: new FormControl(null),
    quantidade: new FormControl(1),
    codigo: new FormControl(null),
  });
}

async function montar() {
  const toasts: unknown[] = [];
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ mode: 'md' }),
      { provide: I18N, useExisting: I18n },
      {
        provide: ModaisService,
        useValue: { mostrarToast: async ({ message }: ToastOptions) => void toasts.push(message) },
      },
    ],
  });
  const i18n = TestBed.inject(I18n);
  // The phone field's countries are set by hand, before the component is created.
  i18n.OP_PAISES = OpcoesPaisesTelefone;
  i18n.OP_PAIS = OpcoesPaisesTelefone[0];
  const fixture = TestBed.createComponent(TesteComponent);
  await fixture.whenStable();
  const elemento: HTMLElement = fixture.nativeElement;
  // The name field registers itself only after Ionic has handed over its native input.
  await elemento.querySelector('ion-input')!.getInputElement();
  // The order of the fields is made a moment after the last of them is there.
  await new Promise((resolve) => setTimeout(resolve, 500));
  return { fixture, elemento, toasts };
}

it('Enter leads through all that is typed into, and only the last of it sends the form', async () => {
  const { fixture, elemento } = await montar();
  const entradas = [...elemento.querySelectorAll('input')];
  // Phone, name, the three parts of the birth date, quantity and the six places of the code make
  // 12. The two fields with a time add no input as long as nobody types in them.
  expect(entradas).toHaveLength(1 + 1 + 3 + 1 + 6);
  entradas[0].focus();
  for (const [i] of entradas.entries()) {
    // Polled, because the focus moves only after a short pause. The loop checks before each Enter
    // that nothing was sent yet, so the twelfth Enter alone may submit.
    await expect.poll(() => entradas.indexOf(document.activeElement as HTMLInputElement)).toBe(i);
    expect(fixture.componentInstance.enviados).toBe(0);
    await userEvent.keyboard('{Enter}');
  }
  expect(fixture.componentInstance.enviados).toBe(1);
});

it('says of half a phone number what it lacks, not that the field is empty', async () => {
  const { fixture, elemento, toasts } = await montar();
  const { telefone } = fixture.componentInstance.formulario.controls;
  // The value stays null while the number is incomplete, so the required error applies as well and
  // competes with the field's own warning.
  telefone.addValidators(Validators.required);
  telefone.updateValueAndValidity();
  await userEvent.type(elemento.querySelector('input')!, '5198888');
  elemento.querySelector<HTMLElement>('form > button')!.click();

  const falta = 'Informe o número completo! (00) 00000-0000';
  // Compares the whole list: one message, and no second one about an empty field.
  await expect.poll(() => toasts).toEqual([falta]);
  await expect.poll(() => elemento.textContent).toContain(falta);
  expect(elemento.textContent).not.toContain('Campo Obrigatório!');
});

it('does not send half a phone number, date or time, which would be gone without a word', async () => {
  const { fixture, elemento, toasts } = await montar();
  const salvar = () => elemento.querySelector<HTMLElement>('form > button')!.click();
  // The second input, skipped here, is the name; the third is the day of the birth date.
  const [telefone, , dia] = elemento.querySelectorAll('input');
  for (const [campo, texto, aviso] of [
    [telefone, '5133331020', 'Informe o número completo! (00) 00000-0000'],
    [dia, '5', 'Informe a data completa!'],
  ] as const) {
    await userEvent.fill(campo, texto);
    salvar();
    // Taking the messages out empties the list, so each round sees just its own.
    await expect.poll(() => toasts.splice(0)).toEqual([aviso]);
    await expect.poll(() => elemento.textContent).toContain(aviso);
    // Emptied again, or this field would still hold up the next round.
    await userEvent.fill(campo, '');
  }
  // The time field is tried on its own and inside the date-time field; `form >` keeps the first
  // selector from matching the inner one.
  for (const campo of ['form > form-campo-horario', 'form-campo-data-hora form-campo-horario']) {
    const horario = () => elemento.querySelector<HTMLElement>(`${campo} .campo`)!;
    horario().click();
    // Three digits are no time yet. The four typed after the check complete it, so this field no
    // longer blocks the form.
    await userEvent.keyboard('143');
    salvar();
    await expect.poll(() => toasts.splice(0)).toEqual(['Horário incompleto, ex: 00:00!']);
    horario().click();
    await userEvent.keyboard('1430');
  }
  // What is no longer there holds nothing up.
  await userEvent.fill(telefone, '51');
  salvar();
  await expect.poll(() => toasts).toHaveLength(1);
  // None of the attempts so far got through, though each was a submit for the browser.
  expect(fixture.componentInstance.salvos).toBe(0);
  // The control still belongs to the group; destroying its field drops the error of the typed
  // text, and the form can be sent.
  fixture.componentInstance.comTelefone.set(false);
  await fixture.whenStable();
  salvar();
  await expect.poll(() => fixture.componentInstance.salvos).toBe(1);
});
