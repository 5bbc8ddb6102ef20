import { centavos, ratearJuntos, reais, somarCentavos } from '../../../src/app/core/format/money';
import { repartir } from '../../../src/app/finance/quem-deve.rules';
import type { Documents } from '../../types';
import { collectionOf, entry, type Entry } from './records';

/**
 * Where pending entries are to pay the rest of others that were paid in part themselves, these keep what came, and each of
 * their records owes its own share, so that one of them can be called off.
 *
 * @param isOver whether nobody owes for a record any more; only what pays such ones is taken apart
 * @returns the changed entries; null for one to which nothing came
 */
export function takeApart(
  e: string,
  pending: string[],
  isOver: (record: string) => boolean,
  db: Documents,
): Map<string, Entry | null> {
  const collection = collectionOf(e, 'lancamento');
  const changed = new Map<string, Entry | null>();
  const entryOf = (id: string) =>
    changed.get(id) ?? { ...entry(db.get(`${collection}/${id}`)), id };

  for (const id of paidInPart(pending, isOver, entryOf)) {
    const one = entryOf(id);
    const records = Object.keys(one.valores ?? {});
    const payers = pending.map(entryOf).filter(({ valores }) => valores?.[id] !== undefined);
    const rests = payers.map(({ valores }) => centavos(valores![id]));
    const handedOn = somarCentavos(rests);
    // To the cent, for each record and for each of the payers.
    const shares = ratearJuntos(rests, Object.values(one.valores ?? {}).map(centavos));
    for (const [i, payer] of payers.entries()) {
      const { [id]: _, ...valores } = payer.valores!;
      for (const [r, record] of records.entries()) {
        valores[record] = reais(centavos(valores[record]) + shares[i][r]);
      }
      changed.set(payer.id, { ...payer, valores });
    }
    // The first instalments may have come already.
    const paidByOthers = db
      .entries(collection, ['lancamentos', 'array-contains', id])
      .some(([payer]) => !pending.includes(payer) && changed.get(payer) !== null);
    const open = centavos(one.valorPendente);
    const taken = paidByOthers ? Math.min(open, handedOn) : open;
    const valor = centavos(one.valor) - taken;
    const valores = repartir(valor, one.valores);
    const left = { ...one, valor: reais(valor), valorPendente: reais(open - taken), valores };
    changed.set(id, valor || paidByOthers ? left : null);
  }
  return changed;
}

/** Entries that were paid in part and have such a record, through others, too: each after those that pay it. */
function paidInPart(
  pending: string[],
  isOver: (record: string) => boolean,
  entryOf: (id: string) => Entry,
): string[] {
  const known = new Map<string, boolean>();
  const found: string[] = [];
  const concerned = (id: string): boolean => {
    const before = known.get(id);
    if (before !== undefined) return before;
    known.set(id, false);
    const { valores = {}, valorPendente } = entryOf(id);
    const below = !!valorPendente && Object.keys(valores).map(concerned).includes(true);
    if (below) found.push(id);
    const result = below || isOver(id);
    known.set(id, result);
    return result;
  };
  for (const id of pending) Object.keys(entryOf(id).valores ?? {}).forEach(concerned);
  return found.reverse();
}
