import type { Routes } from '@angular/router';
import { EstabelecimentoGuard } from '../shell/estabelecimento.guard';

export default [
  {
    path: ':estabelecimento/impressora',
    canActivate: [EstabelecimentoGuard],
    loadChildren: () => import('../media/printer/printer.routes'),
  },
  {
    path: ':estabelecimento/l',
    canActivate: [EstabelecimentoGuard],
    loadChildren: () => import('../finance/finance-admin.routes'),
  },
  { path: '', loadChildren: () => import('../shell/em-construcao/em-construcao.routes') },
] satisfies Routes;
