/*
 * Drives the questions field in a browser page, inside a small form that binds it through
 * `formControlName` and feeds it questions through a signal. `montar` builds this form anew for
 * each test and hands out the signal, the form and the list of submitted values. The tests type by
 * label and then poll, since answers reach the form 750 ms after the last change, or 400 ms after
 * a submit. An answer that is wrong or missing shows by its absence from the value.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { page, userEvent } from 'vitest/browser';
import { ModaisDeTeste } from '../../../../testing/modais';
import { ModaisService } from '../../../core/dialogs/modais.service';
import type {
  InformativoServico,
  RespostaInformativo,
} from '../../../core/establishment/servico.model';
import { I18n } from '../../../core/time/i18n';
import { AMBIENTE, I18N } from '../../../core/tokens';
import { FormCampoFormularioDirective } from '../../../forms/form-campo-formulario.directive';
import { FormFormularioDirective } from '../../../forms/form-formulario.directive';
import { validarInformativosObrigatorios } from '../../informativos.rules';
import { CampoInformativosAgendamentoComponent } from './campo-informativos-agendamento.component';

const campo = (id: string, mais: Partial<InformativoServico> = {}): InformativoServico => ({
  id,
  titulo: id,
  campoPreenchimento: true,
  ...mais,
});
const NOME = campo('Nome', { tipo: 'texto-simples', obrigatorio: true });
const CPF = campo('CPF', { tipo: 'cpf' });
/**
 * `campoPreenchimento: false` makes it a notice: it gets no validators, so it is reported with
 * null though nobody can answer it.
 */
const AVISO = campo('Aviso', { campoPreenchimento: false, descricao: 'Chegue antes' });

/**
 * Plays the screen around the field. `enviados` gets one entry for each `formSubmit`, so a submit
 * that was held back leaves no trace in it.
 */
@Component({
  selector: 'app-teste',
  imports: [
    CampoInformativosAgendamentoComponent,
    FormCampoFormularioDirective,
    FormFormularioDirective,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario" (formSubmit)="enviados.push(formulario.value)">
      <app-campo-informativos-agendamento
        formControlName="informativos"
        formCampoFormulario
        [informativos]="informativos()"
      />
      <button type="submit">Enviar</button>
    </form>
  `,
})
class TesteComponent {
  readonly informativos = signal<InformativoServico[] | null>(null);
  readonly enviados: unknown[] = [];
  readonly formulario = new FormGroup({
    informativos: new FormControl<RespostaInformativo[] | null>(null),
  });
}

async function montar() {
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ mode: 'md' }),
      { provide: ModaisService, useClass: ModaisDeTeste },
      { provide: I18N, useExisting: I18n },
      { provide: AMBIENTE, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(TesteComponent);
  await fixture.whenStable();
  const { formulario, informativos, enviados } = fixture.componentInstance;
  const respostas = () =>
    Object.fromEntries((formulario.value.informativos ?? []).map(({ id, valor }) => [id, valor]));
  return { formulario, informativos, enviados, respostas };
}

/**
 * Finds the field by part of its label, as 'Nome' in 'Nome (Obrigatório)', and replaces its whole
 * text without leaving it.
 */
const digitar = (rotulo: string, texto: string) =>
  userEvent.fill(page.getByRole('textbox', { name: rotulo }), texto);

it('reports what is answered rightly, and keeps answers while the questions change', async () => {
  const { formulario, informativos, respostas } = await montar();
  // The empty `NOME` is required and so left out; the empty `CPF` is optional and counts as
  // answered with null.
  informativos.set([AVISO, NOME, CPF, NOME]);
  await expect.poll(() => respostas()).toEqual({ Aviso: null, CPF: null });
  // The first report comes without a keystroke, and only a dirty inner form marks the control as
  // touched.
  expect(formulario.touched).toBe(false);

  await digitar('Nome', 'Rex');
  await digitar('CPF', '11111111111');
  await expect.poll(() => respostas()).toEqual({ Aviso: null, Nome: 'Rex' });
  await userEvent.tab();
  await expect.element(page.getByText('CPF inválido!')).toBeVisible();

  // `Nome` keeps its control and with it 'Rex'. The wrong `CPF` stops counting, since only the
  // current questions are walked through.
  informativos.set([NOME, campo('Casa', { tipo: 'endereco' })]);
  await digitar('Endereço Completo', 'Rua A, 1');
  const Casa = { endereco: 'Rua A, 1', localizacao: null };
  await expect.poll(() => respostas()).toMatchObject({ Nome: 'Rex', Casa });
  formulario.patchValue({ informativos: null });
  await expect.poll(() => respostas()).toEqual({});
});

it.each(['texto-simples', 'inteiro-sf', 'cpf', 'hora', 'data', 'datahora', 'endereco'])(
  'keeps an answer as it was given when its question has become another one: %s',
  async (tipo) => {
    const { formulario, informativos } = await montar();
    const { informativos: respostas } = formulario.controls;
    const dada = { id: 'Medo', titulo: 'Medo do secador', mostrar: false, valor: 'Late 2 horas' };
    const pergunta = campo('Medo', { titulo: 'Agora', tipo, obrigatorio: true });
    // Written before the questions arrive, so the control of `Medo` is created from it: with its
    // text where the kind fits, else with null.
    respostas.setValue([dada]);
    informativos.set([NOME, pergunta]);
    await digitar('Nome', 'Rex');
    await expect.poll(() => respostas.value).toMatchObject([{ valor: 'Rex' }, dada]);
    // Stricter than the match above: the title stays 'Medo do secador' instead of 'Agora', and no
    // `tipo` is added.
    expect(respostas.value?.[1]).toEqual(dada);

    // A visit of that time can be saved; a new one needs the new answer.
    respostas.setValidators(validarInformativosObrigatorios([NOME, pergunta], [dada]));
    // Exchanging validators does not run them.
    respostas.updateValueAndValidity();
    expect(respostas.valid).toBe(true);
    respostas.setValidators(validarInformativosObrigatorios([NOME, pergunta]));
    respostas.updateValueAndValidity();
    // 'Late 2 horas' answers only a text question; the other six kinds ask anew.
    expect(respostas.valid).toBe(tipo === 'texto-simples');
  },
);

it('takes the new answer to a question that has become another one', async () => {
  const { formulario, informativos } = await montar();
  const { informativos: respostas } = formulario.controls;
  respostas.setValue([{ id: 'Medo', titulo: 'Medo do secador', valor: 'Late muito' }]);
  informativos.set([campo('Medo', { titulo: 'Peso (kg)', tipo: 'inteiro-sf' })]);
  // The field starts empty, as a number field cannot show 'Late muito'. 12 differs from the old
  // text and is not empty, so the answer is built anew with the present title and kind.
  await digitar('Peso', '12');
  await expect
    .poll(() => respostas.value)
    .toMatchObject([{ titulo: 'Peso (kg)', tipo: 'inteiro-sf', valor: 12 }]);
});

it('sends the answer that is still being typed', async () => {
  const { formulario, informativos, enviados } = await montar();
  informativos.set([NOME]);
  formulario.controls.informativos.setValidators(validarInformativosObrigatorios([NOME]));
  await expect.poll(() => formulario.value.informativos).toEqual([]);
  expect(formulario.controls.informativos.errors?.['customizado'].mensagem).toBe(
    "Preencha o campo obrigatório: 'Nome'",
  );
  await digitar('Nome', 'Rex');
  // Pressed without waiting for the 750 ms pause, so the submit has to start a pass of its own to
  // bring 'Rex' along.
  await page.getByRole('button', { name: 'Enviar' }).click();
  await expect.poll(() => enviados).toMatchObject([{ informativos: [{ valor: 'Rex' }] }]);
});

it('keeps the form open while an answer is wrong, which would be gone without a word', async () => {
  const { informativos, enviados, respostas } = await montar();
  informativos.set([CPF]);
  await expect.poll(() => respostas()).toEqual({ CPF: null });
  const enviar = () => page.getByRole('button', { name: 'Enviar' }).click();
  // The question is optional, so with '111' left out nothing would be missing; the warning has to
  // come from what was typed.
  await digitar('CPF', '111');
  await enviar();
  const { toasts } = TestBed.inject(ModaisService) as unknown as ModaisDeTeste;
  await expect.poll(() => toasts).toEqual(['CPF inválido!']);

  await digitar('CPF', '52998224725');
  await enviar();
  const valor = '529.982.247/25';
  // One entry in all: `toMatchObject` compares the length of arrays, so the first submit sent
  // nothing.
  await expect.poll(() => enviados).toMatchObject([{ informativos: [{ id: 'CPF', valor }] }]);
});
