/*
 * Lets a customer pick a day and then a time, and sums up the stages of the chosen time. Both
 * choices are written to the form group but read back from dados().escolhas, so the caller has to
 * keep the two in step. The hint and the summary are computed from that view. The list of times is
 * keyed by the number of its search and stays inert until that number equals busca().
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
  signal,
} from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FormCampoCalendarioComponent } from '../../forms/form-campo-calendario/form-campo-calendario.component';
import { FormCampoFormularioDirective } from '../../forms/form-campo-formulario.directive';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormLinhaComponent } from '../../forms/form-linha/form-linha.component';
import type { VisaoAgendeAgora } from './dados-agende-agora';
import type { FormularioSolicitacao } from './solicitacao-agendamento.model';
import { resumirEtapas } from './solicitacao.rules';

/** The day, its free times, and who does what when in the chosen one. */
@Component({
  selector: 'app-secao-horario',
  imports: [
    FormCampoCalendarioComponent,
    FormCampoFormularioDirective,
    FormCampoMarcarComponent,
    FormLinhaComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  styleUrl: './secoes.css',
  template: `
    @let escolhas = dados().escolhas;
    <ng-container [formGroup]="formulario()">
      <form-linha rotulo="Calendário">
        <small formLinhaExtra>{{ passo() }}</small>
        <form-campo-calendario
          formControlName="data"
          formCampoFormulario
          [diasDisponiveis]="dias()"
          [mesTodo]="dados().estabelecimento?.mostrarMesTodoCalendario ?? false"
        />
      </form-linha>
      @if (dados().horarios; as horarios) {
        <form-linha rotulo="Horários disponíveis" [class.buscando]="horarios.carregando">
          @if (!escolhas?.horario) {
            <small formLinhaExtra>(Selecione um horário)</small>
          } @else {
            <small formLinhaExtra>
              (Previsão término {{ escolhas?.horario?.extras?.termino }})
            </small>
          }
          @if (horarios.carregando) {
            <p role="status">Buscando horarios disponíveis...</p>
          } @else if (horarios.opcoes?.length === 0) {
            <p role="status">Nenhum horários disponíveis neste dia!</p>
          }
          <!-- Also there without times: who sends the form then must see what is missing. A new one for each search,
            so that no time of another day stays on it. -->
          @for (lista of [horarios]; track lista.busca) {
            <form-campo-marcar
              formControlName="horario"
              formCampoFormulario
              [inert]="lista.busca !== busca()"
              [opcoes]="lista.opcoes"
            />
          }
        </form-linha>
      }
    </ng-container>
    @if (resumo().length) {
      <section class="resumo" aria-labelledby="resumo">
        <h2 id="resumo">Resumo</h2>
        @for (etapa of resumo(); track etapa.nome) {
          <p class="linha">
            {{ etapa.nome }} <span>({{ etapa.inicio }} - {{ etapa.termino }})</span>
          </p>
        }
      </section>
    }
  `,
})
export class SecaoHorarioComponent {
  /**
   * The template binds the controls data and horario by name, so the group must hold both.
   */
  readonly formulario = input.required<FormularioSolicitacao>();
  /**
   * A falsy horarios takes the whole row of times away, while an object with an empty opcoes keeps
   * the row, with a notice and an empty field.
   */
  readonly dados = input.required<VisaoAgendeAgora>();
  /** The search under way; times of another one cannot be chosen. */
  readonly busca = input.required<number>();

  /** The calendar turns to the first free day only for days that reach it after its start. */
  private readonly iniciado = signal(false);
  /**
   * Null until the first render is over, then the days as they are in dados. Reading the signal
   * here makes the value change when it flips, even if dados stays the same.
   */
  protected readonly dias = computed(() => (this.iniciado() ? this.dados().dias : null));
  /** On a small phone the times appear below what can be seen. */
  protected readonly passo = computed(() => {
    const { escolhas, horarios } = this.dados();
    // The order of the tests matters: without a date nothing else is worth saying. With a date, no
    // time and three options the hint points below; with an empty list it says that the day has no
    // times.
    if (!escolhas?.data) return '(Selecione uma data)';
    // Missing options mean that no answer is there yet, which differs from an empty list. This
    // test also guards the read of length in the next step.
    if (escolhas.horario || !horarios?.opcoes) return '';
    return horarios.opcoes.length ? '(Escolha o horário abaixo)' : '(Sem horários neste dia)';
  });
  protected readonly resumo = computed(() => {
    // The empty object lets the destructuring work before there are choices; both names are then
    // undefined.
    const { horario, etapas } = this.dados().escolhas ?? {};
    // Stages count only together with a chosen time, so letting go of the time also removes the
    // summary. Repeated names are merged, as the template tracks the entries by name: Corte,
    // Corte, Barba gives two lines.
    return horario ? resumirEtapas(etapas) : [];
  });

  constructor() {
    // Runs once, after the calendar has been rendered with null. Setting the signal earlier would
    // give it the days as its first value instead of as a change.
    afterNextRender(() => this.iniciado.set(true));
  }
}
