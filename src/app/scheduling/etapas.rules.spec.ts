import type { EtapaAgendamento } from './agendamento.model';
import { alterarEtapa, trocarEtapa } from './etapas.rules';

const etapa = (id: string, inicio: string, termino: string, editavel = true) =>
  ({ id, inicio, termino, editavel }) as EtapaAgendamento;

it('sorts an edited stage into its time, before the room that is taken with it', () => {
  const sala = etapa('sala', '09:00', '10:00', false);
  const etapas = [sala, etapa('corte', '10:00', '11:00'), etapa('barba', '11:00', '11:30')];
  const ids = (nova: EtapaAgendamento) => trocarEtapa(etapas, 1, nova).map(({ id }) => id);
  expect(ids(etapa('corte', '09:00', '10:00'))).toEqual(['corte', 'sala', 'barba']);
  expect(ids(etapa('corte', '11:00', '12:00'))).toEqual(['sala', 'barba', 'corte']);
});

it('moves the end with the start and the duration, past midnight too', () => {
  const mudancas = { agenda: 'b', inicio: '23:30', duracao: '01:00' };
  expect(alterarEtapa(etapa('corte', '09:00', '10:00'), mudancas)).toMatchObject({
    ...mudancas,
    id: 'corte',
    termino: '00:30',
  });
});
