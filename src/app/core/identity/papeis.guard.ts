import { inject } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { PermissoesService } from './permissoes.service';

/** For the platform's own screens. Both guards wait until the roles are known. */
export const administradorGeralGuard: CanActivateFn = () =>
  inject(PermissoesService).possuiPermissaoAdministradorGeral();

/**
 * For the screens of an establishment's staff, whom the platform's administrators may help. The route data
 * `{ somenteAdministrador: true }` leaves out professionals.
 */
export const equipeGuard: CanActivateFn = ({ data }) =>
  inject(PermissoesService).possuiPermissaoEstabelecimento(data['somenteAdministrador'] === true);
