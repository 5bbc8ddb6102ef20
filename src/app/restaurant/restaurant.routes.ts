import type { Routes } from '@angular/router';
import { ConfigRotas } from '../forms/config-rotas';
import { emConstrucao } from '../shell/em-construcao/em-construcao.routes';
import { abrirInicio } from './tabs/abrir-inicio';

const { canActivate, canDeactivate, adiante } = ConfigRotas;

/** Ordering in an establishment: the order in progress, and the front with its tabs. */
export default [
  // An item on its way into the order in progress ("adicionar"), or already in it.
  { path: 'pedido/adicionar/:categoria/:item', canActivate, canDeactivate, ...emConstrucao },
  { path: 'pedido/editar/:id', canActivate, canDeactivate, ...emConstrucao },
  // The order in progress itself.
  { path: 'pedido', canActivate, canDeactivate, ...emConstrucao },
  // An order that was sent.
  { path: 'pedido/:id', canActivate, canDeactivate, ...emConstrucao },
  { path: '', pathMatch: 'full', canActivate: [abrirInicio], children: [] },
  {
    path: '',
    data: adiante,
    loadComponent: () =>
      import('./tabs/tabs-restaurantes.component').then((m) => m.TabsRestaurantesComponent),
    children: [
      { path: 'inicio', canActivate, canDeactivate, ...emConstrucao },
      { path: 'cardapio', canActivate, canDeactivate, ...emConstrucao },
      { path: 'cardapio/:categoria', canActivate, canDeactivate, ...emConstrucao },
      { path: 'pedidos', canActivate, canDeactivate, ...emConstrucao },
    ],
  },
] satisfies Routes;
