import { calcularDuracao, somarDuracao } from '../core/format/durations';
import { compararPor } from '../core/utils/comparar';
import type { Agendamento, EtapaAgendamento } from './agendamento.model';

/** A service without stages stands in the list as a whole. */
export const ehEtapa = ({ id, servico }: EtapaAgendamento): boolean => id !== servico;

const porHorario = compararPor<EtapaAgendamento>('inicio', 'termino');

/**
 * The list with one stage replaced, in order of time; at the same time the room or resource comes last. The one of this
 * stage goes along with it.
 */
export function trocarEtapa(
  etapas: readonly EtapaAgendamento[],
  indice: number,
  nova: EtapaAgendamento,
): EtapaAgendamento[] {
  const { id, servico } = etapas[indice];
  const { inicio, termino, duracao } = nova;
  const ambiente = (etapa: EtapaAgendamento) =>
    etapa.editavel === false && etapa.id === id && etapa.servico === servico;
  return etapas
    .map((etapa, i) => {
      if (i === indice) return nova;
      return ambiente(etapa) ? { ...etapa, inicio, termino, duracao } : etapa;
    })
    .sort(
      (a, b) => porHorario(a, b) || Number(b.editavel !== false) - Number(a.editavel !== false),
    );
}

/** Only another duration changes how long the agenda is busy: that may be longer than what the client is told. */
export function alterarEtapa(
  etapa: EtapaAgendamento,
  { agenda, inicio, duracao }: Pick<EtapaAgendamento, 'agenda' | 'inicio' | 'duracao'>,
): EtapaAgendamento {
  const ocupada =
    duracao === etapa.duracao ? calcularDuracao(etapa.inicio, etapa.termino) : duracao;
  return { ...etapa, agenda, inicio, duracao, termino: somarDuracao(inicio, ocupada) };
}

/** From the first stage to the end of the last one. */
export function horarioDasEtapas(
  etapas: readonly EtapaAgendamento[],
): Pick<EtapaAgendamento, 'inicio' | 'termino'> {
  const [{ inicio }] = etapas;
  const duracoes = etapas.map(({ termino }) => calcularDuracao(inicio, termino)).sort();
  return { inicio, termino: somarDuracao(inicio, duracoes.at(-1)!) };
}

/** For a visit with another end: what ends with it lasts until then. */
export function terminarEtapas(
  etapas: readonly EtapaAgendamento[],
  termino: string,
): EtapaAgendamento[] {
  const { termino: anterior } = horarioDasEtapas(etapas);
  const cabe = ({ inicio }: EtapaAgendamento) => termino > inicio || termino === '00:00';
  return etapas.map((etapa) =>
    etapa.termino === anterior && cabe(etapa)
      ? { ...etapa, termino, duracao: calcularDuracao(etapa.inicio, termino) }
      : etapa,
  );
}

/**
 * A visit that was put to another start, with its stages moved along: the first begins with the visit, and each keeps its
 * length. Whatever repeats or moves visits asks here, since the stages decide when the agendas are busy.
 */
export function comEtapasNoInicio<T extends Partial<Pick<Agendamento, 'inicio' | 'etapas'>>>(
  visita: T,
): T {
  const { inicio, etapas } = visita;
  if (!inicio || !etapas?.length || etapas[0].inicio === inicio) return visita;
  const distancia = calcularDuracao(etapas[0].inicio, inicio);
  return {
    ...visita,
    etapas: etapas.map((etapa) => ({
      ...etapa,
      inicio: somarDuracao(etapa.inicio, distancia),
      termino: somarDuracao(etapa.termino, distancia),
    })),
  };
}
