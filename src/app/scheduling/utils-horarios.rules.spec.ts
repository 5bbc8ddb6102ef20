import type { FrequenciaAgendamento } from '../core/enums/agendamento';
import { obterProximaData } from './utils-horarios.rules';

it.each<[string, string, number, string]>([
  ['2026-03-04', 'Semanal', 2, '2026-03-18'],
  ['2026-03-04', 'Quinzenal', 3, '2026-04-15'],
  // A Tuesday the 31st: the last Tuesday of April, not one in May.
  ['2026-03-31', 'Mensal', 1, '2026-04-28'],
  ['2026-07-01', 'Mensal', 1, '2026-08-05'],
  ['2026-03-04', 'Anual', 1, ''],
])('%s, %s × %i is %s', (data, frequencia, quantidade, proxima) => {
  expect(obterProximaData(data, frequencia as FrequenciaAgendamento, quantidade)).toBe(proxima);
});
