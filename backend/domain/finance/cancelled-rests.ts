import { SituacoesAgendamento } from '../../../src/app/core/enums/agendamento';
import { centavos, somarReais } from '../../../src/app/core/format/money';
import {
  comprovanteAguardando,
  type RegistroPago,
} from '../../../src/app/finance/info-pagamento.rules';
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import { idOf, reserved } from '../../documents/path';
import type { Data, Documents, Write } from '../../types';
import { on } from '../on';
import { booking, collectionOf, entry, isPayout, isPending } from './records';
import { divided, takeApart } from './rests-of-rests';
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
      ...takeRests(e, [...payersOf(e, visits, db).keys()], db),
      ...resumed.flatMap(({ path }) => bringRestsBack(e, idOf(path), db)),
    ];
  }),
  on(collectionOf('{e}', 'lancamento'), ({ e }, changes, db) => {
    // Their payment was taken back, or its proof rejected.
    const ids = changes
      .filter(({ before, after }) => before && after && isPaid(before) && !isPaid(after))
      .map(({ path }) => idOf(path));
    return takeRests(e, ids, db);
  }),
];

const restsOf = (e: string) => `${reserved('restantesCancelados')}/${e}/lancamentos`;

/** Takes out of pending entries what nobody owes any more. */
function takeRests(e: string, ids: string[], db: Documents): Write[] {
  const get = (kind: TipoRegistro, id: string) => db.get(`${collectionOf(e, kind)}/${id}`);
  const isOver = (id: string) =>
    !get('lancamento', id) && !get('pedido', id) && !isOwed(get('agendamento', id));
  const pending = ids.filter((id) => {
    const stored = get('lancamento', id);
    return stored && !isPaid(stored) && !isPayout(entry(stored));
  });
  const changed = takeApart(e, pending, isOver, db);

  const taken = pending.flatMap((id): Write[] => {
    const path = `${collectionOf(e, 'lancamento')}/${id}`;
    const stored = get('lancamento', id);
    const one = changed.get(id) ?? entry(stored);
    const shares = divided(centavos(one.valor), one);
    const withShares = (records: string[]) => ({
      valor: somarReais(records.map((record) => shares[record])),
      valores: Object.fromEntries(records.map((record) => [record, shares[record]])),
      agendamentos: records.filter((record) => get('agendamento', record)),
      lancamentos: records.filter((record) => get('lancamento', record)),
    });

    const over = Object.keys(shares).filter(isOver);
    const left = Object.keys(shares).filter((record) => !over.includes(record));
    if (!over.length) return [];
    return [
      left.length ? { update: path, value: withShares(left) } : { delete: path },
      ...over.map((visit): Write => {
        const rest = db.newId();
        const lancamento = { ...stored, ...withShares([visit]), id: rest };
        return { set: `${restsOf(e)}/${rest}`, value: { visitas: [visit], lancamento } };
      }),
    ];
  });
  const between = [...changed].filter(([id]) => !pending.includes(id));
  return [
    ...taken,
    ...between.map(([id, one]): Write => {
      const path = `${collectionOf(e, 'lancamento')}/${id}`;
      if (!one) return { delete: path };
      const { valor, valorPendente, valores } = one;
      return { update: path, value: { valor, valorPendente, valores } };
    }),
  ];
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
