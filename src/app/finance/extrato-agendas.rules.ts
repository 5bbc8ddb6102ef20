import { somarReais } from '../core/format/money';
import { TipoLinhaExtrato, type LinhaExtratoAgenda } from './extrato-agendas.model';
import type { RegistrosPagosAgenda } from './lancamento.model';

/** What the chosen lines of a statement come to, and what the payout's entry says about them. */
export interface PagamentoAgenda {
  vlServicos: number;
  vlPedidos: number;
  /** Advances, which are deducted. */
  vlVales: number;
  valor: number;
  valores: Record<string, number>;
  pagamento: RegistrosPagosAgenda;
}

/** Only lines that can be paid out count: the amounts by line always add up to the amount of the entry. */
export function calcularPagamentoAgenda(linhas: readonly LinhaExtratoAgenda[]): PagamentoAgenda {
  const liberadas = linhas.filter(({ liberado }) => liberado);
  const servicos = liberadas.filter(({ tipo }) => tipo === TipoLinhaExtrato.Horario);
  const pedidos = liberadas.filter(({ tipo }) => tipo === TipoLinhaExtrato.Pedido);
  const vales = liberadas.filter(({ vale }) => vale);
  const contadas = [...servicos, ...pedidos, ...vales];

  const servicosPagos: RegistrosPagosAgenda['servicos'] = {};
  for (const { agendamento, servico } of servicos) {
    if (agendamento && servico) (servicosPagos[agendamento] ??= []).push(servico);
  }
  return {
    vlServicos: somarLinhas(servicos),
    vlPedidos: somarLinhas(pedidos),
    vlVales: -somarLinhas(vales) || 0,
    valor: somarLinhas(contadas),
    valores: Object.fromEntries(contadas.map((linha) => [linha.id, somarLinhas([linha])])),
    pagamento: {
      servicos: servicosPagos,
      vales: vales.map(({ vale }) => vale!),
      pedidos: pedidos.map(({ id }) => id),
    },
  };
}

/** Those of the chosen lines that somebody else paid out since, or that are worth something else by now. */
export function linhasPerdidas(
  escolhidas: readonly LinhaExtratoAgenda[],
  atuais: readonly LinhaExtratoAgenda[],
): LinhaExtratoAgenda[] {
  const abertas = new Map(
    atuais.filter(({ liberado }) => liberado).map((linha) => [linha.id, somarLinhas([linha])]),
  );
  return escolhidas.filter((linha) => abertas.get(linha.id) !== somarLinhas([linha]));
}

const somarLinhas = (linhas: readonly LinhaExtratoAgenda[]): number =>
  somarReais(linhas.flatMap(({ vlBloqueado, vlLiberado }) => [vlBloqueado, vlLiberado]));
