import type { Locale } from 'date-fns';
import { ptBR } from 'date-fns/locale/pt-BR';

/** The library's short Saturday has lost its accent. */
export const PORTUGUES: Locale = {
  ...ptBR,
  localize: {
    ...ptBR.localize,
    day: (dia, opcoes) => ptBR.localize.day(dia, opcoes).replace(/^sab$/, 'sáb'),
  },
};
