import type { Routes } from '@angular/router';
import { PermissoesProfissional } from '../core/enums/profissional';
import { telaEquipe } from '../forms/config-rotas';
import emConstrucao from '../shell/em-construcao/em-construcao.routes';

/** What an establishment asks its records. */
export default [
  {
    path: 'mensal',
    ...telaEquipe('equipe'),
    loadComponent: () => import('./mensal/mensal.component').then((m) => m.MensalComponent),
  },
  {
    path: 'extrato/pgto/agendas',
    ...telaEquipe(PermissoesProfissional.financeiroExtratoPgtoAgendas),
    loadComponent: () =>
      import('../finance/extrato-pgto-agendas/extrato-pgto-agendas.component').then(
        (m) => m.ExtratoPgtoAgendasComponent,
      ),
  },
  ...emConstrucao,
] satisfies Routes;
