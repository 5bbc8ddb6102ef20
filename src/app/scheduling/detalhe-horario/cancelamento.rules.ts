import { SituacoesAgendamento } from '../../core/enums/agendamento';
import type { Estabelecimento } from '../../core/establishment/estabelecimento.model';
import type { Agendamento } from '../agendamento.model';

const HORA = 60 * 60 * 1000;
const HORAS_PADRAO = 6;

/** Situations in which the customer is still expected. */
const CANCELAVEIS: SituacoesAgendamento[] = [
  SituacoesAgendamento.Confirmado,
  SituacoesAgendamento.AguardandoConfirmacao,
];

export interface Cancelamento {
  /** There is still time. */
  habilitado: boolean;
  /** Hours of notice that the establishment asks for. */
  antecedencia: number;
}

/** Whether the customer may cancel a booking in the app; false where that is not offered at all. */
export function podeCancelar(
  { mostrarBotaoCancelamento }: Pick<Estabelecimento, 'mostrarBotaoCancelamento'>,
  agendamento: Pick<Agendamento, 'situacao' | 'dataHoraInicio' | 'dataConfirmacaoPresenca'>,
  agora: Date,
): Cancelamento | false {
  const antecedencia =
    mostrarBotaoCancelamento === true ? HORAS_PADRAO : Number(mostrarBotaoCancelamento) || 0;
  if (
    !antecedencia ||
    agendamento.dataConfirmacaoPresenca ||
    !CANCELAVEIS.includes(agendamento.situacao)
  ) {
    return false;
  }
  const inicio = agendamento.dataHoraInicio?.toMillis() ?? 0;
  return { habilitado: inicio > agora.getTime() + antecedencia * HORA, antecedencia };
}
