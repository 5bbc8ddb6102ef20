/*
 * Both addresses open the same lazily loaded form; adicionar must stay first, or :data would match
 * it.
 */
import type { Routes } from '@angular/router';
import { edicaoEquipe } from '../../forms/config-rotas';

const feriado = {
  ...edicaoEquipe('administrador'),
  loadComponent: () => import('./feriados/feriados.component').then((m) => m.FeriadosComponent),
};

export default [
  { path: 'feriados/adicionar', ...feriado },
  { path: 'feriados/:data', ...feriado },
] satisfies Routes;
