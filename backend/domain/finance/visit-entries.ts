import { SituacoesAgendamento } from '../../../src/app/core/enums/agendamento';
import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { centavos, somarCentavos } from '../../../src/app/core/format/money';
import {
  camposInteiro,
  lancamentoDoDia,
  partesDe,
  restoComPreco,
  segueCliente,
  semPrecoAinda,
} from '../../../src/app/finance/quem-deve.rules';
import { valorSemCashback } from '../../../src/app/scheduling/valores-agendamento.rules';
import { idOf } from '../../documents/path';
import type { Change, Data, Documents, Write } from '../../types';
import { on } from '../on';
import { keepOrderProof, keepProof } from './former-client';
import {
  bringBack,
  changeAsides,
  changeShares,
  forget,
  isPaid,
  keepAside,
  laidAside,
} from './open-shares';
import { booking, collectionOf, entry, isPayout, isPending } from './records';
import { payersOf } from './settlement';

const NOT_HELD: unknown[] = [
  SituacoesAgendamento.Cancelado,
  SituacoesAgendamento.CanceladoComCobranca,
  SituacoesAgendamento.NaoRealizado,
  SituacoesAgendamento.NaoCompareceu,
];

/** Also before its day, when many establishments charge nothing yet; not what the client's package pays. */
function isOwed(visit: Data | null): boolean {
  const { situacao, cobrado, pacote } = booking(visit);
  return !!visit && !pacote && (!!cobrado || !NOT_HELD.includes(situacao));
}

interface Edited {
  id: string;
  before: Data;
  after: Data;
}
/** Each trigger finds what the one before it has written. */
const onEdited = (
  follow: (e: string, record: Edited, db: Documents) => Write[],
  kind: 'agendamento' | 'pedido' = 'agendamento',
) =>
  on(collectionOf('{e}', kind), ({ e }, changes, db) =>
    changes.flatMap(({ path, before, after }) =>
      before && after ? follow(e, { id: idOf(path), before, after }, db) : [],
    ),
  );

/** The entries that pay a visit follow it. What is left to pay of it is owed while the visit is. */
export const triggers = [
  onEdited(keepProof),
  onEdited(keepOrderProof, 'pedido'),
  onEdited(followClient),
  onEdited(followDay),
  onEdited(followPrice),
  onEdited(forgetAsides),
  on(collectionOf('{e}', 'agendamento'), ({ e }, changes, db) => {
    const ended = changes.filter(
      ({ before, after }) => before && (!after || (isOwed(before) && !isOwed(after))),
    );
    const visits = ended.map(({ path }) => idOf(path));
    return layAside(e, [...payersOf(e, visits, db).keys()], db);
  }),
  on(collectionOf('{e}', 'lancamento'), ({ e }, changes, db) => {
    // Their payment was taken back, or its proof rejected.
    const ids = changes
      .filter(({ before, after }) => {
        if (!after || isPaid(after)) return false;
        return before ? isPaid(before) : isLeftOfCancelled(e, after, db);
      })
      .map(({ path }) => idOf(path));
    return layAside(e, ids, db);
  }),
  on([collectionOf('{e}', 'agendamento'), collectionOf('{e}', 'lancamento')], markVisits),
  onEdited((e, { id, before, after }, db) =>
    !isOwed(before) && isOwed(after) ? owedAgain(e, id, db) : [],
  ),
];

function followClient(e: string, { id, before, after }: Edited, db: Documents): Write[] {
  const { usuario: client = null } = booking(after);
  if ((booking(before).usuario ?? null) === client) return [];
  const moved = new Set([id]);
  const isOthers = (record: string): boolean => {
    const visit = db.get(`${collectionOf(e, 'agendamento')}/${record}`);
    const other = db.get(`${collectionOf(e, 'lancamento')}/${record}`);
    const owner = visit ? booking(visit).usuario : entry(other).cliente;
    return !moved.has(record) && !!(visit ?? other) && (owner ?? null) !== client;
  };
  const writes: Write[] = [];
  for (const one of payersOf(e, [id], db).values()) {
    if (!segueCliente(one, client, isOthers)) continue;
    moved.add(one.id);
    writes.push({
      update: `${collectionOf(e, 'lancamento')}/${one.id}`,
      value: { cliente: client },
    });
  }
  const asides = client ? laidAside(e, id, db) : [];
  return [
    ...writes,
    ...keepAside(
      e,
      asides.map(([rest, { lancamento, ...aside }]) => [
        rest,
        { ...aside, lancamento: { ...lancamento, cliente: client } },
      ]),
    ),
  ];
}

function followDay(e: string, { id, before, after }: Edited, db: Documents): Write[] {
  const [old, now] = [booking(before), booking(after)];
  const moved = old.dataSituacaoPagamento?.getTime() !== now.dataSituacaoPagamento?.getTime();
  if (!moved || isPending(now) || old.situacaoPagamento !== now.situacaoPagamento) return [];
  const one = lancamentoDoDia({ ...old, id }, [...payersOf(e, [id], db).values()]);
  const { dataSituacaoPagamento } = now;
  return one
    ? [{ update: `${collectionOf(e, 'lancamento')}/${one.id}`, value: { dataSituacaoPagamento } }]
    : [];
}

function followPrice(e: string, { id, before, after }: Edited, db: Documents): Write[] {
  const [old, now] = [before, after].map((one) => centavos(valorSemCashback(booking(one))));
  if (old === now) return [];
  const payers = payersOf(e, [id], db);
  const asides = laidAside(e, id, db);
  const waiting = asides.filter(([, { zerado }]) => !zerado);
  const aside = somarCentavos(
    waiting.map(([, { lancamento }]) => centavos(entry(lancamento).valor)),
  );
  const { recebido, aberto } = partesDe(id, [...payers.values()]);
  const open = aberto + aside;
  const rest = Math.max(0, restoComPreco(old, now, { recebido, aberto: open }));
  // Where nothing came, something stays owed: without any entry the visit would count as paid by itself.
  const left = rest || (recebido ? 0 : Math.min(open, now));
  const unpriced = semPrecoAinda({ ...booking(after), id }, [...payers.values()]);
  // With nothing to take up, they go on naming it: else it would count as paid by itself.
  const takers = aberto ? [...payers.keys()] : left ? unpriced.map((one) => one.id) : [];
  if (takers.length) {
    const to = (share: number) => Math.max(0, share + left - open);
    return changeShares(e, takers, { of: (one) => one === id, to, zerado: true }, db);
  }
  if (!asides.length || (!left && !open)) return [];
  const changed = changeAsides(id, waiting.length ? waiting : asides, left);
  return isOwed(after) ? bringBack(e, changed) : keepAside(e, changed);
}

/** What is owed as a whole, or was paid by itself, has no rest that could come back. */
function forgetAsides(e: string, { id, before, after }: Edited, db: Documents): Write[] {
  const [old, now] = [before, after].map((one) => isPending(booking(one)));
  const { pacote } = booking(after);
  const whole = isOwed(after) ? now && isOwed(before) : old && !now && !pacote;
  return whole ? forget(e, laidAside(e, id, db)) : [];
}

/** A part was paid of a visit after it had been cancelled. */
const isLeftOfCancelled = (e: string, one: Data, db: Documents): boolean =>
  Object.keys(entry(one).valores ?? {}).some((id) => {
    const visit = db.get(`${collectionOf(e, 'agendamento')}/${id}`);
    return !!visit && !isOwed(visit);
  });

/** Takes out of pending entries what nobody owes any more. */
function layAside(e: string, entries: string[], db: Documents): Write[] {
  const entryOf = (id: string) => entry(db.get(`${collectionOf(e, 'lancamento')}/${id}`));
  // What is left to pay of a sale that was deleted stays.
  const sales = new Set(entries);
  for (const id of sales) for (const sale of entryOf(id).lancamentos ?? []) sales.add(sale);
  const isOver = (id: string) =>
    !sales.has(id) &&
    !db.get(`${collectionOf(e, 'pedido')}/${id}`) &&
    !isOwed(db.get(`${collectionOf(e, 'agendamento')}/${id}`));
  return changeShares(e, entries, { of: isOver, to: () => 0 }, db);
}

/** What lies aside shows in the visits: those that are left when an entry changes, too. */
function markVisits({ e }: Record<string, string>, changes: Change[], db: Documents): Write[] {
  const paidBy = (one: Data | null) => (isPayout(entry(one)) ? {} : (entry(one).valores ?? {}));
  const visits = changes.flatMap(({ path, before, after }) => [
    idOf(path),
    ...[before, after].flatMap((one) => Object.keys(paidBy(one))),
  ]);
  // Nothing lies aside of a visit that an open entry named with nothing.
  const wasOpen = new Set(
    changes.flatMap(({ before }) =>
      before && isPending(entry(before)) ? Object.keys(paidBy(before)) : [],
    ),
  );
  return [...new Set(visits)].flatMap((id): Write[] => {
    const path = `${collectionOf(e, 'agendamento')}/${id}`;
    const stored = db.get(path);
    if (!stored) return [];
    const asides = laidAside(e, id, db);
    const restanteZerado = asides.some(([, { zerado }]) => zerado) || undefined;
    const waits = wasOpen.has(id) || asides.some(([, { zerado }]) => !zerado);
    // Nothing came for it: left as it is, it would count as paid by itself.
    const unpaid =
      waits && !isOwed(stored) && !isPending(booking(stored)) && !isPaidByEntries(e, id, db);
    if (!unpaid && stored['restanteZerado'] === restanteZerado) return [];
    const value = { restanteZerado, ...(unpaid && camposInteiro('agendamento', booking(stored))) };
    return [{ update: path, value }];
  });
}

/** A cancelled visit takes place after all, or leaves its package. */
function owedAgain(e: string, id: string, db: Documents): Write[] {
  const path = `${collectionOf(e, 'agendamento')}/${id}`;
  const asides = laidAside(e, id, db);
  const inEntries = asides.some(([, { zerado }]) => !zerado) || isPaidByEntries(e, id, db);
  const paid = { situacaoPagamento: SituacoesPagamento.Pago };
  return [
    ...bringBack(e, asides),
    ...(inEntries && isPending(booking(db.get(path))) ? [{ update: path, value: paid }] : []),
  ];
}

const isPaidByEntries = (e: string, id: string, db: Documents): boolean =>
  [...payersOf(e, [id], db).values()].some(({ valores }) => valores?.[id] !== undefined);
