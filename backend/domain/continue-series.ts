import { camposRepetidos, datasRepetidas } from '../../src/app/agenda-tools/series.rules';
import {
  type FrequenciaAgendamento,
  SituacoesAgendamento,
} from '../../src/app/core/enums/agendamento';
import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import { pagarComPacote, saldoPrevisto } from '../../src/app/finance/pacotes.rules';
import type { Agendamento, EtapaAgendamento } from '../../src/app/scheduling/agendamento.model';
import { MINUTOS_DIA, tempoDaVisita } from '../../src/app/scheduling/dia-agenda.rules';
import type { Data, Documents, Write } from '../types';
import { agendaSettings } from './agenda-calendar';
import { exceptionsOf } from './agenda-days';
import { addDays } from './clock';
import { entry } from './finance/records';
import { groupBy } from './lists';
import * as read from './reading';

const timed = read.whole({ inicio: read.time, termino: read.time }, {});
/** With all else that it says. */
const stage: read.Read<EtapaAgendamento> = (stored) =>
  timed(stored) && (stored as EtapaAgendamento);

export const repeated = read.whole(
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
    termino: read.time,
    duracao: read.time,
    usuario: read.id,
    agendas: read.listOf(read.id),
    servicos: read.listOf(read.id),
    etapas: read.listOf(stage),
  },
);
export type Repeated = NonNullable<ReturnType<typeof repeated>>;

/** On which weekday and at what time: who comes twice a week has two places, and each goes on by itself. */
export const placeOf = ({ data, inicio }: Pick<Repeated, 'data' | 'inicio'>): string =>
  `${new Date(data).getUTCDay()} ${inicio}`;

/** In days. Nobody misses a series that stands still for so long. */
export const A_YEAR = 365;

/**
 * A series that goes on by itself fills the days that its agendas open, in the same commit: nobody else is offered its
 * time. It leaves out holidays and hours that an exception closes, for good, and rests while one of its agendas is
 * deactivated. The newest booking carries the mark; an app that saves an older one may bring back a mark that was handed on.
 *
 * @param opened only series that use one of these agendas
 */
export function continueSeries(
  e: string,
  today: string,
  db: Documents,
  opened?: string[],
): Write[] {
  const path = `/estabelecimentos/${e}`;
  const bookings = `${path}/agendamentos`;
  const newestFirst = db
    .entries(bookings, ['replica.automatico', '==', true], ['data', '>=', addDays(today, -A_YEAR)])
    .flatMap(([id, stored]) => {
      const found = repeated(stored);
      const concerned = !opened || found?.agendas?.some((agenda) => opened.includes(agenda));
      return found && concerned
        ? [{ ...found, id, stored, series: found.replica.original ?? id }]
        : [];
    })
    .sort((a, b) => b.data.localeCompare(a.data));

  // Read once: there may be a thousand series.
  const coming = groupBy(
    db.entries(bookings, ['data', '>=', today]).flatMap(([, stored]) => repeated(stored) ?? []),
    ({ replica, inicio }) => `${replica.original} ${inicio}`,
  );
  const isClosed = closedHours(e, today, db);
  const continued = new Set<string>();
  const payment = packagePayments(path, db);
  return newestFirst.flatMap((last): Write[] => {
    const { id, inicio, etapas, series, stored } = last;
    const { frequencia, ultimaData = '' } = last.replica;
    const mark = (value: Data): Write => ({
      update: `${bookings}/${id}`,
      value: { replica: { ...(stored['replica'] as Data), original: series, ...value } },
    });
    const place = `${series} ${placeOf(last)}`;
    if (continued.has(place)) return [mark({ automatico: false })];
    continued.add(place);

    const agendas = (last.agendas ?? []).map((agenda) =>
      agendaSettings(db.get(`${path}/agenda/${agenda}`)),
    );
    if (!agendas.every(({ ativa }) => ativa)) return [];
    const open = Math.max(0, ...agendas.map(({ tamanhoAgenda = 30 }) => tamanhoAgenda));
    const opening = datasRepetidas(
      {
        // Who was moved to another weekday goes on from there.
        data:
          placeOf({ data: ultimaData, inicio }) === placeOf(last) && ultimaData > last.data
            ? ultimaData
            : last.data,
        frequencia: frequencia as FrequenciaAgendamento,
        ate: addDays(today, open),
      },
      (date) => date < today,
    );
    if (!opening.length) return [];
    const made = (coming.get(`${series} ${inicio}`) ?? []).map((other) => other.data);
    const dates = opening.filter(
      (date) =>
        !made.includes(date) && !db.get(`${path}/feriados/${date}`) && !isClosed(last, date),
    );
    // Somebody else may have taken what is opened again.
    if (!dates.length) return [mark({ ultimaData: opening.at(-1) })];

    const now = new Date();
    const next = dates.map((date, i): Write => {
      const newId = db.newId();
      const newest = i === dates.length - 1;
      const leftOut = newest && opening.at(-1) !== date && { ultimaData: opening.at(-1) };
      const value = {
        ...camposRepetidos({ ...stored, etapas: (inicio && etapas) || null }),
        ...payment(paid(stored)),
        id: newId,
        data: date,
        replica: { original: series, frequencia, automatico: newest, ...leftOut },
        situacao: SituacoesAgendamento.Confirmado,
        dataSituacao: now,
        dataCadastro: now,
        situacaoPagamento: SituacoesPagamento.Pendente,
        dataSituacaoPagamento: now,
        usuarioCadastro: stored['usuarioCadastro'] ?? null,
      };
      return { set: `${bookings}/${newId}`, value };
    });
    return [mark({ automatico: false }), ...next];
  });
}

/** Whether an exception closes the time of such a visit, on any of its agendas. */
function closedHours(e: string, today: string, db: Documents) {
  const known = new Map<string, ReturnType<typeof exceptionsOf>>();
  const closed = (agenda: string) => {
    const exceptions =
      known.get(agenda) ??
      exceptionsOf(e, agenda, [today, '9999'], db).filter(({ disponivel }) => !disponivel);
    known.set(agenda, exceptions);
    return exceptions;
  };
  return (visit: Repeated, date: string): boolean => {
    const next = addDays(date, 1);
    return (visit.agendas ?? []).some((agenda) =>
      tempoDaVisita(visit, agenda).some(({ inicio, termino }) =>
        closed(agenda).some(
          (one) =>
            (one.data === date && one.inicio < termino && inicio < one.termino) ||
            (one.data === next && one.inicio + MINUTOS_DIA < termino),
        ),
      ),
    );
  };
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
