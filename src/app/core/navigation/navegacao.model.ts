import { StateToken } from '@ngxs/store';

export interface NavegacaoModel {
  /** The visited screens, the current one last. */
  historico: string[];
  /** How many dialogs are open. */
  modais: number;
  telaLogin?: string;
  telaInicial?: string;
}

/** What `NavegacaoState` holds, for the dialogs, which that state uses itself. All others take its selectors. */
export const NAVEGACAO = new StateToken<NavegacaoModel>('NavegacaoState');
