/*
 * Puts the service picker and the extra-information field of a booking into one form, fed with
 * fixed sample data and no back end. Two small helpers build the services and the questions, and
 * the form's value is printed as JSON underneath, so the effect of each change on it can be read
 * directly.
 */
import { JsonPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import type { InformativoServico, OpcaoServico } from '../app/core/establishment/servico.model';
import { FormCampoFormularioDirective } from '../app/forms/form-campo-formulario.directive';
import { FormFormularioDirective } from '../app/forms/form-formulario.directive';
import { validarInformativosObrigatorios } from '../app/scheduling/informativos.rules';
import { CampoInformativosAgendamentoComponent } from '../app/scheduling/widgets/campo-informativos-agendamento/campo-informativos-agendamento.component';
import { CampoServicosAgendamentoComponent } from '../app/scheduling/widgets/campo-servicos-agendamento/campo-servicos-agendamento.component';

/**
 * The name serves as both valor and label, so it has to be unique in the list. The agendas are
 * matched by text with the valor of the agendas field below, and a name spelt differently would
 * belong to no agenda. Without filhos the key is there but undefined.
 */
const servico = (valor: string, agendas: string[], filhos?: OpcaoServico[]): OpcaoServico => ({
  valor,
  label: valor,
  filhos,
  extras: { agendas, duracao: '00:30', duracaoCliente: '00:30', valor: 45 },
});
/**
 * The id is the tipo, so a type can appear only once in a list. The extra properties are spread
 * last and win over the defaults: the notice below passes campoPreenchimento false and ends up
 * with false, not true. Since mais is a plain object, a misspelt key in it is not reported by the
 * compiler.
 */
const campo = (tipo: string, titulo: string, mais?: object): InformativoServico => ({
  id: tipo,
  tipo,
  titulo,
  campoPreenchimento: true,
  ...mais,
});

@Component({
  selector: 'app-bookings-gallery',
  imports: [
    CampoInformativosAgendamentoComponent,
    CampoServicosAgendamentoComponent,
    FormCampoFormularioDirective,
    FormFormularioDirective,
    JsonPipe,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      <app-campo-servicos-agendamento
        formControlName="servicos"
        formCampoFormulario
        [agendas]="agendas"
        [quantidadeOpcoesServicos]="3"
        [servicos]="servicos"
        [valorServicos]="45"
      />
      <h2>Mais Informações</h2>
      <app-campo-informativos-agendamento
        formControlName="informativos"
        formCampoFormulario
        [informativos]="informativos"
      />
      <button type="submit">Enviar</button>
    </form>
    <pre>{{ formulario.value | json }}</pre>
  `,
})
export class BookingsGalleryComponent {
  /**
   * The names are their own values here, written exactly as in the servico() calls.
   */
  protected readonly agendas = ['Ana Lima', 'Bia Souza'].map((valor) => ({ valor, label: valor }));
  /**
   * Covers the combinations of agenda and service: one service that both agendas offer, services
   * that only Ana or only Bia offers, and one with a child service under it.
   */
  protected readonly servicos = [
    servico('Corte masculino', ['Ana Lima', 'Bia Souza']),
    servico('Barba', ['Ana Lima']),
    servico('Coloração', ['Bia Souza'], [servico('Luzes', ['Bia Souza'])]),
    servico('Sobrancelha', ['Bia Souza']),
  ];
  /**
   * One entry for each tipo on show. The first is a notice with nothing to fill in, and only the
   * animal's name is mandatory. The form below reads this list, so it has to be initialised first.
   */
  protected readonly informativos = [
    campo('aviso', 'Chegue dez minutos antes', {
      campoPreenchimento: false,
      descricao: 'Veja como chegar em https://example.com/mapa',
    }),
    campo('texto-simples', 'Nome do animal', { obrigatorio: true }),
    campo('cpf', 'CPF', { descricao: 'Para a nota fiscal' }),
    campo('inteiro-sf', 'Idade'),
    campo('data', 'Última vacina'),
    campo('texto', 'Observações'),
  ];
  /**
   * The validator is built once from informativos, when the form is created; giving the field
   * another list later would not change what is checked.
   */
  protected readonly formulario = new FormGroup({
    servicos: new FormControl<unknown>(null),
    informativos: new FormControl<unknown>(
      null,
      validarInformativosObrigatorios(this.informativos),
    ),
  });
}
