/*
 * Maps the addresses of the administration to screens that are loaded on demand. The empty path
 * lists the establishments, `adicionar` creates one, and the rest lies below `:estabelecimento`.
 * The router takes the first match, so `adicionar` must stay above `:estabelecimento`, which would
 * otherwise read the word as an id. `EstabelecimentoGuard` on that parent runs before the guards
 * of the pages below it. Areas of their own are spread into the same list, or hang below a short
 * prefix such as `l` or `r`.
 */
import type { Routes } from '@angular/router';
import { ConfigRotas, edicaoEquipe, telaEquipe } from '../forms/config-rotas';
import { EstabelecimentoGuard } from '../shell/estabelecimento.guard';
import holidays from './holidays/holidays.routes';
import loyalty from './loyalty/loyalty.routes';
import notifications from './notifications/notifications-admin.routes';
import people from './people/people.routes';
import scheduling from './scheduling/scheduling-admin.routes';

/**
 * Shared by `adicionar` and `:estabelecimento/editar`. Only the second has an `estabelecimento`
 * parameter, which it inherits because the parent route has no component.
 */
const formulario = {
  loadComponent: () =>
    import('./establishments/formulario-estabelecimento/formulario-estabelecimento.component').then(
      (m) => m.FormularioEstabelecimentoComponent,
    ),
};

/** The establishments of the platform, and the administration of each. */
export default [
  {
    path: '',
    pathMatch: 'full',
    ...telaEquipe('administradorGeral'),
    // The list belongs to no establishment. Asked last, as it leaves the current one.
    children: [
      {
        path: '',
        canActivate: [EstabelecimentoGuard],
        // The router runs the guards of a parent before those of its children. That is why the
        // list sits in an empty child: a guard beside it waits for those of the route above.
        loadComponent: () =>
          import('./establishments/listagem-estabelecimentos/listagem-estabelecimentos.component').then(
            (m) => m.ListagemEstabelecimentosComponent,
          ),
      },
    ],
  },
  { path: 'adicionar', ...edicaoEquipe('administradorGeral'), ...formulario },
  {
    path: ':estabelecimento',
    canActivate: [EstabelecimentoGuard],
    children: [
      {
        path: '',
        pathMatch: 'full',
        ...telaEquipe('equipe'),
        // An empty path is a prefix of every address, so `pathMatch: 'full'` keeps the dashboard
        // to the bare address of the establishment.
        loadComponent: () =>
          import('./dashboard/detalhe-estabelecimento.component').then(
            (m) => m.DetalheEstabelecimentoComponent,
          ),
      },
      {
        path: 'sobre',
        ...edicaoEquipe('administrador'),
        loadComponent: () =>
          import('./establishments/sobre-admin/sobre-admin.component').then(
            (m) => m.SobreAdminComponent,
          ),
      },
      { path: 'editar', ...edicaoEquipe('administrador'), ...formulario },
      {
        path: 'aplicativo',
        ...edicaoEquipe('administradorGeral'),
        // This page and `pagamento` ask for `administradorGeral`, unlike their neighbours, which
        // ask for `administrador`.
        loadComponent: () =>
          import('./establishments/aplicativo/aplicativo.component').then(
            (m) => m.AplicativoComponent,
          ),
      },
      {
        path: 'pagamento',
        ...edicaoEquipe('administradorGeral'),
        loadComponent: () =>
          import('../platform/payment-settings/config-pagamento.component').then(
            (m) => m.ConfigPagamentoComponent,
          ),
      },
      {
        path: 'faturas',
        ...telaEquipe('administrador'),
        // Does not swallow `faturas/pagamento`: a route without children fails when segments are
        // left over, and the router goes on to the next.
        loadComponent: () =>
          import('../platform/invoices/faturas/faturas.component').then((m) => m.FaturasComponent),
      },
      {
        path: 'faturas/pagamento',
        ...telaEquipe('administrador'),
        loadComponent: () =>
          import('../platform/invoices/faturas-pagamento/faturas-pagamento.component').then(
            (m) => m.FaturasPagamentoComponent,
          ),
      },
      {
        path: 'recibos',
        ...edicaoEquipe('administrador'),
        loadComponent: () =>
          import('./establishments/recibos/recibos.component').then((m) => m.RecibosComponent),
      },
      {
        path: 'termos-servicos',
        ...edicaoEquipe('administrador'),
        // The lists spread below are tried after this one, so a path repeated there would lose to
        // the one above.
        loadComponent: () =>
          import('./establishments/termos-servicos/termos-servicos.component').then(
            (m) => m.TermosServicosComponent,
          ),
      },
      ...people,
      ...notifications,
      ...holidays,
      ...loyalty,
      { path: 'a', children: scheduling },
      { path: 'impressora', loadChildren: () => import('../media/printer/printer.routes') },
      { path: 'l', loadChildren: () => import('../finance/finance-admin.routes') },
      { path: 'r', loadChildren: () => import('../restaurant-admin/restaurant-admin.routes') },
      { path: 'integracoes', canActivate: ConfigRotas.canActivate, children: [] },
    ],
  },
] satisfies Routes;
