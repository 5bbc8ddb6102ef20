/*
 * Checks how weekly opening hours are sorted and worded, and which agendas they leave closed.
 */
import { agendasSemHorario, descreverHorarios } from './horarios-semana.rules';

it('describes opening hours by their days and times', () => {
  const nomes = ['dom', 'seg', 'ter', 'qua', 'qui', 'sex', 'sáb'];
  const horarios = descreverHorarios(
    [
      { id: '1', agendas: ['b'], dias: [1], inicio: '08:00', termino: '12:00' },
      { id: '2', agendas: ['a'], dias: [1, 3, 5], inicio: '13:00', termino: '' },
      { id: '3', agendas: ['a'], dias: [1, 3, 5], inicio: '08:00', termino: '12:00' },
      { id: '4', dias: null },
    ],
    nomes,
  );
  // Sorted as text by agendas, days and times: the empty key of 4 comes first, then `a135` with
  // 08:00 before 13:00, then `b1`.
  expect(horarios.map(({ id, nomeDias, horas }) => [id, nomeDias, horas])).toEqual([
    ['4', '', ''],
    ['3', 'seg,qua,sex', '(08:00 às 12:00)'],
    ['2', 'seg,qua,sex', '(a partir das 13:00)'],
    ['1', 'seg', '(08:00 às 12:00)'],
  ]);
});

it('names the agendas that no opening hours open', () => {
  const agendas = ['a', 'b', 'c', 'd'].map((id) => ({ id, nome: id.toUpperCase() }));
  const aberto = { dias: [2], inicio: '09:00', termino: '19:00' };
  // `b` has no days, `c` no time and `d` no entry; the unknown `gone` changes nothing.
  expect(
    agendasSemHorario(agendas, [
      { ...aberto, agendas: ['a', 'gone'] },
      { ...aberto, agendas: ['b'], dias: [] },
      { ...aberto, agendas: ['c'], inicio: '', termino: null },
    ]),
  ).toBe('B, C, D');
});
