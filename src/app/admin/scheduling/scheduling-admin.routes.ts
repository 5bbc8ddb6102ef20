import type { Routes } from '@angular/router';
import { telaEquipe } from '../../forms/config-rotas';
import { emConstrucao } from '../../shell/em-construcao/em-construcao.routes';

const tela = { ...telaEquipe('administrador'), ...emConstrucao };

/** What is booked, with whom and when. */
export default [
  { path: '', pathMatch: 'full', ...tela },
  // Each agenda is charged for, so the platform adds them.
  { path: 'agendas/adicionar', ...telaEquipe('administradorGeral'), ...emConstrucao },
  { path: 'agendas/:agenda', ...tela },
  { path: 'servicos/adicionar', ...tela },
  { path: 'servicos/:servico/especializacao', ...tela },
  { path: 'servicos/:servico', ...tela },
  { path: 'etapas-servicos/adicionar', ...tela },
  { path: 'etapas-servicos/:etapa', ...tela },
  { path: 'informativos-servicos/adicionar', ...tela },
  { path: 'informativos-servicos/:informativo', ...tela },
  { path: 'horarios-atendimento/adicionar', ...tela },
  { path: 'horarios-atendimento/:horario', ...tela },
  { path: 'modelos-prontuario/adicionar', ...tela },
  { path: 'modelos-prontuario/:id', ...tela },
] satisfies Routes;
