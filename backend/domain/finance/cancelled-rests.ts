import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { centavos, ratear, reais, somarReais } from '../../../src/app/core/format/money';
import { idOf, reserved } from '../../documents/path';
import type { Data, Documents, Write } from '../../types';
import { on } from '../on';
import { booking, collectionOf, entry } from './records';

/**
 * Nobody owes what is left to pay of a visit that was cancelled or deleted; what came for it stays in the cash. If a
 * cancelled one takes place after all, the rest is owed again.
 */
export const triggers = [
  on(collectionOf('{e}', 'agendamento'), ({ e }, changes, db) => {
    const charged = (state: Data | null) => !!booking(state).cobrado;
    const stored = changes.filter(({ before }) => before);
    const ended = stored.filter(
      ({ before, after }) => !after || (charged(before) && !charged(after)),
    );
    const resumed = stored.filter(({ before, after }) => !charged(before) && charged(after));
    return [
      ...takeRests(e, new Set(ended.map(({ path }) => idOf(path))), db),
      ...resumed.flatMap(({ path }) => bringRestBack(e, idOf(path), db)),
    ];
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

const bringRestBack = (e: string, visit: string, db: Documents): Write[] =>
  db
    .entries(restsOf(e), ['agendamentos', 'array-contains', visit])
    .flatMap(([id, value]) => [
      { set: `${collectionOf(e, 'lancamento')}/${id}`, value },
      { delete: `${restsOf(e)}/${id}` },
    ]);
