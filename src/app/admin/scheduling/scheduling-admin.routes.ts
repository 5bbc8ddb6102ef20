/*
 * Maps the paths of the booking administration to screens that are loaded on demand. Paths for
 * adding and for editing share one component, and the spread constants give them the same access
 * settings, so a change to a constant reaches all its paths. The router takes the first match: a
 * path ending in adicionar must stand before its sibling with a parameter, or that word would be
 * read as an id.
 */
import type { Routes } from '@angular/router';
import { edicaoEquipe } from '../../forms/config-rotas';

/**
 * Agendas share just the loader, because adding one asks for another role than editing one.
 */
const agenda = () => import('./agendas/agendas.component').then((m) => m.AgendasComponent);
/**
 * Three paths use this. The one for a specialisation spreads servico.data into its own data, so
 * that what edicaoEquipe may have put there is not lost.
 */
const servico = {
  ...edicaoEquipe('administrador'),
  loadComponent: () => import('./servicos/servicos.component').then((m) => m.ServicosComponent),
};
const etapa = {
  ...edicaoEquipe('administrador'),
  loadComponent: () =>
    import('./etapas-servicos/etapas-servicos.component').then((m) => m.EtapasServicosComponent),
};
const informativo = {
  ...edicaoEquipe('administrador'),
  loadComponent: () =>
    import('./informativos-servicos/informativos-servicos.component').then(
      (m) => m.InformativosServicosComponent,
    ),
};
const horario = {
  ...edicaoEquipe('administrador'),
  loadComponent: () =>
    import('./horarios-atendimento/horarios-atendimento.component').then(
      (m) => m.HorariosAtendimentoComponent,
    ),
};
const modelo = {
  ...edicaoEquipe('administrador'),
  loadComponent: () =>
    import('./modelos-prontuario/modelos-prontuario.component').then(
      (m) => m.ModelosProntuarioComponent,
    ),
};

/** What is booked, with whom and when. */
export default [
  {
    path: '',
    pathMatch: 'full',
    ...edicaoEquipe('administrador'),
    loadComponent: () =>
      import('./configuracoes-agendamentos/configuracoes-agendamentos.component').then(
        (m) => m.ConfiguracoesAgendamentosComponent,
      ),
  },
  // Each agenda is charged for, so the platform adds them.
  { path: 'agendas/adicionar', ...edicaoEquipe('administradorGeral'), loadComponent: agenda },
  { path: 'agendas/:agenda', ...edicaoEquipe('administrador'), loadComponent: agenda },
  { path: 'servicos/adicionar', ...servico },
  {
    path: 'servicos/:servico/especializacao',
    ...servico,
    data: { ...servico.data, especializacao: true },
  },
  { path: 'servicos/:servico', ...servico },
  { path: 'etapas-servicos/adicionar', ...etapa },
  { path: 'etapas-servicos/:etapa', ...etapa },
  { path: 'informativos-servicos/adicionar', ...informativo },
  { path: 'informativos-servicos/:informativo', ...informativo },
  { path: 'horarios-atendimento/adicionar', ...horario },
  { path: 'horarios-atendimento/:horario', ...horario },
  { path: 'modelos-prontuario/adicionar', ...modelo },
  { path: 'modelos-prontuario/:id', ...modelo },
] satisfies Routes;
