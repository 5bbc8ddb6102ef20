import type { Page } from '@playwright/test';

/**
 * No wait of `ms` or more ends in this page, or only where it is opened at one path: what an answer comes too late for on a
 * busy machine does not happen. Streams wait by `setInterval`, the database and some limits by `setTimeout`.
 */
export const semEsperas = (
  page: Page,
  relogio: 'setInterval' | 'setTimeout',
  ms: number,
  caminho?: string,
) =>
  page.addInitScript(
    ([relogio, ms, caminho]) => {
      if (caminho && location.pathname !== caminho) return;
      const comecar = window[relogio] as (acao: TimerHandler, ...dados: unknown[]) => number;
      const curto = (acao: TimerHandler, pausa = 0, ...resto: unknown[]) =>
        pausa < ms ? comecar(acao, pausa, ...resto) : 0;
      Object.assign(window, { [relogio]: curto });
    },
    [relogio, ms, caminho] as const,
  );
