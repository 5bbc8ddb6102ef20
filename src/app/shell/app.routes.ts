import type { Routes } from '@angular/router';
import { EstabelecimentoGuard } from './estabelecimento.guard';
import { ROTAS_INICIO } from './home/home.routes';

const emConstrucao = () => import('./em-construcao/em-construcao.routes');
const estabelecimento = () => import('./tenant/tenant.routes');

/** First match wins, so an establishment's short name comes last. Every area loads when it is first opened. */
export const ROTAS_APP: Routes = [
  { path: '', canActivate: [EstabelecimentoGuard], children: ROTAS_INICIO },
  { path: 'cadastro', loadChildren: () => import('./account/account.routes') },
  {
    path: 'notificacoes',
    loadChildren: () => import('./notifications/notifications.routes'),
  },
  {
    path: 'e/:estabelecimento',
    canActivate: [EstabelecimentoGuard],
    loadChildren: estabelecimento,
  },
  { path: 'sobre-aplicativo', loadChildren: emConstrucao },
  { path: 'termos-uso', loadChildren: emConstrucao },
  { path: 'privacidade', loadChildren: emConstrucao },
  { path: 'manutencao', loadChildren: emConstrucao },
  { path: 'admin/e', loadChildren: () => import('../admin/admin.routes') },
  // "categorias", "cidades", "configuracoes" and "site".
  { path: 'admin', loadChildren: () => import('../platform/platform.routes') },
  { path: ':estabelecimento', canActivate: [EstabelecimentoGuard], loadChildren: estabelecimento },
];
