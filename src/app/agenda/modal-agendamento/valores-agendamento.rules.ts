import type { OpcaoPacote } from '../../finance/lancamento.model';
import type { ServicoEscolhido } from '../../scheduling/horario.model';
import { somarPontosFidelizacao } from '../../scheduling/valores-agendamento.rules';

/** What a service costs when it joins the booking. */
export function valorPadrao(
  { valor: id, extras }: ServicoEscolhido,
  guardados: Record<string, number | null>,
  pacote: OpcaoPacote | null | undefined,
): number | null {
  if (id in guardados) return guardados[id];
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
