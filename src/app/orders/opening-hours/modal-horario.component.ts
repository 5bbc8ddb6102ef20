/*
 * Lists the coming days with their hours and lets each be changed, closed or given back to the
 * weekly rules. Weekly rules, stored single days and today's date flow into dias, and an effect
 * keeps one form row for each listed day. Saving asks first, then hands the service a function
 * that alters the stored document. After that the row is released so that it follows the stored
 * hours again.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
  viewChildren,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  FormControl,
  FormGroup,
  FormRecord,
  ReactiveFormsModule,
  Validators,
} from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { FormatarDados } from '../../core/format/formatar-dados';
import { HojeService } from '../../core/time/hoje.service';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoHorarioComponent } from '../../forms/form-campo-horario/form-campo-horario.component';
import { FormNomeadoPorDirective } from '../../forms/form-linha/form-nomeado-por.directive';
import { HorariosService } from '../../restaurant/horarios.service';
import {
  diasListados,
  estaFechado,
  fecharDia,
  proximosDias,
  trocarDia,
  type HorarioDia,
} from './horarios-dias.rules';

type Operacao = 'salvar' | 'encerrar' | 'reabrir';

/**
 * Each text ends just before the date, as salvar appends the formatted day and the question mark.
 */
const PERGUNTAS: Record<Operacao, string> = {
  salvar: 'Você tem certeza que deseja salvar das alterações para o atendimento do dia',
  encerrar: 'Você tem certeza que deseja encerrar o atendimento do dia',
  reabrir: 'Você tem certeza que deseja reabrir o atendimento do dia',
};

/**
 * Non-nullable controls make getRawValue return plain strings, which salvar can store as a
 * HorarioDia without handling null.
 */
const linha = ({ inicio, termino }: HorarioDia) =>
  new FormGroup({
    inicio: new FormControl(inicio, { nonNullable: true, validators: Validators.required }),
    termino: new FormControl(termino, { nonNullable: true, validators: Validators.required }),
  });

/** When orders are taken on the next days; a single day can get other hours, or be closed. */
@Component({
  selector: 'app-modal-horario',
  imports: [
    FormCampoDataComponent,
    FormCampoHorarioComponent,
    FormNomeadoPorDirective,
    IonButton,
    NavModalComponent,
    ReactiveFormsModule,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-horario.component.html',
  styleUrl: './modal-horario.component.css',
})
export class ModalHorarioComponent {
  static readonly classeModal = 'modal-horario';

  readonly fechar = input.required<FecharModal<never>>();

  private readonly comLoading = comLoading();
  private readonly formatar = inject(FormatarDados);
  private readonly horarios = inject(HorariosService);
  private readonly modais = inject(ModaisService);

  /**
   * requireSync throws unless hoje$ emits on subscription; inicial, just below, reads the date
   * while the class is still being set up.
   */
  private readonly hoje = toSignal(inject(HojeService).hoje$, { requireSync: true });
  private readonly regras = toSignal(this.horarios.obterHorariosAtendimento());
  private readonly guardado = toSignal(this.horarios.obterHorarioAtendimentoDia());
  /**
   * The day from which the weekly hours are listed. Null yields no weekly days, so only days with
   * hours of their own remain.
   */
  protected readonly inicial = signal<string | null>(this.hoje());

  private readonly regulares = computed(() =>
    proximosDias(this.regras() ?? [], this.inicial(), this.hoje()),
  );
  /** Nothing before both are known. */
  protected readonly dias = computed(() => {
    const guardado = this.guardado();
    // Undefined means that the answer is still to come, while null is an answer: no single day is
    // stored. Treating them alike would either show days too early or never show them.
    if (!this.regras() || guardado === undefined) return null;
    // Keeps the weekly hours at hand for a day whose own hours replace them in the list. For a day
    // outside the weekly list, regular is undefined.
    const regulares = new Map(this.regulares().map((dia) => [dia.data, dia]));
    return diasListados(this.regulares(), guardado, this.hoje()).map((dia) => ({
      ...dia,
      fechado: estaFechado(dia),
      regular: regulares.get(dia.data),
    }));
  });

  /** A row for each listed day, by the day. */
  protected readonly formulario = new FormRecord<ReturnType<typeof linha>>({});
  /**
   * A form's status is no signal, so it is bridged here for computed. Before the first status
   * change it is undefined, and invalido is false.
   */
  private readonly situacaoFormulario = toSignal(this.formulario.statusChanges);
  protected readonly invalido = computed(() => this.situacaoFormulario() === 'INVALID');

  private readonly campos = viewChildren(FormCampoHorarioComponent);

  constructor() {
    effect(() => this.atualizarLinhas(this.dias() ?? []));
  }

  protected async salvar(data: string, operacao: Operacao): Promise<void> {
    const dia = this.formatar.formatarData(data, 'dd / MMM / yy');
    if (!(await this.modais.confirmacao(`${PERGUNTAS[operacao]} ${dia}?`))) return;
    // A text that is no time leaves the former one in place.
    const aviso = this.campos()
      .map((campo) => campo.avisoDigitado())
      .find(Boolean);
    // Only saving uses the typed text, so closing and giving back go ahead despite a warning. A
    // warning in any row stops the save, as the fields of all rows are searched.
    if (aviso && operacao === 'salvar') return this.modais.alerta(aviso);
    const campos = this.formulario.controls[data];
    // The lookup holds functions, and only the chosen one runs. Closing stores 00:00 to 00:00,
    // which estaFechado recognises; giving back yields null, which makes trocarDia leave the day
    // out.
    const novo = {
      salvar: () => ({ data, ...campos.getRawValue() }),
      encerrar: () => fecharDia(data),
      reabrir: () => null,
    }[operacao]();
    // The service gets a function instead of a finished document, so trocarDia works on the stored
    // value handed to it at saving and keeps the other days found there.
    const salvo = await this.comLoading('Salvando alterações...', () =>
      this.horarios.salvarHorarioAtendimentoDia((guardado) =>
        trocarDia(guardado, data, novo, this.hoje()),
      ),
    );
    if (!salvo) return;
    // Must come before the rows are updated, since a dirty row is skipped there. The effect may
    // already have run with the new hours while the row was still dirty, hence the explicit call
    // that follows.
    campos.markAsPristine();
    this.atualizarLinhas(this.dias() ?? []);
  }

  /** What was typed and not saved stays. */
  private atualizarLinhas(dias: readonly HorarioDia[]): void {
    // A day that is no longer listed loses its row, together with anything typed there. While dias
    // is null the list passed in is empty, so all rows go.
    const listados = new Set(dias.map(({ data }) => data));
    for (const data of Object.keys(this.formulario.controls)) {
      if (!listados.has(data)) this.formulario.removeControl(data);
    }
    for (const dia of dias) {
      const campos = this.formulario.controls[dia.data];
      // New days get a row and untouched rows take the listed hours. setValue does not mark a row
      // as dirty, so it goes on following later changes until someone types in it.
      if (!campos) this.formulario.addControl(dia.data, linha(dia));
      else if (!campos.dirty) campos.setValue({ inicio: dia.inicio, termino: dia.termino });
    }
  }
}
