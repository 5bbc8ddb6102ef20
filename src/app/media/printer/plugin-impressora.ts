import { InjectionToken } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';
import type { LinhaImpressa } from './documento-impressao.model';

/** A paired printer, kept as the plug-in reports it. */
export interface DispositivoImpressora {
  id: string;
  nome: string;
}

/** What the phone app offers for Bluetooth receipt printers. A call that fails rejects. */
export interface PluginImpressora {
  listarPareados(): Promise<{ dispositivos: DispositivoImpressora[] }>;
  listarConectados(): Promise<{ dispositivos: DispositivoImpressora[] }>;
  conectar(opcoes: { id: string }): Promise<void>;
  /** Connects to a printer of its own choice. */
  conectarAutomaticamente(): Promise<void>;
  desconectar(): Promise<void>;
  /** In millimetres; its own standard for null. */
  definirLargura(opcoes: { largura: number | null }): Promise<void>;
  /** Prints these lines and nothing else. */
  imprimir(opcoes: { linhas: LinhaImpressa[] }): Promise<void>;
}

/** Null in a browser, and in a phone app that was built without it. */
export const PLUGIN_IMPRESSORA = new InjectionToken<PluginImpressora | null>('PLUGIN_IMPRESSORA', {
  providedIn: 'root',
  factory: () =>
    Capacitor.isPluginAvailable('Impressora')
      ? registerPlugin<PluginImpressora>('Impressora')
      : null,
});
