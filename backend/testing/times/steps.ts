/*
 * Holds the things that can happen to a house, by name, for a walk to run one after the other. The
 * numbers handed to a step choose its visit, day, time or value, and a step that finds nothing to
 * act on changes nothing. Some steps compare the times around their own commits and return what is
 * wrong; the others return an empty list and leave the judgement to the checks that the walk runs
 * next. Visits placed by force are noted in `house.forced`, which `madeAlone` reads later.
 */
import { datasRepetidas, vezesAutomaticas } from '../../../src/app/agenda-tools/series.rules';
import { horarioDosMinutos } from '../../../src/app/core/format/durations';
import type { OpcaoHorario } from '../../../src/app/scheduling/horario.model';
import type { Data } from '../../types';
import { passTime } from './clock';
import { AGENDAS, E, type House, pick } from './house';
import { clash, differences, isFreed } from './promises';

/**
 * Does one thing as the app does it, with numbers that say which, and tells which promises it has broken.
 *
 * @param id of what is made
 */
export type Step = (house: House, id: string, ...dice: number[]) => Promise<string[]>;

/**
 * Bit i decides on element i: 5, binary 101, keeps the first and the third, and 0 keeps none.
 */
const some = <T>(list: readonly T[], dice: number): T[] => list.filter((_, i) => (dice >> i) & 1);
const time = (minutes: number) => horarioDosMinutos(minutes);

/**
 * Here the path brings its own slash, because the shop's record itself is reached without one;
 * `put` adds the slash. A document that does not exist is left alone, as an update needs one.
 */
const change = async (house: House, path: string, value: Data): Promise<string[]> => {
  if (house.db.get(`${E}${path}`)) await house.db.commit([{ update: `${E}${path}`, value }]);
  return [];
};
const put = async (house: House, path: string, value: Data | null): Promise<string[]> => {
  const document = `${E}/${path}`;
  await house.db.commit([value ? { set: document, value } : { delete: document }]);
  return [];
};

export const STEPS: Record<string, Step> = {
  async book(house, id, which, when, at) {
    const services = house.choose(which);
    const days = Array.from({ length: 9 }, (_, i) => house.day(i));
    const date = pick(
      days.filter((day) => house.offers(services, day).length),
      when,
    );
    if (!date) return [];
    const offer = pick(house.offers(services, date), at)!;
    const visit = house.request(date, offer, services, id);
    // Both states are kept, since the visit is cancelled and then confirmed again: the first must
    // give the days before it, the second those after it. Each comparison has to run before the
    // next commit changes the published days.
    const before = house.published();
    await put(house, `agendamentos/${id}`, { ...visit, id });
    const taken = house.published();
    await change(house, `/agendamentos/${id}`, { situacao: 'Cancelado' });
    const back = differences('cancelled it gives back', before, house.published());
    await change(house, `/agendamentos/${id}`, { situacao: 'Confirmado' });
    return [...back, ...differences('confirmed again it takes', taken, house.published())];
  },

  /** The staff may put a visit wherever they like. */
  async squeezeIn(house, id, which, when, at, length) {
    const duracao = pick(['00:20', '00:45', '01:30', '03:00'], length)!;
    house.forced.add(id);
    // 288 steps of five minutes make a day, so the start lies between 00:00 and 23:55, whoever is
    // there and whether it is open or not.
    return put(house, `agendamentos/${id}`, {
      id,
      usuario: 'p',
      data: house.day(when % 9),
      inicio: time(5 * (at % 288)),
      duracao,
      agendas: [pick(AGENDAS, which)],
      servicos: [pick(house.services(), which)?.valor ?? 'corte'],
      situacao: 'Confirmado',
    });
  },

  /** Who changes a visit is offered what would be free without it. */
  async move(house, _id, which, when, at, others) {
    const visit = pick(
      house.visits().filter((one) => one.data >= house.day(0) && !isFreed(one)),
      which,
    );
    const services = house.choose(others);
    if (!visit || !services.length) return [];
    // Two numbers in three keep the date; a multiple of 3 leads to day 0, 3 or 6, as 12 % 9 = 3.
    const date = when % 3 ? visit.data : house.day(when % 9);
    // Asked while the visit still stands, as the staff would; the list `free` comes from a house
    // where it is really cancelled, and the two are compared.
    const offers = house.times(services, date, visit);
    const document = `/agendamentos/${visit.id}`;
    await change(house, document, { situacao: 'Cancelado' });
    const free = house.times(services, date).map(({ valor }) => valor);
    await change(house, document, { situacao: visit.situacao });

    const label = `${visit.id} as ${services.map(({ valor }) => valor).join()} on ${date}`;
    const hidden = free.filter((start) => !offers.some(({ valor }) => valor === start));
    const moved = ({ extras }: OpcaoHorario) => ({
      ...visit,
      data: date,
      servicos: services.map(({ valor }) => valor),
      ...extras!,
    });
    // Its own time stays free for it where the agenda is closed.
    const over = offers.filter(
      (offer) => !free.includes(offer.valor) && clash(house, moved(offer)),
    );
    const offer = pick(offers, at);
    if (offer) await put(house, `agendamentos/${visit.id}`, moved(offer) as unknown as Data);
    return [
      ...hidden.map((start) => `hidden from the staff: ${label} at ${start}`),
      ...over.map(({ valor }) => `offered to the staff over another: ${label} at ${valor}`),
    ];
  },

  async changeSituation(house, _id, which, to) {
    const visit = pick(house.visits(), which);
    if (!visit) return [];
    const situacao = pick(['Cancelado', 'Cancelado com cobrança', 'Confirmado', 'Realizado'], to);
    // A visit brought back after its time went to another stands over that one, and `madeAlone`
    // must not blame a series for it.
    house.forced.add(visit.id);
    return change(house, `/agendamentos/${visit.id}`, { situacao });
  },

  async deleteVisit(house, _id, which) {
    const visit = pick(house.visits(), which);
    return visit ? put(house, `agendamentos/${visit.id}`, null) : [];
  },

  async makeException(house, id, which, when, from, length) {
    const start = 15 * (from % 92);
    // Every third number writes to the same id, so that an exception gets replaced as well as
    // added. An odd length opens the agenda and an even one closes it: 3 gives an hour that is
    // open.
    return put(house, `agenda/${pick(AGENDAS, which)}/excecoes/${when % 3 ? id : 'x'}`, {
      data: house.day(when % 5),
      inicio: time(start),
      termino: time(start + 15 * (1 + (length % 12))),
      disponivel: length % 2 > 0,
    });
  },

  async deleteException(house, _id, which) {
    const agenda = pick(AGENDAS, which);
    const id = pick(house.db.ids(`${E}/agenda/${agenda}/excecoes`), which >> 2);
    return id ? put(house, `agenda/${agenda}/excecoes/${id}`, null) : [];
  },

  async changeHours(house, _id, which, from, length, services) {
    const start = 15 * (from % 90);
    // Hours end at midnight at the latest: 89 gives a start of 1335, and length 11 adds 360, which
    // is cut from 1695 to 1440.
    const end = Math.min(24 * 60, start + 30 * (1 + (length % 12)));
    const limited = some(['corte', 'barba', 'pilates', 'massagem', 'tintura'], services);
    // One number serves three choices by its bits: those from the third on pick agendas, those
    // from the seventh on weekdays. Either list may come out empty.
    return put(house, `horariosAtendimento/${pick(['h', 'h1', 'h2'], which)}`, {
      agendas: some(AGENDAS, which >> 2),
      dias: some([0, 1, 2, 3, 4, 5, 6], which >> 6),
      inicio: time(start),
      termino: time(end),
      servicos: services % 3 ? null : limited,
      atendeServicos: services % 2 > 0,
    });
  },

  async changeService(house, _id, which, how) {
    const value = pick<Data>(
      [
        { duracao: '01:00' },
        { duracao: '00:15' },
        { atendimentosSimultaneos: 1 },
        { atendimentosSimultaneos: 4 },
        { agendas: ['a', 'c'] },
        { agendas: ['b'] },
        { idServicoPai: 'corte' },
        { idServicoPai: null },
      ],
      how,
    )!;
    return change(house, `/servicos/${pick(['barba', 'pilates', 'massagem'], which)}`, value);
  },

  async changeAgenda(house, _id, which, how) {
    const value = pick<Data>(
      [
        ...[2, 4, 8, 22].map((tamanhoAgenda) => ({ tamanhoAgenda })),
        ...[false, true, true].map((ativa) => ({ ativa })),
        ...[1, 2].map((atendimentosParalelos) => ({ atendimentosParalelos })),
        ...['00:15', '00:20', null].map((fatorHorariosAgenda) => ({ fatorHorariosAgenda })),
        ...['00:10', null].map((intervalo) => ({ intervaloEntreAgendamentos: intervalo })),
      ],
      how,
    )!;
    // Taken before the change, because a longer agenda can make the server book by itself;
    // afterwards the new visits would pass as known.
    const known = new Set(house.visits().map(({ id }) => id));
    await change(house, `/agenda/${pick(AGENDAS, which)}`, value);
    return madeAlone(house, known);
  },

  async changeShop(house, _id, how) {
    // An update replaces whole top-level fields, so the empty map takes the shop's gap away again.
    const value = pick<Data>(
      [
        { fusoHorario: 'America/Manaus' },
        { fusoHorario: 'America/Sao_Paulo' },
        { fatorHorariosAgenda: '00:15' },
        { agendamentos: { intervaloEntreAgendamentos: '00:15' } },
        { agendamentos: {} },
      ],
      how,
    )!;
    return change(house, '', value);
  },

  async changeHoliday(house, _id, when) {
    const data = house.day(when % 8);
    return put(house, `feriados/${data}`, when % 2 ? { data } : null);
  },

  /** As "Replicar" does it: at once for all days that are open, and the last visit carries the mark. */
  async repeat(house, id, which, how) {
    const visit = pick(
      house.visits().filter((one) => one.data >= house.day(0) && !one.replica && !isFreed(one)),
      which,
    );
    if (!visit) return [];
    const frequencia = how % 2 ? 'Semanal' : 'Quinzenal';
    const sizes = visit.agendas.map((agenda) =>
      Number(house.db.get(`${E}/agenda/${agenda}`)!['tamanhoAgenda']),
    );
    const open = Math.max(...sizes);
    const vezes = vezesAutomaticas(frequencia, open);
    const days = datasRepetidas({ data: visit.data, frequencia, vezes }, () => false);
    const dates = days.filter((data) => !clash(house, { ...visit, id: '', data }));
    const replica = { original: visit.id, frequencia, automatico: !dates.length };
    // All in one commit, so the triggers see the series complete. The mark is on exactly one
    // visit: the last copy, or the original when no day was left.
    await house.db.commit([
      { update: `${E}/agendamentos/${visit.id}`, value: { replica } },
      ...dates.map((data, i) => {
        const copy = { ...visit, id: `${id}r${i}`, data };
        const automatico = i === dates.length - 1;
        // Behind the open days nobody knows who comes.
        if (data > house.day(open)) house.forced.add(copy.id);
        const value = { ...copy, replica: { ...replica, automatico } } as unknown as Data;
        return { set: `${E}/agendamentos/${copy.id}`, value };
      }),
    ]);
    return [];
  },

  async wait(house, _id, how) {
    // Ids are noted before the clock moves and the house follows, or what was booked meanwhile
    // would not be judged.
    const known = new Set(house.visits().map(({ id }) => id));
    passTime(pick([7, 60, 360, 1440, 7 * 1440], how)!);
    await house.follow();
    return madeAlone(house, known);
  },
};

/** Whom the server has booked by itself, in the series of a regular. */
function madeAlone(house: House, known: Set<string>): string[] {
  return house
    .visits()
    .filter(({ id }) => !known.has(id))
    .flatMap((visit) => {
      const label = `${visit.data} ${visit.inicio}`;
      // Forced visits are passed over, since the server is not at fault for them.
      const other = clash(house, visit, house.forced);
      const closed = visit.agendas.some((id) => !house.db.get(`${E}/agenda/${id}`)!['ativa']);
      return [
        ...(other ? [`series over another: ${label} ${other}`] : []),
        ...(closed ? [`series where nobody works: ${label}`] : []),
      ];
    });
}
