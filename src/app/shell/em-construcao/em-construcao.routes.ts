import type { Routes } from '@angular/router';
import { ConfigRotas } from '../../forms/config-rotas';

/** Stands in for an area of the app that is not built yet. */
export default [
  {
    path: '**',
    loadComponent: () => import('./em-construcao.component').then((m) => m.EmConstrucaoComponent),
    canActivate: ConfigRotas.canActivate,
    canDeactivate: ConfigRotas.canDeactivate,
  },
] satisfies Routes;
