import { inject, Injectable, Injector } from '@angular/core';
import { Action, Selector, State, Store, type StateContext } from '@ngxs/store';
import { filter, firstValueFrom, type Observable } from 'rxjs';
import { AlertaSonoroService } from '../../core/device/alerta-sonoro.service';
import { ModaisService } from '../../core/dialogs/modais.service';
import { TipoNotificacao } from '../../core/enums/notificacao';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { RemoverNotificacoes, type MensagemPush } from '../../core/push/messaging.actions';
import { I18N } from '../../core/tokens';
import { comLimite } from '../../core/utils/com-limite';
import type { Notificacao, NotificacaoAberta } from '../../core/notifications/notificacao.model';
import { estaNaTela } from '../notifications/notification-routing.rules';
import {
  MostrarNotificacao,
  SetarNotificacoesFirestore,
  SetarNotificacoesLocais,
} from './notificacoes.actions';

export interface NotificacoesStateModel {
  /** The server's list feeds bell and inbox. Null until it has come. */
  servidor: Notificacao[] | null;
  /** The last pushed ones, which only raise the alarm. */
  locais: Notificacao[];
  mostrando: boolean;
  /** Its id, so that the same one does not pop up twice. */
  ultimaNotificacaoMostrada?: string | null;
  /** The one to open: each choice is a new record. */
  visualizar?: NotificacaoAberta;
}

type Contexto = StateContext<NotificacoesStateModel>;

const ESPERA_SERVIDOR = 5_000;

@State<NotificacoesStateModel>({
  name: 'NotificacoesState',
  defaults: { servidor: null, locais: [], mostrando: false },
})
@Injectable()
export class NotificacoesState {
  private readonly injector = inject(Injector);
  private readonly modais = inject(ModaisService);
  private readonly i18n = inject(I18N);
  private readonly alerta = inject(AlertaSonoroService);

  @Selector()
  static notificacoes({ servidor }: NotificacoesStateModel): Notificacao[] | null {
    return servidor;
  }

  /** How many have not been seen. */
  @Selector()
  static novas({ servidor }: NotificacoesStateModel): number {
    return servidor?.filter(({ dataVisualizacao }) => !dataVisualizacao).length ?? 0;
  }

  @Selector()
  static visualizar({ visualizar }: NotificacoesStateModel): NotificacaoAberta | undefined {
    return visualizar;
  }

  @Action(SetarNotificacoesFirestore)
  async setarNotificacoesFirestore(
    ctx: Contexto,
    { payload }: SetarNotificacoesFirestore,
  ): Promise<void> {
    ctx.patchState({ servidor: payload });
    const [nova] = payload;
    if (!nova) return;
    if (!nova.dataVisualizacao) {
      await this.anunciar(ctx, nova);
    } else if (nova.id === ctx.getState().ultimaNotificacaoMostrada) {
      ctx.patchState({ ultimaNotificacaoMostrada: null });
    }
  }

  @Action(SetarNotificacoesLocais)
  async setarNotificacoesLocais(
    ctx: Contexto,
    { payload }: SetarNotificacoesLocais,
  ): Promise<void> {
    ctx.patchState({ locais: payload });
    ctx.dispatch(new RemoverNotificacoes(payload as unknown as MensagemPush[]));
    if (payload[0]) await this.anunciar(ctx, payload[0]);
  }

  @Action(MostrarNotificacao)
  async mostrarNotificacao(ctx: Contexto, { payload }: MostrarNotificacao): Promise<void> {
    let mostrando = false;
    try {
      const { NotificacoesService } = await import('../../core/notifications/notificacoes.service');
      // Without a connection, what is known of it has to do.
      const atual$ = this.injector
        .get(NotificacoesService)
        .obterNotificacao(payload.notificacao.id);
      const notificacao = await comLimite(
        firstValueFrom(atual$),
        ESPERA_SERVIDOR,
        payload.notificacao,
      );
      if (!notificacao || ctx.getState().mostrando) return;

      const tela = this.injector.get(Store).selectSnapshot(NavegacaoState.telaAtual);
      if (estaNaTela(notificacao, tela)) {
        ctx.patchState({ visualizar: { ...notificacao, navegacao: false } });
        // The list of new orders may be behind another tab of that screen.
        if (notificacao.tipo === TipoNotificacao.NovoPedido) {
          const message = `${notificacao.titulo}: ${notificacao.conteudo}`;
          await this.modais.mostrarToast({ message, duration: 4_000, position: 'top' });
        }
        return;
      }

      mostrando = true;
      ctx.patchState({ mostrando, ultimaNotificacaoMostrada: notificacao.id });
      if (!payload.modalVisualizar || (await this.perguntar(notificacao, atual$))) {
        const navegacao = payload.navegacao !== false;
        ctx.patchState({ visualizar: { ...notificacao, navegacao } });
      }
    } catch (erro) {
      console.error('MostrarNotificacao', erro);
    } finally {
      if (mostrando) ctx.patchState({ mostrando: false });
    }
  }

  /**
   * Beeps and shows it, unless another one is on screen. A question for the client is asked at once, wherever he is: he may
   * be in the middle of something.
   */
  private async anunciar(ctx: Contexto, notificacao: Notificacao): Promise<void> {
    const { anyToDate } = await import('../../core/format/dates');
    const { mostrando, ultimaNotificacaoMostrada } = ctx.getState();
    const validade = anyToDate(notificacao.dataValidade, this.i18n);
    const vencida = !!validade && validade <= this.i18n.obterHorarioAtual();
    if (mostrando || vencida || notificacao.id === ultimaNotificacaoMostrada) return;

    // At once: the same one may come by push and in the server's list within a moment.
    ctx.patchState({ ultimaNotificacaoMostrada: notificacao.id });
    this.alerta.tocar();
    const aviso = notificacao.tipo !== TipoNotificacao.ConfirmacaoPresencaAgendamento;
    ctx.dispatch(new MostrarNotificacao({ notificacao, modalVisualizar: aviso, navegacao: aviso }));
  }

  private async perguntar(
    { titulo, conteudo, data }: Notificacao,
    atual$: Observable<Notificacao | null>,
  ): Promise<boolean | null> {
    const { formatarData } = await import('../../core/format/dates');
    return this.modais.confirmacao(conteudo, titulo, ['Ignorar', 'Visualizar'], {
      cssClass: 'nav-modal-confirmacao nav-modal-aviso',
      // It was withdrawn, or somebody has seen to it elsewhere.
      vencida$: atual$.pipe(filter((atual) => !atual || !!atual.dataVisualizacao)),
      subHeader: formatarData(data, "'Data Notificação:' dd/MM/yyyy HH:mm:ss", this.i18n),
    });
  }
}
