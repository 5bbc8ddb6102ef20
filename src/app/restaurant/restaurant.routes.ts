import type { Routes } from '@angular/router';
import { ConfigRotas } from '../forms/config-rotas';
import { emConstrucao } from '../shell/em-construcao/em-construcao.routes';
import { abrirInicio } from './tabs/abrir-inicio';

const { canActivate, canDeactivate, adiante } = ConfigRotas;
const tela = { canActivate, canDeactivate, data: adiante };

const adicionarItem = () =>
  import('./item/adicionar-item.component').then((m) => m.AdicionarItemComponent);
const cardapio = () => import('./menu/cardapio.component').then((m) => m.CardapioComponent);

/** Ordering in an establishment: the order in progress, and the front with its tabs. */
export default [
  // An item on its way into the order in progress ("adicionar"), or already in it.
  { path: 'pedido/adicionar/:categoria/:item', ...tela, loadComponent: adicionarItem },
  { path: 'pedido/editar/:id', ...tela, loadComponent: adicionarItem },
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
      { path: 'cardapio', ...tela, loadComponent: cardapio },
      { path: 'cardapio/:categoria', ...tela, loadComponent: cardapio },
      { path: 'pedidos', canActivate, canDeactivate, ...emConstrucao },
    ],
  },
] satisfies Routes;
