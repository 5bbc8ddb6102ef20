/*
 * Loads GestaoComponent on demand when the empty path matches in full, with further route settings
 * spread in from telaEquipe.
 */
import type { Routes } from '@angular/router';
import { ConfigRotas, telaEquipe } from '../forms/config-rotas';

/** The staff's side of an establishment's orders. */
export default [
  {
    path: '',
    pathMatch: 'full',
    ...telaEquipe('equipe', ConfigRotas.adianteEquipe),
    loadComponent: () => import('./management/gestao.component').then((m) => m.GestaoComponent),
  },
] satisfies Routes;
