/** What the management of orders shows. */
export interface FiltroGestao {
  /** "yyyy-MM-dd"; null for all days. */
  data: string | null;
  /** The day before, while the screen is open over midnight: what is still open of it stays on the lists. */
  anterior?: string | null;
  tela: string | null;
  /** Id of the area whose orders are shown; null for all. */
  area: string | null;
}

/** In which views only one area is shown at a time. */
export const telaPorArea = (tela: string | null, separarPainelAreas: boolean): boolean =>
  tela === 'execucao' || (separarPainelAreas && (tela === 'painel' || tela === 'caixa'));

/**
 * The filter's days after midnight: a day that somebody chose stays, today moves on.
 *
 * @param antes today until now
 */
export function virarDia(
  { data }: Pick<FiltroGestao, 'data'>,
  antes: string,
  hoje: string,
): Pick<FiltroGestao, 'data' | 'anterior'> | null {
  return data === antes && hoje > antes ? { data: hoje, anterior: antes } : null;
}
