import { mesmoAtendimento } from '../../src/app/agenda-tools/modal-replicar/alteracoes-replica.rules';
import { camposRepetidos, datasRepetidas } from '../../src/app/agenda-tools/series.rules';
import {
  type FrequenciaAgendamento,
  SituacoesAgendamento,
} from '../../src/app/core/enums/agendamento';
import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import { pagarComPacote, saldoPrevisto } from '../../src/app/finance/pacotes.rules';
import type { Agendamento, EtapaAgendamento } from '../../src/app/scheduling/agendamento.model';
import { idOf } from '../documents/path';
import type { Change, Data, Documents, Write } from '../types';
import { addDays, clockOf } from './clock';
import { entry } from './finance/records';
import { agendaDays } from './agenda-calendar';
import { groupBy } from './lists';
import { on } from './on';
import * as read from './reading';

const timed = read.whole({ inicio: read.time, termino: read.time }, {});
/** With all else that it says. */
const stage: read.Read<EtapaAgendamento> = (stored) =>
  timed(stored) && (stored as EtapaAgendamento);

const repeated = read.whole(
  {
    data: read.day,
    replica: read.record({
      original: read.id,
      frequencia: read.text,
      automatico: read.flag,
      ultimaData: read.day,
    }),
  },
  {
    inicio: read.time,
    usuario: read.id,
    agendas: read.listOf(read.id),
    servicos: read.listOf(read.id),
    etapas: read.listOf(stage),
  },
);
type Repeated = NonNullable<ReturnType<typeof repeated>>;

/** On which weekday and at what time: who comes twice a week has two places, and each goes on by itself. */
const placeOf = ({ data, inicio }: Pick<Repeated, 'data' | 'inicio'>): string =>
  `${new Date(data).getUTCDay()} ${inicio}`;

/** In days. Nobody misses a series that stands still for so long. */
const A_YEAR = 365;

/**
 * Whoever deletes the newest visit of a series that goes on by itself doesn't end it: the one before it carries the mark
 * on. It ends when none is left to come, unless a holiday took the last one.
 */
export const triggers = [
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

/**
 * A series that goes on by itself fills the days that its agendas open. The newest booking carries the mark; an app
 * that saves an older one may bring back a mark that was handed on.
 */
export function continueSeries(e: string, today: string, db: Documents): Write[] {
  const path = `/estabelecimentos/${e}`;
  const bookings = `${path}/agendamentos`;
  const newestFirst = db
    .entries(bookings, ['replica.automatico', '==', true], ['data', '>=', addDays(today, -A_YEAR)])
    .flatMap(([id, stored]) => {
      const found = repeated(stored);
      return found ? [{ ...found, id, stored, series: found.replica.original ?? id }] : [];
    })
    .sort((a, b) => b.data.localeCompare(a.data));

  // Read once: there may be a thousand series.
  const coming = groupBy(
    db.entries(bookings, ['data', '>=', today]).flatMap(([, stored]) => repeated(stored) ?? []),
    ({ replica, inicio }) => `${replica.original} ${inicio}`,
  );
  const continued = new Set<string>();
  const payment = packagePayments(path, db);
  return newestFirst.flatMap((last): Write[] => {
    const { id, inicio, etapas, series, stored } = last;
    const { frequencia, ultimaData = '' } = last.replica;
    const unmarked: Write = {
      update: `${bookings}/${id}`,
      value: { replica: { ...(stored['replica'] as Data), original: series, automatico: false } },
    };
    const place = `${series} ${placeOf(last)}`;
    if (continued.has(place)) return [unmarked];
    continued.add(place);

    const horizon = addDays(
      today,
      Math.max(0, ...(last.agendas ?? []).map((agenda) => agendaDays(e, agenda, db))),
    );
    const made = (coming.get(`${series} ${inicio}`) ?? []).map((other) => other.data);
    const dates = datasRepetidas(
      {
        data: ultimaData > last.data ? ultimaData : last.data,
        frequencia: frequencia as FrequenciaAgendamento,
        ate: horizon,
      },
      (date) => date < today || made.includes(date) || !!db.get(`${path}/feriados/${date}`),
    );
    if (!dates.length) return [];

    const now = new Date();
    const next = dates.map((date, i): Write => {
      const newId = db.newId();
      const value = {
        ...camposRepetidos({ ...stored, etapas: (inicio && etapas) || null }),
        ...payment(paid(stored)),
        id: newId,
        data: date,
        replica: { original: series, frequencia, automatico: i === dates.length - 1 },
        situacao: SituacoesAgendamento.Confirmado,
        dataSituacao: now,
        dataCadastro: now,
        situacaoPagamento: SituacoesPagamento.Pendente,
        dataSituacaoPagamento: now,
        usuarioCadastro: stored['usuarioCadastro'] ?? null,
      };
      return { set: `${bookings}/${newId}`, value };
    });
    return [unmarked, ...next];
  });
}

const paid = read.record({
  pacote: read.id,
  valor: read.number(),
  valores: read.mapOf(read.number()),
});
const price = read.record({ valor: read.number() });

/** Two series may use up the same package. */
const packagePayments = (path: string, db: Documents) =>
  pagarComPacote(
    (id) => {
      const { pacote } = entry(db.get(`${path}/lancamentos/${id}`));
      const open = db
        .list<Agendamento>(`${path}/agendamentos`, ['pacote', '==', id], ['cobrado', '==', false])
        .map((visit) => ({ ...visit, valor: paid(visit).valor }));
      return saldoPrevisto(pacote, open);
    },
    (service) => price(db.get(`${path}/servicos/${service}`)).valor,
  );
