import type { Routes } from '@angular/router';
import { ConfigRotas } from '../../forms/config-rotas';

/** The pages of one establishment. Its bare address has none: the guard above leads to its home. */
export default [
  {
    path: 'sobre',
    loadComponent: () => import('./sobre/sobre.component').then((m) => m.SobreComponent),
    canActivate: ConfigRotas.canActivate,
    canDeactivate: ConfigRotas.canDeactivate,
  },
  { path: 'a', loadChildren: () => import('../../scheduling/scheduling.routes') },
  { path: 'r/gestao', loadChildren: () => import('../../orders/orders.routes') },
  // The order in progress ("pedido"), and the tabs with home, menu and orders.
  { path: 'r', loadChildren: () => import('../../restaurant/restaurant.routes') },
  { path: 'comandas', loadChildren: () => import('../../agenda-tools/agenda-tools.routes') },
  { path: 'financeiro', loadChildren: () => import('../../finance/finance.routes') },
  { path: 'relatorios', loadChildren: () => import('../../reports/reports.routes') },
  // "clientes", "mensagens", "pets", "meus-pets" and "aniversariantes": last, as it takes whatever is left.
  { path: '', loadChildren: () => import('../../clients/clients.routes') },
] satisfies Routes;
