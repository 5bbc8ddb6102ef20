/*
 * Edits one exception of an agenda, new or stored, and can copy it to later days or list the
 * others of its kind. The inputs fill the form once on init; from a free time, the slot length of
 * the agenda is fetched as well, which sets the end and starts loading the suggested ends. Saving
 * expands the form into one exception per day and hands them to the storing service, which may ask
 * first. The dialog closes only when that service reports a result, so a declined question leaves
 * the form as it was.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  type OnInit,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { firstValueFrom, of, switchMap } from 'rxjs';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { AgendasService } from '../../core/establishment/agendas.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { somarDuracao } from '../../core/format/durations';
import { FormatarDados } from '../../core/format/formatar-dados';
import { mudanca } from '../../core/utils/mudanca';
import { escolha, valoresGravados } from '../../forms/escolha';
import { temFoco } from '../../forms/focus';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { FormMascaraDirective } from '../../forms/form-mascara.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { Validadores } from '../../forms/validadores';
import type { ExcecaoAgenda } from '../../scheduling/agendamento.model';
import type { HorarioAgenda } from '../../scheduling/horario.model';
import { HorariosAgendasService } from '../../scheduling/horarios-agendas.service';
import { abrirExcecao } from '../modals';
import {
  excecoesDosDias,
  proximasExcecoes,
  proximosDias,
  sugestoesTermino,
} from './excecoes.rules';
import { GravacaoExcecoes } from './gravacao-excecoes';
import { ProximasExcecoesComponent } from './proximas-excecoes.component';

type Operacao = 'replicar' | 'visualizar';

const OPCOES_OPERACOES = [
  { valor: 'replicar', label: 'Replicar / Repetir' },
  { valor: 'visualizar', label: 'Visualizar / Editar Próximas' },
];

/**
 * Start and end need a control each, hence a function and not a shared constant. Being
 * non-nullable, a reset brings back the empty string and not null.
 */
const horario = () =>
  new FormControl('', {
    nonNullable: true,
    validators: [Validators.required, Validadores.horasMinutos],
  });

/** Opens hours of an agenda beside its regular ones, or blocks some, on one day and on others after it. */
@Component({
  selector: 'app-modal-excecao',
  imports: [
    FormCampoDataComponent,
    FormCampoMarcarComponent,
    FormMascaraDirective,
    IMPORTS_FORMULARIO,
    IonButton,
    IonInput,
    NavModalComponent,
    UtilsClickDirective,
    ProximasExcecoesComponent,
  ],
  providers: [GravacaoExcecoes],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-excecao.component.html',
  styleUrl: './modal-excecao.component.css',
})
export class ModalExcecaoComponent implements OnInit {
  readonly e = input.required<string>();
  readonly agenda = input.required<string>();
  /**
   * An ISO day such as 2027-01-04. Saving takes the day from here, not from the form, where it is
   * only shown in a disabled control.
   */
  readonly data = input.required<string>();
  /** True opens hours, false blocks them. */
  readonly disponivel = input.required<boolean>();
  /**
   * Present when a stored one is changed. Its id is kept on saving, and its hours as read here
   * tell whether somebody else has changed it since.
   */
  readonly excecao = input<ExcecaoAgenda>();
  /** The free time from which a new one starts. */
  readonly horario = input<HorarioAgenda>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly horarios = inject(HorariosAgendasService);
  private readonly agendas = inject(AgendasService);
  private readonly formatar = inject(FormatarDados);
  private readonly gravacao = inject(GravacaoExcecoes);
  private readonly modais = inject(ModaisService);

  protected readonly formulario = new FormGroup({
    data: new FormControl<string | null>({ value: null, disabled: true }),
    inicio: horario(),
    termino: horario(),
    sugestaoTermino: escolha<string>(),
    operacao: escolha<Operacao>(),
    datas: escolha<string[]>(),
  });
  private readonly campos = this.formulario.controls;
  protected readonly form = viewChild(FormFormularioDirective);
  /**
   * A required query throws while the view does not exist yet; ngOnInit reads it only after
   * waiting, when the view has been created.
   */
  private readonly campoTermino = viewChild.required<unknown, ElementRef<HTMLElement>>('termino', {
    read: ElementRef,
  });

  protected readonly opcoesOperacoes = OPCOES_OPERACOES;
  protected readonly operacao = toSignal(
    mudanca<Operacao | null>(this.campos.operacao, true, true),
  );
  /**
   * Thirty days, starting with the one after the dialog's own: for 2027-01-30 the first is
   * 2027-01-31. The values go back unchanged as the days to copy to.
   */
  protected readonly opcoesDatas = computed(() =>
    proximosDias(this.data()).map((data) => ({
      valor: data,
      label: this.formatar.formatarData(data, 'EEE - dd/MMM'),
    })),
  );
  /**
   * Undefined until the answer is there, which is not the same as a refusal.
   */
  protected readonly podeAlterar = toSignal(
    inject(ProfissionaisService).possuiPermissao(
      PermissoesProfissional.agendaPodeIndisponibilizarHorarios,
    ),
  );

  /**
   * The slot length, such as 00:30. It is set only when the dialog starts from a free time, so for
   * a stored exception no slots are loaded.
   */
  private readonly fator = signal<string | null>(null);
  /**
   * Subscribes during construction, so the start that ngOnInit sets is not missed.
   */
  private readonly inicio = toSignal(this.campos.inicio.valueChanges);
  /**
   * Inputs are read inside the callback because a required input throws when read during
   * construction.
   */
  private readonly livres = toSignal(
    toObservable(this.fator).pipe(
      switchMap((fator) =>
        fator ? this.horarios.obterAgendaHorarios(this.e(), this.agenda(), this.data()) : of(null),
      ),
    ),
  );
  /** Null when it did not start from a free time. */
  protected readonly sugestoes = computed(() => {
    // Slots are there only after the slot length was set, which is why the assertion below holds.
    const livres = this.livres();
    return (
      livres &&
      sugestoesTermino(livres, this.inicio() || null, this.fator()!).map((valor) => ({
        valor,
        label: valor,
      }))
    );
  });

  /**
   * Loaded only while the list is chosen; another choice drops the subscription and clears the
   * list with null.
   */
  private readonly proximas = toSignal(
    toObservable(this.operacao).pipe(
      switchMap((operacao) =>
        operacao === 'visualizar'
          ? this.horarios.obterProximasExcecoesAgenda(this.e(), this.agenda())
          : of(null),
      ),
    ),
  );
  protected readonly listadas = computed(() => {
    const proximas = this.proximas();
    return proximas && proximasExcecoes(proximas, this.disponivel(), this.excecao());
  });

  constructor() {
    // The validator is given the start control, so whether the end is valid depends on two fields.
    this.campos.termino.addValidators(Validadores.depoisDe(this.campos.inicio));
    // Angular validates a control again when its own value changes, not when another one does.
    // Without this, moving the start from 09:00 to 11:00 would leave an end of 10:00 with its old
    // verdict.
    this.campos.inicio.valueChanges.subscribe(() => this.campos.termino.updateValueAndValidity());
    this.campos.sugestaoTermino.valueChanges.subscribe(() => {
      const { sugestaoTermino } = valoresGravados(this.formulario);
      // Clearing the suggestion leaves the end that is already there.
      if (sugestaoTermino) this.campos.termino.setValue(sugestaoTermino as string);
    });
    // Compares with false, so the form stays open to input while the permission is still unknown.
    effect(() => {
      const pode = this.podeAlterar();
      untracked(() => {
        if (pode === false) this.formulario.disable();
      });
    });
  }

  async ngOnInit(): Promise<void> {
    this.campos.data.setValue(this.data());
    const excecao = this.excecao();
    const livre = this.horario();
    if (excecao) {
      this.formulario.patchValue({ inicio: excecao.inicio, termino: excecao.termino });
    } else if (livre) {
      const { horario: inicio } = livre;
      const { termino } = this.campos;
      // Set before the wait, so the start shows at once even if the slot length takes a while.
      this.campos.inicio.setValue(inicio);
      const fator = await firstValueFrom(this.agendas.obterFatorHorariosAgenda(this.agenda()));
      // What was typed meanwhile stays, and nothing comes between the digits of who is typing.
      const escrevendo = temFoco(this.campoTermino().nativeElement);
      // With a start of 09:00 and a slot length of 00:30 the end becomes 09:30. Setting it in code
      // leaves the control pristine.
      if (termino.pristine && !escrevendo) termino.setValue(somarDuracao(inicio, fator));
      // Starts the loading of the free slots, and with them the suggestions.
      this.fator.set(fator);
    }
  }

  protected async salvar(): Promise<void> {
    const { inicio, termino, operacao, datas } = valoresGravados(this.formulario) as {
      inicio: string;
      termino: string;
      operacao: Operacao | null;
      datas: string[] | null;
    };
    // The spread carries the id of a stored exception along: one that moves from 09:00 to 10:00 is
    // still the same one. A new one has no id here and gets it from its day and start.
    const excecao = { ...this.excecao(), data: this.data(), inicio, termino };
    // Days that were ticked count only while copying is the chosen operation; after a switch to
    // the list they are ignored.
    const excecoes = excecoesDosDias(
      { ...excecao, disponivel: this.disponivel() },
      operacao === 'replicar' ? (datas ?? []) : [],
    );
    const salvas = await this.gravacao.salvar(this.e(), this.agenda(), excecoes, this.excecao());
    if (salvas) await this.fechar()({ role: 'fechar' });
  }

  protected async editar(excecao: ExcecaoAgenda): Promise<void> {
    const { data, disponivel } = excecao;
    // Taken before closing, so that the next dialog does not depend on the inputs of one that is
    // gone.
    const [e, agenda] = [this.e(), this.agenda()];
    // Closes first, so the two dialogs never stand on top of each other. Changes not yet saved in
    // this one are dropped.
    await this.fechar()({ role: 'fechar' });
    await abrirExcecao(this.modais, { e, agenda, data, disponivel, excecao });
  }

  /** @param listada one of the list; otherwise the one that the dialog shows */
  protected async excluir(listada?: ExcecaoAgenda): Promise<void> {
    // Without a listed one there must be a stored exception in the dialog; a new one has no id to
    // delete.
    const { id } = listada ?? this.excecao()!;
    const excluida = await this.gravacao.excluir(this.e(), this.agenda(), id);
    // Deleting from the list keeps the dialog open, since the exception it shows still exists.
    if (excluida && !listada) await this.fechar()({ role: 'fechar' });
  }
}
