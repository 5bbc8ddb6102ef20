import type { Routes } from '@angular/router';
import { ConfigRotas } from '../forms/config-rotas';
import { abrirInicio } from './tab-bar/abrir-inicio';

const { canActivate, canDeactivate, adiante, ler, logado } = ConfigRotas;
const tela = { canActivate, canDeactivate, data: adiante };
const telaCardapio = { ...tela, data: { ...adiante, ...ler('restaurante/cardapio') } };

const adicionarItem = () =>
  import('./item/adicionar-item.component').then((m) => m.AdicionarItemComponent);
const cardapio = () => import('./menu/cardapio.component').then((m) => m.CardapioComponent);
const carrinho = () =>
  import('./cart/pedido-carrinho.component').then((m) => m.PedidoCarrinhoComponent);
const detalhe = () =>
  import('./my-orders/detalhe-pedido.component').then((m) => m.DetalhePedidoComponent);
const pedidos = () => import('./my-orders/pedidos.component').then((m) => m.PedidosComponent);

/** Ordering in an establishment: the order in progress, and the front with its tabs. */
export default [
  // An item on its way into the order in progress ("adicionar"), or already in it.
  { path: 'pedido/adicionar/:categoria/:item', ...tela, loadComponent: adicionarItem },
  { path: 'pedido/editar/:id', ...tela, loadComponent: adicionarItem },
  // The order in progress itself.
  { path: 'pedido', ...tela, loadComponent: carrinho },
  // An order that was sent.
  { path: 'pedido/:id', canActivate, canDeactivate, data: logado, loadComponent: detalhe },
  { path: '', pathMatch: 'full', canActivate: [abrirInicio], children: [] },
  {
    path: '',
    data: adiante,
    loadComponent: () =>
      import('./tab-bar/tabs-restaurantes.component').then((m) => m.TabsRestaurantesComponent),
    children: [
      {
        path: 'inicio',
        ...tela,
        loadComponent: () =>
          import('./home/inicio-restaurante.component').then((m) => m.InicioRestauranteComponent),
      },
      { path: 'cardapio', ...telaCardapio, loadComponent: cardapio },
      { path: 'cardapio/:categoria', ...telaCardapio, loadComponent: cardapio },
      { path: 'pedidos', ...tela, loadComponent: pedidos },
    ],
  },
] satisfies Routes;
