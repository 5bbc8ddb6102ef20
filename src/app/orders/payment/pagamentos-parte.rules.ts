/*
 * Groups one person's chosen items into payments by order, and spreads a discount over such
 * payments. The arithmetic is done in whole cents and turned into reais for the result, so that
 * shares add up exactly.
 */
import type { SituacoesPagamento } from '../../core/enums/financeiro';
import { centavos, reais, somarCentavos, somarReais } from '../../core/format/money';
import type { PagamentoPedido } from '../../finance/plano-pagamento.model';
import type { ItemEmAberto } from '../../restaurant/pedido.rules';
import type { Parte } from './divisao-conta.rules';

/** What one person pays: one payment for each order. */
export function pagamentosDaParte(
  { itens }: Parte,
  registros: readonly ItemEmAberto[],
  formaPagamento: SituacoesPagamento,
): PagamentoPedido[] {
  const pagamentos = new Map<string, PagamentoPedido>();
  for (const { id, pedido, item } of registros) {
    // An item that is not in the share counts as 0 and is skipped below.
    const valor = reais(itens[id] ?? 0);
    if (valor <= 0) continue;
    const antes = pagamentos.get(pedido.id);
    // Setting a key again keeps its place in the map, so payments stand in the order in which
    // their orders first came up.
    pagamentos.set(pedido.id, {
      pedido: pedido.id,
      formaPagamento,
      valor: somarReais([antes?.valor, valor]),
      itens: { ...antes?.itens, [item.id]: valor },
      pagos: { ...antes?.pagos, [item.id]: item.valorPago ?? 0 },
    });
  }
  return [...pagamentos.values()];
}

/** Less was charged than the payments are worth: each gets its share of the discount, the first ones the odd cents. */
export function comDesconto(
  pagamentos: readonly PagamentoPedido[],
  desconto: number,
): PagamentoPedido[] {
  const valores = pagamentos.map(({ valor }) => centavos(valor));
  const total = somarCentavos(valores);
  // A discount above the total is cut to it, so no payment falls below zero.
  const descontado = Math.min(centavos(desconto), total);
  // Nothing to share out: the payments keep their value and get no desconto. This also keeps a
  // total of 0 from being divided by below.
  if (!descontado) return [...pagamentos];
  const partes = valores.map((valor) => Math.floor((valor * descontado) / total));
  let resto = descontado - somarCentavos(partes);
  return pagamentos.map((pagamento, i) => {
    // With 33.33 and 66.67 less 10, the floored shares are 333 and 666 cents. The first payment
    // takes the cent left over and gives 3.34, within what it still has.
    const mais = Math.min(resto, valores[i] - partes[i]);
    resto -= mais;
    const parte = partes[i] + mais;
    return { ...pagamento, valor: reais(valores[i] - parte), desconto: reais(parte) };
  });
}
