/*
 * Lists a client's assessments by month. A query supplies the summary, app-registros-por-mes
 * renders the template below with an id for each record, and app-info-avaliacao loads that record
 * and passes it back into the markup given here. When the list asks for an update, a signal goes
 * through ClientesService and the summary is queried again.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, pencil } from 'ionicons/icons';
import { combineLatest, switchMap } from 'rxjs';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsObjToArrayPipe } from '../../core/display/utils-obj-to-array.pipe';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { ExibirTextoLinksComponent } from '../../media/content/exibir-texto-links/exibir-texto-links.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { InfoProfissionalComponent } from '../../scheduling/widgets/info-profissional.component';
import { ClientesService } from '../clientes.service';
import { InfoAvaliacaoComponent } from './info-avaliacao.component';
import { RegistrosPorMesComponent } from './registros-por-mes.component';

/** What the staff found out about a client. */
@Component({
  selector: 'app-listagem-avaliacoes',
  imports: [
    BotaoIconeDirective,
    ExibirTextoLinksComponent,
    ImagemComponent,
    InfoAvaliacaoComponent,
    InfoProfissionalComponent,
    IonButton,
    IonIcon,
    NavLinkDirective,
    RegistrosPorMesComponent,
    UtilsFormatarDataPipe,
    UtilsObjToArrayPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-registros-por-mes
      titulo="Avaliações"
      [limite]="15"
      [resumo]="resumo()"
      [visivelAoCliente]="visivel()"
      [cabecalho]="cabecalho()"
      (atualizar)="clientes.atualizarAvaliacoes$.next(null)"
    >
      <ion-button botao fill="clear" [navLink]="url() + '/avaliacoes/adicionar'">
        <ion-icon slot="start" name="add" aria-hidden="true" />
        Adicionar
      </ion-button>
      <ng-template #registro let-id>
        <app-info-avaliacao [cliente]="cliente()" [avaliacao]="id">
          <ng-template #tplInfo let-avaliacao="avaliacao">
            <div class="topo">
              <div [navLink]="url() + '/avaliacoes/' + id">
                <div>{{ avaliacao.dataAvaliacao | utilsFormatarData: 'dd/MM/yyyy HH:mm' }}</div>
                <strong><app-info-profissional [profissional]="avaliacao.profissional" /></strong>
              </div>
              <ion-button icone="pencil" nome="Editar" [navLink]="url() + '/avaliacoes/' + id" />
            </div>
            <div><app-exibir-texto-links [texto]="avaliacao.diagnostico" /></div>
            <div class="fotos">
              @for (imagem of $any(avaliacao.imagens | utilsObjToArray); track $index) {
                <app-imagem class="thumb cover" imagemComZoom [imagem]="imagem" />
              }
            </div>
          </ng-template>
        </app-info-avaliacao>
      </ng-template>
    </app-registros-por-mes>
  `,
  styleUrl: './registro-clinico.css',
})
export class ListagemAvaliacoesComponent {
  /**
   * Protected, not private, because the template pushes into atualizarAvaliacoes$ through it.
   */
  protected readonly clientes = inject(ClientesService);

  readonly cliente = input<string | null>();
  /**
   * Only passed on to app-registros-por-mes; nothing here reads it.
   */
  readonly cabecalho = input<HTMLElement | null>();
  /** Of the client's page. */
  readonly url = input.required<string>();

  /**
   * Undefined until the feature has been looked up, as toSignal is given no initial value.
   */
  protected readonly visivel = toSignal(
    inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.mostrarAvaliacoesCliente),
  );
  /**
   * Queried again when the client changes or atualizarAvaliacoes$ emits; the emitted value is
   * ignored, so null will do. combineLatest waits for both sources, so nothing is queried until
   * that stream has emitted once. A newer query replaces one still under way, which keeps a late
   * answer for the previous client out of the list.
   */
  protected readonly resumo = toSignal(
    combineLatest([toObservable(this.cliente), this.clientes.atualizarAvaliacoes$]).pipe(
      switchMap(([cliente]) => this.clientes.consultarAvaliacoesMeses(cliente)),
    ),
  );

  constructor() {
    // Both names appear in the template, "pencil" through the icone attribute of the edit button.
    addIcons({ add, pencil });
  }
}
