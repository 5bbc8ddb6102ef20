/*
 * What happens at the till, done through functions of the server: nothing here writes to the
 * database directly. The steps feed each other through what the server stores, as judgeProof needs
 * a proof that still waits for a decision and takeBack an order with something paid. Only pay
 * insists on the answer "ok"; the others pass on whatever they are told.
 */
import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { centavos, reais, restoReais } from '../../../src/app/core/format/money';
import { dividirConta } from '../../../src/app/orders/payment/divisao-conta.rules';
import {
  comDesconto,
  pagamentosDaParte,
} from '../../../src/app/orders/payment/pagamentos-parte.rules';
import type { Pedido } from '../../../src/app/restaurant/pedido.model';
import { itensEmAberto, type ItemEmAberto } from '../../../src/app/restaurant/pedido.rules';
import { valorTotal } from '../../../src/app/restaurant/precos.rules';
import { pick } from './house';
import type { Step } from './steps';

/**
 * What is left to pay, in cents: 30.00 with 12.50 paid gives 1750. An item paid beyond its price
 * owes 0 and not a negative amount.
 */
const owed = ({ id, item }: ItemEmAberto) => ({
  id,
  devido: Math.max(0, centavos(restoReais(valorTotal(item), item.valorPago))),
});
const proofOf = ({ pgto }: Pedido) => pgto?.comprovante;

export const TILL_STEPS: Record<string, Step> = {
  /** One of up to three people who share the bill. */
  async pay(house, dice, id) {
    const open = house.orders().filter(({ quitado, cancelado }) => !quitado && !cancelado);
    const order = pick(open, dice);
    // Two times in three the bill is that of the picked order, otherwise that of all open orders
    // together.
    const rows = (dice(3) ? open.filter((one) => one === order) : open).flatMap(itensEmAberto);
    // The bill is split among one to three people, and only the first of them pays now.
    const [share] = dividirConta(rows.map(owed), 1 + dice(3)).partes;
    const parts = share ? pagamentosDaParte(share, rows, SituacoesPagamento.Pix) : [];
    if (!parts.length) return null;
    // One time in three there may be a discount. It stays below the share: with 300 cents to pay
    // the dice give 0 to 299.
    const pagamentos = comDesconto(parts, dice(3) ? 0 : reais(dice(Math.min(share.valor, 500))));
    const params = { id, pagamentos, realizados: !dice(4) };
    // Sent again, as its first answer got lost.
    for (let sent = 0; sent < 2; sent++) {
      // Both calls carry the same id and must both be answered with "ok", so a repeated payment
      // may not be refused.
      const answer = await house.call('salvarPagamentosPedidos', params);
      if (answer !== 'ok') throw new Error(`refused: ${answer}`);
    }
    return `paid: ${pagamentos.map(({ pedido, valor }) => `${valor} of ${pedido}`).join(', ')}`;
  },

  async takeBack(house, dice) {
    const order = pick(
      house.orders().filter(({ valorPago }) => valorPago),
      dice,
    );
    if (!order) return null;
    const answer = await house.call('desfazerPagamento', { tipo: 'pedido', id: order.id });
    return `${order.id}: payment taken back, ${answer}`;
  },

  /** A client shows that he has paid by Pix; the staff looks at it later. */
  async showProof(house, dice, id) {
    const order = pick(
      house.orders().filter(({ cliente, quitado, cancelado }) => cliente && !quitado && !cancelado),
      dice,
    );
    if (!order) return null;
    const arquivo = { id, doc: house.orderPath(order.id), caminho: 'x' };
    const pgto = { formaPagamento: 'pix', comprovante: { arquivo } };
    const params = { tipo: 'pedido', info: { id: order.id, valor: order.valor, pgto } };
    // The proof is sent as the client whose order it is; the other steps here name no client.
    const client = house.clients.find((one) => one.id === order.cliente);
    return `${order.id}: proof, ${await house.call('salvarComprovantePagamentoOnline', params, client)}`;
  },

  async judgeProof(house, dice) {
    // Strictly null means a proof that nobody has judged. An order without a proof gives undefined
    // and is left out.
    const order = pick(
      house.orders().filter((one) => proofOf(one)?.validacao === null),
      dice,
    );
    if (!order) return null;
    // Accepts three proofs in four, as only a roll of 0 rejects.
    const params = { tipo: 'pedido', id: order.id, validar: !!dice(4) };
    const answer = await house.call('validarRejeitarComprovantePagamentoOnline', params);
    return `${order.id}: proof accepted, ${params.validar}: ${answer}`;
  },

  async invoice(house, dice) {
    const payment = pick(house.payments(), dice);
    if (!payment) return null;
    const justificativa = 'O cliente devolveu tudo';
    const answer = payment.nfce
      ? await house.call('cancelarNfce', { id: payment.nfce, justificativa })
      : await house.call('emitirNfce', { pagamentos: [payment.id] });
    // The payment was read before the call, so its nfce still tells which of the two was asked
    // for.
    return `invoice of ${payment.pedido} ${payment.nfce ? 'cancelled' : 'made'}: ${answer}`;
  },
};
