import type { Routes } from '@angular/router';
import { ConfigRotas } from '../../forms/config-rotas';

/** For a screen that is not built yet, in a table that names it already. */
export const emConstrucao = {
  loadComponent: () => import('./em-construcao.component').then((m) => m.EmConstrucaoComponent),
};

/** Stands in for an area of the app that is not built yet. */
export default [
  {
    path: '**',
    ...emConstrucao,
    canActivate: ConfigRotas.canActivate,
    canDeactivate: ConfigRotas.canDeactivate,
  },
] satisfies Routes;
