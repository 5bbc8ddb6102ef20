/*
 * Shows a customer one booking and lets them cancel it. Establishment, route id and login together
 * decide what is loaded, and two streams follow from them: the booking itself, and the customer's
 * own copy, which only tells whether the page has anything to show. Both flow into dados$, with
 * the client, the prices and the right to cancel derived from them. Cancelling writes through
 * MeusHorariosService and leaves dados$ alone.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { addIcons } from 'ionicons';
import { chatbubblesOutline } from 'ionicons/icons';
import { combineLatest, distinctUntilChanged, map, of, switchMap } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { SituacoesAgendamentoCores } from '../../core/enums/agendamento';
import { AgendasService } from '../../core/establishment/agendas.service';
import { calcularDuracao } from '../../core/format/durations';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { I18N } from '../../core/tokens';
import { compartilhar } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import { InfoPagamentoComponent } from '../../finance/widgets/info-pagamento.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { AgendamentosService } from '../agendamentos.service';
import { MeusHorariosService } from '../meus-horarios.service';
import { podeCancelar } from '../cancelamento.rules';
import { valorSemCashback } from '../valores-agendamento.rules';
import { InfoAgendasComponent } from '../widgets/info-agendas.component';
import { InfoConfirmacaoPresencaComponent } from '../widgets/info-confirmacao-presenca.component';
import { InfoInformativosAgendamentoComponent } from '../widgets/info-informativos-agendamento.component';
import { InfoServicosComponent } from '../widgets/info-servicos.component';

const PAUSA = 50;

/** One booking, as the customer who made it sees it. */
@Component({
  selector: 'app-detalhe',
  imports: [
    AsyncPipe,
    BotaoIconeDirective,
    ImagemComponent,
    InfoAgendasComponent,
    InfoConfirmacaoPresencaComponent,
    InfoInformativosAgendamentoComponent,
    InfoPagamentoComponent,
    InfoServicosComponent,
    IonButton,
    IonCard,
    IonContent,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './detalhe-horario.component.html',
  styleUrls: ['../../core/display/detail-page.css', './detalhe-horario.component.css'],
})
export class DetalheHorarioComponent {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly meusHorarios = inject(MeusHorariosService);
  private readonly agendas = inject(AgendasService);
  private readonly clientes = inject(ClientesService);
  private readonly i18n = inject(I18N);
  private readonly modais = inject(ModaisService);
  /**
   * The imported function is called once, while the component is built; the field keeps the
   * function it returns, which takes a text and the work to do.
   */
  private readonly comLoading = comLoading();

  private readonly estabelecimento$ = this.agendas.objEstabelecimento$;
  /**
   * Reduced to yes or no, so an empty id counts as signed out just as a missing one does.
   */
  private readonly logado$ = inject(PermissoesService).idUsuario$.pipe(map((id) => !!id));
  /**
   * Emits once all three are known and again when one changes, so another route id, establishment
   * or login loads the booking anew without the page being rebuilt.
   */
  private readonly endereco$ = combineLatest([
    this.agendas.estabelecimento$,
    inject(ActivatedRoute).paramMap.pipe(map((parametros) => parametros.get('id'))),
    this.logado$,
  ]);
  /**
   * Signed out, the booking is null and no request for it is made. switchMap lets go of the former
   * booking when the address changes, so a late answer cannot replace the newer one. Several
   * entries of dados$ read this stream, hence the sharing.
   */
  private readonly horario$ = this.endereco$.pipe(
    switchMap(([estabelecimento, id, logado]) =>
      logado ? this.agendamentos.obterAgendamento(estabelecimento, id) : of(null),
    ),
    compartilhar(),
  );
  /** What belongs to somebody else is never delivered. */
  private readonly proprio$ = this.endereco$.pipe(
    switchMap(([estabelecimento, id]) =>
      this.meusHorarios.obterMeuAgendamento(estabelecimento, id),
    ),
  );

  /**
   * The length is worked out from start and end and replaces the stored one. The client is looked
   * up again only when the id changes, not at each change of the booking. Agendas are compared as
   * joined text, because a new emission can bring a new array with the same content: two arrays of
   * a and b both give "a,b" and cause no new lookup. An unset mostrarAgendas counts as shown. The
   * right to cancel is false until establishment and booking are there, and reads the clock
   * whenever one of them emits.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      e: this.estabelecimento$,
      horario: this.horario$.pipe(
        map(
          (horario) =>
            horario && {
              ...horario,
              duracao: calcularDuracao(horario.inicio, horario.termino),
            },
        ),
      ),
      logado: this.logado$,
      naoEncontrado: this.proprio$.pipe(map((proprio) => !proprio)),
      cliente: this.horario$.pipe(
        map((horario) => horario?.usuario),
        distinctUntilChanged(),
        switchMap((usuario) => this.clientes.obterCliente(usuario)),
      ),
      mostrarValor: this.horario$.pipe(
        map((horario) => horario?.agendas),
        distinctUntilChanged((a, b) => a?.join() === b?.join()),
        switchMap((agendas) => (agendas ? this.agendas.mostrarValorServicos(agendas) : of(false))),
      ),
      mostrarAgendas: this.estabelecimento$.pipe(map((e) => e?.mostrarAgendas !== false)),
      podeCancelar: combineLatest([this.estabelecimento$, this.horario$]).pipe(
        map(
          ([e, horario]) =>
            !!e && !!horario && podeCancelar(e, horario, this.i18n.obterHorarioAtual()),
        ),
      ),
    },
    true,
    PAUSA,
  );
  /**
   * A template reaches only members of its class, so this import and the function below are made
   * available as fields.
   */
  protected readonly cores = SituacoesAgendamentoCores;
  protected readonly valor = valorSemCashback;

  constructor() {
    // Ionicons finds an icon by name only after it has been registered, so this happens before the
    // template is drawn.
    addIcons({ chatbubblesOutline });
  }

  /** The booking's own change tells that it worked. */
  protected async cancelarAgendamento(estabelecimento: string, id: string): Promise<void> {
    const pergunta = 'Você tem certeza que deseja cancelar este agendamento?';
    // Anything but a yes ends here, before the loading text appears or a request is sent.
    if (!(await this.modais.confirmacao(pergunta, 'Atenção'))) return;
    // The request is passed as a function, so it starts when the loading helper calls it and not
    // while the arguments are put together.
    await this.comLoading('Cancelando agendamento...', () =>
      this.meusHorarios.cancelarAgendamento(estabelecimento, id),
    );
  }
}
