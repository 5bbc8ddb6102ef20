import { SituacoesPagamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import {
  centavos,
  proporcao,
  ratear,
  reais,
  somarCentavos,
} from '../../../src/app/core/format/money';
import { camposInteiro, voltaInteiro } from '../../../src/app/finance/quem-deve.rules';
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import type { Data, Documents, Write } from '../../types';
import { documentId, ErroNegocio, type Call } from '../call';
import { paymentsOf } from '../restaurant/settings';
import { checkPermission } from '../rights';
import { forget, laidAside } from './open-shares';
import { booking, collectionOf, entriesOf, isPending, type Entry } from './records';
import { storedRecord } from './stored-record';

/** A payment is taken back: the record is owed again, and what came for it leaves the cash book. */
export async function desfazerPagamento(params: Data, call: Call): Promise<void> {
  const { db } = call;
  const e = documentId(params['e']);
  checkPermission(e, PermissoesProfissional.financeiroDesfazerPagamento, call);
  const { kind, id, path, stored } = storedRecord(e, params['tipo'], params['id'], db);
  if (kind === 'pedido') return db.commit(reopenOrder(e, id, path, stored, db));
  // Pressed twice, or asked again after the answer was lost.
  if (isPending({ situacaoPagamento: stored['situacaoPagamento'] as string })) {
    return db.commit([]);
  }
  const entries = entriesOf(e, db);
  if (kind === 'agendamento') {
    return db.commit([...reopenVisit(e, id, db), ...withoutShares(e, id, entries)]);
  }
  const visits = visitsPaidAlone(e, id, entries, db);
  await db.commit(
    visits
      ? [...visits.flatMap((visit) => reopenVisit(e, visit, db)), { delete: path }]
      : [
          { update: path, value: camposInteiro('lancamento') },
          ...withoutShares(e, id, entries),
          ...paidOtherwise(e, id, entries, db),
        ],
  );
}

/** Owed as a whole, or paid by its package alone. */
function reopenVisit(e: string, id: string, db: Documents): Write[] {
  const path = `${collectionOf(e, 'agendamento')}/${id}`;
  const value = camposInteiro('agendamento', booking(db.get(path)));
  return [{ update: path, value }, ...forget(e, laidAside(e, id, db))];
}

/** Visits that were paid in several ways no longer name the one that was taken back. */
function paidOtherwise(e: string, id: string, entries: Entry[], db: Documents): Write[] {
  const taken = entries.find((one) => one.id === id)!;
  return Object.keys(taken.valores ?? {}).flatMap((visit) => {
    const path = `${collectionOf(e, 'agendamento')}/${visit}`;
    const other = entries.find((one) => one !== taken && !isPending(one) && one.valores?.[visit]);
    const named = booking(db.get(path)).situacaoPagamento === taken.situacaoPagamento;
    if (!other || !named) return [];
    const { situacaoPagamento, dataSituacaoPagamento } = other;
    const { formaPagamento } = other.pgto ?? {};
    const pgto = formaPagamento ? { formaPagamento } : undefined;
    return [{ update: path, value: { situacaoPagamento, dataSituacaoPagamento, pgto } }];
  });
}

/**
 * The visits that this entry pays, when nothing else has to do with their money: taken back, they are owed as before, and
 * nobody owes those that are gone. Null else: then it is the entry that is owed again, so that what came besides stays paid.
 */
function visitsPaidAlone(e: string, id: string, entries: Entry[], db: Documents): string[] | null {
  const paid = Object.keys(entries.find((one) => one.id === id)?.valores ?? {});
  const others = entries.filter((one) => one.id !== id);
  const stored = (kind: TipoRegistro, one: string) => db.get(`${collectionOf(e, kind)}/${one}`);
  const visits = paid.filter((one) => stored('agendamento', one));
  const alone =
    paid.length > 0 &&
    [id, ...paid].every((one) => voltaInteiro({ id: one }, 'agendamento', others)) &&
    !paid.some((one) => stored('lancamento', one) || stored('pedido', one)) &&
    !visits.some((visit) => isPending(booking(stored('agendamento', visit))));
  return alone ? visits : null;
}

/**
 * Takes the record's shares out of the entries that pay it. An entry that pays nothing else is deleted; of the others
 * the amounts go down by the share, and so does what further entries pay of them.
 */
function withoutShares(e: string, id: string, entries: Entry[]): Write[] {
  const payers = payersOf(entries);
  /** What is taken out of each record, of how much. */
  const taken = new Map([[id, ALL]]);
  const changed = new Map<string, Entry>();

  for (const paid of upwards(id, payers)) {
    const { cents, of } = isEmpty(changed.get(paid)) ? ALL : taken.get(paid)!;
    const above = payers.get(paid) ?? [];
    const amounts = above.map(({ valores }) => centavos(valores![paid]));
    // Divided together: cents that each share was rounded by would add up.
    const shares = ratear(proporcao(somarCentavos(amounts), cents, of), amounts);
    for (const [i, one] of above.entries()) {
      const { [paid]: _, ...others } = changed.get(one.id)?.valores ?? one.valores!;
      const left = amounts[i] - shares[i];
      changed.set(one.id, { ...one, valores: left ? { ...others, [paid]: reais(left) } : others });
      const before = taken.get(one.id)?.cents ?? 0;
      taken.set(one.id, { cents: before + shares[i], of: centavos(one.valor) });
    }
  }
  return [...changed.values()].map((one): Write => {
    const path = `${collectionOf(e, 'lancamento')}/${one.id}`;
    if (isEmpty(one)) return { delete: path };
    const { cents, of } = taken.get(one.id)!;
    return { update: path, value: fieldsOf(lowered(one, of, of - cents)) };
  });
}

const ALL = { cents: 1, of: 1 };
/** It pays nothing any more. */
const isEmpty = (one: Entry | undefined) => !!one && !Object.keys(one.valores!).length;

function payersOf(entries: Entry[]): Map<string, Entry[]> {
  const payers = new Map<string, Entry[]>();
  for (const one of entries) {
    if (one.tipo !== TipoLancamento.Entrada) continue;
    for (const paid of Object.keys(one.valores ?? {})) {
      if (paid !== one.id) payers.set(paid, [...(payers.get(paid) ?? []), one]);
    }
  }
  return payers;
}

/** The record and all that pays it, through others, too: each after those that it pays. */
function upwards(id: string, payers: Map<string, Entry[]>): string[] {
  const seen = new Set<string>();
  const found: string[] = [];
  const visit = (one: string) => {
    if (seen.has(one)) return;
    seen.add(one);
    for (const payer of payers.get(one) ?? []) visit(payer.id);
    found.push(one);
  };
  visit(id);
  return found.reverse();
}

/** With another amount; what was paid of it and what was left go down alike. */
function lowered(one: Entry, before: number, valor: number): Entry {
  const { valorPago, valorPendente } = one;
  const paid = proporcao(centavos(valorPago), valor, before);
  return {
    ...one,
    valor: reais(valor),
    ...(valorPago !== undefined && { valorPago: reais(paid) }),
    ...(valorPendente && {
      valorPendente: reais(proporcao(centavos(valorPendente), valor, before)),
    }),
  };
}

function fieldsOf({ valor, valorPago, valorPendente, valores = {}, ...one }: Entry): Data {
  const named = (ids: string[] | undefined) =>
    ids?.filter((id) => valores[id] !== undefined) ?? null;
  return {
    valor,
    valores,
    valorPago: valorPago ?? null,
    valorPendente: valorPendente ?? null,
    agendamentos: named(one.agendamentos),
    lancamentos: named(one.lancamentos),
  };
}

/** Cashback stays spent, and goes on paying the items: it is no money that could be given back. */
function reopenOrder(e: string, id: string, path: string, stored: Data, db: Documents): Write[] {
  const itens = Object.entries((stored['itens'] ?? {}) as Record<string, Data>);
  const payments = db.entries(paymentsOf(e), ['pedido', '==', id]);
  // Paid again, the sale would get a second one.
  if (payments.some(([, { nfce }]) => nfce)) {
    throw new ErroNegocio('Este pagamento possui uma NFC-e, cancele primeiro a NFC-e!');
  }
  return [
    {
      update: path,
      value: {
        situacaoPagamento: SituacoesPagamento.Pendente,
        pgto: undefined,
        itens: Object.fromEntries(itens.map(([item, one]) => [item, { ...one, valorPago: null }])),
        valorPago: 0,
        cashbackPago: 0,
        quitado: false,
      },
    },
    ...payments.map(([payment]) => ({ delete: `${paymentsOf(e)}/${payment}` })),
  ];
}
