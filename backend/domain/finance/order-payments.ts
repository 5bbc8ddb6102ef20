import { SituacoesPedido } from '../../../src/app/core/enums/pedido';
import { centavos, reais, somarCentavos } from '../../../src/app/core/format/money';
import type { ItemPedido } from '../../../src/app/restaurant/pedido.model';
import { valorTotal } from '../../../src/app/restaurant/precos.rules';
import type { Data, Documents, Write } from '../../types';
import { documentId, ErroNegocio, type Call } from '../call';
import * as read from '../reading';
import { paymentsOf } from '../restaurant/settings';
import { staffProfile } from '../rights';
import { collectionOf, order, type Order } from './records';

const amount = read.number(0, 1e9);
const payments = read.listOf(
  read.whole(
    { pedido: read.id, valor: amount, formaPagamento: read.text, itens: read.mapOf(amount) },
    { desconto: amount, bandeiraCartao: read.text, data: read.text, pagos: read.mapOf(amount) },
  ),
);
const booked = read.record({ valor: amount, itens: read.mapOf(amount) });
type Payment = NonNullable<ReturnType<typeof payments>>[number];
const paymentBlock = read.record({
  formaPagamento: read.id,
  comprovante: read.record({
    arquivo: read.whole({ id: read.id, doc: read.text, caminho: read.text }, {}),
  }),
});

/**
 * The staff has taken money for orders: all are booked, or none. The id is made for one payment; sent again after a lost
 * answer, it books nothing twice.
 */
export async function salvarPagamentosPedidos(params: Data, call: Call): Promise<void> {
  const { db } = call;
  const e = documentId(params['e']);
  const id = documentId(params['id']);
  const usuario = staffProfile(e, call);
  const taken = payments(params['pagamentos']) ?? [];
  const complete = taken.length === (params['pagamentos'] as unknown[] | undefined)?.length;
  const orders = new Set(taken.map(({ pedido }) => pedido));
  if (!complete || !taken.length || orders.size < taken.length) {
    throw new ErroNegocio('Não foi possível registrar o pagamento, os dados estão incompletos!');
  }
  if (alreadyBooked(e, id, taken, db)) return db.commit([]);

  const now = new Date();
  const { formaPagamento, comprovante } = paymentBlock(params['pgto']);
  const proof = comprovante?.arquivo;
  await db.commit(
    taken.flatMap(({ pagos, ...payment }) => {
      const path = `${collectionOf(e, 'pedido')}/${payment.pedido}`;
      const stored = db.get(path);
      checkOwed(stored, payment, pagos);
      const date = payment.data ? new Date(payment.data) : now;
      const data = Number.isNaN(date.getTime()) ? now : date;
      const ofThisOrder = proof?.doc === path && {
        comprovante: { arquivo: proof, data: now, validacao: { data: now, usuario } },
      };
      return payItems(
        e,
        path,
        stored!,
        `${id}-${payment.pedido}`,
        { ...payment, data, usuario },
        {
          dataSituacaoPagamento: data,
          ...((formaPagamento || ofThisOrder) && {
            // The customer's own proof stays.
            pgto: {
              ...(stored!['pgto'] as Data | null),
              formaPagamento: formaPagamento ?? null,
              ...ofThisOrder,
            },
          }),
          ...(params['realizados'] === true && {
            situacao: SituacoesPedido.Realizado,
            dataSituacao: now,
          }),
        },
      );
    }),
  );
}

/** What was charged is what the items got, less the discount. */
const addsUp = ({ valor, desconto, itens }: Payment): boolean =>
  centavos(valor) === somarCentavos(Object.values(itens).map(centavos)) - centavos(desconto);

/** Books what was taken for items of an order, with a record of the payment and what else changes about the order. */
export function payItems(
  e: string,
  path: string,
  stored: Data,
  id: string,
  payment: Omit<Payment, 'data'> & { data: Date; usuario?: string },
  changes: Data,
): Write[] {
  const { valorPago } = order(stored);
  const itens = { ...(stored['itens'] as Record<string, Data>) };
  for (const [item, paid] of Object.entries(payment.itens)) {
    const before = centavos(itens[item]['valorPago'] as number | null);
    itens[item] = { ...itens[item], valorPago: reais(before + centavos(paid)) };
  }
  const paid = somarCentavos(Object.values(payment.itens).map(centavos));
  const after = { ...changes, itens, valorPago: reais(centavos(valorPago) + paid) };
  return [
    { update: path, value: { ...after, quitado: isSettled({ ...stored, ...after }) } },
    {
      set: `${paymentsOf(e)}/${id}`,
      value: { desconto: 0, ...payment, id },
    },
  ];
}

/** Nothing of it is owed. One that costs nothing is settled once it is done. */
export function isSettled(stored: Data): boolean {
  const { itens = {}, valor } = order(stored);
  return (
    Object.values(itens).every((item) => openOf(item) <= 0) &&
    (centavos(valor) > 0 || stored['situacao'] === SituacoesPedido.Realizado)
  );
}

/** In cents. */
export const openOf = ({ total, valor, valorPago }: NonNullable<Order['itens']>[string]): number =>
  centavos(total ?? valor) - centavos(valorPago);

/** What each item gets of an amount, money or cashback, that pays them one after the other. In cents. */
export function paidByItem(
  itens: Record<string, Pick<ItemPedido, 'total' | 'valor'>>,
  amount: number,
): Map<string, number> {
  let left = amount;
  return new Map(
    Object.keys(itens)
      .sort()
      .map((id) => {
        const part = Math.min(left, centavos(valorTotal(itens[id])));
        left -= part;
        return [id, part];
      }),
  );
}

function alreadyBooked(e: string, id: string, taken: Payment[], db: Documents): boolean {
  const before = taken.map(({ pedido }) => db.get(`${paymentsOf(e)}/${id}-${pedido}`));
  if (before.every((one) => !one)) return false;
  const same = taken.every((payment, i) => {
    const { valor, itens = {} } = booked(before[i]);
    // The delivery fee may have another id by now.
    const amounts = (all: Payment['itens']) => Object.values(all).sort().join();
    return valor === payment.valor && amounts(itens) === amounts(payment.itens);
  });
  if (same) return true;
  throw new ErroNegocio('Este pagamento já foi registrado com outros valores!');
}

/**
 * Two tills may hold the same items: who comes second is told, also when there is enough left to pay the same part again.
 *
 * @param known what had been paid of the items as the till shows them
 */
function checkOwed(stored: Data | null, payment: Payment, known?: Payment['pagos']): void {
  const { itens = {}, cancelado, numero = '' } = order(stored);
  if (!stored || cancelado) {
    throw new ErroNegocio(
      `Nada foi registrado, pois o pedido ${numero} foi cancelado ou excluído!`,
    );
  }
  const wrong = Object.entries(payment.itens).some(
    ([item, value]) =>
      !itens[item] ||
      centavos(value) > openOf(itens[item]) ||
      (known && centavos(known[item]) !== centavos(itens[item].valorPago)),
  );
  if (wrong || !addsUp(payment)) {
    throw new ErroNegocio(`Nada foi registrado, pois o pedido ${numero} já foi pago ou alterado!`);
  }
}
