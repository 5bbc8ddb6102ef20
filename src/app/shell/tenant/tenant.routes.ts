import type { Routes } from '@angular/router';
import { ConfigRotas } from '../../forms/config-rotas';
import restaurante from '../../restaurant/restaurant.routes';
import agendamentos from '../../scheduling/scheduling.routes';

/**
 * The pages of one establishment.
 *
 * An area's table is imported when customers use the area, as every file that is only found out about on the way costs
 * them a moment, and its screens that they open first are marked with `ConfigRotas.adiante`. The tables of the staff's
 * areas load when they are opened, or before with `ConfigRotas.adianteEquipe`.
 */
export default [
  // The bare address has no page: the guard above leads to the home.
  { path: '', pathMatch: 'full', children: [] },
  {
    path: 'sobre',
    loadComponent: () => import('./sobre/sobre.component').then((m) => m.SobreComponent),
    canActivate: ConfigRotas.canActivate,
    canDeactivate: ConfigRotas.canDeactivate,
  },
  { path: 'a', children: agendamentos },
  {
    path: 'r/gestao',
    data: ConfigRotas.adianteEquipe,
    loadChildren: () => import('../../orders/orders.routes'),
  },
  // The order in progress ("pedido"), and the tabs with home, menu and orders.
  { path: 'r', children: restaurante },
  { path: 'comandas', loadChildren: () => import('../../tabs/tabs.routes') },
  { path: 'financeiro', loadChildren: () => import('../../finance/finance.routes') },
  { path: 'relatorios', loadChildren: () => import('../../reports/reports.routes') },
  // "clientes", "mensagens", "pets", "meus-pets" and "aniversariantes": last, as it takes whatever is left.
  {
    path: '',
    data: ConfigRotas.adianteEquipe,
    loadChildren: () => import('../../clients/clients.routes'),
  },
] satisfies Routes;
