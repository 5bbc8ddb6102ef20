/*
 * Checks the generated dates against fixed calendars, and the summary counted from them. The table
 * covers how a rhythm carries on, restarts or keeps its anchor from month to month; the last test
 * combines two weekdays, an omitted holiday and a limit.
 */
import type { FrequenciaAgendamento } from '../../core/enums/agendamento';
import { calcularResumo, gerarSessoes, type HorarioSemana } from './sessoes.rules';

const linha = (dia: number, horario = '09:00'): HorarioSemana => ({
  dia,
  horario,
  duracao: '01:00',
});

// The second case passes its months unsorted: 2024-03 still comes last, and starts on its first
// Monday, the 4th, because February was not chosen.
it.each<[string, FrequenciaAgendamento, string, number, string[], string[]]>([
  [
    'a rhythm crosses the month',
    ...(['Quinzenal', '2024-01-02', 1] as const),
    ['2024-01', '2024-02'],
    ['2024-01-08', '2024-01-22', '2024-02-05', '2024-02-19'],
  ],
  [
    'after a month left out it starts anew',
    ...(['Quinzenal', '2024-01-02', 1] as const),
    ['2024-03', '2024-01'],
    ['2024-01-08', '2024-01-22', '2024-03-04', '2024-03-18'],
  ],
  [
    'monthly keeps the weekday and its week',
    ...(['Mensal', '2024-01-05', 5] as const),
    ['2024-01', '2024-02', '2024-03'],
    ['2024-01-05', '2024-02-09', '2024-03-08'],
  ],
  [
    'monthly fills each month, also when the first date lies after the month of the start',
    ...(['Mensal', '2024-01-31', 1] as const),
    ['2024-02', '2024-03', '2024-04'],
    ['2024-02-05', '2024-03-04', '2024-04-01'],
  ],
])('%s', (_, frequencia, inicio, dia, meses, datas) => {
  const config = { frequencia, inicio, quantidade: 20, horarios: [linha(dia)], meses };
  expect(gerarSessoes(config, () => false).map(({ data }) => data)).toEqual(datas);
});

it('a programme of two weekdays leaves out a holiday, and ends with the number wanted', () => {
  const config = {
    frequencia: 'Semanal' as const,
    inicio: '2024-03-04',
    quantidade: 20,
    horarios: [linha(1), linha(4, '14:00')],
    meses: ['2024-03', '2024-04'],
  };
  // This is a Monday, so April keeps four of its five Mondays.
  const feriado = ({ data }: { data: string }) => data === '2024-04-01';
  const sessoes = gerarSessoes(config, feriado);
  expect(sessoes.slice(0, 2).map(({ data, inicio }) => `${data} ${inicio}`)).toEqual([
    '2024-03-04 09:00',
    '2024-03-07 14:00',
  ]);
  expect(sessoes.at(-1)?.data).toBe('2024-04-29');
  // Eight sessions in each month make 16 of the 20 wanted. The index 8 of April is the position of
  // its first session in the whole list.
  expect(calcularResumo(sessoes, 20)).toEqual({
    meses: {
      '2024-03': { index: 0, dias: { 1: 4, 4: 4 }, total: 8 },
      '2024-04': { index: 8, dias: { 1: 4, 4: 4 }, total: 8 },
    },
    total: 16,
    totalDesejado: 20,
  });
  // A smaller number cuts the same list short and does not change which dates come first.
  expect(gerarSessoes({ ...config, quantidade: 3 }, feriado)).toEqual(sessoes.slice(0, 3));
});
