/*
 * Turns the totals of a report into column names and rows, cut by one shared helper so that both
 * keep the same length.
 */
import { somarReais } from '../../../core/format/money';
import type { TotalAgenda } from '../../relatorios.model';

/** Marks the row that sums up the others. */
const TOTAL = 3;

export interface TabelaTotais {
  colunas: string[];
  linhas: { nome: string; valores: (number | null)[]; total: boolean }[];
}

/** The totals by agenda, with packages only where some paid. */
export function tabelaTotais(totais: readonly TotalAgenda[] | null, caixa: boolean): TabelaTotais {
  // The last row alone decides, so the sum must come last. An amount of 0 still shows packages;
  // null or an empty list does not.
  const pacotes = typeof totais?.at(-1)?.vlPacote === 'number';
  const colunas = caixa ? ['Caixa', 'Pacote', 'Caixa + Pacote'] : ['Total', 'Pago', 'Pacote'];
  // How many leading columns stay: [80, 0, 80] becomes [80].
  const semPacotes = caixa ? 1 : 2;
  const visiveis = <T>(valores: T[]) => (pacotes ? valores : valores.slice(0, semPacotes));
  return {
    colunas: visiveis(colunas),
    linhas: (totais ?? []).map(({ nmAgenda, vlTotal, vlPago, vlPacote, ordem }) => ({
      nome: nmAgenda,
      total: ordem === TOTAL,
      valores: visiveis(
        caixa
          ? [vlPago, vlPacote ?? 0, somarReais([vlPago, vlPacote])]
          : [vlTotal, vlPago, vlPacote],
      ),
    })),
  };
}
