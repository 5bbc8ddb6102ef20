import { inject, Injector } from '@angular/core';
import { ChildrenOutletContexts, PRIMARY_OUTLET, Router } from '@angular/router';
import { Store } from '@ngxs/store';
import {
  concatMap,
  debounceTime,
  filter,
  firstValueFrom,
  map,
  merge,
  skip,
  startWith,
  timer,
} from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import { TipoNotificacao } from '../../core/enums/notificacao';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { estabelecimentosDoApp } from '../notifications/estabelecimentos-do-app';
import type { NotificacaoAberta } from '../../core/notifications/notificacao.model';
import { NotificacoesService } from '../../core/notifications/notificacoes.service';
import type { TelaComAlteracoes } from '../../forms/alteracoes-pendentes.guard';
import { caminhoNotificacao } from '../notifications/notification-routing.rules';
import {
  SetarEstabelecimentoAtual,
  SetarEstabelecimentoFilial,
} from '../states/estabelecimentos.actions';
import { NotificacoesState } from '../states/notificacoes.state';

/** The app's own first screens come before any other: one may lead straight to the next. */
const PAUSA_INICIO = 300;
const MAIOR_ESPERA_INICIO = 5_000;
/** A form that was changed by hand. */
const EDITADO = 'ion-router-outlet .ng-dirty:is(form, form-tela)';

/** Leads to what a chosen notification is about, and marks it as seen: one after the other, none is left out. */
export function visualizarNotificacao() {
  const injector = inject(Injector);
  const store = inject(Store);
  const modais = inject(ModaisService);
  const notificacoes = inject(NotificacoesService);
  const doApp$ = estabelecimentosDoApp();
  const router = inject(Router);
  const inicio = firstValueFrom(
    merge(
      timer(MAIOR_ESPERA_INICIO),
      router.events.pipe(
        startWith(null),
        debounceTime(PAUSA_INICIO),
        filter(() => router.navigated && !router.currentNavigation()),
      ),
    ),
  );
  const telaAtual = () => store.selectSnapshot(NavegacaoState.telaAtual);
  const paginas = inject(ChildrenOutletContexts);
  /** Changes need not come from the form: some were refused before, and were brought back into it. */
  const perguntaAoSair = () => {
    const lugar = paginas.getContext(PRIMARY_OUTLET)?.outlet;
    const tela = lugar?.isActivated ? (lugar.component as TelaComAlteracoes) : null;
    return !!document.querySelector(EDITADO) || (!!tela?.mudanca?.() && !tela.submit);
  };

  /** False when the person would rather stay. */
  const abrirTela = async (notificacao: NotificacaoAberta): Promise<boolean> => {
    const { estabelecimento } = notificacao;
    const doApp = await firstValueFrom(doApp$);
    const caminho = caminhoNotificacao(notificacao, !!doApp);
    if (!caminho) return true;
    if (!(await modais.podeDeixarTela())) return false;
    // A changed page asks whether to save before it goes, into its own establishment: the next screen's guard switches.
    if (!perguntaAoSair()) {
      if (!doApp) {
        await firstValueFrom(store.dispatch(new SetarEstabelecimentoAtual(estabelecimento)));
      } else if (doApp.includes(estabelecimento)) {
        await firstValueFrom(store.dispatch(new SetarEstabelecimentoFilial(estabelecimento)));
      }
    }
    const antes = telaAtual();
    await firstValueFrom(
      store.dispatch(new NavegarPara(doApp ? { caminho } : { caminho, nivel: 2 })),
    );
    const chegou = telaAtual() !== antes || antes === caminho;
    return chegou || ((await salvouEFechou(antes)) && abrirTela(notificacao));
  };

  /** Who chose to save his changes first is led on as soon as their page has closed, unless he chooses another notice. */
  const salvouEFechou = async (tela: string): Promise<boolean> => {
    const { AlteracoesPendentesGuard } = await import('../../forms/alteracoes-pendentes.guard');
    if (!injector.get(AlteracoesPendentesGuard).salvando) return false;
    const fechou$ = store.select(NavegacaoState.telaAtual).pipe(filter((atual) => atual !== tela));
    const outra$ = store.select(NotificacoesState.visualizar).pipe(skip(1));
    return firstValueFrom(merge(fechou$.pipe(map(() => true)), outra$.pipe(map(() => false))));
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
