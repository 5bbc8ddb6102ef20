/*
 * Presses the buttons for services and agendas in a browser page and reads the outcome from the
 * form control around them. A choice is complete once it has both a service and an agenda; it then
 * joins the control's value as an entry whose `extras` name the agenda. Half a choice shows in the
 * control's validity and message instead. `montar` offers a bare control with inputs that can
 * change, while a form with a submit button serves for toasts and scrolling. Expectations poll,
 * since the value may follow a press with a delay.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { page } from 'vitest/browser';
import { ModaisDeTeste } from '../../../../testing/modais';
import { ModaisService } from '../../../core/dialogs/modais.service';
import type { OpcaoServico } from '../../../core/establishment/servico.model';
import { I18n } from '../../../core/time/i18n';
import { AMBIENTE, I18N } from '../../../core/tokens';
import { IMPORTS_FORMULARIO } from '../../../forms/imports-formulario';
import type { ServicoEscolhido } from '../../horario.model';
import { CampoServicosAgendamentoComponent } from './campo-servicos-agendamento.component';

const servico = (valor: string, agendas: string[]): OpcaoServico => ({
  valor,
  label: valor,
  extras: { agendas, duracao: '00:30', duracaoCliente: '00:30' },
});
const AGENDAS = ['Ana', 'Bia'].map((valor) => ({ valor, label: valor }));
/**
 * Corte can be done by both agendas and needs a choice between them; Barba and Unhas have one
 * agenda each, which is taken without asking.
 */
const SERVICOS = [
  servico('Corte', ['Ana', 'Bia']),
  servico('Barba', ['Ana']),
  servico('Unhas', ['Bia']),
];

@Component({
  selector: 'app-teste',
  imports: [CampoServicosAgendamentoComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-campo-servicos-agendamento
      [formControl]="campo"
      [agendarSomenteComUmaAgenda]="uma()"
      [agenda]="agenda()"
      [agendas]="agendas"
      [servico]="servico()"
      [servicos]="servicos()"
    />
  `,
})
class TesteComponent {
  protected readonly agendas = AGENDAS;
  readonly servicos = signal(SERVICOS);
  readonly uma = signal(false);
  readonly agenda = signal<string | null>(null);
  readonly servico = signal<string | null>(null);
  readonly campo = new FormControl<ServicoEscolhido[] | null>(null);
}

/**
 * Unlike the bare control above, this one is required from the start and sits in a form, so
 * submitting it empty yields a toast.
 */
@Component({
  selector: 'app-teste-formulario',
  imports: [CampoServicosAgendamentoComponent, IMPORTS_FORMULARIO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      <div>
        <app-campo-servicos-agendamento
          formControlName="servicos"
          formCampoFormulario
          [agendas]="agendas"
          [servicos]="servicos"
        />
      </div>
      <button>Enviar</button>
    </form>
  `,
})
class TesteFormularioComponent {
  protected readonly agendas = AGENDAS;
  protected readonly servicos = SERVICOS;
  protected readonly formulario = new FormGroup({
    servicos: new FormControl<ServicoEscolhido[] | null>(null, Validators.required),
  });
}

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ mode: 'md' }),
      { provide: ModaisService, useClass: ModaisDeTeste },
      { provide: I18N, useExisting: I18n },
      { provide: AMBIENTE, useValue: {} },
    ],
  });
});

async function montar() {
  const fixture = TestBed.createComponent(TesteComponent);
  await fixture.whenStable();
  const elemento: HTMLElement = fixture.nativeElement;
  // `offsetParent` is null inside `display: none`, so fields that are closed but still in the page
  // are not counted.
  const visiveis = (seletor: string) =>
    [...elemento.querySelectorAll<HTMLElement>(seletor)].filter((um) => um.offsetParent);
  // `exact` tells 'Barba' from 'Alterar Barba' and 'Remover Barba'.
  const clicar = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const { agenda, campo, servico, servicos, uma } = fixture.componentInstance;
  const comAgendas = () => campo.value?.map((um) => `${um.valor} com ${um.extras?.agenda}`);
  return { visiveis, clicar, agenda, campo, servico, servicos, uma, comAgendas };
}

it('adds a service as soon as its agenda is known, changes it in its place, and removes it', async () => {
  const { clicar, campo, comAgendas, visiveis } = await montar();
  await clicar('Barba');
  await expect.poll(() => comAgendas()).toEqual(['Barba com Ana']);
  await expect.poll(() => visiveis('form-campo-marcar')).toHaveLength(0);

  await clicar('Adicionar mais serviços');
  await clicar('Corte');
  await clicar('Bia');
  const dois = ['Barba com Ana', 'Corte com Bia'];
  await expect.poll(() => comAgendas()).toEqual(dois);

  await clicar('Alterar Barba');
  await expect
    .poll(() => visiveis('button.marcado').map((um) => um.textContent?.trim()))
    .toEqual(['Barba', 'Ana']);
  // Corte is in the list already, with Bia. The edited entry takes it over with Ana, and one Corte
  // remains instead of two.
  await clicar('Corte');
  await expect.poll(() => comAgendas()).toEqual(['Corte com Ana']);
  // Pressed before the entry's own choices stand in the fields.
  await clicar('Alterar Corte');
  await clicar('Bia');
  await expect.poll(() => comAgendas()).toEqual(['Corte com Bia']);

  await clicar('Remover Corte');
  // The last removal leaves null, not an empty list, and both fields open again.
  await expect.poll(() => campo.value).toBeNull();
  await expect.poll(() => visiveis('form-campo-marcar')).toHaveLength(2);
});

it('sends no booking without the service that still needs an agenda', async () => {
  const { clicar, campo, comAgendas } = await montar();
  // Who presses the only agenda, too, before the fields close, does not take it back.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
  await clicar('Barba');
  // Only intervals and `Date` are faked, so by that clock Ana is pressed 300 ms after Barba, and
  // another 1,000 ms let the choice settle.
  vi.advanceTimersByTime(300);
  await clicar('Ana');
  vi.advanceTimersByTime(1_000);
  vi.useRealTimers();
  await expect.poll(() => comAgendas()).toEqual(['Barba com Ana']);

  await clicar('Adicionar mais serviços');
  // Two agendas do Corte, so it stays half chosen. The control turns invalid although Barba is
  // complete, until 'Fechar' drops the open choice.
  await clicar('Corte');
  await expect.poll(() => campo.invalid).toBe(true);
  await clicar('Fechar');
  await expect.poll(() => campo.valid).toBe(true);
});

it('names the field that the first choice still needs, where one is asked for', async () => {
  const { clicar, campo } = await montar();
  const falta = () => campo.errors?.['customizado']?.mensagem;
  await clicar('Ana');
  // An agenda alone is no error while the control may stay empty.
  expect(falta()).toBeUndefined();
  campo.addValidators(Validators.required);
  // A second press takes Ana back, which leaves Corte as the only half; further down the halves
  // are swapped the same way.
  await clicar('Ana');
  await clicar('Corte');
  await expect.poll(falta).toBe('Selecione a agenda para: Corte');
  await clicar('Corte');
  await clicar('Ana');
  await expect.poll(falta).toBe('Selecione o serviço!');
});

it('leads to the row that lacks its choice, and to the error below it also on a small screen', async () => {
  const fixture = TestBed.createComponent(TesteFormularioComponent);
  await fixture.whenStable();
  const { toasts } = TestBed.inject(ModaisService) as unknown as ModaisDeTeste;
  const elemento: HTMLElement = fixture.nativeElement;
  const [servico] = elemento.querySelectorAll<HTMLElement>('form-linha');
  // Makes the row taller than the screen, so its top and the error below cannot be in view
  // together.
  servico.style.minHeight = '200vh';
  // The fields show errors only once the page stands.
  await new Promise((pronto) => setTimeout(pronto, 600));
  // The page around the tests doesn't scroll by itself.
  const clicar = (texto: string) =>
    [...elemento.querySelectorAll('button')].find((um) => um.textContent.trim() === texto)!.click();
  clicar('Enviar');
  // `splice(0)` empties the list while reading it, so the later check sees only the toasts of the
  // second submit.
  await expect.poll(() => toasts.splice(0)).toEqual(['Serviço: Campo Obrigatório!']);

  clicar('Ana');
  clicar('Enviar');
  await expect.poll(() => toasts).toEqual(['Selecione o serviço!']);
  const erro = servico.querySelector('[formCampoFormularioErro]')!;
  expect(erro.textContent).toBe('Selecione o serviço!');
  // The error must lie in the window with its whole height; polling leaves time to scroll.
  const naTela = () => {
    const { top, bottom } = erro.getBoundingClientRect();
    return top >= 0 && bottom <= innerHeight;
  };
  await expect.poll(naTela).toBe(true);
});

it('keeps all services with one agenda where the establishment wants it', async () => {
  const { clicar, campo, comAgendas, uma, visiveis } = await montar();
  uma.set(true);
  const [corte] = SERVICOS;
  // A written entry names its agenda in `extras`, beside the list of those that could do it.
  const extras = { ...corte.extras, agenda: 'Ana', nomeAgenda: 'Ana' };
  campo.setValue([{ ...corte, extras }]);
  await clicar('Adicionar mais serviços');
  // One field instead of two: Corte has settled on Ana, so only the service is asked for.
  await expect.poll(() => visiveis('form-campo-marcar')).toHaveLength(1);
  await clicar('Barba');
  await expect.poll(() => comAgendas()).toEqual(['Corte com Ana', 'Barba com Ana']);
});

it('takes the service that it is given to the agenda that does it', async () => {
  const { agenda, comAgendas, servico } = await montar();
  agenda.set('Bia');
  // Waits until the choice of Bia has hidden Barba, which she does not do. The given service then
  // has to win over the given agenda.
  await expect.poll(() => page.getByRole('button', { name: 'Barba' }).elements()).toEqual([]);
  servico.set('Barba');
  await expect.poll(() => comAgendas()).toEqual(['Barba com Ana']);
});

it('chooses what alone is left to choose, also where other choices were offered until then', async () => {
  const { campo, clicar, comAgendas, servicos } = await montar();
  await clicar('Unhas');
  // A package is pressed before the service has become a line: Bia does not do it.
  campo.setValue(null);
  // Unhas has brought Bia with it, who cannot do Massagem; that choice must give way to Ana, the
  // only one left.
  servicos.set([servico('Massagem', ['Ana'])]);
  await expect.poll(() => comAgendas()).toEqual(['Massagem com Ana']);
});
