/*
 * Maps the paths of the booking area to components and child routes, each fetched by a dynamic
 * import. Guards and route data come ready-made from ConfigRotas; the agenda entry sets no guards
 * at this level and passes on to a route file of its own.
 */
import type { Routes } from '@angular/router';
import { ConfigRotas } from '../forms/config-rotas';

/**
 * In agende-agora the result of ler is spread after adiante, so its keys win where both have the
 * same one.
 */
const { canActivate, canDeactivate, adiante, adianteEquipe, ler } = ConfigRotas;

/** The booking area of an establishment. */
export default [
  // First: what loads ahead comes in this order, and everybody passes here.
  {
    path: '',
    pathMatch: 'full',
    canActivate,
    canDeactivate,
    data: adiante,
    loadComponent: () =>
      import('./agendamentos-inicio/agendamentos-inicio.component').then(
        (m) => m.AgendamentosInicioComponent,
      ),
  },
  {
    path: 'agende-agora',
    canActivate,
    canDeactivate,
    data: { ...adiante, ...ler('opcoes/servicos') },
    loadComponent: () =>
      import('./agende-agora/agende-agora.component').then((m) => m.AgendeAgoraComponent),
  },
  {
    path: 'agenda',
    data: adianteEquipe,
    loadChildren: () => import('../agenda/agenda.routes'),
  },
  {
    path: 'meus-horarios',
    canActivate,
    canDeactivate,
    data: adiante,
    loadComponent: () =>
      import('./meus-horarios/meus-horarios.component').then((m) => m.MeusHorariosComponent),
  },
  {
    path: 'meus-horarios/:id',
    canActivate,
    canDeactivate,
    loadComponent: () =>
      import('./detalhe-horario/detalhe-horario.component').then((m) => m.DetalheHorarioComponent),
  },
] satisfies Routes;
