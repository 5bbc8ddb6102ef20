import type { Routes } from '@angular/router';
import { telaEquipe } from '../forms/config-rotas';
import { emConstrucao } from '../shell/em-construcao/em-construcao.routes';

const agenda = {
  ...telaEquipe('equipe'),
  loadComponent: () => import('./agenda/agenda.component').then((m) => m.AgendaComponent),
};

/** The staff's agenda. */
export default [
  { path: '', pathMatch: 'full', ...agenda },
  { path: 'filtro/:tipoFiltro', ...agenda },
  { path: 'filtro/:tipoFiltro/:agenda', ...agenda },
  { path: 'replicar/:id', ...telaEquipe('equipe'), ...emConstrucao },
  {
    path: 'grid-agendas',
    ...telaEquipe('equipe'),
    loadComponent: () =>
      import('../agenda-tools/grid-agendas/grid-agendas.component').then(
        (m) => m.GridAgendasComponent,
      ),
  },
] satisfies Routes;
