import type { Routes } from '@angular/router';
import { ConfigRotas } from '../forms/config-rotas';
import { EstabelecimentoGuard } from './estabelecimento.guard';
import { ROTAS_INICIO } from './home/home.routes';
import estabelecimento from './tenant/tenant.routes';

const { canActivate, canDeactivate } = ConfigRotas;
const termosUso = () =>
  import('./terms-page/privacidade.component').then((m) => m.PrivacidadeComponent);

/** First match wins, so an establishment's short name comes last. Every area loads when it is first opened. */
export const ROTAS_APP: Routes = [
  {
    path: '',
    canActivate: [EstabelecimentoGuard],
    // Also on the way from one of its screens to another: an establishment's own app has no directory.
    runGuardsAndResolvers: 'always',
    children: ROTAS_INICIO,
  },
  { path: 'cadastro', loadChildren: () => import('./account/account.routes') },
  {
    path: 'notificacoes',
    loadChildren: () => import('./notifications/notifications.routes'),
  },
  {
    path: 'e/:estabelecimento',
    canActivate: [EstabelecimentoGuard],
    children: estabelecimento,
  },
  {
    path: 'sobre-aplicativo',
    canActivate,
    canDeactivate,
    loadComponent: () =>
      import('./about/sobre-aplicativo.component').then((m) => m.SobreAplicativoComponent),
  },
  { path: 'termos-uso', canActivate, canDeactivate, loadComponent: termosUso },
  { path: 'privacidade', canActivate, canDeactivate, loadComponent: termosUso },
  {
    path: 'manutencao',
    canActivate,
    canDeactivate,
    loadComponent: () =>
      import('./maintenance/manutencao.component').then((m) => m.ManutencaoComponent),
  },
  { path: 'admin/e', loadChildren: () => import('../admin/admin.routes') },
  // "categorias", "cidades", "configuracoes" and "site".
  { path: 'admin', loadChildren: () => import('../platform/platform.routes') },
  { path: ':estabelecimento', canActivate: [EstabelecimentoGuard], children: estabelecimento },
];
