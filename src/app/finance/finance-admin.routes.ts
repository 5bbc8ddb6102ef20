/*
 * Maps the add and edit addresses of entry categories and payment methods to lazily loaded
 * screens. Each "adicionar" path stands before its parameter path, since the router takes the
 * first match and would read the word as an id.
 */
import type { Routes } from '@angular/router';
import { edicaoEquipe } from '../forms/config-rotas';

const categoria = {
  ...edicaoEquipe('administrador'),
  loadComponent: () =>
    import('./categorias-lancamentos/categorias-lancamentos.component').then(
      (m) => m.CategoriasLancamentosComponent,
    ),
};
const formaPagamento = {
  ...edicaoEquipe('administrador'),
  loadComponent: () =>
    import('./formas-pagamento/formas-pagamento.component').then((m) => m.FormasPagamentoComponent),
};

/** What the establishment's administration keeps for the cash book. */
export default [
  { path: 'categorias/adicionar', ...categoria },
  { path: 'categorias/:categoria', ...categoria },
  { path: 'formasPagamento/adicionar', ...formaPagamento },
  { path: 'formasPagamento/:id', ...formaPagamento },
] satisfies Routes;
