import { SituacoesAgendamento } from '../../../src/app/core/enums/agendamento';
import { centavos, ratear, reais, somarReais } from '../../../src/app/core/format/money';
import {
  comprovanteAguardando,
  type RegistroPago,
} from '../../../src/app/finance/info-pagamento.rules';
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import { idOf, reserved } from '../../documents/path';
import type { Data, Documents, Write } from '../../types';
import { on } from '../on';
import { booking, collectionOf, entry, isPayout, isPending } from './records';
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

/** Or so the client says: then the staff looks at the proof first. */
const isPaid = (lancamento: RegistroPago): boolean =>
  !isPending(entry(lancamento)) || comprovanteAguardando(lancamento.pgto);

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
    const visits = ended.map(({ path }) => idOf(path));
    return [
      ...[...payersOf(e, visits, db).keys()].flatMap((id) => takeRests(e, id, db)),
      ...resumed.flatMap(({ path }) => bringRestsBack(e, idOf(path), db)),
    ];
  }),
  on(collectionOf('{e}', 'lancamento'), ({ e }, changes, db) =>
    changes
      // Its payment was taken back, or its proof rejected.
      .filter(({ before, after }) => before && after && isPaid(before) && !isPaid(after))
      .flatMap(({ path }) => takeRests(e, idOf(path), db)),
  ),
];

const restsOf = (e: string) => `${reserved('restantesCancelados')}/${e}/lancamentos`;

/**
 * Takes out of a pending entry what nobody owes any more. What is left of a rest that was paid in part goes with the last
 * of its visits.
 */
function takeRests(e: string, id: string, db: Documents): Write[] {
  const path = `${collectionOf(e, 'lancamento')}/${id}`;
  const stored = db.get(path);
  const one = entry(stored);
  if (!stored || isPaid(stored) || isPayout(one)) return [];

  const paid = Object.entries(one.valores ?? {});
  const parts = ratear(
    centavos(one.valor),
    paid.map(([, value]) => centavos(value)),
  );
  const shares = paid.map(([record], i) => ({
    record,
    value: reais(parts[i]),
    ...purposeOf(e, record, db),
  }));
  const withShares = (some: typeof shares) => {
    const named = (ids: string[] = []) =>
      ids.filter((id) => some.some(({ record }) => record === id));
    return {
      valor: somarReais(some.map(({ value }) => value)),
      valores: Object.fromEntries(some.map(({ record, value }) => [record, value])),
      agendamentos: named(one.agendamentos),
      lancamentos: named(one.lancamentos),
    };
  };
  const taken = shares.filter(({ owed }) => !owed);
  const left = shares.filter(({ owed }) => owed);
  if (!taken.length) return [];
  return [
    left.length ? { update: path, value: withShares(left) } : { delete: path },
    ...taken.map((share): Write => {
      const rest = db.newId();
      const lancamento = { ...stored, ...withShares([share]), id: rest };
      return { set: `${restsOf(e)}/${rest}`, value: { visitas: share.records, lancamento } };
    }),
  ];
}

/** What a record is for in the end, when it is an entry that pays others, and whether any of that is owed. */
function purposeOf(e: string, id: string, db: Documents) {
  const get = (kind: TipoRegistro, one: string) => db.get(`${collectionOf(e, kind)}/${one}`);
  const paidBy = (one: string) => Object.keys(entry(get('lancamento', one)).valores ?? {});
  const found = new Set([id]);
  for (const one of found) for (const paid of paidBy(one)) found.add(paid);
  const records = [...found].filter((one) => !paidBy(one).length);
  const owed = records.some(
    (one) => get('lancamento', one) ?? get('pedido', one) ?? isOwed(get('agendamento', one)),
  );
  return { records, owed };
}

function bringRestsBack(e: string, visit: string, db: Documents): Write[] {
  // What came for it was given back meanwhile: the visit itself is owed, as a whole.
  const whole = isPending(booking(db.get(`${collectionOf(e, 'agendamento')}/${visit}`)));
  return db
    .entries<{ lancamento: Data }>(restsOf(e), ['visitas', 'array-contains', visit])
    .flatMap(([id, { lancamento }]) => [
      ...(whole ? [] : [{ set: `${collectionOf(e, 'lancamento')}/${id}`, value: lancamento }]),
      { delete: `${restsOf(e)}/${id}` },
    ]);
}
