export type Plataforma = 'android' | 'ios' | 'web';

/** What the platform's operator says of a version of the app. The app only reads it. */
export interface VersaoAplicativo {
  versao: string;
  /** Once passed, this version may no longer write. */
  validade?: unknown;
  /** Where this version is the current one. */
  atual?: Partial<Record<Plataforma, boolean>>;
  /** Packages under review by their app store. */
  revisao?: Record<string, boolean>;
  /** On the current version's record, while the platform is in maintenance. */
  manutencao?: { mensagem?: string; previsaoRetorno?: unknown } | null;
}
