import type { Routes } from '@angular/router';
import { telaEquipe } from '../forms/config-rotas';

/** The desk for the tabs of a day. */
export default [
  {
    path: '',
    pathMatch: 'full',
    ...telaEquipe('equipe'),
    loadComponent: () =>
      import('./gestao-comandas/gestao-comandas.component').then((m) => m.GestaoComandasComponent),
  },
] satisfies Routes;
