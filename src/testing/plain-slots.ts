/*
 * Finds the start times at which all chosen services fit next to each other in the agendas' free
 * slots. chainsOf turns each service into its possible chains, one per workable start; combine
 * joins chains that touch; plainSlots then drops overlaps, keeps the best candidate per start and
 * has option shape it. Times and durations are compared as text, which holds only while they are
 * zero-padded like "09:30". Each service must carry its extras.
 */
import { calcularDuracao, quebrarHorarios, somarDuracao } from '../app/core/format/durations';
import type { OpcaoHorario, PeriodoLivre, ServicoEscolhido } from '../app/scheduling/horario.model';
import type { AgendaDoDia } from '../app/scheduling/slots.rules';

interface Entry {
  id: string;
  nome: string;
  inicio: string;
  termino: string;
  /**
   * The length to show, which can differ from termino minus inicio when the service has a
   * duracaoCliente.
   */
  duracao: string;
  agenda: string;
  nomeServico: string;
  servico: string;
  editavel: boolean;
}
/**
 * One unit of work, with an entry per occupied agenda. All share start and end, so the first entry
 * speaks for the group.
 */
type Group = Entry[];
type Chain = Group[];

/**
 * The free-slot search in its plainest form: every order of the services, every pair of starts, sorted at the end. Tests
 * compare the engine's answers with these, the benchmark its time. Keep it simple, not fast.
 */
export function plainSlots(
  services: ServicoEscolhido[],
  agendas: Record<string, AgendaDoDia>,
  periods: PeriodoLivre[] = [],
): OpcaoHorario[] {
  const extras = services.map((service) => service.extras!);
  const ids = new Set([
    ...extras.map(({ agenda }) => agenda),
    ...extras.map(({ agendaAmbiente }) => agendaAmbiente),
    ...extras.flatMap(({ agendas, etapas }) =>
      etapas ? etapas.flatMap((stage) => stage.extras!.agendas) : agendas,
    ),
  ]);
  // Missing ids and agendas without a day drop out here, so they never offer a time.
  const days = [...ids].flatMap((id) => (id && agendas[id] ? [{ id, ...agendas[id] }] : []));
  const chains = services.map((service) => chainsOf(service, services.length, days, periods));
  const total = services.reduce((sum, { extras }) => somarDuracao(sum, extras!.duracao!), '00:00');
  const chosen = services.map(({ valor }) => valor).join();
  const all = services.map((_, i) => i);

  const candidates = all
    .flatMap((first) => combine(chains[first], without(all, first), chains))
    .map((groups) => [...groups].sort((a, b) => text(a[0].inicio, b[0].inicio)))
    .filter((groups) => groups.every((g, i) => !i || g[0].inicio >= groups[i - 1][0].termino))
    .map((groups) => {
      const entries = groups.flat();
      const order = [...new Set(entries.map(({ servico }) => servico))].join();
      // The text sort puts the chosen order first, then the earlier start, then the earlier end.
      // The first candidate seen for a start therefore wins below.
      const key = [
        order === chosen ? '1' : '2',
        entries[0].inicio,
        entries.at(-1)!.termino,
        ...entries.map(({ inicio }) => inicio),
      ].join('-');
      return { entries, key };
    })
    .sort((a, b) => text(a.key, b.key));

  const byStart = new Map<string, Entry[]>();
  for (const { entries } of candidates) {
    if (!byStart.has(entries[0].inicio)) byStart.set(entries[0].inicio, entries);
  }
  // Sorted again because a "1-10:00" key comes before "2-09:00", so the map is not in time order.
  return [...byStart.values()]
    .map((entries) => option(entries, total))
    .sort((a, b) => text(a.valor, b.valor));
}

const text = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);
const without = (list: number[], one: number) => list.filter((other) => other !== one);

function combine(first: Chain[], others: number[], chains: Chain[][]): Chain[] {
  if (!others.length) return first;
  return others.flatMap((next) => {
    const rest = combine(chains[next], without(others, next), chains);
    return first.flatMap((chain) =>
      rest.filter((other) => touch(chain, other)).map((other) => [...chain, ...other]),
    );
  });
}

/**
 * An overlap still passes here and is filtered later. A service may also fill another's pause:
 * work at 09:00–09:30 and 10:00–10:30 touches a cut at 09:30–10:00.
 */
const touch = (a: Chain, b: Chain) =>
  a.some(([x]) => b.some(([y]) => x.inicio === y.termino || x.termino === y.inicio));

function chainsOf(
  service: ServicoEscolhido,
  count: number,
  days: (AgendaDoDia & { id: string })[],
  periods: PeriodoLivre[],
): Chain[] {
  const { agenda, agendaAmbiente, etapas } = service.extras!;
  const own = service.extras!.agendas ?? [];
  const wanted = [...new Set([agendaAmbiente, agenda])].filter((id) => id) as string[];
  const able = [...new Set([...own, ...wanted])];
  // A room without a chosen agenda needs one more agenda beside it: room r with own a and b gives
  // ocupa 2, r plus the first free of a and b.
  const helper = agendaAmbiente && !agenda && able.length > 1 ? 1 : 0;
  // A stage insists on the chosen agenda only if its own list has it; otherwise whichever listed
  // agendas are free will do.
  const units = etapas
    ? etapas.map(({ valor, label, extras }) => ({
        id: valor,
        nome: label,
        agendas: extras!.agendas ?? [],
        ocupa: extras!.ocupa,
        duracao: extras!.duracao,
        shown: extras!.duracao,
        wanted: extras!.agendas?.includes(agenda!) ? [agenda!] : [],
      }))
    : [
        {
          id: service.valor,
          nome: service.label,
          agendas: able,
          wanted,
          duracao: service.extras!.duracao!,
          ocupa: wanted.length + helper || 1,
          shown: service.extras!.duracaoCliente || service.extras!.duracao!,
        },
      ];

  const free: Record<string, Record<string, string>> = {};
  for (const { id, fator, horarios } of days) {
    // A slot reserved for a service counts only when that service is booked alone. With a servicos
    // list, atende tells whether the list admits or excludes.
    const kept = horarios.filter(
      (slot) =>
        (!slot.servico || (count === 1 && slot.servico === service.valor)) &&
        (!slot.servicos || slot.atende === slot.servicos.includes(service.valor)),
    );
    const times = [
      ...periods
        .filter((period) => !period.agenda || period.agenda === id)
        .flatMap(({ inicio, termino }) => quebrarHorarios(inicio, termino, fator)),
      ...kept.map(({ horario }) => horario),
    ];
    let length = '00:00';
    let later = '';
    // Going backwards lets each slot add to the free stretch after it. With a fator of 00:30,
    // slots 09:00, 09:30 and 10:30 get 01:00, 00:30 and 00:30.
    for (const time of [...new Set(times)].sort().reverse()) {
      const bound = kept.find((slot) => slot.horario === time && slot.servico)?.disponivel;
      // A reserved slot brings its own length; the reset keeps the slot before it from counting
      // that time as free.
      if (bound) length = '00:00';
      else length = somarDuracao(time, fator) === later ? somarDuracao(length, fator) : fator;
      (free[time] ??= {})[id] = bound || length;
      later = time;
    }
  }

  return Object.keys(free).flatMap((time) => {
    const chain: Chain = [];
    let inicio = time;
    for (const unit of units) {
      const termino = somarDuracao(inicio, unit.duracao);
      // A stage that occupies nobody adds no group, but its time still passes.
      if (unit.ocupa) {
        // Wanted agendas go first so that the cut to ocupa cannot drop them in favour of others.
        const able = [
          ...unit.agendas.filter((id) => unit.wanted.includes(id)),
          ...unit.agendas.filter((id) => !unit.wanted.includes(id)),
        ];
        // An agenda without this time yields '', which sorts below any duration and so is refused.
        const taken = able
          .filter((id) => (free[inicio]?.[id] ?? '') >= unit.duracao)
          .slice(0, unit.ocupa);
        if (taken.length < unit.ocupa || unit.wanted.some((id) => !taken.includes(id))) return [];
        chain.push(
          taken.map((id) => ({
            id: unit.id,
            nome: unit.nome,
            inicio,
            termino,
            duracao: unit.shown,
            agenda: id,
            nomeServico: service.label,
            servico: service.valor,
            editavel: id !== agendaAmbiente,
          })),
        );
      }
      inicio = termino;
    }
    return chain.length ? [chain] : [];
  });
}

function option(entries: Entry[], duracao: string): OpcaoHorario {
  const [{ inicio, duracao: shown }] = entries;
  const { termino } = entries.at(-1)!;
  const agendas = [...new Set(entries.map(({ agenda }) => agenda))];
  const whole = agendas.length === 1 && entries.every(({ id, servico }) => id === servico);
  // A lone entry ends for the client by the shown length: from 09:00 with 00:45 shown and 01:00
  // occupied, termino is 09:45.
  const single = entries.length === 1;
  return {
    valor: inicio,
    label: inicio,
    extras: {
      etapas: whole ? null : entries,
      agendas,
      inicio,
      termino: single ? somarDuracao(inicio, shown) : termino,
      duracaoCliente: single ? shown : calcularDuracao(inicio, termino),
      duracao,
    },
  };
}
