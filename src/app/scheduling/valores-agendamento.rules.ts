import { arredondarReais, centavos, ratear, reais, somarReais } from '../core/format/money';
import type { PacoteLancamento } from '../finance/lancamento.model';
import { valorDaSessao } from '../finance/pacotes.rules';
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
 * The amount of each service. Older bookings of customers only know the price of the whole: each service has the part of
 * it that its price on offer makes.
 */
export function valoresPorServico(
  { valores, valor, servicos }: Partial<Pick<Agendamento, 'valores' | 'valor' | 'servicos'>>,
  opcoesServicos: Record<string, Pick<ServicoEscolhido, 'extras'>>,
): Record<string, number> {
  if (valores || typeof valor !== 'number') return valores ?? {};
  const ids = servicos ?? [];
  const precos = ids.map((id) => centavos(opcoesServicos[id]?.extras?.valor));
  const partes = ratear(centavos(valor), precos);
  return Object.fromEntries(ids.map((id, i) => [id, reais(partes[i])]));
}

/** What a service costs when it joins the booking. */
export function valorPadrao(
  { valor: id, extras }: ServicoEscolhido,
  guardados: Record<string, number | null>,
  pacote: PacoteLancamento | null | undefined,
): number | null {
  if (id in guardados) return guardados[id];
  const daSessao = pacote?.servico === id ? valorDaSessao(pacote) : undefined;
  return daSessao ?? extras?.valor ?? 0;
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

/** Points by the amounts that were agreed, not by the price list. */
export const pontosDosValores = (
  servicos: readonly ServicoEscolhido[],
  valores: Record<string, number | null>,
  percentual: number | null | undefined,
): number | null =>
  somarPontosFidelizacao(
    servicos.map((servico) => ({
      ...servico,
      extras: { ...servico.extras, valor: valores[servico.valor] ?? 0 },
    })),
    percentual,
  );

/**
 * What is left to pay. Cashback that is used stands among the points, as a negative amount; points that pay for a service
 * may be more than its price.
 */
export function valorSemCashback({
  valor,
  fidelizacao,
}: Partial<Pick<Agendamento, 'valor' | 'fidelizacao'>>): number {
  return Math.max(0, somarReais([valor, Math.min(fidelizacao?.pontos ?? 0, 0)]));
}
