import { SITUACOES_CANCELADAS, SituacoesAgendamento } from '../core/enums/agendamento';
import type { Estabelecimento } from '../core/establishment/estabelecimento.model';
import { diaMes } from '../core/format/dates';
import { timestampToDate } from '../core/format/timestamps';
import type { Agendamento } from './agendamento.model';

const HORA = 60 * 60 * 1000;
const HORAS_PADRAO = 6;

const ESPERADAS: SituacoesAgendamento[] = [
  SituacoesAgendamento.Confirmado,
  SituacoesAgendamento.AguardandoConfirmacao,
];

/** The client is still to come. */
export const clienteEsperado = ({ situacao }: Pick<Agendamento, 'situacao'>): boolean =>
  ESPERADAS.includes(situacao);

/** Of a stored booking, whatever else stands in it. */
export const foiCancelado = ({ situacao }: { situacao?: unknown }): boolean =>
  SITUACOES_CANCELADAS.some((uma) => uma === situacao);

/** Whoever is asked about another time than the booking has by now answers nothing. */
export const avisoHorarioMudou = ({ data, inicio }: Pick<Agendamento, 'data' | 'inicio'>): string =>
  `Este horário foi alterado para ${diaMes(data)} às ${inicio}!`;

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
  if (!antecedencia || agendamento.dataConfirmacaoPresenca || !clienteEsperado(agendamento)) {
    return false;
  }
  const inicio = timestampToDate(agendamento.dataHoraInicio)?.getTime() ?? 0;
  return { habilitado: inicio > agora.getTime() + antecedencia * HORA, antecedencia };
}
