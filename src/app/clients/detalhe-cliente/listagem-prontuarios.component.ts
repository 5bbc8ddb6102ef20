/*
 * Feeds a client's clinical records to the shared month-by-month list and supplies the template
 * that draws one record. The client's id and the service's refresh subject together drive a query
 * for the month summary, which goes to the list as a signal. The list hands back one id at a time,
 * and the template loads that record and shows its booking, text and pictures. A refresh asked for
 * in the list goes out through the service's subject and returns as a new summary, so nothing is
 * reloaded here directly.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { pencil } from 'ionicons/icons';
import { combineLatest, switchMap } from 'rxjs';
import { abrirProntuario } from '../../agenda/modals';
import { ModaisService } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsObjToArrayPipe } from '../../core/display/utils-obj-to-array.pipe';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { ExibirTextoLinksComponent } from '../../media/content/exibir-texto-links/exibir-texto-links.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { InfoAgendamentosComponent } from '../../scheduling/widgets/info-agendamentos.component';
import { ProntuariosService } from '../prontuarios.service';
import { InfoProntuarioAtendimentoComponent } from './info-prontuario-atendimento.component';
import { RegistrosPorMesComponent } from './registros-por-mes.component';

/** What was done at a client's appointments. */
@Component({
  selector: 'app-listagem-prontuarios',
  imports: [
    BotaoIconeDirective,
    ExibirTextoLinksComponent,
    ImagemComponent,
    InfoAgendamentosComponent,
    InfoProntuarioAtendimentoComponent,
    IonButton,
    RegistrosPorMesComponent,
    UtilsClickDirective,
    UtilsObjToArrayPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-registros-por-mes
      titulo="Prontuários / Evoluções"
      [limite]="25"
      [resumo]="resumo()"
      [visivelAoCliente]="visivel()"
      [cabecalho]="cabecalho()"
      (atualizar)="prontuarios.atualizar$.next(null)"
    >
      <ng-template #registro let-id>
        <app-info-prontuario-atendimento [prontuario]="id">
          <ng-template #tplInfo let-prontuario="prontuario">
            <div class="topo">
              <div (utilsClick)="editar(id)">
                <app-info-agendamentos label="" [agendamentos]="[id]" [mostrarValor]="false" />
              </div>
              <ion-button icone="pencil" nome="Editar" (utilsClick)="editar(id)" />
            </div>
            <div><app-exibir-texto-links [texto]="prontuario.descricao" /></div>
            <div class="fotos">
              @for (imagem of $any(prontuario.imagens | utilsObjToArray); track $index) {
                <app-imagem class="thumb cover" imagemComZoom [imagem]="imagem" />
              }
            </div>
          </ng-template>
        </app-info-prontuario-atendimento>
      </ng-template>
    </app-registros-por-mes>
  `,
  styleUrl: './registro-clinico.css',
})
export class ListagemProntuariosComponent {
  protected readonly prontuarios = inject(ProntuariosService);

  /**
   * May be unset or null, and such a value is passed on to the query as it is.
   */
  readonly cliente = input<string | null>();
  readonly cabecalho = input<HTMLElement | null>();

  /**
   * Undefined until the permission service answers, which the list treats like false, so its
   * warning about visibility stays hidden meanwhile.
   */
  protected readonly visivel = toSignal(
    inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.mostrarProntuariosCliente),
  );
  /**
   * combineLatest waits until both the client and the refresh subject have emitted, then asks
   * again whenever either does. switchMap drops the answer still awaited for an earlier client or
   * refresh, so a late one can't replace a newer one. The signal is undefined until the first
   * answer, and the list shows that differently from null, which it takes as a failure.
   */
  protected readonly resumo = toSignal(
    combineLatest([toObservable(this.cliente), this.prontuarios.atualizar$]).pipe(
      switchMap(([cliente]) => this.prontuarios.consultarProntuariosMeses(cliente)),
    ),
  );
  private readonly modais = inject(ModaisService);

  constructor() {
    // The edit button names this icon by its string, so it has to be registered before the
    // template is drawn.
    addIcons({ pencil });
  }

  /** A record has its booking's id. */
  protected editar(id: string) {
    return abrirProntuario(this.modais, id);
  }
}
