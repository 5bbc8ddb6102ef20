/*
 * Runs the dialog in which a booking is created, changed, deleted or repeated, or in which a
 * template for bulk bookings is edited without being stored. On init the shared form is filled
 * from the `agendamento` input and the free times are opened. Saving waits for those times, merges
 * form values, answers and busy agendas into one record, then hands that record back or passes it
 * to `gravacao`. The form's `enviando` flag is raised around the points check and the writes, and
 * lowered when the dialog stays open. Closing goes through the `fechar` callback, whose role tells
 * the opener what happened.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  type OnInit,
  viewChild,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { of, switchMap } from 'rxjs';
import { abrirGerarAgendamentos } from '../../agenda-tools/modals';
import { CAMPOS_BUSCA_CLIENTE } from '../../clients/cliente.rules';
import {
  type FecharModal,
  ModaisService,
  SAIR_SEM_SALVAR,
} from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { FormCampoDataHoraComponent } from '../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { StatusTreeview } from '../../forms/form-campo-treeview/arvore.rules';
import { FormCampoTreeviewComponent } from '../../forms/form-campo-treeview/form-campo-treeview.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { FidelizacaoService } from '../../finance/fidelizacao.service';
import { FinanceiroService } from '../../finance/financeiro.service';
import { InfoPagamentoComponent } from '../../finance/widgets/info-pagamento.component';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import type { AgendamentoInicial } from '../modals';
import type { ReceitaAgendamento } from '../receita-agendamento.model';
import { ClienteAgendamento } from './cliente-agendamento';
import { FormularioAgendamento } from './formulario-agendamento';
import { GravacaoAgendamento } from './gravacao-agendamento';
import { HorariosLivres } from './horarios-livres';
import {
  montarAgendamento,
  perguntaExcluir,
  receitaEditada,
  receitaPadrao,
} from './montar-agendamento.rules';
import { SecaoClienteComponent } from './secao-cliente.component';
import { SecaoAtendimentoComponent } from './secao-atendimento.component';
import { SecaoValoresComponent } from './secao-valores.component';
import { ServicosAgendamento } from './servicos-agendamento';
import { ValoresAgendamento } from './campos-valores';

/**
 * Shown when the free times did not get ready or several agendas come without stages. Nothing has
 * been sent at that point, so pressing save again is enough.
 */
const INCOMPLETO =
  'Registro agendamento incompleto, aguarde alguns instantes e precione Salvar novamente!';

/**
 * The staff makes, changes or deletes a booking. Its parts share one form, and each knows only those before it: client,
 * services with their stages, free times, values with points.
 */
@Component({
  selector: 'app-modal-agendamento',
  imports: [
    FormCampoDataHoraComponent,
    FormCampoTreeviewComponent,
    IMPORTS_FORMULARIO,
    InfoPagamentoComponent,
    IonButton,
    NavModalComponent,
    UtilsClickDirective,
    SecaoClienteComponent,
    SecaoAtendimentoComponent,
    SecaoValoresComponent,
    UtilsFormatarDataPipe,
  ],
  providers: [
    FormularioAgendamento,
    ClienteAgendamento,
    ServicosAgendamento,
    HorariosLivres,
    ValoresAgendamento,
    GravacaoAgendamento,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-agendamento.component.html',
  styleUrl: './modal-agendamento.component.css',
})
export class ModalAgendamentoComponent implements OnInit {
  static readonly classeModal = 'modal-agendamento';

  readonly agendamento = input.required<AgendamentoInicial | ReceitaAgendamento>();
  /** As it was stored before the changes that `agendamento` comes with. */
  readonly lido = input<AgendamentoInicial>();
  /** What bookings are made from in bulk is edited and handed back, not stored. */
  readonly receita = input(false);
  /**
   * The role `receita` carries the edited template as data; `fechar` and `replicar` carry none.
   */
  readonly fechar = input.required<FecharModal<ReceitaAgendamento>>();

  private readonly agendamentos = inject(AgendamentosService);
  private readonly fidelizacao = inject(FidelizacaoService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly modais = inject(ModaisService);

  /**
   * The six from here to `gravacao` come from the component's own `providers`, so each open dialog
   * has its own form state, which ends with it.
   */
  protected readonly form = inject(FormularioAgendamento);
  protected readonly cliente = inject(ClienteAgendamento);
  protected readonly servicos = inject(ServicosAgendamento);
  private readonly horarios = inject(HorariosLivres);
  private readonly valores = inject(ValoresAgendamento);
  private readonly gravacao = inject(GravacaoAgendamento);
  protected readonly formulario = this.form.formulario;
  protected readonly envio = viewChild(FormFormularioDirective);

  /**
   * Undefined until the permission stream first emits, which a truthiness test reads as not
   * allowed.
   */
  protected readonly podeExcluir = toSignal(
    inject(ProfissionaisService).possuiPermissao(
      PermissoesProfissional.agendaPodeExcluirAgendamento,
    ),
  );
  protected readonly gerarEmMassa = toSignal(
    inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.agendamentosGerarEmMassa),
  );

  protected readonly camposBuscaCliente = CAMPOS_BUSCA_CLIENTE;
  protected readonly marcados = StatusTreeview.Marcado;
  /** Then he need not be looked for among all the others. */
  protected readonly umCliente = computed(() => {
    // `usuario` may be one id or a list: `['ana']` gives true, while `'ana'` and `['ana', 'bia']`
    // give false.
    const { usuario } = this.agendamento();
    return Array.isArray(usuario) && usuario.length === 1;
  });
  /**
   * A booking without an `id` has nothing to look up and yields null. Before the first answer the
   * signal is undefined; `atual` falls back to the input in both cases. `switchMap` drops a
   * pending lookup when the input changes.
   */
  private readonly guardado = toSignal(
    toObservable(this.agendamento).pipe(
      switchMap(({ estabelecimento, id }) =>
        id ? this.agendamentos.obterAgendamento(estabelecimento, id) : of(null),
      ),
    ),
  );
  /** Its situation and payment as they are by now: the client may cancel while somebody moves the booking. */
  protected readonly atual = computed(
    () => (this.guardado() ?? this.agendamento()) as AgendamentoInicial,
  );

  /**
   * Undefined means the entries have not arrived, an empty list that there are none. The question
   * asked before deleting words these two cases differently, so no default value belongs here.
   */
  private readonly lancamentos = toSignal(
    toObservable(this.agendamento).pipe(
      switchMap(({ id }) => (id ? this.financeiro.obterLancamentosAgendamento(id) : of([]))),
    ),
  );

  /**
   * Required inputs cannot be read while the class is being constructed, so the form is filled
   * here and not in a field initialiser.
   */
  ngOnInit(): void {
    this.form.abrir(this.agendamento(), this.receita());
    this.horarios.abrir();
  }

  /** The end comes with the free times: a form sent before them would miss it. */
  protected async submeter(): Promise<void> {
    await this.modais.aguardar(this.horarios.pronto());
    // The directive is found by a view query, so without it in the rendered view this does
    // nothing.
    this.envio()?.triggerSubmit();
  }

  protected async salvar(): Promise<void> {
    // A submit that comes while a write is running is dropped.
    if (this.form.enviando()) return;
    // Awaited before `montar`, so that the record is read from the form after the times have
    // settled.
    const pronto = await this.horarios.pronto();
    const registro = this.montar();
    // With agendas `['a', 'b']` and `etapas` null this is true and saving stops; a single agenda
    // needs no stages.
    const semEtapas = (registro.agendas?.length ?? 0) > 1 && !registro.etapas;
    if (!pronto || semEtapas) return this.modais.alerta(INCOMPLETO);
    // A template leaves here, before the points check and before `enviando` is raised, since
    // nothing is written.
    if (this.receita()) {
      const data = receitaEditada(registro, this.agendamento() as ReceitaAgendamento);
      return this.fechar()({ role: 'receita', data });
    }

    this.form.enviando.set(true);
    // When `agendamento` arrives with changes already in it, `lido` holds the state before them.
    // Passing the changed one instead would give the calls below a stored state that never
    // existed.
    const guardado = this.lido() ?? (this.agendamento() as AgendamentoInicial);
    // Gives a text when the points forbid saving. A new booking is passed as null, having no
    // earlier state to take into account.
    const motivo = await this.fidelizacao.motivoSemPontos(
      registro as AgendamentoInicial,
      guardado.id ? guardado : null,
      this.valores.restante(),
    );
    if (motivo) {
      this.form.enviando.set(false);
      return this.modais.alerta(motivo, 'Atenção');
    }
    // The `id` of the stored state chooses between update and creation. A falsy result keeps the
    // dialog open with its contents and lowers the flag, so that saving can be tried again.
    const salvo = guardado.id
      ? await this.gravacao.atualizar(registro as AgendamentoInicial, guardado)
      : await this.gravacao.criar(registro as AgendamentoInicial);
    if (salvo) await this.fechar()({ role: 'fechar' });
    else this.form.enviando.set(false);
  }

  protected async excluir(): Promise<void> {
    // Read once, before the question, so the booking that is deleted is the very one the user was
    // asked about, even if the signal changes meanwhile.
    const visto = this.atual();
    if (!(await this.modais.confirmacao(perguntaExcluir(visto, this.lancamentos())))) return;
    this.form.enviando.set(true);
    const excluido = await this.gravacao.excluir(visto);
    if (excluido) await this.fechar()({ role: 'fechar' });
    else this.form.enviando.set(false);
  }

  /** What is repeated is the visit as it is stored. */
  protected async replicar(): Promise<void> {
    const { dirty, touched } = this.formulario;
    // The question comes only if the form is both dirty and touched; with either flag missing the
    // dialog closes at once.
    if (dirty && touched && !(await this.modais.confirmacao(SAIR_SEM_SALVAR))) return;
    await this.fechar()({ role: 'replicar' });
  }

  protected async modalGerarAgendamentosMassa(): Promise<void> {
    const registro = this.montar();
    // Before a service is chosen, nobody is busy yet but whom the dialog was opened for.
    const agendas = registro.agendas?.length ? registro.agendas : this.agendamento().agendas;
    // The dialog itself stores nothing here: its current values become the template for the bulk
    // dialog, and it closes once that call has resolved.
    await abrirGerarAgendamentos(this.modais, receitaPadrao({ ...registro, agendas }));
    await this.fechar()({ role: 'fechar' });
  }

  protected cancelar(): void {
    void this.fechar()({ role: 'fechar' });
  }

  private montar(): ReceitaAgendamento {
    // These three are taken from the input, not from the form. `id` and `situacao` are left out
    // entirely when empty, so a new booking has no such key, and `situacao` is spread last so that
    // it wins over a value of the same name.
    const { id, estabelecimento, situacao } = this.agendamento();
    return {
      ...(id && { id }),
      estabelecimento,
      ...montarAgendamento(
        { ...this.form.valores(), informativos: this.servicos.respostas() },
        this.servicos.agendasOcupadas(),
        !!this.valores.pontuacao(),
      ),
      ...(situacao && { situacao }),
    };
  }
}
