/*
 * Edits the agenda, start and duration of one stage in a dialog and hands the corrected stage back
 * through fechar. The form is filled from the etapa input when the component starts, and the
 * agenda options are narrowed to those that the stage or service allows. The save button stands
 * outside the form element, so it triggers the submit through the form directive, whose event
 * leads to salvar. The stage that was passed in is not changed; the caller decides what to do with
 * the copy.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input, type OnInit } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { combineLatest, defer, map, switchMap } from 'rxjs';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import type { FecharModal } from '../../../core/dialogs/modais.service';
import { AgendasService } from '../../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import type { Opcao } from '../../../core/utils/opcao.model';
import { converterOptionValor } from '../../../core/utils/opcoes';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormMascaraDirective } from '../../../forms/form-mascara.directive';
import { IMPORTS_FORMULARIO } from '../../../forms/imports-formulario';
import { Validadores } from '../../../forms/validadores';
import type { EtapaAgendamento } from '../../agendamento.model';
import { alterarEtapa, ehEtapa } from '../../etapas.rules';

/**
 * A function, because the start and the duration each need a control of their own. With
 * nonNullable a reset goes back to the empty text instead of null, so the values stay strings.
 */
const horario = () =>
  new FormControl('', {
    nonNullable: true,
    validators: [Validators.required, Validadores.horasMinutos],
  });

/** Corrects the agenda, the start and the duration of one stage. */
@Component({
  selector: 'app-modal-campo-etapas-agendamento',
  imports: [
    IMPORTS_FORMULARIO,
    AsyncPipe,
    FormCampoMarcarComponent,
    FormMascaraDirective,
    IonButton,
    IonInput,
    NavModalComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal semSair [titulo]="'Serviço: ' + etapa().nomeServico">
      <form #form="formFormulario" formFormulario [formGroup]="formulario" (formSubmit)="salvar()">
        @if (ehEtapa(etapa())) {
          <h3>Etapa: {{ etapa().nome }}</h3>
        }
        <form-linha rotulo="Agenda">
          <form-campo-marcar
            formControlName="agenda"
            formCampoFormulario
            [numeroMaximoItens]="4"
            [opcoes]="agendas$ | async"
          />
        </form-linha>
        @for (campo of horarios; track campo.nome) {
          <form-linha [rotulo]="campo.rotulo">
            <ion-input
              formCampoFormulario
              formMascara="horasMinutos"
              type="tel"
              placeholder="00:00"
              clearInput
              [formControlName]="campo.nome"
            />
          </form-linha>
        }
      </form>
      <ion-button acao fill="clear" (click)="cancelar()">Cancelar</ion-button>
      <ion-button acao (click)="form.triggerSubmit()">Salvar</ion-button>
    </nav-modal>
  `,
  styles: `
    h3 {
      margin: 0 0 var(--espaco);
      font-size: 1rem;
    }
  `,
})
export class ModalCampoEtapasAgendamentoComponent implements OnInit {
  static readonly classeModal = 'modal-campo-etapas-agendamento';

  private readonly agendas = inject(AgendasService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly permissoes = inject(PermissoesService);

  /**
   * Required inputs have no value while the fields of the class are being set up; reading them
   * there would throw.
   */
  readonly etapa = input.required<EtapaAgendamento>();
  readonly fechar = input.required<FecharModal<EtapaAgendamento>>();

  protected readonly ehEtapa = ehEtapa;
  /**
   * Each nome must match a control of the form below, because the template uses it as
   * formControlName.
   */
  protected readonly horarios = [
    { nome: 'inicio', rotulo: 'Inicio' },
    { nome: 'duracao', rotulo: 'Duração (Horas:Minutos)' },
  ];
  /**
   * The agenda starts as the plain id from the stage but may become a whole option once one is
   * picked, hence the two types; salvar brings them back to one.
   */
  protected readonly formulario = new FormGroup({
    agenda: new FormControl<Opcao | string | null>(null, Validators.required),
    inicio: horario(),
    duracao: horario(),
  });

  /** Those that perform the stage, or the whole service. */
  protected readonly agendas$ = combineLatest([
    this.agendas.obterOpcoesAgenda(),
    defer(() => this.permissoes.estabelecimento$).pipe(
      switchMap((estabelecimento) => {
        // The stage is read only here, inside the callback, which runs when the template
        // subscribes. By then the input has been set, which is not so when this field is created.
        const { id, servico } = this.etapa();
        // A service without stages has the same id as its service, so there is no stage to look up
        // and the agendas of the service itself count. If no definition or no agenda list is
        // found, the filter below leaves no options.
        return ehEtapa(this.etapa())
          ? this.estabelecimentos.obterEtapaServico(estabelecimento, id)
          : this.estabelecimentos.obterServico(estabelecimento, servico);
      }),
    ),
  ]).pipe(
    map(([opcoes, definicao]) =>
      opcoes.filter(({ valor }) => definicao?.agendas?.includes(String(valor))),
    ),
  );

  ngOnInit(): void {
    // The inputs are available from here on. patchValue takes the three matching properties and
    // ignores the others, such as nome and termino; setValue would throw on them.
    this.formulario.patchValue(this.etapa());
  }

  protected salvar(): void {
    const { agenda, inicio, duracao } = this.formulario.getRawValue();
    // Only these three properties come from the form. alterarEtapa keeps the rest of the stage and
    // works out the end anew: 09:00 with 00:45 ends at 09:45, so the end cannot disagree with the
    // duration.
    const data = alterarEtapa(this.etapa(), {
      inicio,
      duracao,
      agenda: converterOptionValor(agenda) as string,
    });
    void this.fechar()({ role: 'salvar', data });
  }

  protected cancelar(): void {
    // No data goes along, and the list acts only on the role "salvar", so its value stays as it
    // was.
    void this.fechar()({ role: 'cancelar' });
  }
}
