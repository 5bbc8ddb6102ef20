/*
 * Checks the pure rules of the grid with two made-up agendas: how a choice is normalised, which
 * columns follow from it, and how items fall into rows.
 */
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import {
  alturaLinha,
  colunasEscolhidas,
  montarGrade,
  normalizarEscolha,
  type ItemGrade,
} from './grid-agendas.rules';

// The position of true matters: in front, the specific choice came after it and wins; at the end,
// true came last and replaces the rest.
it.each([
  [null, [true]],
  [[true], [true]],
  [[true, 'a'], ['a']],
  [['a', 'b', true], [true]],
  [
    ['a', 'b'],
    ['a', 'b'],
  ],
])('all agendas and specific ones exclude each other: %j', (escolhidas, esperadas) => {
  expect(normalizarEscolha(escolhidas as (string | true)[] | null)).toEqual(esperadas);
});

const opcoes: OpcaoAgenda[] = [
  { valor: true, label: 'Todas' },
  { valor: 'a', label: 'Ana' },
  { valor: 'b', label: 'Bia' },
];
const colunas = (agendas: (string | true)[] | null, de = opcoes) =>
  colunasEscolhidas(de, agendas, '2027-02-26', (dia) => dia.slice(5));

it('has a column for each agenda, or a week of a single one', () => {
  const nomes = (...escolha: Parameters<typeof colunas>) =>
    colunas(...escolha).map(({ label }) => label);
  expect(nomes([true])).toEqual(['Ana', 'Bia']);
  expect(nomes(null)).toEqual(['Ana', 'Bia']);
  expect(nomes(['b', 'a'])).toEqual(['Bia', 'Ana']);
  // February 2027 has 28 days, so this week also crosses the end of a month.
  const semana = ['02-26', '02-27', '02-28', '03-01', '03-02', '03-03', '03-04'];
  expect(nomes(['b'])).toEqual(semana.map((dia) => `${dia} - Bia`));
  // All agendas, where there is just one, also means a week.
  expect(nomes(null, [opcoes[1]])).toHaveLength(7);
});

it('puts what happens at the same time into one row, and leaves out who has nothing', () => {
  const item = (id: string, horario: string) => ({ id, horario }) as ItemGrade;
  const [a, b] = colunas([true]);
  // Its empty list stands in the middle, so leaving it out must not shift the items of b.
  const c = { ...a, id: 'c' };
  const daAna = [item('1', '10:00'), item('2', '10:00'), item('3', '10:00')];
  const daBia = [item('4', '09:30'), item('5', '10:00')];
  const grade = montarGrade([a, c, b], [daAna, [], daBia])!;
  expect(grade).toEqual({
    colunas: [a, b],
    linhas: [
      { horario: '09:30', itens: { [b.id]: [daBia[0]] } },
      { horario: '10:00', itens: { [a.id]: daAna, [b.id]: [daBia[1]] } },
    ],
  });
  // One item gives 2 + 38, and the three of the fuller cell give 2 + 3 * 38.
  expect(grade.linhas.map(alturaLinha)).toEqual([40, 116]);
  expect(montarGrade([a, b], [daAna, null])).toBeNull();
});
