import { InjectionToken } from '@angular/core';
import { Capacitor, registerPlugin, type PluginListenerHandle } from '@capacitor/core';

export interface PacoteWeb {
  versionId: string;
}

export interface AtualizacaoDisponivel {
  available: boolean;
  snapshot: string | null;
  deviceId: string;
}

/** The phone app's own code that replaces the page's files without a new version from the app store. */
export interface AtualizacaoNativa {
  obterVersaoAtual(): Promise<PacoteWeb | null>;
  obterVersoes(): Promise<{ versoes: PacoteWeb[] }>;
  excluirVersao(versao: PacoteWeb): Promise<void>;
  verificar(): Promise<AtualizacaoDisponivel>;
  /** Resolves when everything has arrived. */
  baixar(): Promise<void>;
  addListener(
    evento: 'progresso',
    ouvinte: (progresso: { percentual: number }) => void,
  ): Promise<PluginListenerHandle>;
  extrair(): Promise<{ sucesso: boolean }>;
}

/** Null in a browser, and in a phone app that was built without it. */
export const ATUALIZACAO_NATIVA = new InjectionToken<AtualizacaoNativa | null>(
  'ATUALIZACAO_NATIVA',
  {
    providedIn: 'root',
    factory: () =>
      Capacitor.isPluginAvailable('AtualizacaoNativa')
        ? registerPlugin<AtualizacaoNativa>('AtualizacaoNativa')
        : null,
  },
);
