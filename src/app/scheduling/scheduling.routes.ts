import type { Routes } from '@angular/router';
import { ConfigRotas } from '../forms/config-rotas';

const { canActivate, canDeactivate } = ConfigRotas;

/** The booking area of an establishment. */
export default [
  {
    path: 'agende-agora',
    canActivate,
    canDeactivate,
    loadComponent: () =>
      import('./agende-agora/agende-agora.component').then((m) => m.AgendeAgoraComponent),
  },
  { path: 'agenda', loadChildren: () => import('../agenda/agenda.routes') },
  // The area's home and the customer's appointments.
  { path: '', loadChildren: () => import('../shell/em-construcao/em-construcao.routes') },
] satisfies Routes;
