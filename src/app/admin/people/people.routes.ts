import type { Routes } from '@angular/router';
import { telaEquipe } from '../../forms/config-rotas';
import { emConstrucao } from '../../shell/em-construcao/em-construcao.routes';

const administrador = { ...telaEquipe('administradorGeral'), ...emConstrucao };
const profissional = { ...telaEquipe('administrador'), ...emConstrucao };

export default [
  { path: 'administradores/adicionar', ...administrador },
  { path: 'administradores/:usuario', ...administrador },
  { path: 'profissionais/adicionar', ...profissional },
  { path: 'profissionais/:usuario', ...profissional },
] satisfies Routes;
