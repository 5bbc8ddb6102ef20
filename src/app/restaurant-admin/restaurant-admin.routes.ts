import type { Routes } from '@angular/router';
import { PermissoesProfissional } from '../core/enums/profissional';
import { telaEquipe } from '../forms/config-rotas';
import { emConstrucao } from '../shell/em-construcao/em-construcao.routes';

export default [
  {
    path: '**',
    ...telaEquipe(PermissoesProfissional.restaurantesPodeEditarConfiguracoes),
    ...emConstrucao,
  },
] satisfies Routes;
