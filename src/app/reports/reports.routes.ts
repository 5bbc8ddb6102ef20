/*
 * Maps the paths of the reports to components fetched only when a route is opened, with the rest
 * of each route's settings taken from `telaEquipe`.
 */
import type { Routes } from '@angular/router';
import { PermissoesProfissional } from '../core/enums/profissional';
import { telaEquipe } from '../forms/config-rotas';

/** What an establishment asks its records. */
export default [
  {
    path: 'mensal',
    ...telaEquipe('equipe'),
    // Stands after the spread, so it would win over a `loadComponent` from there.
    loadComponent: () => import('./mensal/mensal.component').then((m) => m.MensalComponent),
  },
  {
    path: 'extrato/pgto/agendas',
    ...telaEquipe(PermissoesProfissional.financeiroExtratoPgtoAgendas),
    loadComponent: () =>
      import('../finance/extrato-pgto-agendas/extrato-pgto-agendas.component').then(
        (m) => m.ExtratoPgtoAgendasComponent,
      ),
  },
  ...['notificacoes', 'notificacoes/:id'].map((path) => ({
    path,
    ...telaEquipe(PermissoesProfissional.notificacoesPodeVisualizarRelatorio),
    // Both paths load one component; only the second carries an `id`.
    loadComponent: () =>
      import('./notificacoes/relatorio-mensal-notificacoes.component').then(
        (m) => m.RelatorioMensalNotificacoesComponent,
      ),
  })),
] satisfies Routes;
