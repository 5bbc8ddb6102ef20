/*
 * Loads the notifications screen lazily at the parent route's own address, with guards and route
 * data taken from ConfigRotas.
 */
import type { Routes } from '@angular/router';
import { ConfigRotas } from '../../forms/config-rotas';

export default [
  {
    path: '',
    loadComponent: () =>
      import('./notificacoes/notificacoes.component').then((m) => m.NotificacoesComponent),
    canActivate: ConfigRotas.canActivate,
    canDeactivate: ConfigRotas.canDeactivate,
    data: ConfigRotas.logado,
  },
] satisfies Routes;
