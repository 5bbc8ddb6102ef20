import { mesmoAtendimento } from '../../src/app/agenda-tools/modal-replicar/alteracoes-replica.rules';
import { idOf } from '../documents/path';
import type { Change, Data, Documents, Write } from '../types';
import { addDays, clockOf } from './clock';
import { A_YEAR, continueSeries, placeOf, repeated, type Repeated } from './continue-series';
import { on } from './on';

/**
 * Whoever deletes or moves the newest visit of a series that goes on by itself neither ends nor moves the series: the one
 * before it carries the mark on. It ends when none is left to come, unless a holiday took the last one; a visit that was
 * moved as the only one left takes the series along.
 */
export const triggers = [
  on('/estabelecimentos/{e}/agenda', ({ e }, changes, db) =>
    goOn(
      e,
      changes.filter(opensDays).map(({ path }) => idOf(path)),
      db,
    ),
  ),
  on('/estabelecimentos/{e}/agendamentos', ({ e }, changes, db) => {
    const made = changes.filter(({ before }) => !before);
    const movedAlong: string[] = [];
    const writes = changes.filter(isMarked).flatMap(({ path, before, after }): Write[] => {
      const [was, is] = [before, after].map((stored) => repeated(stored));
      if (!was) return is ? joinSeries(idOf(path), is, made) : [];
      const stays = is?.data === was.data && is.inicio === was.inicio;
      const ended = is && !is.replica.automatico;
      if (stays || ended || !was.replica.automatico) return [];
      const handedOn = handMarkOn(idOf(path), was, made, e, db);
      if (!is) return handedOn;
      if (!handedOn.length) movedAlong.push(...(is.agendas ?? []));
      const value = { replica: { ...is.replica, automatico: false } };
      return handedOn.length ? [...handedOn, { update: path, value }] : [];
    });
    return [...writes, ...goOn(e, movedAlong, db)];
  }),
];

const isMarked = ({ before, after }: Change): boolean =>
  [before, after].some((stored) => (stored?.['replica'] as Data | null)?.['automatico'] === true);

/** At once: until then others are offered the time. */
function goOn(e: string, agendas: string[], db: Documents): Write[] {
  if (!agendas.length) return [];
  const { today } = clockOf(db.get(`/estabelecimentos/${e}`));
  return continueSeries(e, today, db, agendas);
}

const opensDays = ({ before, after }: Change): boolean =>
  !!before &&
  !!after?.['ativa'] &&
  (!before['ativa'] || before['tamanhoAgenda'] !== after['tamanhoAgenda']);

/** @param made with the same press: who moves a series makes one that goes on at another time */
function handMarkOn(
  id: string,
  deleted: Repeated,
  made: Change[],
  e: string,
  db: Documents,
): Write[] {
  const path = `/estabelecimentos/${e}`;
  const { data, inicio, replica } = deleted;
  const { original = id, frequencia, ultimaData = data } = replica;
  const instead = made.flatMap(({ after }) => repeated(after)?.replica ?? []);
  if (instead.some((other) => other.original === original && other.automatico)) return [];
  const { today } = clockOf(db.get(path));
  const since = addDays(today, db.get(`${path}/feriados/${data}`) ? -A_YEAR : 1);
  const place = placeOf({ data: ultimaData, inicio });
  const [last] = db
    .entries(`${path}/agendamentos`, ['replica.original', '==', original], ['data', '>=', since])
    .flatMap(([one, stored]) => {
      const other = repeated(stored);
      return other && one !== id && placeOf(other) === place ? [{ ...other, id: one }] : [];
    })
    .sort((a, b) => b.data.localeCompare(a.data));
  if (!last || !frequencia) return [];
  const value = { replica: { original, frequencia, automatico: true, ultimaData } };
  return [{ update: `${path}/agendamentos/${last.id}`, value }];
}

/** Visits that are generated together name no series, and only the last one has the mark: the others join it. */
function joinSeries(id: string, last: Repeated, made: Change[]): Write[] {
  const { original, frequencia } = last.replica;
  if (original || !frequencia) return [];
  const replica = { original: id, frequencia, automatico: false };
  return made.flatMap(({ path, after }) => {
    const other = repeated(after);
    const joins =
      other &&
      !other.replica.frequencia &&
      other.usuario === last.usuario &&
      placeOf(other) === placeOf(last) &&
      mesmoAtendimento(other, last);
    return joins ? [{ update: path, value: { replica } }] : [];
  });
}
