/*
 * Runs podeCancelar over a table of bookings against one fixed clock and compares the whole
 * answer: false, or the hours of notice together with whether there is still time.
 */
import { Timestamp } from 'firebase/firestore';
import type { Agendamento } from './agendamento.model';
import { podeCancelar, type Cancelamento } from './cancelamento.rules';

const AGORA = new Date('2027-01-14T12:00:00Z');
/**
 * A start that lies so many hours, plus seconds, from AGORA. The limit itself is already too late:
 * with 12 hours of notice em(12, 1) is in time and em(12) is not.
 */
const em = (horas: number, segundos = 0) =>
  Timestamp.fromMillis(AGORA.getTime() + horas * 3_600_000 + segundos * 1000);

const sim = (antecedencia: number): Cancelamento => ({ habilitado: true, antecedencia });
const tarde = (antecedencia: number): Cancelamento => ({ habilitado: false, antecedencia });

it.each<[string, number | boolean | null, Partial<Agendamento>, Cancelamento | false]>([
  ['in time', 12, { dataHoraInicio: em(12, 1) }, sim(12)],
  ['at the very limit', 12, { dataHoraInicio: em(12) }, tarde(12)],
  ['by an old setting', true, { dataHoraInicio: em(6, 1) }, sim(6)],
  ['waiting to be confirmed', 6, { situacao: 'Aguardando Confirmação' }, sim(6)],
  ['where customers cannot cancel', 0, {}, false],
  ['where nothing is set', null, {}, false],
  ['already cancelled', 6, { situacao: 'Cancelado' }, false],
  ['whose client said whether to come', 6, { dataConfirmacaoPresenca: em(-1) }, false],
])('a booking %s', (_caso, mostrarBotaoCancelamento, mudancas, esperado) => {
  // Confirmed and 48 hours ahead unless the row changes it, so a false comes from the row's
  // setting or its change.
  const agendamento = { situacao: 'Confirmado', dataHoraInicio: em(48), ...mudancas } as const;
  expect(podeCancelar({ mostrarBotaoCancelamento }, agendamento, AGORA)).toEqual(esperado);
});
