/*
 * Checks how the stages of a visit are reordered and retimed when one is edited or the whole visit
 * moves. Plain objects go straight into the rule functions; an edit passes through alterarEtapa
 * before trocarEtapa puts it into the list, from which horarioDasEtapas reads the span.
 */
import type { EtapaAgendamento } from './agendamento.model';
import { alterarEtapa, comEtapasNoInicio, horarioDasEtapas, trocarEtapa } from './etapas.rules';

const etapa = (id: string, inicio: string, termino: string, editavel = true) =>
  ({ id, inicio, termino, editavel }) as EtapaAgendamento;

it('sorts an edited stage into its time, before the room that is taken with it', () => {
  const sala = etapa('sala', '09:00', '10:00', false);
  const etapas = [sala, etapa('corte', '10:00', '11:00'), etapa('barba', '11:00', '11:30')];
  const ids = (nova: EtapaAgendamento) => trocarEtapa(etapas, 1, nova).map(({ id }) => id);
  // Both run from 09:00 to 10:00 here, so start and end tie, and the one with editavel false goes
  // last.
  expect(ids(etapa('corte', '09:00', '10:00'))).toEqual(['corte', 'sala', 'barba']);
  expect(ids(etapa('corte', '11:00', '12:00'))).toEqual(['sala', 'barba', 'corte']);
});

it('takes the room along with its stage, and keeps it busy for as long', () => {
  const corte = { ...etapa('corte', '09:00', '10:00'), servico: 'corte', duracao: '00:50' };
  const sala = { ...corte, agenda: 'sala', editavel: false };
  const pausa = etapa('pausa', '10:00', '10:30');
  // The duration stays 00:50, so the busy hour from 09:00 to 10:00 is kept and the end becomes
  // 12:00, not 11:50.
  const depois = alterarEtapa(corte, { agenda: 'b', inicio: '11:00', duracao: '00:50' });
  const trocadas = trocarEtapa([corte, sala, pausa], 0, depois);
  expect(trocadas.map(({ id, inicio, termino }) => `${id} ${inicio} ${termino}`)).toEqual([
    'pausa 10:00 10:30',
    'corte 11:00 12:00',
    'corte 11:00 12:00',
  ]);
  expect(trocadas[2]).toMatchObject({ agenda: 'sala', editavel: false });
  expect(horarioDasEtapas(trocadas)).toEqual({ inicio: '10:00', termino: '12:00' });
});

it('moves the end with the start and the duration, past midnight too', () => {
  const mudancas = { agenda: 'b', inicio: '23:30', duracao: '01:00' };
  // The stage has no duracao, so 01:00 counts as a change and sets the end: 23:30 wraps to 00:30.
  expect(alterarEtapa(etapa('corte', '09:00', '10:00'), mudancas)).toMatchObject({
    ...mudancas,
    id: 'corte',
    termino: '00:30',
  });
});

it.each([
  ['later, each with its length', '16:00', ['16:00 16:30', '17:00 17:15']],
  ['past midnight', '23:15', ['23:15 23:45', '00:15 00:30']],
  ['not at all', '09:00', ['09:00 09:30', '10:00 10:15']],
])('puts the stages of a visit to its start: %s', (_, inicio, esperadas) => {
  const etapas = [etapa('corte', '09:00', '09:30'), etapa('barba', '10:00', '10:15')];
  // For 23:15 the distance from 09:00 is 14:15, which takes the second stage from 10:00 to 00:15.
  const visita = comEtapasNoInicio({ inicio, etapas });
  expect(visita.etapas.map((uma) => `${uma.inicio} ${uma.termino}`)).toEqual(esperadas);
});
