/*
 * Lists the packages of one client in an accordion, with links to add a package or to open the
 * entry behind one. The client's id selects the query, and its result goes straight into the
 * accordion, which renders a row for each entry. A row shows dates, balance and payment only where
 * the entry has them, and its bookings appear twice: as a summary, unless the entry is marked as
 * an extra item, and as a nested accordion for editing. Changes are made on the linked pages and
 * in the nested booking widgets.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { RegistroAgendamentoComponent } from '../../agenda/widgets/registro-agendamento/registro-agendamento.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { PacotesService } from '../../finance/pacotes.service';
import { DestinoFinanceiroComponent } from '../../finance/widgets/destino-financeiro.component';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { InfoAgendamentosComponent } from '../../scheduling/widgets/info-agendamentos.component';

/** What a client paid in advance, and how much of it is left. */
@Component({
  selector: 'app-pacotes-cliente',
  imports: [
    ConteudoAccordionComponent,
    DestinoFinanceiroComponent,
    InfoAgendamentosComponent,
    IonButton,
    IonIcon,
    NavLinkDirective,
    RegistroAgendamentoComponent,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let url = base() + '/financeiro/lancamentos/';
    <conteudo-accordion mostrarQtdRegistros trackId="id" [itens$]="pacotes()">
      <ng-template #accCabecalho><strong>Caixa / Pacotes</strong></ng-template>
      <ng-template #accBotao>
        <ion-button fill="clear" [navLink]="url + 'adicionar/pacote/' + cliente()">
          <ion-icon slot="start" name="add" aria-hidden="true" />
          Adicionar
        </ion-button>
      </ng-template>
      <ng-template #accItem let-item="item">
        @let pacote = item.pacote;
        <div [navLink]="url + item.id">
          <div class="quando">
            {{ item.dataLancamento | utilsFormatarData: 'EEE dd/MM/yyyy HH:mm' }}
          </div>
          <div class="descricao"><strong>Descrição:</strong> {{ item.descricao }}</div>
          @if (pacote?.inicio) {
            <div>
              <strong>Dt. Início:</strong> {{ pacote.inicio | utilsFormatarData: 'dd / MMMM / yy' }}
            </div>
          }
          @if (pacote?.termino) {
            <div>
              <strong>Dt. Término:</strong>
              {{ pacote.termino | utilsFormatarData: 'dd / MMMM / yy' }}
            </div>
          }
          <div><strong>Valor:</strong> {{ item.valor | utilsFormatarValor: 'valor' : 'R$ ' }}</div>
          @if (pacote?.valorSessao || !pacote?.sessoes) {
            <div>
              <strong>Disponível:</strong>
              {{ pacote?.valorSaldo | utilsFormatarValor: 'valor' : 'R$ ' }}
            </div>
          }
          @if (pacote?.sessoes) {
            <div>
              <strong>Sessões Disponíveis:</strong> {{ pacote.sessoesSaldo }} de
              {{ pacote.sessoes }}
            </div>
          }
          @if (item.quitado) {
            <div>
              <strong>Pagamento:</strong>
              {{ item.valorPago || item.valor | utilsFormatarValor: 'valor' : 'R$ ' }}
              {{ item.dataSituacaoPagamento | utilsFormatarData: '(dd/MM/yyyy HH:mm)' }}
            </div>
          }
          <app-destino-financeiro [agenda]="item.agendaDestino" />
          @if (!item.itemExtra && item.agendamentos?.length) {
            <app-info-agendamentos [agendamentos]="item.agendamentos" />
          }
        </div>
        <ion-button fill="outline" [navLink]="url + item.id">Editar Pacote</ion-button>
        @if (item.agendamentos?.length) {
          <conteudo-accordion class="registros" mostrarQtdRegistros [itens]="item.agendamentos">
            <ng-template #accCabecalho><strong>Registros p/ Edição</strong></ng-template>
            <ng-template #accItem let-id="item">
              <app-registro-agendamento [agendamento]="id" [mostrarCliente]="false" />
            </ng-template>
          </conteudo-accordion>
        }
      </ng-template>
      <ng-template #accNenhumItem>Nenhum registro encontrado até o momento!</ng-template>
    </conteudo-accordion>
  `,
  styles: `
    .quando {
      color: var(--ion-color-medium);
      font-size: 0.875rem;
      font-variant-numeric: tabular-nums;
    }
    .descricao {
      white-space: pre-line;
    }
    ion-button[fill='outline'] {
      margin-top: 8px;
    }
    .registros {
      --conteudo-linha-padding: 0;
      margin-top: 8px;
    }
  `,
})
export class PacotesClienteComponent {
  /**
   * Used for the query alone; the template gets what it returns and not the service.
   */
  private readonly servico = inject(PacotesService);

  /**
   * Serves both the query and the link for adding a package, which ends in this id, so the two
   * can't point at different clients.
   */
  readonly cliente = input.required<string>();
  /** Address of the establishment. */
  readonly base = input.required<string>();

  /**
   * Computed so that the accordion receives the same object until the client changes. Calling the
   * service from the template would ask for a new one at every change detection. In a row, the
   * money balance shows when the package has a value per session or has no sessions at all: with
   * 10 sessions and no session value only the session count appears, with 10 sessions and a
   * session value both do, and with neither only the money does. For a settled entry, a paid
   * amount that is empty or 0 falls back to the entry's value.
   */
  protected readonly pacotes = computed(() => this.servico.consultarPacotesCliente(this.cliente()));

  constructor() {
    // The add button refers to the icon by name, so the name must be known to ionicons before the
    // button renders.
    addIcons({ add });
  }
}
