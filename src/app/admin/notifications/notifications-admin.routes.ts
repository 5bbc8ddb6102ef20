/*
 * Maps the paths of notification rules and credits to screens that are loaded on first use. The
 * fixed adicionar paths stand before those with :id, because the router takes the first match and
 * would otherwise read "adicionar" as an id.
 */
import type { Routes } from '@angular/router';
import { edicaoEquipe } from '../../forms/config-rotas';

/**
 * The two adicionar paths share this screen, which tells them apart by the clonar parameter.
 */
const regra = {
  ...edicaoEquipe('administrador'),
  loadComponent: () =>
    import('./configuracao-notificacoes/configuracao-notificacoes.component').then(
      (m) => m.ConfiguracaoNotificacoesComponent,
    ),
};
const credito = {
  ...edicaoEquipe('administradorGeral'),
  loadComponent: () =>
    import('./credito-notificacoes/credito-notificacoes.component').then(
      (m) => m.CreditoNotificacoesComponent,
    ),
};

/** What the establishment's clients are told by itself, and the messages that it has bought for it. */
export default [
  { path: 'configuracaoNotificacoes/adicionar', ...regra },
  { path: 'configuracaoNotificacoes/adicionar/:clonar', ...regra },
  { path: 'configuracaoNotificacoes/:id', ...regra },
  { path: 'creditoNotificacoes/adicionar', ...credito },
  { path: 'creditoNotificacoes/:id', ...credito },
] satisfies Routes;
