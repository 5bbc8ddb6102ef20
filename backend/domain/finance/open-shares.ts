import { centavos, ratear, reais, somarCentavos } from '../../../src/app/core/format/money';
import { comprovanteAguardando } from '../../../src/app/finance/comprovante.rules';
import type { RegistroPago } from '../../../src/app/finance/info-pagamento.rules';
import { repartir } from '../../../src/app/finance/quem-deve.rules';
import { nomeRegistro } from '../../../src/app/finance/registro-financeiro.rules';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import { reserved } from '../../documents/path';
import type { Data, Documents, Write } from '../../types';
import { clockOf } from '../clock';
import { collectionOf, entry, isPayout, isPending, type Entry } from './records';
import { takeApart } from './rests-of-rests';

/**
 * What is left to pay of a visit stands in pending entries, often together with other visits: here they get another share
 * of it. What nobody owes for now lies aside, one entry for each visit, until it is owed again.
 */

/** Or so the client says: then the staff looks at the proof first. */
export const isPaid = (lancamento: RegistroPago): boolean =>
  !isPending(entry(lancamento)) || comprovanteAguardando(lancamento.pgto);

interface Aside {
  visitas: string[];
  lancamento: Data;
  /** The visit's price left nothing of it; the amount says how much it was. */
  zerado?: boolean;
}
type Stored = readonly [id: string, aside: Aside];

const asidesOf = (e: string) => `${reserved('restantesCancelados')}/${e}/lancamentos`;

export const laidAside = (e: string, visit: string, db: Documents): Stored[] =>
  db.entries<Aside>(asidesOf(e), ['visitas', 'array-contains', visit]);

export const forget = (e: string, asides: readonly Stored[]): Write[] =>
  asides.map(([id]) => ({ delete: `${asidesOf(e)}/${id}` }));

interface Change {
  /** The records whose shares change. */
  of: (record: string) => boolean;
  /** From what is open of one of them, in cents, what is left. */
  to: (open: number, record: string) => number;
  zerado?: boolean;
}

/** @param ids entries; only those that wait for their money change */
export function changeShares(e: string, ids: string[], change: Change, db: Documents): Write[] {
  const stored = (id: string) => db.get(`${collectionOf(e, 'lancamento')}/${id}`)!;
  const pending = ids.filter((id) => {
    const one = stored(id);
    return one && !isPaid(one) && !isPayout(entry(one));
  });
  if (!pending.length) return [];
  const changed = takeApart(e, pending, change.of, db);
  const entryOf = (id: string) => changed.get(id) ?? entry(stored(id));
  const before = new Map(pending.map((id) => [id, sharesOf(entryOf(id))]));
  const after = newShares(before, change);

  const exists = (visit: string) => !!db.get(`${collectionOf(e, 'agendamento')}/${visit}`);
  const nameOf = namesOf(e, db);
  const withShares = (id: string, shares: Shares, valor = sum(shares)): Data => {
    const records = Object.keys(shares);
    const visits = records.filter(exists);
    const { descricao } = stored(id);
    const { lancamentos: sales = [] } = entry(stored(id));
    return {
      valor: reais(valor),
      valores: shares,
      agendamentos: visits,
      // What is left to pay of a sale that was deleted stays owed.
      lancamentos: records.filter((one) => stored(one) || sales.includes(one)),
      ...(typeof descricao === 'string' &&
        visits.length === records.length && {
          descricao: namingOnly(visits.map(nameOf), descricao),
        }),
    };
  };
  return [
    ...[...after].flatMap(([id, shares]): Write[] => {
      const path = `${collectionOf(e, 'lancamento')}/${id}`;
      const old = before.get(id)!;
      const all = centavos(entryOf(id).valor);
      const gone = Object.entries(old).filter(
        ([one, amount]) => amount && shares[one] === undefined && exists(one),
      );
      const left = Object.keys(shares).length > 0;
      // Cents by which its shares were rounded stay with the entry as long as it has any.
      const valor = Math.max(0, all - sum(old) + sum(shares));
      return [
        left ? { update: path, value: withShares(id, shares, valor) } : { delete: path },
        ...gone.map(([visit, amount]): Write => {
          const rest = db.newId();
          const whole = !left && gone.length === 1 ? reais(all) : amount;
          const lancamento = { ...stored(id), ...withShares(id, { [visit]: whole }), id: rest };
          const { zerado = false } = change;
          return { set: `${asidesOf(e)}/${rest}`, value: { visitas: [visit], lancamento, zerado } };
        }),
      ];
    }),
    ...[...changed]
      .filter(([id]) => !pending.includes(id))
      .map(([id, one]): Write => {
        const path = `${collectionOf(e, 'lancamento')}/${id}`;
        if (!one) return { delete: path };
        const { valor, valorPendente, valores } = one;
        return { update: path, value: { valor, valorPendente, valores } };
      }),
  ];
}

type Shares = Record<string, number>;

const sum = (shares: Shares): number => somarCentavos(Object.values(shares).map(centavos));

/** As they are stored, unless they do not belong to its amount at all. */
function sharesOf({ valor, valores = {} }: Pick<Entry, 'valor' | 'valores'>): Shares {
  const cents = centavos(valor);
  const rounded = Math.abs(cents - sum(valores)) <= Object.keys(valores).length;
  return rounded ? valores : repartir(cents, valores);
}

/** Of the entries that change; a share of nothing is none. */
function newShares(before: Map<string, Shares>, { of, to }: Change): Map<string, Shares> {
  const after = new Map<string, Shares>();
  const records = new Set([...before.values()].flatMap(Object.keys).filter(of));
  for (const record of records) {
    const holders = [...before].filter(([, shares]) => shares[record] !== undefined);
    const amounts = holders.map(([, shares]) => centavos(shares[record]));
    const open = somarCentavos(amounts);
    const left = ratear(to(open, record), amounts);
    for (const [i, [id, shares]] of holders.entries()) {
      const { [record]: _, ...others } = after.get(id) ?? shares;
      after.set(id, left[i] ? { ...others, [record]: reais(left[i]) } : others);
    }
  }
  return after;
}

/** What lies aside of a visit, made up to an amount in cents, which is shared as before. */
export function changeAsides(visit: string, asides: readonly Stored[], cents: number): Stored[] {
  const amounts = asides.map(([, { lancamento }]) => centavos(entry(lancamento).valor));
  const left = ratear(cents, amounts);
  return asides.map(([id, aside], i) => {
    if (!left[i]) return [id, { ...aside, zerado: true }];
    const valor = reais(left[i]);
    const lancamento = { ...aside.lancamento, valor, valores: { [visit]: valor } };
    return [id, { ...aside, lancamento, zerado: false }];
  });
}

export const keepAside = (e: string, asides: readonly Stored[]): Write[] =>
  asides.map(([id, aside]) => ({ set: `${asidesOf(e)}/${id}`, value: { ...aside } }));

/** But for what the price leaves nothing of. */
export const bringBack = (e: string, asides: readonly Stored[]): Write[] =>
  asides.flatMap((one) => {
    const [id, { lancamento, zerado }] = one;
    if (zerado) return keepAside(e, [one]);
    const path = `${collectionOf(e, 'lancamento')}/${id}`;
    return [{ set: path, value: lancamento }, ...forget(e, [one])];
  });

/** How the descriptions of instalments name a visit. */
function namesOf(e: string, db: Documents): (visit: string) => string {
  const { read } = clockOf(db.get(`/estabelecimentos/${e}`));
  return (visit) => {
    const registro = db.get<Agendamento>(`${collectionOf(e, 'agendamento')}/${visit}`)!;
    return nomeRegistro({ tipo: 'agendamento', registro }, read);
  };
}

const VISIT = nomeRegistro({ tipo: 'agendamento', registro: {} as Agendamento }, () => '');

/** Without the visits that it does not pay, unless one that it pays has been moved since. */
function namingOnly(names: string[], descricao: string): string {
  const lines = descricao.split('\n');
  const known = names.every((name) => lines.includes(name));
  return known
    ? lines.filter((line) => !line.startsWith(VISIT) || names.includes(line)).join('\n')
    : descricao;
}
