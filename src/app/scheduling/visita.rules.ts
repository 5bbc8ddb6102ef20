import { somarDuracao } from '../core/format/durations';
import type { Agendamento, EtapaAgendamento } from './agendamento.model';
import type { VisitaGuardada } from './dia-agenda.rules';
import type { ExtrasHorario, HorarioAgenda, ServicoEscolhido } from './horario.model';
import { buscarHorarios, type AgendaDoDia } from './slots.rules';

/** A visit as it was on offer: who is busy from when on, or by its stages. */
export interface VisitaOferecida {
  inicio: string;
  agendas: string[];
  etapas?: Pick<EtapaAgendamento, 'id' | 'agenda' | 'inicio' | 'termino'>[] | null;
}

/** What was asked when free times were looked for, and the one that was chosen of them. */
export interface OfertaHorario {
  data: string;
  visita: VisitaOferecida;
  servicos: ServicoEscolhido[];
  /** The visit as it is stored, when it is not a new one: it is in nobody's way. */
  guardada?: VisitaGuardada;
  /** Somebody made it up himself: it was never on offer. */
  arranjada?: boolean;
}

/** What must still hold when a booking is written. */
export interface Conferencia {
  /** What it takes was free; all of it has to be so still. */
  ofertas?: OfertaHorario[];
  /** The booking as it was when somebody began to change it. */
  visto?: Partial<Agendamento>;
  /** For a new one: the same with each press, so that a lost answer doubles nothing. */
  novoId?: string;
  /** Such a press came before, and may have stored it: what happened to it since stays. */
  repetido?: boolean;
}

export const INDISPONIVEL = 'Este horário aparenta não estar disponível na agenda.';

/** Somebody has the time. The staff may still want the booking: ask, and save it without the offers. */
export class HorarioOcupado extends Error {
  constructor({ arranjada }: OfertaHorario) {
    super(arranjada ? INDISPONIVEL : 'Este horário acabou de ser ocupado.');
  }
}

type Dias = Record<string, AgendaDoDia>;

/** The visit, if it is still free: the search runs on the times that it takes, each for its own services. */
export function visitaLivre(
  visita: VisitaOferecida,
  servicos: ServicoEscolhido[],
  dias: Dias,
): ExtrasHorario | undefined {
  const ocupadas = periodosOcupados(visita, servicos);
  const reservar = (id: string, horario: HorarioAgenda) => {
    const ali = ocupadas.filter(
      ({ agenda, inicio, termino }) =>
        agenda === id &&
        inicio <= horario.horario &&
        // An end that is not after the start lies behind midnight.
        (horario.horario < termino || termino <= inicio),
    );
    return ali.length
      ? [
          paraServicos(
            horario,
            ali.flatMap((um) => um.servicos),
          ),
        ]
      : [];
  };
  return buscarInicio(visita.inicio, servicos, filtrar(dias, reservar));
}

function paraServicos(horario: HorarioAgenda, ids: string[]): HorarioAgenda {
  const { servicos, atende } = horario;
  const aceitos = servicos ? ids.filter((id) => servicos.includes(id) === atende) : ids;
  return { ...horario, servicos: aceitos, atende: true };
}

/** The same visit with other agendas, for who chose none: nothing that the customer was told changes. */
export function visitaComOutros(
  visita: VisitaOferecida & { termino: string },
  servicos: ServicoEscolhido[],
  dias: Dias,
): ExtrasHorario | undefined {
  const outra = buscarInicio(
    visita.inicio,
    servicos,
    filtrar(dias, (_, horario) => (horario.horario >= visita.inicio ? [horario] : [])),
  );
  const mesmosPassos = !visita.etapas?.length || passos(outra?.etapas) === passos(visita.etapas);
  return outra?.termino === visita.termino && mesmosPassos ? outra : undefined;
}

function periodosOcupados(
  { inicio, agendas, etapas }: VisitaOferecida,
  servicos: ServicoEscolhido[],
) {
  const idsDe = (escolhidos: ServicoEscolhido[]) => escolhidos.map(({ valor }) => valor);
  if (etapas?.length) {
    return etapas.map((etapa) => ({
      ...etapa,
      servicos: idsDe(servicos.filter((servico) => fazEtapa(servico, etapa.id))),
    }));
  }
  const duracoes = servicos.map(({ extras }) => extras?.duracao || '00:00');
  const termino = duracoes.reduce(somarDuracao, inicio);
  return agendas.map((agenda) => ({ agenda, inicio, termino, servicos: idsDe(servicos) }));
}

/** A service without stages stands among them as a whole. */
const fazEtapa = ({ valor, extras }: ServicoEscolhido, etapa: string): boolean =>
  valor === etapa || !!extras?.etapas?.some((uma) => uma.valor === etapa);

const buscarInicio = (inicio: string, servicos: ServicoEscolhido[], dias: Dias) =>
  buscarHorarios(servicos, dias).find(({ valor }) => valor === inicio)?.extras ?? undefined;

const filtrar = (
  dias: Dias,
  escolher: (agenda: string, horario: HorarioAgenda) => HorarioAgenda[],
): Dias =>
  Object.fromEntries(
    Object.entries(dias).map(([id, dia]) => [
      id,
      { ...dia, horarios: dia.horarios.flatMap((horario) => escolher(id, horario)) },
    ]),
  );

/** What is done when, whoever does it. */
const passos = (etapas: VisitaOferecida['etapas']) =>
  [...new Set((etapas ?? []).map(({ id, inicio }) => `${inicio} ${id}`))].join();
