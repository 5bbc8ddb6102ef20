import { horarioDosMinutos, minutosDoHorario } from '../core/format/durations';
import type { Agendamento, EtapaAgendamento } from './agendamento.model';
import type { HorarioAgenda, OcupacaoAgenda } from './horario.model';
import type { AgendaDoDia } from './slots.rules';

/**
 * Which times an agenda has free on one day. The server publishes them for everybody. For who changes a stored visit the
 * app works them out again, as if that visit were not there.
 *
 * Times are minutes of the day: what began on the day before lies below 0, what the next day brings from 1440 on.
 */
export interface DiaTrabalho {
  /** Slot length. */
  passo: number;
  /** How many visits the agenda takes at once. */
  paralelos: number;
  /** Kept free between two visits. */
  intervalo: number;
  abertos: Aberto[];
  /** Taken out of the open hours. */
  fechados: Periodo[];
  ocupados: Ocupado[];
  /** Services that several clients share, by id. */
  turmas: Record<string, Turma>;
}

export interface Periodo {
  inicio: number;
  termino: number;
}

/** Hours for certain services only add to those for all. */
export interface Aberto extends Periodo {
  limites?: Pick<HorarioAgenda, 'servicos' | 'atende'>;
}

export interface Ocupado extends Periodo {
  /** The visit's id. */
  visita: string;
  /** The only service that is done then. */
  servico?: string;
}

export interface Turma {
  lugares: number;
  duracao: number;
}

export const MINUTOS_DIA = 24 * 60;

type Vaga = Periodo & { extras?: Partial<HorarioAgenda> };

const cruzam = (a: Periodo, b: Periodo) => a.inicio < b.termino && b.inicio < a.termino;

export function horariosLivres(dia: DiaTrabalho): HorarioAgenda[] {
  const { passo, paralelos, intervalo, fechados } = dia;
  const ocupados = dia.ocupados.map((um) => ({
    ...um,
    inicio: um.inicio - intervalo,
    termino: um.termino + intervalo,
  }));
  const visitas = (vaga: Vaga) =>
    new Set(ocupados.filter((um) => cruzam(vaga, um)).map(({ visita }) => visita)).size;

  const vagas = dividir(dia).filter((vaga) => !fechados.some((um) => cruzam(vaga, um)));
  const livres = vagas.filter((vaga) => visitas(vaga) < paralelos);
  const inicios = new Set(livres.map(({ inicio }) => inicio));
  const lugares = lugaresEmTurmas(dia).filter(
    ({ inicio }) =>
      !inicios.has(inicio) &&
      vagas.some((vaga) => vaga.inicio <= inicio && inicio < vaga.inicio + passo),
  );
  return [...livres, ...lugares]
    .sort((a, b) => a.inicio - b.inicio)
    .map(({ inicio, extras }) => ({ horario: horarioDosMinutos(inicio), ...extras }));
}

/** The open hours in slots, before any visit. */
function dividir({ passo, abertos }: DiaTrabalho): Vaga[] {
  const vagas: Vaga[] = [];
  const feitas = new Set<string>();
  // Unlimited hours first: what they open needs no second slot.
  for (const aberto of [...abertos].sort((a, b) => +!!a.limites - +!!b.limites)) {
    const limites = aberto.limites ? JSON.stringify(aberto.limites) : '';
    for (let { inicio } = aberto; inicio < aberto.termino && passo > 0; inicio += passo) {
      if (feitas.has(`${inicio} ${limites}`) || feitas.has(`${inicio} `)) continue;
      feitas.add(`${inicio} ${limites}`);
      vagas.push({ inicio, termino: inicio + passo, extras: aberto.limites });
    }
  }
  return vagas;
}

/** Starts that are booked for one shared service alone, while it has places left. */
function lugaresEmTurmas({ ocupados, turmas }: DiaTrabalho): Vaga[] {
  return [...new Set(ocupados.map(({ inicio }) => inicio))].flatMap((inicio) => {
    const servico = ocupados.find((um) => um.inicio === inicio)!.servico;
    const turma = servico && turmas[servico];
    if (!turma || inicio < 0 || inicio >= MINUTOS_DIA) return [];
    const termino = inicio + turma.duracao;
    const juntos = ocupados.filter((um) => cruzam(um, { inicio, termino }));
    const sozinha = juntos.every((um) => um.inicio === inicio && um.servico === servico);
    return sozinha && juntos.length < turma.lugares
      ? [{ inicio, termino, extras: { servico, disponivel: horarioDosMinutos(turma.duracao) } }]
      : [];
  });
}

/** A stored visit, as far as it says when agendas are busy. */
export type TempoVisita = Partial<
  Pick<Agendamento, 'inicio' | 'termino' | 'duracao' | 'agendas' | 'servicos'>
> & { etapas?: Partial<EtapaAgendamento>[] | null };

/** When a visit keeps the agenda busy: by its stages, else for its whole length. */
export function tempoDaVisita(
  { etapas, inicio, termino, duracao, agendas, servicos }: TempoVisita,
  agenda: string,
): (Periodo & Pick<Ocupado, 'servico'>)[] {
  if (etapas?.length) {
    return etapas.flatMap((etapa) =>
      etapa.agenda === agenda && etapa.inicio && etapa.termino
        ? [{ ...periodo(etapa.inicio, etapa.termino), servico: etapa.servico }]
        : [],
    );
  }
  if (!inicio || !agendas?.includes(agenda)) return [];
  const servico = servicos?.length === 1 ? servicos[0] : undefined;
  const comeco = minutosDoHorario(inicio);
  if (duracao) return [{ inicio: comeco, termino: comeco + minutosDoHorario(duracao), servico }];
  // Without any length it holds the time at which it starts.
  return [
    termino
      ? { ...periodo(inicio, termino), servico }
      : { inicio: comeco, termino: comeco + 1, servico },
  ];
}

/** An end that is not after the start lies on the next day. */
function periodo(de: string, ate: string): Periodo {
  const [inicio, termino] = [minutosDoHorario(de), minutosDoHorario(ate)];
  return { inicio, termino: termino > inicio ? termino : termino + MINUTOS_DIA };
}

/** A visit as it is stored, while somebody changes it. */
export type VisitaGuardada = TempoVisita & Partial<Pick<Agendamento, 'id' | 'data'>>;

/**
 * The day for who changes a stored visit: as if it were not there. Its own time stays free for it, also where nobody else
 * could book, but not where others have come.
 *
 * @param ocupacao missing where nobody is booked, and on days that are over
 */
export function diaSemVisita(
  { data, agenda }: { data: string; agenda: string },
  visita: VisitaGuardada,
  publicados: HorarioAgenda[],
  ocupacao: OcupacaoAgenda | null,
): Pick<AgendaDoDia, 'horarios' | 'proprios'> {
  const dia = ocupacao && (JSON.parse(ocupacao.dia) as DiaTrabalho);
  const outras = dia?.ocupados.filter((um) => um.visita !== visita.id) ?? [];
  const proprios = visita.id && visita.data === data ? tempoDaVisita(visita, agenda) : [];
  return {
    horarios: dia ? horariosLivres({ ...dia, ocupados: outras }) : publicados,
    proprios: proprios.filter((um) => !outras.some((outra) => cruzam(um, outra))),
  };
}
