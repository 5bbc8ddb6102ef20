import type { Editado } from '../core/data/record-service';
import { SituacoesPagamento, TipoLancamento } from '../core/enums/financeiro';
import { formatarData, type Regiao } from '../core/format/dates';
import { centavos, ratear, reais, somarCentavos } from '../core/format/money';
import type { Lancamento } from './lancamento.model';

/** The month and the day of an entry follow the moment for which it counts. */
export function datarLancamento<L extends Editado<Lancamento>>(lancamento: L, regiao: Regiao): L {
  const { dataLancamento } = lancamento;
  return dataLancamento
    ? {
        ...lancamento,
        mes: formatarData(dataLancamento, 'yyyy-MM', regiao),
        data: formatarData(dataLancamento, 'yyyy-MM-dd', regiao),
      }
    : lancamento;
}

/** Money that came for visits, packages or other entries. */
export const pagaOutros = ({
  tipo,
  situacaoPagamento,
  valores,
}: Pick<Lancamento, 'tipo' | 'situacaoPagamento' | 'valores'>): boolean =>
  tipo === TipoLancamento.Entrada &&
  (situacaoPagamento ?? SituacoesPagamento.Pendente) !== SituacoesPagamento.Pendente &&
  Object.keys(valores ?? {}).length > 0;

/** What an entry pays of each record makes its amount, also when that is corrected. */
export function acertarPartes<L extends Editado<Lancamento>>(
  guardado: Pick<Lancamento, 'valor' | 'valores'> | null,
  mudancas: L,
): L {
  const partes = Object.entries(guardado?.valores ?? {});
  const pesos = partes.map(([, valor]) => centavos(valor));
  const corrigido = typeof mudancas.valor === 'number' && mudancas.valor !== guardado?.valor;
  if (!corrigido || !partes.length || somarCentavos(pesos) !== centavos(guardado?.valor)) {
    return mudancas;
  }
  const novas = ratear(centavos(mudancas.valor), pesos);
  const valores = Object.fromEntries(partes.map(([id], i) => [id, reais(novas[i])]));
  return { ...mudancas, valores };
}

/**
 * Of an entry that nobody pays any more, what was paid follows a change: a corrected amount, or a payment that was none.
 * What is still open stands in entries of its own, which say how much it is.
 */
export function acertarValorPago<L extends Editado<Lancamento>>(
  guardado: Pick<Lancamento, 'valor' | 'valorPago' | 'valorPendente'> | null,
  mudancas: L,
): L {
  const { valor, valorPago, valorPendente } = guardado ?? {};
  if (typeof valorPago !== 'number' || valorPendente) return mudancas;
  if (mudancas.situacaoPagamento === SituacoesPagamento.Pendente) {
    return { ...mudancas, valorPago: null, valorPendente: null };
  }
  const corrigido = typeof mudancas.valor === 'number' && valorPago === valor;
  return corrigido ? { ...mudancas, valorPago: mudancas.valor } : mudancas;
}
