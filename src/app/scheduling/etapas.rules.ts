import { calcularDuracao, somarDuracao } from '../core/format/durations';
import { compararPor } from '../core/utils/comparar';
import type { Agendamento, EtapaAgendamento } from './agendamento.model';

/** A service without stages stands in the list as a whole. */
export const ehEtapa = ({ id, servico }: EtapaAgendamento): boolean => id !== servico;

const porHorario = compararPor<EtapaAgendamento>('inicio', 'termino');

/** The list with one stage replaced, in order of time; at the same time the room or resource comes last. */
export function trocarEtapa(
  etapas: readonly EtapaAgendamento[],
  indice: number,
  nova: EtapaAgendamento,
): EtapaAgendamento[] {
  return etapas
    .map((etapa, i) => (i === indice ? nova : etapa))
    .sort(
      (a, b) => porHorario(a, b) || Number(b.editavel !== false) - Number(a.editavel !== false),
    );
}

export function alterarEtapa(
  etapa: EtapaAgendamento,
  mudancas: Pick<EtapaAgendamento, 'agenda' | 'inicio' | 'duracao'>,
): EtapaAgendamento {
  const { agenda, inicio, duracao } = mudancas;
  return { ...etapa, agenda, inicio, duracao, termino: somarDuracao(inicio, duracao) };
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
