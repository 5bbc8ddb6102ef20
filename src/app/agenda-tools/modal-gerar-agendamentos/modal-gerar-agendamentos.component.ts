/*
 * Turns booking templates into a summary of lines and stores those lines once somebody confirms
 * them. The form service yields the summary, colunas says how each line reads in a grid, and
 * salvar takes the lines from the summary through a conflict check to the saving service, with the
 * progress shown on the way. The form and the saving service are provided by the component, so
 * each opened dialog has its own typed data and its own record of an unfinished save. That record
 * and the loading state decide whether the page may be left without a question.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { firstValueFrom, map } from 'rxjs';
import type { ReceitaAgendamento } from '../../agenda/receita-agendamento.model';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import {
  type ColunaGrade,
  UtilsGradeComponent,
} from '../../core/display/utils-grade/utils-grade.component';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { OpcoesRegrasValorMensal, OpcoesTiposPacote } from '../../core/enums/financeiro';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { HojeService } from '../../core/time/hoje.service';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoOcultarComponent } from '../../forms/form-campo-ocultar/form-campo-ocultar.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { FormLinhaSimNaoComponent } from '../../forms/form-linha/form-linha-sim-nao.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { ConflitosHorarios } from '../conflitos-horarios';
import { opcoesMeses } from '../opcoes-meses';
import { CampoReceitaServicosComponent } from './campo-receita-servicos.component';
import { FormularioGeracao } from './formulario-geracao';
import type { LinhaGerada } from './geracao.rules';
import { GravacaoGeracao } from './gravacao-geracao';

/** Makes the bookings and the packages of whole groups: templates, repeated through months, with all of it in sight first. */
@Component({
  selector: 'app-modal-gerar-agendamentos',
  imports: [
    FormLinhaSimNaoComponent,
    CampoReceitaServicosComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoOcultarComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonInput,
    NavModalComponent,
    UtilsGradeComponent,
  ],
  providers: [FormularioGeracao, GravacaoGeracao],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-gerar-agendamentos.component.html',
  styleUrl: './modal-gerar-agendamentos.component.css',
  host: { '(window:beforeunload)': 'aoFecharPagina($event)' },
})
export class ModalGerarAgendamentosComponent {
  static readonly classeModal = 'modal-gerar-agendamentos';

  /** What each new template begins with. */
  readonly padrao = input.required<Partial<ReceitaAgendamento>>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly conflitos = inject(ConflitosHorarios);
  private readonly formatar = inject(FormatarDados);
  private readonly gravacao = inject(GravacaoGeracao);
  /**
   * Must stand above meses, as must formatar: toSignal subscribes while the fields are being
   * initialised, and a date that comes at once is formatted right there.
   */
  private readonly hoje$ = inject(HojeService).hoje$;
  private readonly modais = inject(ModaisService);
  /**
   * One instance for the whole dialog, so that ocupado() in aoFecharPagina tells of the save that
   * salvar started.
   */
  private readonly comLoading = comLoading();

  protected readonly form = inject(FormularioGeracao);
  protected readonly envio = viewChild(FormFormularioDirective);
  /**
   * Undefined until the permission service first answers, which counts as no in a condition.
   */
  protected readonly podeGerarPacote = toSignal(
    inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.financeiroPacotesCliente),
  );
  /**
   * Follows hoje$, so the months offered are worked out again whenever it gives another date.
   * Undefined before the first one.
   */
  protected readonly meses = toSignal(
    this.hoje$.pipe(map((hoje) => opcoesMeses(hoje, this.formatar))),
  );
  /** The dialog of a template takes several clients. */
  protected readonly receitaPadrao = computed(() => {
    // One client or a list of them both end as a list: 'ana' becomes ['ana'], ['ana', 'bia'] stays
    // as it is, and no client gives null.
    const { usuario, ...padrao } = this.padrao();
    return { ...padrao, usuario: usuario ? [usuario].flat() : null };
  });

  protected readonly tiposPacote = OpcoesTiposPacote;
  protected readonly regrasValor = OpcoesRegrasValorMensal;
  protected readonly colunas: ColunaGrade<LinhaGerada>[] = [
    {
      headerName: 'Data',
      // Day and start are joined into one text, such as 2024-03-25T09:00:00, so that the value of
      // the cell has year, month, day and time in that order. The formatter below changes what is
      // displayed, not this value.
      valueGetter: ({ data }) => `${data!.horario.data}T${data!.horario.inicio}:00`,
      valueFormatter: ({ value }) => this.formatar.formatarData(value, 'EEE - dd/MM/yy HH:mm'),
      type: 'centro',
      width: 180,
    },
    { headerName: 'Cliente', field: 'cliente.label', width: 230 },
    { headerName: 'Serviço', field: 'servicos', width: 150 },
    { headerName: 'Agenda', field: 'agendas', width: 150 },
    { headerName: 'Valor', field: 'horario.valor', type: 'valor', width: 80 },
    {
      headerName: 'Replica Contínua',
      // A line without a replica counts as 'Não', just like one whose replica does not go on by
      // itself.
      valueGetter: ({ data }) => (data!.horario.replica?.automatico ? 'Sim' : 'Não'),
      type: 'centro',
      width: 100,
    },
    { headerName: 'Pacote', field: 'pacote', type: 'centro', width: 100 },
  ];

  /**
   * Each step can end it early: no summary, a summary with zero records, a refused question or a
   * save that gives nothing. In those cases the dialog stays open with the form untouched.
   */
  protected async salvar(): Promise<void> {
    // Read once and kept, so that the question, the conflict check and the saving work on the same
    // lines even if the form's summary changes during the waits.
    const resumo = this.form.resumo();
    if (!resumo) return;
    if (!resumo.totalizadores.registros) {
      return this.modais.alerta(
        'Nenhum agendamento a gerar: confira os clientes, os meses e a quantidade de sessões!',
      );
    }
    const confirmado = await this.conflitos.confirmar(
      'Você tem certeza que deseja gerar os registros conforme resumo exibido na tela?',
      resumo.linhas.map(({ horario }) => horario),
    );
    if (!confirmado) return;
    // Taken after the question is answered, because the dialog may have been open for a long time
    // by then.
    const hoje = await firstValueFrom(this.hoje$);
    // The callback replaces the loading text while records are stored, for instance 'Salvando
    // agendamentos (3 / 12)...'.
    const salvos = await this.comLoading('Salvando registros...', (mudarMensagem) =>
      this.gravacao.salvar(resumo.linhas, this.form.dados().pacote, hoje, (feitos, total) =>
        mudarMensagem(`Salvando agendamentos (${feitos} / ${total})...`),
      ),
    );
    if (salvos) await this.fechar()({ role: 'salvar' });
  }

  /** Only this dialog knows what is stored already: after a reload, generating again would double it. */
  protected aoFecharPagina(evento: BeforeUnloadEvent): void {
    // Preventing the event makes the browser ask before it leaves. The first condition covers a
    // save that is running, the second one that ended with incompleta set.
    if (this.comLoading.ocupado() || this.gravacao.incompleta) evento.preventDefault();
  }

  protected cancelar(): void {
    void this.fechar()({ role: 'cancelar' });
  }
}
