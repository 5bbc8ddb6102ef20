import {
  FrequenciaAgendamento,
  SituacoesAgendamento as Situacoes,
} from '../../src/app/core/enums/agendamento';
import { SituacoesPagamento as Pagamentos } from '../../src/app/core/enums/financeiro';
import type { Agenda } from '../../src/app/core/establishment/agenda.model';
import { fatorHorarios } from '../../src/app/core/establishment/agenda.rules';
import type { Estabelecimento } from '../../src/app/core/establishment/estabelecimento.model';
import type { OpcaoServico } from '../../src/app/core/establishment/servico.model';
import { somarDuracao } from '../../src/app/core/format/durations';
import { obterTodasOpcoes } from '../../src/app/core/utils/opcoes';
import type { DiaAgenda, HorarioAgenda } from '../../src/app/scheduling/horario.model';
import { buscarHorarios } from '../../src/app/scheduling/slots.rules';
import { addDays, clockOf } from '../domain/clock';
import type { Data, Documents, Write } from '../types';

/** How many days before and after today have bookings, and how many of them an agenda takes at most on one day. */
const PERIOD = { past: 21, ahead: 10, most: 6 };
/** Somebody with the app comes every so many open days. */
const EVERY = 6;

/** What became of a few visits. */
const MISSED: (Situacoes | undefined)[] = [Situacoes.NaoCompareceu, Situacoes.Cancelado];
const MEANS = [Pagamentos.Pix, Pagamentos.Dinheiro, Pagamentos.CartaoDebito];

interface Visit {
  usuario: string;
  service: OpcaoServico;
  pet?: string;
}

/** Who has the app, in turn, with the service and the pet that they come for. */
export type Regular = Pick<Visit, 'usuario' | 'pet'> & { servico: string };

/**
 * An establishment's agenda in full swing: what is over was done and mostly paid, the next days fill up. Times are found
 * by the same search that customers use; `id` makes the ids, always the same ones.
 */
export function demoBookings(
  e: string,
  regulars: Regular[],
  id: (key: string) => string,
  db: Documents,
  { past, ahead, most } = PERIOD,
): Write[] {
  const path = `/estabelecimentos/${e}`;
  const establishment = db.get<Estabelecimento>(path);
  const { today, now, moment } = clockOf(establishment);
  const { opcoes } = db.get<{ opcoes: string }>(`${path}/opcoes/servicos`) ?? {};
  const services = obterTodasOpcoes(JSON.parse(opcoes ?? '[]') as OpcaoServico[]).filter(
    ({ filhos }) => !filhos,
  );
  const others = db
    .list<{ usuario: string; dataUltimoAcesso?: Date }>(`${path}/clientes`)
    .filter(({ dataUltimoAcesso }) => !dataUltimoAcesso);
  const agendas = db.list<Agenda>(`${path}/agenda`);
  const shown = agendas.filter(({ oculta }) => !oculta).length;

  let number = 0;
  const next = (): Visit => ({
    usuario: others[++number % others.length].usuario,
    service: services[spread(number, services.length)],
  });

  const day = (offset: number, openDay: number): Write[] => {
    const date = addDays(today, offset);
    // The past has no free times any more: the same weekday ahead shows how the day was open.
    const free = freeTimes(addDays(date, offset < 0 ? 7 * Math.ceil(-offset / 7) : 0));
    const visits = Array.from(
      { length: shown * Math.min(most, most + 1 - Math.ceil(offset / 2)) },
      next,
    );
    const regular = regulars[(openDay + EVERY - 1) % EVERY];
    const service = services.find(({ label }) => label === regular?.servico);
    if (service) visits[0] = { ...regular, service };
    return visits.flatMap((visit, n) => {
      const chosen = take(visit, free, number + n);
      return chosen ? [booking(date, n, visit, chosen)] : [];
    });
  };

  const freeTimes = (date: string) =>
    new Map(
      agendas.map((agenda): [string, Day] => {
        const stored = db.get<DiaAgenda>(`${path}/agenda/${agenda.id}/dias/${date}`);
        const day = {
          fator: fatorHorarios(agenda, establishment),
          horarios: JSON.parse(stored?.horarios ?? '[]') as HorarioAgenda[],
          parallel: agenda.atendimentosParalelos || 1,
          taken: [],
        };
        return [agenda.id, day];
      }),
    );

  const booking = (
    data: string,
    n: number,
    { usuario, service, pet }: Visit,
    { inicio, termino, duracao, duracaoCliente, agendas, etapas }: Chosen,
  ): Write => {
    const key = id(`agendamento ${e} ${data} ${n}`);
    const start = moment(data, inicio)!;
    const over = start < now;
    const chance = spread(number + n * 31, 20);
    const situacao = over
      ? (MISSED[chance] ?? Situacoes.Realizado)
      : chance < 3
        ? Situacoes.AguardandoConfirmacao
        : Situacoes.Confirmado;
    const made = new Date(Math.min(start.getTime(), now.getTime()) - (chance + 2) * 5_000_000);
    const valor = service.extras?.valor ?? null;
    const paid = situacao === Situacoes.Realizado && (valor === null || chance < 17);
    const means = valor === null ? Pagamentos.Pago : MEANS[chance % MEANS.length];
    const value: Data = {
      id: key,
      estabelecimento: e,
      data,
      usuario,
      pet: pet ?? null,
      inicio,
      termino,
      duracao,
      duracaoCliente,
      agendas,
      etapas,
      servicos: [service.valor],
      valor,
      valores: { [service.valor]: valor ?? 0 },
      situacao,
      dataSituacao: over ? start : made,
      dataCadastro: made,
      pacote: null,
      situacaoPagamento: paid ? means : Pagamentos.Pendente,
      dataSituacaoPagamento: paid ? start : made,
    };
    return { set: `${path}/agendamentos/${key}`, value };
  };

  const writes: Write[] = [];
  for (const [from, step, to] of [
    [0, 1, ahead],
    [-1, -1, -past],
  ]) {
    for (let offset = from, openDay = 0; offset * step <= to * step; offset += step) {
      const made = day(offset, openDay);
      if (made.length) openDay++;
      writes.push(...made);
    }
  }
  return writes;
}

/** Somebody without the app comes every week from now on: the server keeps making the next bookings. */
export function weeklyVisit(e: string, db: Documents): Write[] {
  const path = `/estabelecimentos/${e}`;
  const { today } = clockOf(db.get(path));
  const next = db
    .list<{ id: string; pet: string | null }>(`${path}/agendamentos`, ['data', '>', today])
    .find(({ pet }) => !pet);
  const replica = { frequencia: FrequenciaAgendamento.Semanal, automatico: true };
  return next ? [{ update: `${path}/agendamentos/${next.id}`, value: { replica } }] : [];
}

type Chosen = NonNullable<ReturnType<typeof buscarHorarios>[number]['extras']>;

/** An agenda's day: what is free, and what was taken of it. */
interface Day {
  fator: string;
  horarios: HorarioAgenda[];
  /** How many visits it takes at once. */
  parallel: number;
  taken: { from: string; until: string }[];
}

/** A free time of the visit, preferably at the full or half hour; it is taken afterwards. */
function take({ service }: Visit, days: Map<string, Day>, number: number): Chosen | null {
  const able = service.extras!.agendas!;
  const agenda = able[number % able.length];
  const wish = { ...service, extras: { ...service.extras!, agenda } };
  const options = buscarHorarios([wish], Object.fromEntries(days));
  const round = options.filter(({ valor }) => /:[03]0$/.test(valor));
  const offered = round.length ? round : options;
  const chosen = offered[spread(number, offered.length)]?.extras;
  for (const held of chosen?.agendas ?? []) {
    const day = days.get(held)!;
    day.taken.push({ from: chosen!.inicio, until: somarDuracao(chosen!.inicio, chosen!.duracao) });
    day.horarios = day.horarios.filter(
      ({ horario }) =>
        day.taken.filter(({ from, until }) => from <= horario && horario < until).length <
        day.parallel,
    );
  }
  return chosen ?? null;
}

/** Looks like chance and is always the same. */
const spread = (number: number, size: number) =>
  size ? (Math.imul(number + 1, 2654435761) >>> 8) % size : 0;
