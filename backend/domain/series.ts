import { mesmoAtendimento } from '../../src/app/agenda-tools/modal-replicar/alteracoes-replica.rules';
import { idOf } from '../documents/path';
import type { Change, Documents, Write } from '../types';
import { addDays, clockOf } from './clock';
import { A_YEAR, continueSeries, placeOf, repeated, type Repeated } from './continue-series';
import { on } from './on';

/**
 * Whoever deletes the newest visit of a series that goes on by itself doesn't end it: the one before it carries the mark
 * on. It ends when none is left to come, unless a holiday took the last one.
 */
export const triggers = [
  on('/estabelecimentos/{e}/agenda', ({ e }, changes, db) => {
    const opened = changes.filter(opensDays).map(({ path }) => idOf(path));
    if (!opened.length) return [];
    const { today } = clockOf(db.get(`/estabelecimentos/${e}`));
    return continueSeries(e, today, db, opened);
  }),
  on('/estabelecimentos/{e}/agendamentos', ({ e }, changes, db) => {
    const made = changes.filter(({ before }) => !before);
    return changes.flatMap(({ path, before, after }) => {
      const visit = repeated(after ?? before);
      if (!visit?.replica.automatico || (before && after)) return [];
      if (!after) return handMarkOn(idOf(path), visit, made, e, db);
      const { original, frequencia } = visit.replica;
      return original || !frequencia ? [] : joinSeries(idOf(path), visit, made);
    });
  }),
];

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
    .flatMap(([id, stored]) => {
      const other = repeated(stored);
      return other && placeOf(other) === place ? [{ ...other, id }] : [];
    })
    .sort((a, b) => b.data.localeCompare(a.data));
  if (!last || !frequencia) return [];
  const value = { replica: { original, frequencia, automatico: true, ultimaData } };
  return [{ update: `${path}/agendamentos/${last.id}`, value }];
}

/** Visits that are generated together name no series, and only the last one has the mark: the others join it. */
function joinSeries(original: string, last: Repeated, made: Change[]): Write[] {
  const replica = { original, frequencia: last.replica.frequencia, automatico: false };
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
