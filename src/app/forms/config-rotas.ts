import { inject, Injector } from '@angular/core';
import type { CanDeactivateFn } from '@angular/router';
import { type Acesso, acessoGuard } from '../core/identity/acesso.guard';
import { NavegacaoGuard } from '../core/navigation/navegacao.guard';
import type { TelaComAlteracoes } from './alteracoes-pendentes.guard';

/** Loads with the first edit screen: route tables without one leave the form framework out. */
const alteracoesPendentes: CanDeactivateFn<TelaComAlteracoes> = async (...saida) => {
  const injector = inject(Injector);
  const { AlteracoesPendentesGuard } = await import('./alteracoes-pendentes.guard');
  return injector.get(AlteracoesPendentesGuard).canDeactivate(...saida);
};

/** What every route table uses, so that all screens open and close by the same rules. */
export const ConfigRotas = {
  canActivate: [NavegacaoGuard],
  canDeactivate: [NavegacaoGuard],
  /** Edit screens ask before unsaved changes are lost. */
  canDeactivateForm: [NavegacaoGuard, alteracoesPendentes],
  /** Route data: for whom the screen is. Without it, for everybody. */
  logado: { logado: true },
  deslogado: { logado: false },
  /** Route data: what customers open most, loaded soon after the first screen. A lazy table needs it as its screens do. */
  adiante: { adiante: 'todos' },
  /** The same for what the staff opens most: nobody else loads it. */
  adianteEquipe: { adiante: 'equipe' },
  /** Route data: lists of the establishment that the screen shows first, read while the app still starts with it. */
  ler: (...listas: string[]) => ({ ler: listas }),
};

/** A screen of the staff, for those whom `acesso` names: `{ path: 'mesas', ...telaEquipe('administrador'), loadComponent }`. */
export const telaEquipe = (
  acesso: Acesso,
  outros: Partial<typeof ConfigRotas.adianteEquipe> = {},
) => ({
  canActivate: [NavegacaoGuard, acessoGuard],
  canDeactivate: ConfigRotas.canDeactivate,
  data: { logado: true, acesso, ...outros },
});

/** The same for an edit screen, which asks before unsaved changes are lost. */
export const edicaoEquipe = (acesso: Acesso) => ({
  ...telaEquipe(acesso),
  canDeactivate: ConfigRotas.canDeactivateForm,
});
