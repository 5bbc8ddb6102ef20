import type { OpcaoPacote } from '../../finance/lancamento.model';
import type { Agendamento } from '../../scheduling/agendamento.model';
import type { ServicoEscolhido } from '../../scheduling/horario.model';
import { somarPontosFidelizacao } from '../../scheduling/valores-agendamento.rules';

/** What a service costs when it joins the booking. */
export function valorPadrao(
  { valor: id, extras }: ServicoEscolhido,
  guardado: Partial<Pick<Agendamento, 'servicos' | 'valores' | 'valor'>> | null | undefined,
  pacote: OpcaoPacote | null | undefined,
): number | null {
  const { servicos, valores, valor } = guardado ?? {};
  if (valores && id in valores) return valores[id];
  // Customers' bookings only know the price of the whole.
  if (!valores && typeof valor === 'number' && servicos?.length === 1 && servicos[0] === id) {
    return valor;
  }
  const daSessao = pacote?.extras?.servico === id ? pacote.extras.valorSessao : undefined;
  return daSessao ?? extras?.valor ?? 0;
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
