/** What the management of orders shows. */
export interface FiltroGestao {
  /** "yyyy-MM-dd"; null for all days. */
  data: string | null;
  /** The day before, on a screen that is used over midnight: what is still open of it stays on the lists. */
  anterior?: string | null;
  tela: string | null;
  /** Id of the area whose orders are shown; null for all. */
  area: string | null;
}

/** In which views only one area is shown at a time. */
export const telaPorArea = (tela: string | null, separarPainelAreas: boolean): boolean =>
  tela === 'execucao' || (separarPainelAreas && (tela === 'painel' || tela === 'caixa'));

/** Whether a screen goes on to the new day at midnight: a day that somebody chose stays. */
export const segueHoje = (data: string | null, antes: string, hoje: string): boolean =>
  data === antes && hoje > antes;
