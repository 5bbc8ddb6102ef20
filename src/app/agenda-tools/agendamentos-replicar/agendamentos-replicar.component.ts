/*
 * Makes a series of further bookings out of an existing one. The booking named in the route opens
 * the form helper, which holds the planned sessions and receives a filter for those to be left
 * out: holidays and sessions the series already has. Saving takes the sessions from the helper,
 * asks for confirmation together with the conflict check, and hands them to the storing helper
 * while the progress is shown. ag$ feeds both the template data and the filter, so both speak of
 * the same booking.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { cashOutline, trashOutline } from 'ionicons/icons';
import { combineLatest, filter, firstValueFrom, map, switchMap, take, tap } from 'rxjs';
import { RegistroAgendamentoComponent } from '../../agenda/widgets/registro-agendamento/registro-agendamento.component';
import { ProntuariosService } from '../../clients/prontuarios.service';
import { onde } from '../../core/data/query';
import { RecordService } from '../../core/data/record-service';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import {
  OpcoesFrequenciaAgendamento,
  SituacoesAgendamentoCores,
  SituacoesAgendamentoIcones,
} from '../../core/enums/agendamento';
import { SituacoesPagamento, SituacoesPagamentoCores } from '../../core/enums/financeiro';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { VoltarParaTelaAnterior } from '../../core/navigation/navegacao.actions';
import { HojeService } from '../../core/time/hoje.service';
import { compartilhar } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormNomeadoPorDirective } from '../../forms/form-linha/form-nomeado-por.directive';
import { FormMascaraDirective } from '../../forms/form-mascara.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import { InfoServicosComponent } from '../../scheduling/widgets/info-servicos.component';
import { CamposSessaoComponent } from '../campos-sessao/campos-sessao.component';
import { ConflitosHorarios } from '../conflitos-horarios';
import { abrirReplicar } from '../modals';
import { opcoesMeses } from '../opcoes-meses';
import { avisoSemSaldo } from '../visitas-pacote';
import { FormularioRepeticao } from './formulario-repeticao';
import { GravacaoRepeticoes } from './gravacao-repeticoes';
import { ResumoSessoesComponent } from './resumo-sessoes.component';
import { chaveSessao, DIAS_SEMANA, type SessaoRepeticao } from './sessoes.rules';

/** A programme of sessions made from one booking: on these weekdays, through these months. */
@Component({
  selector: 'app-agendamentos-replicar',
  imports: [
    AsyncPipe,
    BotaoIconeDirective,
    CamposSessaoComponent,
    FormCampoDataComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormMascaraDirective,
    FormNomeadoPorDirective,
    IMPORTS_FORMULARIO,
    InfoServicosComponent,
    IonButton,
    IonCard,
    IonContent,
    IonIcon,
    IonInput,
    IonToggle,
    NavCabecalhoComponent,
    RegistroAgendamentoComponent,
    ResumoSessoesComponent,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
  ],
  providers: [FormularioRepeticao, GravacaoRepeticoes],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './agendamentos-replicar.component.html',
  styleUrls: ['../campos-sessao/linhas-sessoes.css', './agendamentos-replicar.component.css'],
})
export class AgendamentosReplicarComponent {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly conflitos = inject(ConflitosHorarios);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formatar = inject(FormatarDados);
  private readonly gravacao = inject(GravacaoRepeticoes);
  private readonly hoje$ = inject(HojeService).hoje$;
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  private readonly prontuarios = inject(ProntuariosService);
  private readonly store = inject(Store);
  private readonly registros = new RecordService<Agendamento>('agendamentos');
  private readonly comLoading = comLoading();

  protected readonly form = inject(FormularioRepeticao);
  protected readonly frequencias = OpcoesFrequenciaAgendamento;
  /**
   * The value of a weekday is its position in DIAS_SEMANA, so the order of that list matters; the
   * label is its first three letters.
   */
  protected readonly dias = DIAS_SEMANA.map((dia, valor) => ({ valor, label: dia.slice(0, 3) }));
  protected readonly nomesDias = DIAS_SEMANA;
  /**
   * One lookup for both kinds of status. If a key occurred in both, the payment colour would win,
   * being spread last.
   */
  protected readonly cores = { ...SituacoesAgendamentoCores, ...SituacoesPagamentoCores };
  protected readonly icones = SituacoesAgendamentoIcones;
  protected readonly pendente = SituacoesPagamento.Pendente;

  private readonly id = inject(ActivatedRoute).snapshot.params['id'] as string;
  /**
   * The booking is read within an establishment, so nothing happens before there is one, and a
   * change of establishment drops the former read. Each emission passes the booking to the form
   * again; if there is none, the screen goes back.
   */
  private readonly ag$ = this.permissoes.estabelecimento$.pipe(
    filter((e) => !!e),
    switchMap((e) => this.agendamentos.obterAgendamento(e, this.id)),
    tap((agendamento) => (agendamento ? this.form.abrir(agendamento) : this.voltar())),
    compartilhar(),
  );

  /**
   * The months are worked out again whenever hoje$ emits, so they follow the current day.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj({
    ag: this.ag$,
    prontuario: this.prontuarios.obterProntuario(this.id),
    meses: this.hoje$.pipe(map((hoje) => opcoesMeses(hoje, this.formatar))),
  });

  constructor() {
    addIcons({ cashOutline, trashOutline });
    // Called once the fields are initialised, as deixarFora reads ag$ and registros. The form gets
    // a stream of filters rather than one function, because the holidays behind it may change.
    this.form.acompanhar(this.deixarFora());
  }

  protected abrirModalAntigo(agendamento: Agendamento): void {
    void abrirReplicar(this.modais, agendamento);
  }

  protected async salvar(): Promise<void> {
    // Taken before the first await, so the question, the conflict check and the saving work on the
    // same list, whatever happens to the form in the meantime.
    const sessoes = this.form.valoresSessoes();
    const { ag, prontuario } = await firstValueFrom(this.dados$);
    const pergunta = `Você tem certeza que deseja gerar ${sessoes.length} repetições?`;
    // Full bookings for the conflict check: the original with the values of the session laid over
    // it, the session winning. The saving below does not use them; it gets the original and the
    // bare sessions.
    const novas = sessoes.map((sessao) => ({ ...ag!, ...sessao }));
    // Anything but a yes ends here, before the storing helper is called.
    if (!(await this.conflitos.confirmar(pergunta, novas))) return;
    // The prontuario goes along only if the form asks for it, otherwise null is passed. The last
    // argument reports progress: 3 done of 8 shows as (3 / 8) in the loading message.
    const salvas = await this.comLoading('Salvando repetições...', (mudarMensagem) =>
      this.gravacao.salvar(
        ag!,
        sessoes,
        this.form.valoresConfig().prontuario ? prontuario : null,
        (feitas, total) => mudarMensagem(`Salvando repetições (${feitas} / ${total})...`),
      ),
    );
    // The notice is awaited, so it has been dealt with before the screen changes.
    if (salvas?.semSaldo) await this.modais.alerta(avisoSemSaldo(salvas.semSaldo));
    // Without a result the screen stays open and the sessions are still there to try again.
    if (salvas) this.voltar();
  }

  /** Holidays, and what the series of this booking has already: made a second time, it grows by what is missing. */
  private deixarFora() {
    // A repetition names its original in replica.original. Asking for both ids finds the whole
    // series from either end: for a booking b repeated from a the list is [b, a], for the original
    // a it is [a, a]. The first take fixes the booking, so later emissions of ag$ do not start the
    // query again.
    const serie$ = this.ag$.pipe(
      filter((ag) => !!ag),
      take(1),
      switchMap(({ id, replica }) =>
        this.registros.obterTodos(onde('replica.original', 'in', [id, replica?.original ?? id])),
      ),
      // What this screen itself makes must not change its list meanwhile.
      take(1),
    );
    // Not cut off after one value as the series is, so a change in the holidays still reaches the
    // filter.
    const feriados$ = this.permissoes.estabelecimento$.pipe(
      switchMap((e) => this.estabelecimentos.obterFeriados(e)),
    );
    // There is no filter until both the series and the holidays have arrived.
    return combineLatest([serie$, feriados$]).pipe(
      map(([serie, feriados]) => {
        // chaveSessao is applied to stored bookings here and to planned sessions below. Its key
        // must come out the same for both, or a session that exists would be made a second time.
        const existentes = new Set(serie.map(chaveSessao));
        // Holidays match by date alone, so they rule out a session at whatever time, while the
        // series is matched by the key of the session.
        const dias = new Set(feriados.map(({ data }) => data));
        return (sessao: SessaoRepeticao) =>
          dias.has(sessao.data) || existentes.has(chaveSessao(sessao));
      }),
    );
  }

  /**
   * Serves two ends: the booking was not found, or the repetitions are saved.
   */
  private voltar(): void {
    this.store.dispatch(new VoltarParaTelaAnterior());
  }
}
