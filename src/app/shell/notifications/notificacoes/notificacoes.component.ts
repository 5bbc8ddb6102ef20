/*
 * Shows the notifications and the unseen count from the store, and turns a tap into a
 * MostrarNotificacao action; no record is written here. Marking all sends the same action once per
 * unseen entry, with navigation off. Apart from that, the component checks at creation, and again
 * after a visit to the settings, whether the phone blocks notifications, and keeps the answer in a
 * signal.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { checkmarkDoneOutline, eyeOutline, mailUnreadOutline } from 'ionicons/icons';
import { firstValueFrom, timer } from 'rxjs';
import { PONTE_NATIVA } from '../../../core/device/ponte-nativa';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { UtilsListaComponent } from '../../../core/display/utils-lista/utils-lista.component';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { MostrarNotificacao } from '../../states/notificacoes.actions';
import { NotificacoesState } from '../../states/notificacoes.state';
import type { Notificacao } from '../../../core/notifications/notificacao.model';

/** The time that somebody needs to change the setting of the phone. */
const ESPERA_CONFIGURACAO = 5_000;

/** The inbox. What is opened here is led on, and marked as seen, by a background job. */
@Component({
  selector: 'app-notificacoes',
  imports: [
    IonButton,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    NavCabecalhoComponent,
    UtilsFormatarDataPipe,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './notificacoes.component.html',
  styleUrl: './notificacoes.component.css',
})
export class NotificacoesComponent {
  private readonly store = inject(Store);
  private readonly modais = inject(ModaisService);
  private readonly ponte = inject(PONTE_NATIVA);

  protected readonly notificacoes = this.store.selectSignal(NotificacoesState.notificacoes);
  protected readonly novas = this.store.selectSignal(NotificacoesState.novas);
  /** The phone keeps this app's notifications back. */
  protected readonly desabilitadas = signal(false);
  /**
   * True while visualizarTodas is working through its list; it keeps a second run from starting.
   */
  protected readonly marcando = signal(false);

  constructor() {
    addIcons({ checkmarkDoneOutline, eyeOutline, mailUnreadOutline });
    // A constructor cannot wait, so the check runs on its own and `desabilitadas` stays false
    // until it has an answer.
    void this.conferirPermissao();
  }

  protected visualizar(notificacao: Notificacao): void {
    this.store.dispatch(new MostrarNotificacao({ notificacao, modalVisualizar: false }));
  }

  /**
   * Goes through the list it was given, so notifications that arrive during the run are not
   * included. A null list is treated as empty.
   */
  protected async visualizarTodas(lista: Notificacao[] | null): Promise<void> {
    const sim = await this.modais.confirmacao(
      'Você tem certeza que deseja atualizar o status de todas as notificações como visualizadas?',
      'Atenção',
    );
    // `marcando` is checked after the question, since another run may have started while the
    // dialog was open.
    if (!sim || this.marcando()) return;
    this.marcando.set(true);
    for (const notificacao of lista ?? []) {
      // Already seen ones are skipped, which keeps their first date of viewing.
      if (notificacao.dataVisualizacao) continue;
      // One at a time: while one is being shown, others are dropped.
      await firstValueFrom(
        this.store.dispatch(
          new MostrarNotificacao({ notificacao, modalVisualizar: false, navegacao: false }),
        ),
      );
    }
    this.marcando.set(false);
  }

  /**
   * True only if the bridge explicitly answers that notifications are off. Other platforms, a
   * missing bridge and a failed call all give false, so no warning is shown on a mere guess.
   */
  protected async notificacoesDesabilitadas(): Promise<boolean> {
    if (Capacitor.getPlatform() !== 'android') return false;
    const permissao = await this.ponte
      ?.permissaoNotificacoes({ habilitar: false })
      .catch(() => null);
    return permissao?.habilitado === false;
  }

  /**
   * Opens the settings, waits five seconds and checks once more. Somebody who takes longer still
   * sees the old state, as nothing here checks again on return to the app.
   */
  protected async habilitarNotificaoes(): Promise<void> {
    await this.ponte?.abrirTelaConfiguracoes();
    await firstValueFrom(timer(ESPERA_CONFIGURACAO));
    await this.conferirPermissao();
  }

  private async conferirPermissao(): Promise<void> {
    this.desabilitadas.set(await this.notificacoesDesabilitadas());
  }
}
