import { InjectionToken } from '@angular/core';
import { Capacitor, registerPlugin, type PluginListenerHandle } from '@capacitor/core';

/** What the phone app of this project offers the page by its own native code. */
export interface PonteNativa {
  /** The package id of the installed app. */
  getPackage(): Promise<{ packageName?: string | null }>;
  /** Asks the system for the permission when `habilitar` is true, else only tells whether it is there. */
  permissaoNotificacoes(opcoes: { habilitar: boolean }): Promise<{ habilitado: boolean }>;
  abrirTelaConfiguracoes(): Promise<void>;
  pacoteInstalado(opcoes: { pacote: string }): Promise<{ instalado: boolean }>;
  abrirWhatsapp(opcoes: { pacote: string; link: string }): Promise<void>;
  permissaoBluetoothConnect(): Promise<{ habilitado: boolean }>;
  /** Reads the phone's address book. Its contacts come with the answer, or with an event. */
  carregarContatos(): Promise<Partial<Contatos> | null | undefined | void>;
  addListener(
    evento: 'contatos',
    ouvinte: (evento: Contatos) => void,
  ): Promise<PluginListenerHandle>;
}

export interface Contatos {
  contatos: { nome: string; numero: string }[];
}

/** Null in a browser, and in a phone app that was built without it. */
export const PONTE_NATIVA = new InjectionToken<PonteNativa | null>('PONTE_NATIVA', {
  providedIn: 'root',
  factory: () =>
    Capacitor.isPluginAvailable('PonteNativa') ? registerPlugin<PonteNativa>('PonteNativa') : null,
});
