import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import type { Documents, Write } from '../types';
import { renewBookings } from './bookings';
import { sendDue } from './client-notifications/due';
import { publishLatest } from './client-options';
import { addDays, clockOf } from './clock';
import { continueSeries } from './continue-series';
import { settleDue } from './finance/settlement';
import { moveDays } from './free-times';
import { followPayments } from './platform/invoice-payments';
import * as read from './reading';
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
        if (days.get(id) !== today) await renewBookings(id, db);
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
