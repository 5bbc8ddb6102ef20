import type { Routes } from '@angular/router';
import { ConfigRotas } from '../forms/config-rotas';

/** The account of the client in the address above, or the signed-in person's own. */
export default [
  {
    path: '',
    pathMatch: 'full',
    canActivate: ConfigRotas.canActivate,
    canDeactivate: ConfigRotas.canDeactivate,
    data: ConfigRotas.logado,
    loadComponent: () =>
      import('./conta-cliente/financeiro.component').then((m) => m.FinanceiroComponent),
  },
] satisfies Routes;
