/*
 * Checks the rules of a booking series with plain values: the days it falls on, how many
 * repetitions an open agenda calls for, and what a repeated booking takes over.
 */
import type { FrequenciaAgendamento } from '../core/enums/agendamento';
import type { Agendamento } from '../scheduling/agendamento.model';
import { datasRepetidas, repetirAgendamento, vezesAutomaticas } from './series.rules';

// In the first row three weekly steps lead to 1, 8 and 15 April. The holiday on the 1st drops out
// and 22 April does not replace it, so two days remain.
it.each<[string, FrequenciaAgendamento, string[], string[]]>([
  ['2024-03-25', 'Semanal', ['2024-04-01'], ['2024-04-08', '2024-04-15']],
  ['2024-03-04', 'Quinzenal', [], ['2024-03-18', '2024-04-01', '2024-04-15']],
  // The weekday stays, and each step counts from the first day: none drifts.
  ['2024-01-31', 'Mensal', [], ['2024-02-28', '2024-03-27', '2024-04-24']],
])('from %s, %s, without %j', (data, frequencia, feriados, datas) => {
  expect(datasRepetidas({ data, frequencia, vezes: 3 }, (dia) => feriados.includes(dia))).toEqual(
    datas,
  );
});

// Weekly on 30 days is 30 / 7 rounded up to 5, plus one: 6. An agenda of 0 days still gives that
// extra one.
it.each<[FrequenciaAgendamento, number | null | undefined, number]>([
  ['Semanal', 30, 6],
  ['Quinzenal', 30, 4],
  ['Mensal', 30, 2],
  // An agenda that opens no day ahead is not one whose days are unknown.
  ['Semanal', 0, 1],
  ['Semanal', null, 0],
  ['Semanal', undefined, 0],
])('%s on an agenda of %s days: %i times', (frequencia, tamanho, vezes) => {
  expect(vezesAutomaticas(frequencia, tamanho)).toBe(vezes);
});

it('keeps professional and room busy at the time of the repetition', () => {
  const etapas = ['ana', 'sala'].map((agenda) => ({ agenda, inicio: '09:00', termino: '10:00' }));
  // The base has taken place already; its situacao is missing from the expected result, so a
  // repetition that copied it would fail.
  const base = { id: '1', estabelecimento: 'e', inicio: '09:00', etapas, situacao: 'Realizado' };
  const outro = { id: '2', data: '2027-01-04', inicio: '16:00', duracao: '01:00' };
  const replica = { original: '1', frequencia: 'Semanal' } as const;
  expect(repetirAgendamento(base as unknown as Agendamento, outro, replica)).toEqual({
    ...outro,
    estabelecimento: 'e',
    termino: '17:00',
    replica,
    etapas: etapas.map((etapa) => ({ ...etapa, inicio: '16:00', termino: '17:00' })),
  });
});
