import { inject } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import type { PermissoesProfissional } from '../enums/profissional';
import { ProfissionaisService } from '../establishment/profissionais.service';
import { PermissoesService } from './permissoes.service';

/**
 * Who may enter a screen of the staff: the platform's administrators alone, the administrators of the current
 * establishment, everybody who works there, or who has the named permission. General administrators always may.
 */
export type Acesso = 'administradorGeral' | 'administrador' | 'equipe' | PermissoesProfissional;

/** Waits until the roles are known, and asks for what the route data `acesso` names; without it nobody enters. */
export const acessoGuard: CanActivateFn = ({ data }) => {
  const acesso = data['acesso'] as Acesso | undefined;
  const permissoes = inject(PermissoesService);
  switch (acesso) {
    case undefined:
      return false;
    case 'administradorGeral':
      return permissoes.possuiPermissaoAdministradorGeral();
    case 'administrador':
    case 'equipe':
      return permissoes.possuiPermissaoEstabelecimento(acesso === 'administrador');
    default:
      return inject(ProfissionaisService).possuiPermissao(acesso);
  }
};
