/*
 * Keeps the derived fields of tabs in step with the bookings and orders that name them. A change
 * to any of these leads to the tabs concerned, whose contents are then read from the database and
 * summed from scratch, not adjusted by the difference. An update is written only where a field
 * differs, so a second run over the same state writes nothing.
 */
import { isDeepStrictEqual } from 'node:util';
import { aRealizar, devido } from '../../src/app/tabs/comandas.rules';
import { SituacoesComanda } from '../../src/app/core/enums/comanda';
import { somarReais } from '../../src/app/core/format/money';
import { valorEmAberto } from '../../src/app/finance/registro-financeiro.rules';
import { collectionOf as parentOf, idOf } from '../documents/path';
import type { Change, Data, Documents } from '../types';
import { collectionOf, isPending } from './finance/records';
import { on } from './on';
import * as read from './reading';

const tab = read.record({ data: read.day, numero: read.number(1), situacao: read.text });
const item = read.record({
  valor: read.number(0, 1e9),
  valorPago: read.number(0, 1e9),
  fidelizacao: read.record({ pontos: read.number(-1e9, 1e9) }),
  situacao: read.text,
  situacaoPagamento: read.text,
  cobrado: read.flag,
  cancelado: read.flag,
});
const naming = read.record({ comanda: read.id });

const tabsOf = (e: string) => `/estabelecimentos/${e}/comandas`;

/** The number of a tab, what is on it, what it costs, and whether it is paid. */
export const triggers = [
  on(
    [tabsOf('{e}'), collectionOf('{e}', 'agendamento'), collectionOf('{e}', 'pedido')],
    ({ e }, changes, db) => {
      // The last number given per day in this run. Two new tabs in one commit would otherwise both
      // read the same highest number from the database.
      const numbers = new Map<string, number>();
      /** From 1 each day. */
      const next = (day: string) => {
        // A day without numbered tabs starts from 0, so its first tab gets 1.
        const last =
          numbers.get(day) ??
          Math.max(0, ...read.all(db, tabsOf(e), tab, ['data', '==', day]).map(numberOf));
        numbers.set(day, last + 1);
        return last + 1;
      };
      return concerned(e, changes).flatMap(({ path, before }) => {
        const stored = db.get(path);
        // A tab that was deleted, or that a record names without its being there, gets nothing.
        if (!stored) return [];
        const { data = '', numero } = tab(stored);
        // A tab that is set anew may come without its number; the one from before is taken then,
        // and a new one only if there was none.
        const value = {
          numero: numero ?? tab(before).numero ?? next(data),
          ...contents(e, path, stored, db),
        };
        return changed(stored, value) ? [{ update: path, value }] : [];
      });
    },
  ),
];

const numberOf = ({ numero = 0 }: { numero?: number }) => numero;

/** The changed tabs, and those that changed records are on or were on. */
function concerned(e: string, changes: Change[]): { path: string; before: Data | null }[] {
  const found = new Map<string, Data | null>();
  for (const { path, before, after } of changes) {
    if (parentOf(path) === tabsOf(e)) found.set(path, before);
    else {
      // A record that moves from one tab to another changes the sums of both.
      for (const { comanda } of [before, after].map(naming)) {
        const its = `${tabsOf(e)}/${comanda}`;
        // Must not replace an entry that is there: a tab changed in the same commit has its
        // earlier state in it, and with that its number.
        if (comanda && !found.has(its)) found.set(its, null);
      }
    }
  }
  return [...found].map(([path, before]) => ({ path, before }));
}

function contents(e: string, path: string, stored: Data, db: Documents): Data {
  const all = (['agendamento', 'pedido'] as const).flatMap((tipo) =>
    read
      .all(db, collectionOf(e, tipo), item, ['comanda', '==', idOf(path)])
      .map((one) => ({ ...one, tipo })),
  );
  const charged = all.filter(devido);
  const total = somarReais(charged.map(({ valor }) => valor));
  // Orders are always asked for what is still open, visits only while they are pending. A visit of
  // 50.1 with 10 points taken off and an unpaid order of 20.2 owe 60.3 of a total of 70.3.
  const owed = somarReais(
    charged
      .filter((one) => one.tipo === 'pedido' || isPending(one))
      .map(({ tipo, ...registro }) => valorEmAberto({ tipo, registro })),
  );
  const open = all.some(aRealizar);
  // What costs nothing is settled once it is done.
  const paid = charged.length > 0 && !owed && (total > 0 || !open);
  return {
    registros: all.map(({ tipo, id }) => ({ tipo, id })),
    total,
    valorPendente: owed,
    situacao: situationOf(tab(stored).situacao, paid, open),
  };
}

/**
 * Paid wins over whatever was stored. A tab that isn't paid keeps its situation, unless that was
 * Quitada, which no longer holds.
 */
function situationOf(situacao: string | undefined, paid: boolean, open: boolean) {
  if (paid) return SituacoesComanda.Quitada;
  if (situacao !== SituacoesComanda.Quitada) return situacao;
  // Something was added, or a payment taken back.
  return open ? SituacoesComanda.Aberta : SituacoesComanda.Fechada;
}

/**
 * Looks only at the derived fields, and deeply, as the records are a fresh array each time.
 */
const changed = (stored: Data, value: Data): boolean =>
  Object.keys(value).some((name) => !isDeepStrictEqual(stored[name], value[name]));
