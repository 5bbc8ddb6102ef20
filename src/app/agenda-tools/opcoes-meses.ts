/*
 * Builds the fifteen months of a choice list around today, each with its value and a readable
 * label.
 */
import { addMonths } from 'date-fns/addMonths';
import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import type { FormatarDados } from '../core/format/formatar-dados';
import type { Opcao } from '../core/utils/opcao.model';

/** From three months ago to eleven months ahead, "yyyy-MM". */
export const opcoesMeses = (hoje: string, formatar: FormatarDados): Opcao<string>[] =>
  Array.from({ length: 15 }, (_, i) => {
    // With hoje "2027-01-10", i = 0 gives "2026-10" and i = 14 gives "2027-12".
    const valor = format(addMonths(parseISO(`${hoje.slice(0, 7)}-01`), i - 3), 'yyyy-MM');
    return { valor, label: formatar.formatarData(valor, 'MMM yy') };
  });
