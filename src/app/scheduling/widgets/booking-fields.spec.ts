/*
 * Runs the service field and the question field of a booking together in one reactive form, in a
 * real browser. A small host component binds both fields to the form and records what is
 * submitted; montar creates it and returns helpers that press buttons and look for visible
 * elements. The tests act as a user would and then read the form's value. Since the fields report
 * their changes asynchronously, most expectations poll until the value has arrived.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { page, userEvent } from 'vitest/browser';
import { ModaisDeTeste } from '../../../testing/modais';
import { ModaisService } from '../../core/dialogs/modais.service';
import type {
  InformativoServico,
  OpcaoServico,
  RespostaInformativo,
} from '../../core/establishment/servico.model';
import { I18n } from '../../core/time/i18n';
import { AMBIENTE, I18N } from '../../core/tokens';
import { FormCampoFormularioDirective } from '../../forms/form-campo-formulario.directive';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import type { ServicoEscolhido } from '../horario.model';
import { validarInformativosObrigatorios } from '../informativos.rules';
import { CampoInformativosAgendamentoComponent } from './campo-informativos-agendamento/campo-informativos-agendamento.component';
import { CampoServicosAgendamentoComponent } from './campo-servicos-agendamento/campo-servicos-agendamento.component';

const servico = (valor: string, agendas: string[]): OpcaoServico => ({
  valor,
  label: valor,
  extras: { agendas, duracao: '00:30', duracaoCliente: '00:30' },
});
const AGENDAS = ['Ana', 'Bia'].map((valor) => ({ valor, label: valor }));
/**
 * Corte can be done by two agendas and Barba by one. The tests rest on this difference: Barba is
 * complete as soon as it is pressed, while Corte still waits for a choice.
 */
const SERVICOS = [servico('Corte', ['Ana', 'Bia']), servico('Barba', ['Ana'])];

/**
 * The overrides come last, so a notice can switch off campoPreenchimento, which is on by default
 * here.
 */
const campo = (id: string, mais: Partial<InformativoServico> = {}): InformativoServico => ({
  id,
  titulo: id,
  campoPreenchimento: true,
  ...mais,
});
const NOME = campo('Nome', { tipo: 'texto-simples', obrigatorio: true });
const CPF = campo('CPF', { tipo: 'cpf' });
const AVISO = campo('Aviso', { campoPreenchimento: false, descricao: 'Chegue antes' });

@Component({
  selector: 'app-teste',
  imports: [
    CampoInformativosAgendamentoComponent,
    CampoServicosAgendamentoComponent,
    FormCampoFormularioDirective,
    FormFormularioDirective,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario" (formSubmit)="enviados.push(formulario.value)">
      <app-campo-servicos-agendamento
        formControlName="servicos"
        [agendarSomenteComUmaAgenda]="uma()"
        [agendas]="agendas"
        [servicos]="servicos"
      />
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
  protected readonly agendas = AGENDAS;
  protected readonly servicos = SERVICOS;
  /**
   * Signals, because the host is OnPush: setting one from a test refreshes the template, which a
   * plain field would not do.
   */
  readonly uma = signal(false);
  readonly informativos = signal<InformativoServico[] | null>(null);
  /**
   * Gets the form's value at the moment of each submit, so a test can see what would have been
   * sent.
   */
  readonly enviados: unknown[] = [];
  readonly formulario = new FormGroup({
    servicos: new FormControl<ServicoEscolhido[] | null>(null),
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
  const elemento: HTMLElement = fixture.nativeElement;
  // An element inside something with display: none has no offsetParent, so this leaves out fields
  // that are in the DOM but hidden.
  const visiveis = (seletor: string) =>
    [...elemento.querySelectorAll<HTMLElement>(seletor)].filter((um) => um.offsetParent);
  // The exact match matters: without it "Barba" would also fit the buttons "Alterar Barba" and
  // "Remover Barba".
  const clicar = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const { formulario, uma, informativos, enviados } = fixture.componentInstance;
  return { visiveis, clicar, formulario, uma, informativos, enviados };
}

describe('Services of a booking', () => {
  // Shortens each chosen service to a text such as "Barba com Ana"; the result stays null or
  // undefined while the form has no services.
  const comAgendas = (formulario: FormGroup) =>
    (formulario.value.servicos as ServicoEscolhido[] | null)?.map(
      ({ valor, extras }) => `${valor} com ${extras?.agenda}`,
    );

  it('adds a service as soon as its agenda is known, changes it in its place, and removes it', async () => {
    const { clicar, formulario, visiveis } = await montar();
    // Ana is the only agenda for Barba, so she is filled in without being pressed, and the choice
    // closes.
    await clicar('Barba');
    await expect.poll(() => comAgendas(formulario)).toEqual(['Barba com Ana']);
    await expect.poll(() => visiveis('form-campo-marcar')).toHaveLength(0);

    await clicar('Adicionar mais serviços');
    await clicar('Corte');
    await clicar('Bia');
    const dois = ['Barba com Ana', 'Corte com Bia'];
    await expect.poll(() => comAgendas(formulario)).toEqual(dois);

    // Changing a service opens the choice again with its present service and agenda marked.
    await clicar('Alterar Barba');
    await expect
      .poll(() => visiveis('button.marcado').map((um) => um.textContent?.trim()))
      .toEqual(['Barba', 'Ana']);
    // Ana stays marked and can do Corte too, so the changed entry is complete at once. The Corte
    // with Bia that was in the list is gone afterwards: the service is not booked twice.
    await clicar('Corte');
    await expect.poll(() => comAgendas(formulario)).toEqual(['Corte com Ana']);

    await clicar('Remover Corte');
    // Removing the last service gives null rather than an empty list, and the choices of service
    // and agenda are open again.
    await expect.poll(() => formulario.value.servicos).toBeNull();
    await expect.poll(() => visiveis('form-campo-marcar')).toHaveLength(2);
  });

  it('sends no booking without the service that still needs an agenda', async () => {
    const { clicar, formulario } = await montar();
    // Who presses the only agenda, too, does not take it back.
    await clicar('Barba');
    await clicar('Ana');
    await expect.poll(() => comAgendas(formulario)).toEqual(['Barba com Ana']);

    await clicar('Adicionar mais serviços');
    // Corte has two agendas, so it is unfinished here and makes the whole form invalid, although
    // Barba is complete. Closing the choice drops the unfinished service, and the form is valid
    // again.
    await clicar('Corte');
    await expect.poll(() => formulario.invalid).toBe(true);
    await clicar('Fechar');
    await expect.poll(() => formulario.valid).toBe(true);
  });

  it('keeps all services with one agenda where the establishment wants it', async () => {
    const { clicar, formulario, uma, visiveis } = await montar();
    uma.set(true);
    const [corte] = SERVICOS;
    const extras = { ...corte.extras, agenda: 'Ana', nomeAgenda: 'Ana' };
    // The booking starts with a service that already has Ana. Adding another one then shows a
    // single choice, that of the service, and the agenda is taken over from the first.
    formulario.patchValue({ servicos: [{ ...corte, extras }] });
    await clicar('Adicionar mais serviços');
    await expect.poll(() => visiveis('form-campo-marcar')).toHaveLength(1);
    await clicar('Barba');
    await expect.poll(() => comAgendas(formulario)).toEqual(['Corte com Ana', 'Barba com Ana']);
  });
});

describe('Questions of a booking', () => {
  // Answers by the id of their question. A question without a reported answer has no key, which
  // differs from a key with null.
  const respostas = (formulario: FormGroup) =>
    Object.fromEntries(
      ((formulario.value.informativos as RespostaInformativo[] | null) ?? []).map((um) => [
        um.id,
        um.valor,
      ]),
    );
  const digitar = (rotulo: string, texto: string) =>
    userEvent.fill(page.getByRole('textbox', { name: rotulo }), texto);

  it('reports what is answered rightly, and keeps answers while the questions change', async () => {
    const { formulario, informativos } = await montar();
    // The same question is given twice, as two services of one booking may both ask it.
    informativos.set([AVISO, NOME, CPF, NOME]);
    // The notice and the optional empty CPF are reported with null, while the required Nome is
    // left out until it is filled in. Showing questions must not mark the form as touched.
    await expect.poll(() => respostas(formulario)).toEqual({ Aviso: null, CPF: null });
    expect(formulario.touched).toBe(false);

    await digitar('Nome', 'Rex');
    // Eleven equal digits are not a valid CPF, so its key disappears from the answers instead of
    // carrying the wrong text.
    await digitar('CPF', '11111111111');
    await expect.poll(() => respostas(formulario)).toEqual({ Aviso: null, Nome: 'Rex' });
    // Nome stays among the questions and must keep "Rex", although the list around it is replaced.
    informativos.set([NOME, campo('Casa', { tipo: 'endereco' })]);
    await digitar('Endereço Completo', 'Rua A, 1');
    const Casa = { endereco: 'Rua A, 1', localizacao: null };
    await expect.poll(() => respostas(formulario)).toMatchObject({ Nome: 'Rex', Casa });
    // Writing null from outside empties the fields as well, so the earlier answers do not come
    // back.
    formulario.patchValue({ informativos: null });
    await expect.poll(() => respostas(formulario)).toEqual({});
  });

  it('sends the answer that is still being typed', async () => {
    const { formulario, informativos, enviados, clicar } = await montar();
    informativos.set([NOME]);
    // setValidators does not validate by itself; the next change of the value does. Hence the poll
    // for the empty list before the errors are read.
    formulario.controls.informativos.setValidators(validarInformativosObrigatorios([NOME]));
    await expect.poll(() => formulario.value.informativos).toEqual([]);
    expect(formulario.controls.informativos.errors?.['customizado'].mensagem).toBe(
      "Preencha o campo obrigatório: 'Nome'",
    );
    await digitar('Nome', 'Rex');
    // Nothing leaves the text field on purpose before this press, so the submit has to pick up the
    // text that was just typed.
    await clicar('Enviar');
    await expect.poll(() => enviados).toMatchObject([{ informativos: [{ valor: 'Rex' }] }]);
  });
});
