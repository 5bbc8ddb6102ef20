import {
  CamposReplicacaoAgendamento,
  SituacoesAgendamento,
} from '../../src/app/core/enums/agendamento';
import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import type { Agenda } from '../../src/app/core/establishment/agenda.model';
import type { Estabelecimento } from '../../src/app/core/establishment/estabelecimento.model';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import { obterProximaData } from '../../src/app/scheduling/utils-horarios.rules';
import type { Documents, Write } from '../types';
import { publishLatest } from './client-options';
import { addDays, clockOf } from './clock';
import { moveDays } from './free-times';

/** What happens without anybody's doing. To be called every minute, and when the server starts. */
export function followClock(db: Documents): (now?: Date) => Promise<void> {
  const days = new Map<string, string>();
  return async (now = new Date()) => {
    for (const establishment of db.list<Estabelecimento>('/estabelecimentos')) {
      const { id } = establishment;
      // A fault in one's records keeps nobody else's day from coming.
      try {
        const { today } = clockOf(establishment, now);
        const writes = [...payPastBookings(establishment, now, db), ...publishLatest(id, db)];
        if (days.get(id) !== today) {
          days.set(id, today);
          writes.push(...moveDays(id, db, now), ...continueSeries(id, today, db));
        }
        if (writes.length) await db.commit(writes);
      } catch (error) {
        console.error(`Following the clock failed for the establishment ${id}:`, error);
      }
    }
  };
}

/** Where the establishment wants it so, a booking counts as done and paid once it is over. */
function payPastBookings(establishment: Estabelecimento, now: Date, db: Documents): Write[] {
  if (!establishment.agendamentos?.registrarPagamentoAutomaticamente) return [];
  const { moment } = clockOf(establishment, now);
  const path = `/estabelecimentos/${establishment.id}/agendamentos`;
  return db
    .list<Agendamento>(
      path,
      ['situacao', '==', SituacoesAgendamento.Confirmado],
      ['dataHoraInicio', '<', now],
    )
    .flatMap(({ id, data, inicio, termino, situacaoPagamento }) => {
      const end = moment(termino > inicio ? data : addDays(data, 1), termino);
      if (!end || end > now) return [];
      const value = {
        ...{ situacao: SituacoesAgendamento.Realizado, dataSituacao: now },
        ...((situacaoPagamento ?? SituacoesPagamento.Pendente) === SituacoesPagamento.Pendente && {
          situacaoPagamento: SituacoesPagamento.Pago,
          dataSituacaoPagamento: end,
        }),
      };
      return [{ update: `${path}/${id}`, value }];
    });
}

/** A series that goes on by itself fills the days that its agendas open; the newest booking carries the mark. */
function continueSeries(e: string, today: string, db: Documents): Write[] {
  const path = `/estabelecimentos/${e}`;
  return db
    .list<Agendamento>(`${path}/agendamentos`, ['replica.automatico', '==', true])
    .flatMap((last) => {
      const replica = { ...last.replica!, original: last.replica!.original ?? last.id };
      const ahead = (last.agendas ?? []).map(
        (id) => db.get<Agenda>(`${path}/agenda/${id}`)?.tamanhoAgenda ?? 30,
      );
      const horizon = addDays(today, Math.max(...ahead, 0));
      const dates: string[] = [];
      for (let n = 1; ; n++) {
        const date = obterProximaData(last.data, replica.frequencia, n);
        if (!date || date > horizon) break;
        if (date >= today && !db.get(`${path}/feriados/${date}`)) dates.push(date);
      }
      if (!dates.length) return [];

      const now = new Date();
      const copied = Object.fromEntries(
        CamposReplicacaoAgendamento.map((field) => [field, last[field] ?? null]),
      );
      const writes = dates.map((data, i): Write => {
        const id = db.newId();
        const value = {
          ...copied,
          ...{ id, data, replica: { ...replica, automatico: i === dates.length - 1 } },
          ...{ situacao: SituacoesAgendamento.Confirmado, dataSituacao: now, dataCadastro: now },
          ...{ situacaoPagamento: SituacoesPagamento.Pendente, dataSituacaoPagamento: now },
          usuarioCadastro: last.usuarioCadastro ?? null,
        };
        return { set: `${path}/agendamentos/${id}`, value };
      });
      const mark = { replica: { ...last.replica, automatico: false } };
      return [{ update: `${path}/agendamentos/${last.id}`, value: mark }, ...writes];
    });
}
