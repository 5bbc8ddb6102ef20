/*
 * Shows payment proofs waiting for a decision and sends the staff's answer to ComprovantesService.
 * The service's stream becomes a signal, and a computed list adds to each record its id, the
 * amount the proof should show and what is still missing beyond it. A click on validate or reject
 * goes through a confirmation and a loading message to the service. Nothing is removed here by
 * hand: the list changes only when the service's stream emits again.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkDoneOutline, trash } from 'ionicons/icons';
import { RegistroAgendamentoComponent } from '../../agenda/widgets/registro-agendamento/registro-agendamento.component';
import { RegistroEntradaSaidaComponent } from '../../agenda/widgets/registro-entrada-saida/registro-entrada-saida.component';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { restoReais } from '../../core/format/money';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { RegistroPedidoComponent } from '../../orders/widgets/registro-pedido/registro-pedido.component';
import { ComprovantesService } from '../comprovantes.service';
import { canceladoSemCobranca } from '../info-pagamento.rules';
import type { RegistroValidacaoComprovante } from '../registro-financeiro.model';
import { valorEmAberto } from '../registro-financeiro.rules';
import { InfoPagamentoComponent } from '../widgets/info-pagamento.component';

/** Clients have paid online and sent a picture of it: the staff looks, and says whether the money came. */
@Component({
  selector: 'app-comprovantes',
  imports: [
    InfoPagamentoComponent,
    IonButton,
    IonContent,
    IonIcon,
    NavCabecalhoComponent,
    RegistroAgendamentoComponent,
    RegistroEntradaSaidaComponent,
    RegistroPedidoComponent,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './comprovantes.component.html',
  styleUrl: './comprovantes.component.css',
})
export class ComprovantesComponent {
  private readonly servico = inject(ComprovantesService);
  private readonly modais = inject(ModaisService);
  private readonly comLoading = comLoading();

  /**
   * Undefined until the service first emits, so the list below is undefined while loading and an
   * empty array when nothing waits for a decision. The subscription lasts as long as the
   * component.
   */
  private readonly registros = toSignal(this.servico.obterRegistrosValidacaoComprovante());
  protected readonly comprovantes = computed(() =>
    this.registros()?.map((comprovante) => {
      const aberto = valorEmAberto(comprovante);
      // The amount stored with the proof wins, because the open amount can change after the proof
      // was sent. Without a stored amount the open one stands in, and nothing is missing then.
      // With 80 open and a proof of 50, valor is 50 and falta 30; with 50 open and a proof of 80,
      // the floor of 0 keeps falta from going negative.
      const valor = comprovante.registro.pgto?.comprovante?.valor ?? aberto;
      return {
        ...comprovante,
        id: comprovante.registro.id,
        /** What the proof must show. */
        valor,
        /** What has come on top of it since, unless nobody is to pay for it any more. */
        falta: canceladoSemCobranca(comprovante.tipo, comprovante.registro)
          ? 0
          : Math.max(0, restoReais(aberto, valor)),
      };
    }),
  );

  constructor() {
    addIcons({ checkmarkDoneOutline, trash });
  }

  /** Once it is decided, the record leaves the list by itself. */
  protected async decidir(
    { tipo, registro }: RegistroValidacaoComprovante,
    validar: boolean,
  ): Promise<void> {
    const acao = validar ? 'Validar' : 'Rejeitar';
    const pergunta = `Você tem certeza que deseja ${acao} este comprovante?`;
    // The same method serves both answers, so the question names the chosen one. Anything but a
    // yes ends here, before the service is called.
    if (!(await this.modais.confirmacao(pergunta, 'Atenção'))) return;
    // The request is passed as a function, not as a running promise, so that comLoading decides
    // when it starts. The service needs tipo besides the id to know which kind of record the proof
    // belongs to.
    await this.comLoading(`${validar ? 'Validando' : 'Rejeitando'} comprovante...`, () =>
      this.servico.validarRejeitarComprovantePagamentoOnline(tipo, registro.id, validar),
    );
  }
}
