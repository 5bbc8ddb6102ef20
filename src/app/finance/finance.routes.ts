import type { Routes } from '@angular/router';
import { PermissoesProfissional } from '../core/enums/profissional';
import { telaEquipe } from '../forms/config-rotas';
import emConstrucao from '../shell/em-construcao/em-construcao.routes';
import conta from './financeiro.routes';

/** The money of an establishment. */
export default [
  ...conta,
  {
    path: 'lancamentos',
    pathMatch: 'full',
    ...telaEquipe(PermissoesProfissional.financeiroEntradasSaidasListagem),
    loadComponent: () =>
      import('./listagem-lancamentos/listagem-lancamentos.component').then(
        (m) => m.ListagemLancamentosComponent,
      ),
  },
  ...emConstrucao,
] satisfies Routes;
