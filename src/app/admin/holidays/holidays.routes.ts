import type { Routes } from '@angular/router';
import { telaEquipe } from '../../forms/config-rotas';
import { emConstrucao } from '../../shell/em-construcao/em-construcao.routes';

const feriado = { ...telaEquipe('administrador'), ...emConstrucao };

export default [
  { path: 'feriados/adicionar', ...feriado },
  { path: 'feriados/:data', ...feriado },
] satisfies Routes;
