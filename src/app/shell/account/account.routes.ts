/*
 * Maps the account paths to their pages, each loaded only when its route is opened. Every route
 * names its guards and carries `logado` or `deslogado` as route data: the profile page and `sair`
 * are for the signed in, the rest for the signed out.
 */
import type { Routes } from '@angular/router';
import { ConfigRotas } from '../../forms/config-rotas';

/**
 * The profile page is the one that leaves through `canDeactivateForm`; a new route has to choose
 * between the two.
 */
const { canActivate, canDeactivate, canDeactivateForm, logado, deslogado } = ConfigRotas;

/** Signing up counts as signed out until there is a profile. */
export default [
  {
    path: '',
    pathMatch: 'full',
    // `pathMatch: 'full'` ties this page to the bare account path, with nothing following it.
    loadComponent: () =>
      import('./configuracoes/configuracoes-cadastro.component').then(
        (m) => m.ConfiguracoesCadastroComponent,
      ),
    canActivate,
    canDeactivate: canDeactivateForm,
    data: logado,
  },
  {
    path: 'login',
    loadComponent: () => import('./login/login.component').then((m) => m.LoginComponent),
    canActivate,
    canDeactivate,
    data: deslogado,
  },
  {
    path: 'telefone',
    loadComponent: () => import('./telefone/telefone.component').then((m) => m.TelefoneComponent),
    canActivate,
    canDeactivate,
    data: deslogado,
  },
  {
    path: 'social',
    loadComponent: () => import('./social/social.component').then((m) => m.SocialComponent),
    canActivate,
    canDeactivate,
    data: deslogado,
  },
  {
    path: 'concluir',
    loadComponent: () => import('./concluir/concluir.component').then((m) => m.ConcluirComponent),
    canActivate,
    canDeactivate,
    data: deslogado,
  },
  {
    path: 'sair',
    loadComponent: () => import('./sair/sair.component').then((m) => m.SairComponent),
    canActivate,
    canDeactivate,
    data: logado,
  },
] satisfies Routes;
