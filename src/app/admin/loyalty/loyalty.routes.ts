/*
 * The settings form is loaded only when its address is opened, with the route settings made for
 * administrators.
 */
import type { Routes } from '@angular/router';
import { edicaoEquipe } from '../../forms/config-rotas';

export default [
  {
    path: 'fidelizacao',
    ...edicaoEquipe('administrador'),
    loadComponent: () =>
      import('./configuracoes-fidelizacao/configuracoes-fidelizacao.component').then(
        (m) => m.ConfiguracoesFidelizacaoComponent,
      ),
  },
] satisfies Routes;
