/*
 * Maps the addresses of the agenda to pages that are loaded on demand. The bare address and both
 * filter addresses share one definition and so show the same component, while the two tools have
 * pages of their own.
 */
import type { Routes } from '@angular/router';
import { ConfigRotas, telaEquipe } from '../forms/config-rotas';

/**
 * Spread into three routes below, so a change here reaches all of them.
 */
const agenda = {
  ...telaEquipe('equipe', ConfigRotas.adianteEquipe),
  loadComponent: () => import('./agenda/agenda.component').then((m) => m.AgendaComponent),
};

/** The staff's agenda. */
export default [
  { path: '', pathMatch: 'full', ...agenda },
  { path: 'filtro/:tipoFiltro', ...agenda },
  { path: 'filtro/:tipoFiltro/:agenda', ...agenda },
  {
    path: 'replicar/:id',
    ...telaEquipe('equipe'),
    loadComponent: () =>
      import('../agenda-tools/agendamentos-replicar/agendamentos-replicar.component').then(
        (m) => m.AgendamentosReplicarComponent,
      ),
  },
  {
    path: 'grid-agendas',
    ...telaEquipe('equipe'),
    loadComponent: () =>
      import('../agenda-tools/grid-agendas/grid-agendas.component').then(
        (m) => m.GridAgendasComponent,
      ),
  },
] satisfies Routes;
