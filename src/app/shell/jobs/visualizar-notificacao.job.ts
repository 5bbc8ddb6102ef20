import { inject, Injector } from '@angular/core';
import { Store } from '@ngxs/store';
import { concatMap, filter, firstValueFrom, timer } from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import { TipoNotificacao } from '../../core/enums/notificacao';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { estabelecimentosDoApp } from '../notifications/estabelecimentos-do-app';
import type { NotificacaoAberta } from '../../core/notifications/notificacao.model';
import { NotificacoesService } from '../../core/notifications/notificacoes.service';
import { caminhoNotificacao } from '../notifications/notification-routing.rules';
import {
  SetarEstabelecimentoAtual,
  SetarEstabelecimentoFilial,
} from '../states/estabelecimentos.actions';
import { NotificacoesState } from '../states/notificacoes.state';

/** The app's own first screens come before any other. */
const ESPERA_INICIO = 5_000;
/** A page with changes that are not saved. */
const EDITADA = 'ion-router-outlet form.ng-dirty';

/** Leads to what a chosen notification is about, and marks it as seen: one after the other, none is left out. */
export function visualizarNotificacao() {
  const injector = inject(Injector);
  const store = inject(Store);
  const modais = inject(ModaisService);
  const notificacoes = inject(NotificacoesService);
  const doApp$ = estabelecimentosDoApp();
  const inicio = firstValueFrom(timer(ESPERA_INICIO));

  /** False when the person would rather stay. */
  const abrirTela = async (notificacao: NotificacaoAberta): Promise<boolean> => {
    const { estabelecimento } = notificacao;
    const doApp = await firstValueFrom(doApp$);
    const caminho = caminhoNotificacao(notificacao, !!doApp);
    if (!caminho) return true;
    if (!(await modais.podeDeixarTela())) return false;
    // A changed page asks whether to save before it goes, into its own establishment: the next screen's guard switches.
    if (!document.querySelector(EDITADA)) {
      if (!doApp) {
        await firstValueFrom(store.dispatch(new SetarEstabelecimentoAtual(estabelecimento)));
      } else if (doApp.includes(estabelecimento)) {
        await firstValueFrom(store.dispatch(new SetarEstabelecimentoFilial(estabelecimento)));
      }
    }
    await firstValueFrom(
      store.dispatch(new NavegarPara(doApp ? { caminho } : { caminho, nivel: 2 })),
    );
    return true;
  };

  const perguntarPresenca = async ({ info, ...notificacao }: NotificacaoAberta) => {
    const { MeusHorariosService } = await import('../../scheduling/meus-horarios.service');
    const id = info?.id ?? '';
    await injector
      .get(MeusHorariosService)
      .confirmarPresencaAgendamento({ ...notificacao, info: { id } });
  };

  return store.select(NotificacoesState.visualizar).pipe(
    filter((notificacao) => !!notificacao),
    concatMap(async (notificacao) => {
      await inicio;
      try {
        if (notificacao.navegacao && !(await abrirTela(notificacao))) return;
        if (notificacao.dataVisualizacao) return;
        // Without an answer it stays unseen.
        if (notificacao.tipo === TipoNotificacao.ConfirmacaoPresencaAgendamento) {
          await perguntarPresenca(notificacao);
        }
        await notificacoes.setarVisualizacao(notificacao);
      } catch (erro) {
        console.warn('visualizarNotificacao', erro);
      }
    }),
  );
}
