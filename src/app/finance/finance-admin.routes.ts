import type { Routes } from '@angular/router';
import { ConfigRotas } from '../forms/config-rotas';

const categoria = {
  canActivate: ConfigRotas.canActivate,
  canDeactivate: ConfigRotas.canDeactivateForm,
  data: ConfigRotas.logado,
  loadComponent: () =>
    import('./categorias-lancamentos/categorias-lancamentos.component').then(
      (m) => m.CategoriasLancamentosComponent,
    ),
};
const formaPagamento = {
  ...categoria,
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
