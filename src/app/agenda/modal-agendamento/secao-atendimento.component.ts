/*
 * Shows the services, date, start and end times, stages and service questions of a booking,
 * without keeping form data of its own. Each field binds by control name to the group of the
 * injected form object, so an entry lands there and not in this component. Choices, stages and
 * questions reach the template as signals from the other injected objects, which also decide what
 * is visible: stages appear once there is at least one, questions only while the chosen services
 * have some. The one piece of state held here is whether the texts are unfolded.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { eyeOffOutline, eyeOutline } from 'ionicons/icons';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoHorarioComponent } from '../../forms/form-campo-horario/form-campo-horario.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { CampoEtapasAgendamentoComponent } from '../../scheduling/widgets/campo-etapas-agendamento/campo-etapas-agendamento.component';
import { CampoInformativosAgendamentoComponent } from '../../scheduling/widgets/campo-informativos-agendamento/campo-informativos-agendamento.component';
import { CampoServicosAgendamentoComponent } from '../../scheduling/widgets/campo-servicos-agendamento/campo-servicos-agendamento.component';
import { ClienteAgendamento } from './cliente-agendamento';
import { FormularioAgendamento } from './formulario-agendamento';
import { HorariosLivres } from './horarios-livres';
import { ServicosAgendamento } from './servicos-agendamento';

/** What is done, when, by whom, and what the services ask for. */
@Component({
  selector: 'app-secao-atendimento',
  imports: [
    CampoEtapasAgendamentoComponent,
    CampoInformativosAgendamentoComponent,
    CampoServicosAgendamentoComponent,
    FormCampoDataComponent,
    FormCampoHorarioComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonIcon,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-container [formGroup]="formulario">
      <div class="servicos">
        <app-campo-servicos-agendamento
          formControlName="servicos"
          formCampoFormulario
          small
          [agenda]="agendaInicial()"
          [agendas]="servicos.opcoesAgendas()"
          [servico]="cliente.pacote()?.extras?.servico"
          [servicos]="servicos.opcoes()"
          [quantidadeOpcoesServicos]="servicos.estabelecimento()?.quantidadeOpcoesServicos ?? null"
        />
      </div>
      <div class="horario">
        <form-linha rotulo="Data">
          <form-campo-data formControlName="data" formCampoFormulario />
        </form-linha>
        <form-linha rotulo="Inicio (H:m)">
          <form-campo-horario
            formControlName="inicio"
            formCampoFormulario
            placeholder="00:00"
            [opcoes]="horarios.opcoes()"
          />
        </form-linha>
        <form-linha rotulo="Término (H:m)">
          <form-campo-horario formControlName="termino" formCampoFormulario placeholder="00:00" />
        </form-linha>
      </div>
      @if (servicos.etapas()?.length) {
        <form-linha rotulo="Etapas">
          <app-campo-etapas-agendamento formControlName="etapas" formCampoFormulario />
        </form-linha>
      }
      @if (servicos.informativos(); as informativos) {
        <form-linha rotulo="Mais Informações">
          <ion-button
            formLinhaExtra
            fill="clear"
            size="small"
            (click)="conteudoInformativos.set(!conteudoInformativos())"
          >
            <ion-icon
              slot="start"
              aria-hidden="true"
              [name]="conteudoInformativos() ? 'eye-off-outline' : 'eye-outline'"
            />
            {{ conteudoInformativos() ? 'Ocultar conteúdo' : 'Visualizar tudo' }}
          </ion-button>
          <app-campo-informativos-agendamento
            formControlName="informativos"
            formCampoFormulario
            [informativos]="informativos"
            [conteudoCompleto]="conteudoInformativos()"
          />
        </form-linha>
      }
    </ng-container>
  `,
  styleUrl: './secoes.css',
})
export class SecaoAtendimentoComponent {
  /**
   * Only its package is read here, so that the service field learns which service the package
   * covers.
   */
  protected readonly cliente = inject(ClienteAgendamento);
  /**
   * Supplies options for the start only; the end field is given none.
   */
  protected readonly horarios = inject(HorariosLivres);
  protected readonly servicos = inject(ServicosAgendamento);
  private readonly form = inject(FormularioAgendamento);
  /**
   * Field initialisers run from top to bottom, so this has to stay below the injection of `form`.
   */
  protected readonly formulario = this.form.formulario;

  /** Whether the full texts of the services are shown, too. */
  protected readonly conteudoInformativos = signal(false);

  /**
   * The template refers to the icons by name, 'eye-outline' and 'eye-off-outline', and ionicons
   * resolves such names to these imports only after they have been registered.
   */
  constructor() {
    addIcons({ eyeOffOutline, eyeOutline });
  }

  /**
   * Gives the service field an agenda only when the opening booking leaves no doubt: ['ana'] gives
   * 'ana', while ['ana', 'bia'], an empty list or a booking that has not arrived yet give null.
   */
  protected agendaInicial(): string | null {
    // Reading the signal during rendering makes the template follow when the opening booking is
    // set later.
    const agendas = this.form.inicial()?.agendas ?? [];
    return agendas.length === 1 ? agendas[0] : null;
  }
}
