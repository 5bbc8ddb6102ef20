import type { Routes } from '@angular/router';
import { ConfigRotas, telaEquipe } from '../forms/config-rotas';
import { emConstrucao } from '../shell/em-construcao/em-construcao.routes';
import { EstabelecimentoGuard } from '../shell/estabelecimento.guard';
import holidays from './holidays/holidays.routes';
import loyalty from './loyalty/loyalty.routes';
import notifications from './notifications/notifications-admin.routes';
import people from './people/people.routes';
import scheduling from './scheduling/scheduling-admin.routes';

/** The establishments of the platform, and the administration of each. */
export default [
  {
    path: '',
    pathMatch: 'full',
    ...telaEquipe('administradorGeral'),
    // The list belongs to no establishment. Asked last, as it leaves the current one.
    children: [{ path: '', canActivate: [EstabelecimentoGuard], ...emConstrucao }],
  },
  { path: 'adicionar', ...telaEquipe('administradorGeral'), ...emConstrucao },
  {
    path: ':estabelecimento',
    canActivate: [EstabelecimentoGuard],
    children: [
      { path: '', pathMatch: 'full', ...telaEquipe('equipe'), ...emConstrucao },
      { path: 'sobre', ...telaEquipe('administrador'), ...emConstrucao },
      { path: 'editar', ...telaEquipe('administrador'), ...emConstrucao },
      { path: 'aplicativo', ...telaEquipe('administradorGeral'), ...emConstrucao },
      { path: 'pagamento', ...telaEquipe('administradorGeral'), ...emConstrucao },
      { path: 'faturas', ...telaEquipe('administrador'), ...emConstrucao },
      { path: 'faturas/pagamento', ...telaEquipe('administrador'), ...emConstrucao },
      { path: 'recibos', ...telaEquipe('administrador'), ...emConstrucao },
      { path: 'termos-servicos', ...telaEquipe('administrador'), ...emConstrucao },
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
