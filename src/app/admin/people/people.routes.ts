/*
 * Maps the paths of administrators and professionals to screens loaded on demand, the former open
 * to administradorGeral and the latter to administrador. The adicionar paths come first, or the
 * router would take that word for a :usuario.
 */
import type { Routes } from '@angular/router';
import { edicaoEquipe } from '../../forms/config-rotas';

const administrador = {
  ...edicaoEquipe('administradorGeral'),
  loadComponent: () =>
    import('./administradores/administradores.component').then((m) => m.AdministradoresComponent),
};
const profissional = {
  ...edicaoEquipe('administrador'),
  loadComponent: () =>
    import('./profissionais/profissionais.component').then((m) => m.ProfissionaisComponent),
};

export default [
  { path: 'administradores/adicionar', ...administrador },
  { path: 'administradores/:usuario', ...administrador },
  { path: 'profissionais/adicionar', ...profissional },
  { path: 'profissionais/:usuario', ...profissional },
] satisfies Routes;
