import { NavegacaoGuard } from '../core/navigation/navegacao.guard';
import { AlteracoesPendentesGuard } from './alteracoes-pendentes.guard';

/** What every route table uses, so that all screens open and close by the same rules. */
export const ConfigRotas = {
  canActivate: [NavegacaoGuard],
  canDeactivate: [NavegacaoGuard],
  /** Edit screens ask before unsaved changes are lost. */
  canDeactivateForm: [NavegacaoGuard, AlteracoesPendentesGuard],
  /** Route data: for whom the screen is. Without it, for everybody. */
  logado: { logado: true },
  deslogado: { logado: false },
};
