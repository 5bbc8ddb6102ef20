import type { Routes } from '@angular/router';
import { telaEquipe } from '../../forms/config-rotas';
import { emConstrucao } from '../../shell/em-construcao/em-construcao.routes';

export default [
  { path: 'fidelizacao', ...telaEquipe('administrador'), ...emConstrucao },
] satisfies Routes;
