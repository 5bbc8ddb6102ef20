/*
 * Checks a house for states that must not occur and reports each as a line of text; an empty list
 * means that nothing was found. Visits are turned into busy stretches in minutes, and from these,
 * the opening hours and the exceptions the free times are counted a second time, apart from the
 * stored days. `brokenPromises` joins this with two more comparisons: stored days against days
 * worked out anew, and offers against what a booking makes of them. The steps use `clash` and
 * `differences` too, to judge their own changes.
 */
import { isDeepStrictEqual } from 'node:util';
import { fatorHorarios } from '../../../src/app/core/establishment/agenda.rules';
import type { Agenda, OpcaoAgenda } from '../../../src/app/core/establishment/agenda.model';
import { horarioDosMinutos, minutosDoHorario } from '../../../src/app/core/format/durations';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import {
  buscaDias,
  diasDisponiveis,
} from '../../../src/app/scheduling/agende-agora/solicitacao.rules';
import type { DiaAgenda } from '../../../src/app/scheduling/horario.model';
import { horariosDoDia } from '../../../src/app/scheduling/slots.rules';
import { ErroNegocio } from '../../domain/call';
import { triggers } from '../../domain/free-times';
import type { Data } from '../../types';
import { AGENDAS, E, House } from './house';

export const isFreed = ({ situacao }: Pick<Agendamento, 'situacao'>): boolean =>
  situacao.startsWith('Cancelado');

// Who is busy when, counted as plainly as can be: in minutes since 1970 by the clock on the wall.

interface Busy {
  id: string;
  agenda: string;
  from: number;
  to: number;
  service?: string;
}

/**
 * The date is read as UTC whatever the zone of the shop or the machine, so a day is 1440 minutes
 * long and differences are plain subtractions: 1970-01-02 at 01:30 gives 1440 + 90 = 1530.
 */
const minute = (date: string, time: string) =>
  Date.parse(`${date}T00:00:00Z`) / 60_000 + minutosDoHorario(time);

function busyTimes(visit: Agendamento): Busy[] {
  const { id, data, inicio, duracao, servicos, agendas, etapas } = visit;
  if (!etapas?.length) {
    const from = minute(data, inicio);
    const service = servicos.length === 1 ? servicos[0] : undefined;
    return agendas.map((agenda) => ({
      id,
      agenda,
      from,
      to: from + minutosDoHorario(duracao),
      service,
    }));
  }
  // An end that is not later than its start belongs to the next day: 23:30 to 00:15 runs from
  // minute 1410 to 15 + 1440 = 1455 of that day, so 45 minutes. Comparing the texts relies on
  // hours of two digits.
  return etapas.map(({ agenda, inicio, termino, servico }) => ({
    id,
    agenda,
    from: minute(data, inicio),
    to: minute(data, termino) + (termino > inicio ? 0 : 24 * 60),
    service: servico,
  }));
}

/** With whom a visit shares an agenda that takes no more, if there is anybody. */
export function clash(
  house: House,
  visit: Agendamento,
  ignored = new Set<string>(),
): string | null {
  const others = house
    .visits()
    .filter((one) => one.id !== visit.id && !isFreed(one) && !ignored.has(one.id))
    .flatMap(busyTimes);
  for (const mine of busyTimes(visit)) {
    const { atendimentosParalelos = 1 } = house.db.get<Agenda>(`${E}/agenda/${mine.agenda}`)!;
    const places =
      mine.service && house.db.get(`${E}/servicos/${mine.service}`)?.['atendimentosSimultaneos'];
    // Goes in slices of five minutes, because people who come one after the other must not be
    // added up: with two places, a visit from 10:00 to 11:00 fits beside one that ends at 10:30
    // and another that begins then. Ends are exclusive.
    for (let at = mine.from; at < mine.to; at += 5) {
      const there = others.filter((o) => o.agenda === mine.agenda && o.from < at + 5 && at < o.to);
      const people = new Set(there.map(({ id }) => id)).size;
      // A class goes beyond the agenda's own limit only if everybody there has the same service
      // and the same start. With four places in an agenda for one, a fourth visit finds three
      // people, 3 < 4, and fits; a fifth does not.
      const sameClass = there.every((o) => o.service === mine.service && o.from === mine.from);
      if (people < (atendimentosParalelos ?? 1) || (sameClass && people < Number(places ?? 1)))
        continue;
      return `on ${mine.agenda} with ${there.map(({ id }) => id).join()}`;
    }
  }
  return null;
}

export function differences(
  label: string,
  a: Record<string, Data>,
  b: Record<string, Data>,
): string[] {
  const text = (day?: Data) => JSON.stringify(day?.['horarios'] ?? day?.['dia'] ?? null);
  return [...new Set([...Object.keys(a), ...Object.keys(b)])]
    .filter((key) => !isDeepStrictEqual(a[key], b[key]))
    .map((key) => `${label}: ${key}: ${text(a[key])} / ${text(b[key])}`);
}

/** The stored days are those that the same records give when everything is worked out anew. */
async function sameFromNothing(house: House): Promise<string[]> {
  // The days under `dias` are not copied, so that the new house does not get the very result under
  // test.
  const collections = [
    ...['servicos', 'feriados', 'horariosAtendimento', 'agendamentos', 'agenda'],
    ...AGENDAS.map((id) => `agenda/${id}/excecoes`),
  ];
  const copies = collections.flatMap((kind) =>
    house.db.entries(`${E}/${kind}`).map(([id, value]) => ({ set: `${E}/${kind}/${id}`, value })),
  );
  const anew = await House.open([{ set: E, value: house.db.get(E)! }, ...copies], triggers);
  return differences('stored / worked out anew', house.published(), anew.published());
}

/** Each agenda lists what a look at its hours and visits finds free. */
function listedIsFree(house: House): string[] {
  const busy = house
    .visits()
    .filter((one) => !isFreed(one))
    .flatMap(busyTimes);
  const { shop } = house;
  return AGENDAS.flatMap((id) => {
    const agenda = house.db.get<Agenda>(`${E}/agenda/${id}`)!;
    const step = minutosDoHorario(fatorHorarios(agenda, shop));
    const gap = minutosDoHorario(
      agenda.intervaloEntreAgendamentos ?? shop.agendamentos?.intervaloEntreAgendamentos ?? '00:00',
    );
    // The gap is kept before and after a visit. With steps of 30 minutes, a gap of 10 and a visit
    // from 10:00 to 10:30, the starts 09:30 and 10:30 are taken, while 09:00 and 11:00 are free.
    const isFree = (from: number) =>
      new Set(
        busy
          .filter((o) => o.agenda === id && o.from - gap < from + step && from < o.to + gap)
          .map((o) => o.id),
      ).size < (agenda.atendimentosParalelos ?? 1);
    return Array.from({ length: (agenda.tamanhoAgenda ?? 30) + 1 }, (_, n) => house.day(n)).flatMap(
      (date) => {
        const expected = agenda.ativa
          ? openTimes(house, id, date, step).filter((at) => isFree(minute(date, at)))
          : [];
        const listed = horariosDoDia(house.db.get<DiaAgenda>(`${E}/agenda/${id}/dias/${date}`))
          .filter(({ servico }) => !servico)
          .map(({ horario }) => horario);
        const same = [...new Set(expected)].sort().join() === [...new Set(listed)].sort().join();
        return same ? [] : [`listed as free: ${id} ${date}: ${listed.join()} / ${expected.join()}`];
      },
    );
  });
}

function openTimes(house: House, agenda: string, date: string, step: number): string[] {
  const weekday = new Date(`${date}T12:00:00Z`).getUTCDay();
  const exceptions = house.db.list<Data>(`${E}/agenda/${agenda}/excecoes`, ['data', '==', date]);
  const rules = house.db
    .list<{ agendas: string[]; dias: number[] }>(`${E}/horariosAtendimento`)
    .filter(({ agendas, dias }) => agendas.includes(agenda) && dias.includes(weekday));
  const span = (one: object) => {
    const { inicio, termino } = one as { inicio: string; termino: string };
    // An end of 00:00 gives 0 and stands for midnight at the end of the day, 1440.
    return [minutosDoHorario(inicio), minutosDoHorario(termino) || 24 * 60];
  };
  const closed = exceptions.filter(({ disponivel }) => !disponivel).map(span);
  const open = [
    ...(house.db.get(`${E}/feriados/${date}`) ? [] : rules),
    ...exceptions.filter(({ disponivel }) => disponivel),
  ];
  return open.map(span).flatMap(([from, to]) => {
    // Rounded up, so the last start may run over the end: 09:00 to 10:15 in steps of 30 gives 75 /
    // 30 = 2.5, thus 09:00, 09:30 and 10:00.
    const starts = Array.from(
      { length: Math.max(0, Math.ceil((to - from) / step)) },
      (_, i) => from + i * step,
    );
    return starts
      .filter((at) => !closed.some(([start, end]) => start < at + step && at < end))
      .map(horarioDosMinutos);
  });
}

/** What a customer is offered can be booked as it was offered, on a day that the calendar shows, and disturbs nobody. */
function offeredCanBeBooked(house: House, dice: number): string[] {
  const agendas = AGENDAS.filter((id) => house.db.get(`${E}/agenda/${id}`)!['ativa']);
  const offered = agendas.map((valor): OpcaoAgenda => ({ valor, label: valor }));
  const days = Object.fromEntries(
    AGENDAS.map((id) => [id, house.db.list<DiaAgenda>(`${E}/agenda/${id}/dias`)]),
  );
  return [0, 1, 2].flatMap((i) => {
    const services = house.choose(Math.imul(dice, i + 1) >>> 8);
    const calendar = diasDisponiveis(days, buscaDias(services, offered));
    return Array.from({ length: 9 }, (_, n) => house.day(n)).flatMap((date) => {
      const offers = house.offers(services, date);
      const label = `${services.map(({ valor }) => valor).join()} on ${date}`;
      if (offers.length && !calendar.includes(date)) return [`not in the calendar: ${label}`];
      return [offers[0], offers.at(-1)].flatMap((offer) => {
        if (!offer) return [];
        const at = `${label} at ${offer.valor}`;
        try {
          const visit = house.request(date, offer, services, 'nobody');
          const { termino, agendas, etapas } = offer.extras!;
          const asOffered = isDeepStrictEqual(
            [visit.termino, visit.agendas, visit.etapas],
            [termino, agendas, etapas],
          );
          const other = clash(house, { ...visit, id: '' });
          return [
            ...(asOffered ? [] : [`booked otherwise: ${at}`]),
            ...(other ? [`offered over another: ${at} ${other}`] : []),
          ];
        } catch (error) {
          // A refusal by the business rules is a broken promise, as the time was offered; anything
          // else is a crash and must go on to the caller.
          if (!(error instanceof ErroNegocio)) throw error;
          return [`offered and refused: ${at}: ${error.message}`];
        }
      });
    });
  });
}

/**
 * `walk` reports only the first message and takes the text before its first colon as the kind of
 * fault when it shortens a run, so a message needs a fixed label there and its details after it.
 */
export const brokenPromises = async (house: House, dice: number): Promise<string[]> => [
  ...(await sameFromNothing(house)),
  ...listedIsFree(house),
  ...offeredCanBeBooked(house, dice),
];
