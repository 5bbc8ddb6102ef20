/*
 * Builds the totals row under the entries, or an empty list when there are no rows.
 */
import { TipoLancamento } from '../../core/enums/financeiro';
import { somarReais } from '../../core/format/money';
import type { LinhaRelatorioLancamentos } from '../relatorios.model';

/**
 * Only these kinds add, any other is subtracted: 100 in and 30 out give 70.
 */
const ENTRADAS: string[] = [TipoLancamento.Entrada, TipoLancamento.Pacote];

/** What came in, less what went out. */
export const totalLancamentos = (
  linhas: readonly LinhaRelatorioLancamentos[] | null,
): Partial<LinhaRelatorioLancamentos>[] =>
  linhas?.length
    ? [
        {
          descricao: 'Totalizador',
          valor: somarReais(
            linhas.map(({ tipo, valor }) => (ENTRADAS.includes(tipo) ? valor : -valor)),
          ),
        },
      ]
    : [];
