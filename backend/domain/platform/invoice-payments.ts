import {
  MetodoPagamento,
  StatusTransacao,
  transacaoEmAndamento,
} from '../../../src/app/core/enums/fatura-plataforma';
import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { centavos } from '../../../src/app/core/format/money';
import { idOf } from '../../documents/path';
import type { Data, Documents, Write } from '../../types';
import { documentId, ErroNegocio } from '../call';
import { DAY } from '../clock';
import { on } from '../on';
import * as read from '../reading';
import type { Caller } from '../rights';
import {
  administrator,
  entry,
  invoicesBeingPaid,
  invoicesOf,
  operatorPath,
  payment,
  total,
} from './invoices';
import { provider } from './payment-provider';

/** How establishments pay what the platform bills them. */

/** Its invoices are paid already, whatever the bank still finds out. */
const COUNTED: number[] = [
  StatusTransacao.Autorizado,
  StatusTransacao.Emdisputa,
  StatusTransacao.Baixado,
  StatusTransacao.Chargeback,
];

const PAID_BY: Record<number, SituacoesPagamento> = {
  [MetodoPagamento.Pix]: SituacoesPagamento.Pix,
  [MetodoPagamento.Boleto]: SituacoesPagamento.Boleto,
  [MetodoPagamento.CartaoCredito]: SituacoesPagamento.CartaoCredito,
};

export const triggers = [
  // The only place that decides what money means which has come: it pays invoices that still wait for it. What comes
  // after the payment was cancelled, or its invoices were paid in another way, is given back.
  on('/estabelecimentos/{operator}/transacoes', ({ operator }, changes, db) =>
    changes.flatMap(({ path, before, after }): Write[] => {
      const { status, metodo = 0, valores = {}, recorrente } = payment(after);
      const { status: was = StatusTransacao.Pendente } = payment(before);
      if (status !== StatusTransacao.Autorizado || COUNTED.includes(was)) return [];
      const invoices = Object.keys(valores).map(
        (id) => `/estabelecimentos/${operator}/lancamentos/${id}`,
      );
      if (!transacaoEmAndamento(was) || !invoices.every((invoice) => isOpen(db.get(invoice)))) {
        return [{ update: path, value: { status: StatusTransacao.Devolvido } }];
      }
      const transacao = idOf(path);
      return invoices.map((invoice) => ({
        update: invoice,
        value: {
          situacaoPagamento: PAID_BY[metodo],
          dataSituacaoPagamento: new Date(),
          fatura: {
            ...(db.get(invoice)!['fatura'] as Data | undefined),
            transacao,
            // The provider knows a recurring charge by the payment that began it.
            ...(recorrente && { assinatura: transacao }),
          },
        },
      }));
    }),
  ),
  // What the platform has corrected, deleted or booked as paid is no longer what somebody is about to pay.
  on('/estabelecimentos/{operator}/lancamentos', ({ operator }, changes, db) => {
    const changed = changes.filter(
      ({ before, after }) => entry(before).fatura?.estabelecimento && due(before) !== due(after),
    );
    if (!changed.length) return [];
    const { Pendente, Processamento, Cancelamento } = StatusTransacao;
    const payments = `/estabelecimentos/${operator}/transacoes`;
    return read
      .all(db, payments, payment, ['status', 'in', [Pendente, Processamento]])
      .filter(({ valores = {} }) => changed.some(({ path }) => idOf(path) in valores))
      .map(({ id }) => ({ update: `${payments}/${id}`, value: { status: Cancelamento } }));
  }),
];

const isOpen = (stored: Data | null) =>
  !!stored &&
  (entry(stored).situacaoPagamento ?? SituacoesPagamento.Pendente) === SituacoesPagamento.Pendente;
const due = (stored: Data | null) => (isOpen(stored) ? entry(stored).valor : null);

/**
 * Gives up on Pix keys and boletos that nobody pays, asks the provider again about cards whose answer a stopped server has
 * missed, and gives back what came too late. To be called every minute, and when the server starts.
 */
export async function followPayments(db: Documents, now = new Date()): Promise<void> {
  const operator = operatorPath(db);
  if (!operator) return;
  const payments = `${operator}/transacoes`;
  const expired = read
    .all(db, payments, payment, ['status', '==', StatusTransacao.Pendente])
    .filter((one) => expiry(one, operator, db) <= now.getTime());
  if (expired.length) {
    const value = { status: StatusTransacao.Cancelamento };
    await db.commit(expired.map(({ id }) => ({ update: `${payments}/${id}`, value })));
  }
  const { Processamento, Cancelamento, Devolvido } = StatusTransacao;
  const unfinished = read
    .all(db, payments, payment, ['status', 'in', [Processamento, Cancelamento, Devolvido]])
    .filter(({ cartao, dataDevolucao, status }) =>
      status === Devolvido ? !dataDevolucao : !!cartao,
    );
  await Promise.all(
    unfinished.map(async ({ id, status }) => {
      const path = `${payments}/${id}`;
      if (status !== Devolvido) return void (await charge(path, db));
      await provider.giveBack(id);
      await db.commit([{ update: path, value: { dataDevolucao: new Date() } }]);
    }),
  );
}

/** Until then the invoices wait for the money; afterwards they are called for again. */
function expiry(
  { metodo, dataCadastro, valores = {} }: ReturnType<typeof payment>,
  operator: string,
  db: Documents,
): number {
  const begun = dataCadastro?.getTime() ?? 0;
  if (metodo === MetodoPagamento.Pix) return begun + DAY;
  if (metodo !== MetodoPagamento.Boleto) return Infinity;
  const due = Object.keys(valores).map(
    (id) => entry(db.get(`${operator}/lancamentos/${id}`)).dataLancamento?.getTime() ?? 0,
  );
  return Math.max(begun, ...due) + 5 * DAY;
}

/** Has the card of a payment charged, and tells why it was refused. */
async function charge(path: string, db: Documents): Promise<string | null> {
  const { usuario, cartao } = payment(db.get(path));
  const id = idOf(path);
  const refusal = await provider.charge(id, db.get(`/usuarios/${usuario}/cartoes/${cartao}`));
  // Also where it was cancelled meanwhile: a card payment that stays "cancelled" is one whose answer is still missing.
  const status = refusal ? StatusTransacao.Recusado : StatusTransacao.Autorizado;
  await db.commit([{ update: path, value: { status } }]);
  return refusal;
}

const request = read.record({
  faturas: read.listOf(read.record({ id: read.id })),
  valor: read.number(),
  metodo: read.number(),
  cartao: read.id,
  cvv: read.text,
});

/** Begins a payment of open invoices: what they cost is taken from them, never from the request. */
export async function payInvoices(e: string, given: unknown, caller: Caller): Promise<object> {
  const profile = administrator(e, caller);
  const { db } = caller;
  const operator = operatorPath(db);
  const { faturas = [], valor, metodo = 0, cartao, cvv } = request(given);
  const ids = [...new Set(faturas.map(({ id }) => id))];
  const { emAberto, transacoes } = invoicesOf(e, db);
  const beingPaid = invoicesBeingPaid(transacoes);
  const open = emAberto.meses.flatMap((month) => month.faturas);
  const chosen = open.filter(({ id }) => id && ids.includes(id));
  if (!operator || !ids.length) throw new ErroNegocio('Escolha as faturas que deseja pagar!');
  if (ids.some((id) => id && beingPaid.has(id))) {
    throw new ErroNegocio('Já existe um pagamento em andamento para estas faturas!');
  }
  if (chosen.length !== ids.length) {
    throw new ErroNegocio('Uma das faturas já foi paga. Atualize a tela e tente novamente!');
  }
  // Nobody is charged what he has not seen.
  if (valor !== undefined && valor !== total(chosen)) {
    throw new ErroNegocio('O valor das faturas mudou. Confira e tente novamente!');
  }
  const recurring = metodo === MetodoPagamento.Recorrencia;
  if (recurring && (chosen.length !== 1 || !chosen[0].fatura.recorrente)) {
    throw new ErroNegocio('A recorrência vale para uma única fatura recorrente!');
  }
  const byCard = recurring || metodo === MetodoPagamento.CartaoCredito;
  if (!byCard && !PAID_BY[metodo]) throw new ErroNegocio('Escolha a forma de pagamento!');
  if (byCard && (!cartao || !cvv || !db.get(`/usuarios/${profile}/cartoes/${cartao}`))) {
    throw new ErroNegocio('Escolha um dos seus cartões e informe o código de segurança!');
  }

  const id = db.newId();
  const path = `${operator}/transacoes/${id}`;
  const value = {
    id,
    estabelecimento: e,
    usuario: profile,
    dataCadastro: new Date(),
    metodo: byCard ? MetodoPagamento.CartaoCredito : metodo,
    ...(byCard && { cartao, recorrente: recurring }),
    valores: Object.fromEntries(chosen.map((one) => [one.id, one.valor])),
    valor: total(chosen),
    status: byCard ? StatusTransacao.Processamento : StatusTransacao.Pendente,
    ...(metodo === MetodoPagamento.Pix && {
      linkPagamento: `/api/financeiro/pix/${id}`,
      codigoPagamento: `00020126demonstracao${id}`,
    }),
    ...(metodo === MetodoPagamento.Boleto && {
      linkPagamento: `/api/financeiro/boleto/${id}`,
      codigoPagamento: barCode(id, total(chosen)),
    }),
  };
  // Before the provider is asked: from here on nobody else begins to pay them.
  await db.commit([{ set: path, value }]);
  if (byCard) {
    const refusal = await charge(path, db);
    if (refusal) throw new ErroNegocio(refusal);
    if (payment(db.get(path)).status !== StatusTransacao.Autorizado) {
      throw new ErroNegocio('Este pagamento foi cancelado! O valor cobrado será devolvido.');
    }
  }
  return { id };
}

export async function cancelPayment(e: string, id: unknown, caller: Caller): Promise<object> {
  administrator(e, caller);
  const path = `${operatorPath(caller.db)}/transacoes/${documentId(id)}`;
  const { estabelecimento, status } = payment(caller.db.get(path));
  if (estabelecimento !== e || !transacaoEmAndamento(status)) {
    throw new ErroNegocio('Este pagamento não pode mais ser cancelado!');
  }
  await caller.db.commit([{ update: path, value: { status: StatusTransacao.Cancelamento } }]);
  return {};
}

const barCode = (id: string, amount: number) =>
  [...id]
    .map((letter) => letter.charCodeAt(0) % 10)
    .join('')
    .padEnd(37, '0') + String(centavos(amount)).padStart(10, '0');
