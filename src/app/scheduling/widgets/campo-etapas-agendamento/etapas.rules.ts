import { somarDuracao } from '../../../core/format/durations';
import type { EtapaAgendamento } from '../../agendamento.model';

/** A service without stages stands in the list as a whole. */
export const ehEtapa = ({ id, servico }: EtapaAgendamento): boolean => id !== servico;

/** The list with one stage replaced, in order of time; at the same time the room or resource comes last. */
export function trocarEtapa(
  etapas: readonly EtapaAgendamento[],
  indice: number,
  nova: EtapaAgendamento,
): EtapaAgendamento[] {
  return etapas
    .map((etapa, i) => (i === indice ? nova : etapa))
    .sort(
      (a, b) =>
        comparar(a.inicio, b.inicio) ||
        comparar(a.termino, b.termino) ||
        Number(b.editavel !== false) - Number(a.editavel !== false),
    );
}

const comparar = (a: string, b: string) => Number(a > b) - Number(a < b);

export function alterarEtapa(
  etapa: EtapaAgendamento,
  mudancas: Pick<EtapaAgendamento, 'agenda' | 'inicio' | 'duracao'>,
): EtapaAgendamento {
  const { agenda, inicio, duracao } = mudancas;
  return { ...etapa, agenda, inicio, duracao, termino: somarDuracao(inicio, duracao) };
}
