/*
 * Maps the addresses of the menu's records to their edit screens, each loaded when its route is
 * first opened. The router takes the first route that matches, so 'categorias/adicionar' and
 * 'combos/adicionar' must stand before ':categoria' and ':combo', which would take 'adicionar' for
 * an id.
 */
import type { Route, Routes } from '@angular/router';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { edicaoEquipe } from '../../forms/config-rotas';

/**
 * data is split off because tela merges it with what a single route adds; the rest is the same for
 * each route.
 */
const { data, ...edicao } = edicaoEquipe(
  PermissoesProfissional.restaurantesPodeEditarConfiguracoes,
);
/**
 * What a route adds in mais wins over shared data of the same name, and the shared object itself
 * stays unchanged.
 */
const tela = (path: string, loadComponent: Route['loadComponent'], mais = {}): Route => ({
  path,
  ...edicao,
  data: { ...data, ...mais },
  loadComponent,
});

const categoria = () =>
  import('./categorias-cardapio/categorias-cardapio.component').then(
    (m) => m.CategoriasCardapioComponent,
  );
const item = () => import('./item/itens.component').then((m) => m.ItensComponent);
const combo = () => import('./combos/combos.component').then((m) => m.CombosComponent);
const sabor = () => import('./sabores/sabores.component').then((m) => m.SaboresComponent);
const ingrediente = () =>
  import('./ingredientes/ingredientes.component').then((m) => m.IngredientesComponent);

/** The records of the menu. Their lists stand on the establishment's page. */
export default [
  tela('categorias/adicionar', categoria),
  tela('categorias/:categoria', categoria),
  tela('categorias/:categoria/filha', categoria, { filha: true }),
  tela('itens/adicionar/:categoria', item),
  tela('itens/duplicar/:duplicar', item),
  tela('itens/:item', item),
  tela('combos/adicionar', combo),
  tela('combos/:combo', combo),
  tela('sabores/adicionar/:categoria', sabor),
  tela('sabores/:sabor', sabor),
  tela('ingredientes/adicionar/:categoria', ingrediente),
  tela('ingredientes/:ingrediente', ingrediente),
] satisfies Routes;
