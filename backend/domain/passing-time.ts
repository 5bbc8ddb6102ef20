import { camposRepetidos, datasRepetidas } from '../../src/app/agenda-tools/series.rules';
import {
  type FrequenciaAgendamento,
  SituacoesAgendamento,
} from '../../src/app/core/enums/agendamento';
import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import { pagarComPacote, saldoPrevisto } from '../../src/app/finance/pacotes.rules';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import type { Data, Documents, Write } from '../types';
import { renewMoments } from './bookings';
import { sendDue } from './client-notifications/due';
import { publishLatest } from './client-options';
import { addDays, clockOf } from './clock';
import { entry } from './finance/records';
import { settleDue } from './finance/settlement';
import { agendaDays, moveDays } from './free-times';
import { followPayments } from './platform/invoice-payments';
import * as read from './reading';
import { groupBy } from './lists';
import { publishMenu } from './restaurant/menu-tree';
import { publishDates } from './restaurant/order-dates';

/** What happens without anybody's doing. To be called every minute, and when the server starts. */
export function followClock(db: Documents): (now?: Date) => Promise<void> {
  const days = new Map<string, string>();
  const settled = new Map<string, Date>();
  return async (now = new Date()) => {
    for (const establishment of read.all(db, '/estabelecimentos', settings)) {
      const { id } = establishment;
      // A fault in one's records keeps nobody else's day from coming.
      try {
        const { today } = clockOf(establishment, now);
        if (days.get(id) !== today) await renewMoments(id, db);
        const writes = [
          ...payPastBookings(establishment, now, db),
          ...settleDue(id, settled.get(id) ?? null, now, db),
          ...publishLatest(id, db),
          ...stockLeft(id, db),
        ];
        if (days.get(id) !== today) {
          days.set(id, today);
          writes.push(
            ...moveDays(id, db, now),
            ...continueSeries(id, today, db),
            ...orderDates(id, db, now),
          );
        }
        if (writes.length) await db.commit(writes);
        settled.set(id, now);
        await sendDue(establishment, now, db);
      } catch (error) {
        console.error(`Following the clock failed for the establishment ${id}:`, error);
      }
    }
    // Not waited for: a slow card holds nothing up.
    void followPayments(db).catch(console.error);
  };
}

const settings = read.record({
  fusoHorario: read.text,
  agendamentos: read.record({ registrarPagamentoAutomaticamente: read.flag }),
});
type Establishment = ReturnType<typeof settings> & { id: string };

/** Of items that are still there; those that sell out are published at once. */
const stockLeft = (e: string, db: Documents): Write[] =>
  db.count(`/estabelecimentos/${e}/restaurante/cardapio/estoque`) ? publishMenu(e, db) : [];

const orderDates = (e: string, db: Documents, now: Date): Write[] =>
  db.count(`/estabelecimentos/${e}/restaurante/horarios/atendimento`)
    ? publishDates(e, db, now)
    : [];

const visit = read.record({
  data: read.day,
  inicio: read.time,
  termino: read.time,
  situacaoPagamento: read.text,
});

/** For so long the server may have stood still. */
const LATELY = 2 * 24 * 60 * 60 * 1000;

/**
 * Where the establishment wants it so, a booking counts as done and paid once it is over. Not those of long ago: who
 * switches it on has not been paid for all that is still open.
 */
function payPastBookings(establishment: Establishment, now: Date, db: Documents): Write[] {
  if (!establishment.agendamentos?.registrarPagamentoAutomaticamente) return [];
  const { moment } = clockOf(establishment, now);
  const path = `/estabelecimentos/${establishment.id}/agendamentos`;
  const pending = SituacoesPagamento.Pendente;
  return read
    .all(
      db,
      path,
      visit,
      ['situacao', '==', SituacoesAgendamento.Confirmado],
      ['dataHoraInicio', '<', now],
      ['dataHoraInicio', '>', new Date(now.getTime() - LATELY)],
    )
    .flatMap(({ id, data, inicio, termino, situacaoPagamento = pending }) => {
      if (!data || !inicio || !termino) return [];
      const end = moment(termino > inicio ? data : addDays(data, 1), termino);
      if (!end || end > now) return [];
      const value = {
        situacao: SituacoesAgendamento.Realizado,
        dataSituacao: now,
        ...(situacaoPagamento === pending && {
          situacaoPagamento: SituacoesPagamento.Pago,
          dataSituacaoPagamento: end,
        }),
      };
      return [{ update: `${path}/${id}`, value }];
    });
}

const repeated = read.whole(
  { data: read.day, replica: read.record({ original: read.id, frequencia: read.text }) },
  { inicio: read.time, agendas: read.listOf(read.id) },
);

/**
 * A series that goes on by itself fills the days that its agendas open. The newest booking carries the mark; an app
 * that saves an older one may bring back a mark that was handed on.
 */
function continueSeries(e: string, today: string, db: Documents): Write[] {
  const path = `/estabelecimentos/${e}`;
  const bookings = `${path}/agendamentos`;
  // Nobody misses one that stands still for so long.
  const lastYear = addDays(today, -365);
  const newestFirst = db
    .entries(bookings, ['replica.automatico', '==', true], ['data', '>=', lastYear])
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
    const { id, data, inicio, series, stored } = last;
    const unmarked: Write = {
      update: `${bookings}/${id}`,
      value: { replica: { ...(stored['replica'] as Data), automatico: false } },
    };
    if (continued.has(series)) return [unmarked];
    continued.add(series);

    const frequencia = last.replica.frequencia as FrequenciaAgendamento;
    const horizon = addDays(
      today,
      Math.max(0, ...(last.agendas ?? []).map((agenda) => agendaDays(e, agenda, db))),
    );
    const made = (coming.get(`${series} ${inicio}`) ?? []).map((other) => other.data);
    const dates = datasRepetidas(
      { data, frequencia, ate: horizon },
      (date) => date < today || made.includes(date) || !!db.get(`${path}/feriados/${date}`),
    );
    if (!dates.length) return [];

    const now = new Date();
    const next = dates.map((date, i): Write => {
      const newId = db.newId();
      const value = {
        ...camposRepetidos(stored),
        ...payment(paid(stored)),
        id: newId,
        data: date,
        replica: { ...last.replica, original: series, automatico: i === dates.length - 1 },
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
