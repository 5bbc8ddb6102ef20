import { SituacoesAgendamento } from '../../../src/app/core/enums/agendamento';
import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { centavos, ratear, reais, somarReais } from '../../../src/app/core/format/money';
import { idOf, reserved } from '../../documents/path';
import type { Data, Documents, Write } from '../../types';
import { on } from '../on';
import { booking, collectionOf, entry, isPending } from './records';
import { payersOf } from './settlement';

const NOT_HELD: unknown[] = [
  SituacoesAgendamento.Cancelado,
  SituacoesAgendamento.CanceladoComCobranca,
  SituacoesAgendamento.NaoRealizado,
  SituacoesAgendamento.NaoCompareceu,
];

/** Also before its day, when many establishments charge nothing yet. */
function isOwed(visit: Data | null): boolean {
  const { situacao, cobrado } = booking(visit);
  return !!visit && (!!cobrado || !NOT_HELD.includes(situacao));
}

/**
 * Nobody owes what is left to pay of a visit that was cancelled or deleted; what came for it stays in the cash. If a
 * cancelled one takes place after all, the rest is owed again.
 */
export const triggers = [
  on(collectionOf('{e}', 'agendamento'), ({ e }, changes, db) => {
    const stored = changes.filter(({ before }) => before);
    const ended = stored.filter(
      ({ before, after }) => !after || (isOwed(before) && !isOwed(after)),
    );
    const resumed = stored.filter(({ before, after }) => !isOwed(before) && isOwed(after));
    const visits = new Set(ended.map(({ path }) => idOf(path)));
    return [
      ...takeRests(e, visits, db),
      ...takeRestsOfRests(e, visits, db),
      ...resumed.flatMap(({ path }) => bringRestBack(e, idOf(path), db)),
    ];
  }),
  on(collectionOf('{e}', 'lancamento'), ({ e }, changes, db) => {
    // Their payment was taken back.
    const reopened = changes
      .filter(({ before, after }) => before && !isPending(entry(before)) && isPending(entry(after)))
      .flatMap(({ after }) => entry(after).agendamentos ?? []);
    const visits = reopened.filter(
      (id) => !isOwed(db.get(`${collectionOf(e, 'agendamento')}/${id}`)),
    );
    return takeRests(e, new Set(visits), db);
  }),
];

const restsOf = (e: string) => `${reserved('restantesCancelados')}/${e}/lancamentos`;

function takeRests(e: string, visits: Set<string>, db: Documents): Write[] {
  const collection = collectionOf(e, 'lancamento');
  const owed = [...visits].flatMap((visit) =>
    db.entries(
      collection,
      ['agendamentos', 'array-contains', visit],
      ['situacaoPagamento', '==', SituacoesPagamento.Pendente],
    ),
  );
  return [...new Map(owed)].flatMap(([id, stored]): Write[] => {
    const { valor, valores = {}, agendamentos = [] } = entry(stored);
    const weights = Object.values(valores).map(centavos);
    const parts = ratear(centavos(valor), weights).map(reais);
    const shares = Object.keys(valores).map((paid, i): [string, number] => [paid, parts[i]]);
    const withShares = (some: typeof shares) => ({
      valor: somarReais(some.map(([, value]) => value)),
      valores: Object.fromEntries(some),
      agendamentos: agendamentos.filter((visit) => some.some(([paid]) => paid === visit)),
    });

    const taken = shares.filter(([paid]) => visits.has(paid));
    const left = shares.filter(([paid]) => !visits.has(paid));
    if (!taken.length) return [];
    const path = `${collection}/${id}`;
    return [
      left.length ? { update: path, value: withShares(left) } : { delete: path },
      ...taken.map((share): Write => {
        const rest = db.newId();
        const value = { ...stored, ...withShares([share]), lancamentos: null, id: rest };
        return { set: `${restsOf(e)}/${rest}`, value };
      }),
    ];
  });
}

/** A rest that was paid in parts itself: what is left of it goes once nothing that it is for takes place. */
function takeRestsOfRests(e: string, visits: Set<string>, db: Documents): Write[] {
  const collection = collectionOf(e, 'lancamento');
  const paidBy = (id: string) => Object.keys(entry(db.get(`${collection}/${id}`)).valores ?? {});
  const owed = [...payersOf(e, [...visits], db).values()].filter(
    (one) => isPending(one) && !paidBy(one.id).some((paid) => visits.has(paid)),
  );
  return owed.flatMap(({ id }): Write[] => {
    const found = new Set([id]);
    for (const one of found) for (const paid of paidBy(one)) found.add(paid);
    const records = [...found].filter((one) => !paidBy(one).length);
    const takesPlace = (one: string) =>
      !!db.get(`${collection}/${one}`) ||
      isOwed(db.get(`${collectionOf(e, 'agendamento')}/${one}`));
    if (records.some(takesPlace)) return [];
    const rest = db.newId();
    const value = { ...db.get(`${collection}/${id}`), agendamentos: records, id: rest };
    return [{ delete: `${collection}/${id}` }, { set: `${restsOf(e)}/${rest}`, value }];
  });
}

function bringRestBack(e: string, visit: string, db: Documents): Write[] {
  // What came for it was given back meanwhile: the visit itself is owed, as a whole.
  const whole = isPending(booking(db.get(`${collectionOf(e, 'agendamento')}/${visit}`)));
  return db
    .entries(restsOf(e), ['agendamentos', 'array-contains', visit])
    .flatMap(([id, value]) => [
      ...(whole ? [] : [{ set: `${collectionOf(e, 'lancamento')}/${id}`, value }]),
      { delete: `${restsOf(e)}/${id}` },
    ]);
}
