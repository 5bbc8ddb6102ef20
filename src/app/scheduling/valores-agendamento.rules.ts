import { arredondarReais, somarReais } from '../core/format/money';
import type { Agendamento } from './agendamento.model';
import type { ServicoEscolhido } from './horario.model';

/** The price of a booking; null when a package pays it, and when its services have none. */
export function somarValor(
  servicos: ServicoEscolhido[] | null | undefined,
  temPacote = false,
): number | null {
  return temPacote ? null : somarReais((servicos ?? []).map(({ extras }) => extras?.valor)) || null;
}

/**
 * The loyalty points, or the cashback in reais, that a booking earns; null for none.
 *
 * @param percentual of their price for services without points of their own
 */
export function somarPontosFidelizacao(
  servicos: ServicoEscolhido[] | null | undefined,
  percentual?: number | null,
): number | null {
  const pontos = (servicos ?? []).map(({ extras }) => {
    const proprios = extras?.fidelizacao?.pontos;
    if (typeof proprios === 'number') return proprios;
    return typeof percentual === 'number'
      ? arredondarReais(((extras?.valor ?? 0) * percentual) / 100)
      : 0;
  });
  return somarReais(pontos) || null;
}

/** What is left to pay. Cashback that is used stands among the points, as a negative amount. */
export function valorSemCashback({
  valor,
  fidelizacao,
}: Pick<Agendamento, 'valor' | 'fidelizacao'>): number {
  return somarReais([valor, Math.min(fidelizacao?.pontos ?? 0, 0)]);
}
