/*
 * A small establishment for trying out free times, with the app's search on one side and the
 * server's rules on the other. open fills a store and waits until the published days are worked
 * out; times and offers then search in those days, and request turns a chosen time into the
 * booking to be stored. The class keeps no copies of the records, so after a write settle must
 * have finished before the times are right.
 */
import { fatorHorarios } from '../../../src/app/core/establishment/agenda.rules';
import type { Estabelecimento } from '../../../src/app/core/establishment/estabelecimento.model';
import type { OpcaoServico } from '../../../src/app/core/establishment/servico.model';
import { filtrarOpcoesServicos } from '../../../src/app/core/establishment/servico.rules';
import { obterTodasOpcoes } from '../../../src/app/core/utils/opcoes';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import { horariosComAntecedencia } from '../../../src/app/scheduling/agende-agora/solicitacao.rules';
import { diaSemVisita } from '../../../src/app/scheduling/dia-agenda.rules';
import type {
  DiaAgenda,
  OcupacaoAgenda,
  OpcaoHorario,
  ServicoEscolhido,
} from '../../../src/app/scheduling/horario.model';
import {
  agendasConsideradas,
  buscarHorarios,
  horariosDoDia,
} from '../../../src/app/scheduling/slots.rules';
import { reserved } from '../../documents/path';
import { openStores } from '../../documents/stores';
import { readRequest } from '../../domain/booking-request';
import { addDays, clockOf } from '../../domain/clock';
import { checkedBooking } from '../../domain/new-booking';
import { followClock } from '../../domain/passing-time';
import { triggers } from '../../domain/triggers';
import type { Data, Documents, Trigger, Write } from '../../types';

export const E = '/estabelecimentos/e';
export const AGENDAS = ['a', 'b', 'c', 'sala'];
/** So many days ahead are open at first: few, so that they fill up soon. */
const OPEN = 3;

/**
 * Takes any whole number from 0 up: 7 on a list of three gives the second entry. An empty list
 * gives undefined, as the 1 avoids a remainder by zero.
 */
export const pick = <T>(list: readonly T[], dice: number): T | undefined =>
  list[dice % (list.length || 1)];

/**
 * The given value comes last, so it can replace the name, which is otherwise the id.
 */
const record = (collection: string, id: string, value: Data): Write => ({
  set: `${E}/${collection}/${id}`,
  value: { id, nome: id, ...value },
});
/**
 * Defaults for a service on offer; corte, for one, replaces the duration with its own.
 */
const service = (id: string, value: Data) =>
  record('servicos', id, { ativo: true, publico: true, valor: 50, duracao: '00:30', ...value });

/**
 * Open on all days of the week. Only h holds for every agenda; the two others are for a and b and
 * meet at midnight, so that times on both sides of a change of day come up.
 */
const hours = (id: string, inicio: string, termino: string) =>
  record('horariosAtendimento', id, {
    agendas: id === 'h' ? AGENDAS : ['a', 'b'],
    dias: [0, 1, 2, 3, 4, 5, 6],
    inicio,
    termino,
  });

/** A house with everything that free times depend on: a class, a room, work in steps, and gaps in between. */
const HOUSE: Write[] = [
  {
    set: E,
    value: {
      id: 'e',
      nome: 'E',
      fusoHorario: 'America/Sao_Paulo',
      funcionalidades: ['Agendamentos - Agenda'],
      admin: { ativo: true },
      fatorHorariosAgenda: '00:30',
    },
  },
  ...AGENDAS.map((id) => record('agenda', id, { ativa: true, tamanhoAgenda: OPEN })),
  hours('h', '09:00', '12:00'),
  hours('noite', '23:00', '00:00'),
  hours('madrugada', '00:00', '01:00'),
  record('etapasServicos', 'aplicar', {
    duracao: '00:30',
    ocupaQuantasAgendas: 1,
    agendas: ['a', 'b'],
  }),
  record('etapasServicos', 'agir', { duracao: '00:30', ocupaQuantasAgendas: 0, agendas: [] }),
  record('etapasServicos', 'lavar', {
    duracao: '00:15',
    ocupaQuantasAgendas: 1,
    agendas: ['b', 'c'],
  }),
  service('corte', { agendas: ['a', 'b'], duracao: '00:45', duracaoCliente: '00:30' }),
  service('barba', { agendas: ['b'] }),
  service('pilates', { agendas: ['c'], duracao: '01:00', atendimentosSimultaneos: 3 }),
  service('massagem', { agendas: ['a', 'c'], duracao: '01:00', agendaAmbiente: 'sala' }),
  service('tintura', {
    agendas: ['a', 'b', 'c'],
    duracao: '00:45',
    etapas: ['aplicar', 'agir', 'lavar'],
  }),
];

/**
 * Built only through open, since a house is of no use before its days have followed.
 */
export class House {
  /** Visits that were put somewhere without a look at who is there. */
  readonly forced = new Set<string>();

  private constructor(
    readonly db: Documents,
    /** Does what happens by itself. */
    readonly follow: () => Promise<void>,
  ) {}

  /**
   * Other records or triggers can be given. The records are committed before the clock is
   * followed, and the house is handed out only once settled.
   */
  static async open(writes = HOUSE, derived: Trigger[] = triggers): Promise<House> {
    const db = (await openStores(null, derived)).get('walk').documents;
    await db.commit(writes);
    const house = new House(db, followClock(db));
    await house.settle();
    return house;
  }

  /** Lets all days follow: they do so in slices. */
  async settle(): Promise<void> {
    // Looks again every two milliseconds until no day is left waiting. The timeout lets the slices
    // run in between; a day that is never worked off would keep this waiting forever.
    while (this.db.ids(reserved('diasLivres')).length) {
      await new Promise((done) => setTimeout(done, 2));
    }
  }

  /**
   * Read on each use, so a change to the establishment counts at once.
   */
  get shop(): Estabelecimento {
    return this.db.get<Estabelecimento>(E)!;
  }

  day(ahead: number): string {
    return addDays(clockOf(this.shop).today, ahead);
  }

  /** In the same order each time: those that the server has made have ids by chance. */
  visits(): Agendamento[] {
    // An id of up to eight characters takes part in the order. A longer one becomes false, so that
    // chance doesn't decide between visits that differ elsewhere.
    const key = ({ id, data, inicio, usuario, servicos }: Agendamento) =>
      [data, inicio, usuario, servicos, id.length < 9 && id].join();
    return this.db
      .list<Agendamento>(`${E}/agendamentos`)
      .sort((a, b) => (key(a) < key(b) ? -1 : 1));
  }

  /** What the server publishes of all agendas, by path. */
  published(): Record<string, Data> {
    // Two kinds for each agenda, which makes keys such as a/dias/ or a/ocupacao/ with the day
    // behind.
    const kinds = AGENDAS.flatMap((id) => [`${id}/dias`, `${id}/ocupacao`]);
    return Object.fromEntries(
      kinds.flatMap((kind) =>
        this.db.entries(`${E}/agenda/${kind}`).map(([day, value]) => [`${kind}/${day}`, value]),
      ),
    );
  }

  services(): ServicoEscolhido[] {
    // The options are stored as one JSON text and must be there already. Only those without
    // children are kept, as one with children is a group and can't be booked itself.
    const { opcoes } = this.db.get<{ opcoes: string }>(`${E}/opcoes/servicos`)!;
    const offered = filtrarOpcoesServicos(JSON.parse(opcoes) as OpcaoServico[], { todos: false });
    return obterTodasOpcoes(offered).filter(({ filhos }) => !filhos?.length);
  }

  /** @param moved the times that would be free without this visit */
  times(services: ServicoEscolhido[], date: string, moved?: Agendamento): OpcaoHorario[] {
    // One entry for each agenda that these services may need, made from what is published for that
    // day.
    const days = agendasConsideradas(services).map((agenda) => {
      const path = `${E}/agenda/${agenda}`;
      const horarios = horariosDoDia(this.db.get<DiaAgenda>(`${path}/dias/${date}`));
      const busy = this.db.get<OcupacaoAgenda>(`${path}/ocupacao/${date}`);
      const fator = fatorHorarios(this.db.get(path), this.shop);
      // When a visit is moved, its own time has to count as free again, and that takes the busy
      // times too. Otherwise the published free times are enough.
      const day = moved
        ? diaSemVisita({ data: date, agenda }, moved, horarios, busy)
        : { horarios };
      return [agenda, { fator, ...day }];
    });
    return buscarHorarios(services, Object.fromEntries(days));
  }

  /** Without those that are over. */
  offers(services: ServicoEscolhido[], date: string): OpcaoHorario[] {
    const { fusoHorario } = this.shop;
    // The time is asked for at each call, so a clock that a test has moved counts here as well.
    return horariosComAntecedencia(this.times(services, date), date, new Date(), 0, fusoHorario!);
  }

  /** One to three of the services on offer, some of them with a chosen agenda. */
  choose(dice: number): ServicoEscolhido[] {
    // The filter in services makes a new list each time, so the splice below takes nothing from
    // anybody else.
    const left = this.services();
    const count = dice % 4 ? 1 : 2 + (dice % 2);
    return Array.from({ length: Math.min(count, left.length) }, (_, i) => {
      // Each round reads other bits of the same number, and what it takes can't come up again.
      // With 44 and five services, round 0 takes index 11 % 5 = 1, and round 1 takes index 1 % 4 =
      // 1 of the four left.
      const [one] = left.splice((dice >> (3 * i + 2)) % left.length, 1);
      // One bit per round decides whether an agenda is chosen: with 44 it is set in round 0, which
      // takes the first agenda, and not in round 1. Then agenda is undefined and the spread below
      // adds no key.
      const agenda = (dice >> i) & 8 ? pick(one.extras?.agendas ?? [], dice >> 9) : undefined;
      return { ...one, extras: { ...one.extras, ...(agenda && { agenda }) } };
    });
  }

  /** What is stored when a customer sends this; throws what he would read. */
  request(
    data: string,
    horario: OpcaoHorario,
    servicos: ServicoEscolhido[],
    who: string,
  ): Omit<Agendamento, 'id'> {
    // Goes through the reading of a request first, so the choice meets the same checks as one sent
    // from outside. The id is added to the shop for the check of the booking.
    const sent = readRequest({ data, horario, servicos, valorPago: null, extras: {} });
    return checkedBooking(sent, who, { ...this.shop, id: 'e' }, this.db);
  }
}
