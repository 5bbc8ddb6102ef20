/*
 * Pins down the order in which a staff member sees agendas and the fallback for the slot length.
 * Agendas are reduced to their ids, joined by blanks, so a wrong order shows at once.
 */
import type { OpcaoAgenda } from './agenda.model';
import { agendasDoProfissional, fatorHorarios } from './agenda.rules';

const opcoes = ['A', 'B', 'C', 'D'].map((valor): OpcaoAgenda => ({ valor, label: valor }));

// In the fourth row 'apagada' matches no option and the second 'C' adds none; A and D, not owned,
// keep their order at the end.
it.each([
  // own agendas, sees all, with "Todas"
  [['B', 'A'], false, false, 'B A'],
  [['B', 'A'], false, true, 'B A'],
  [['C', 'B'], true, true, 'true C B A D'],
  [['C', 'apagada', 'B', 'C'], true, false, 'C B A D'],
  [[], true, false, 'A B C D'],
  [[], false, true, ''],
])(
  'agendasDoProfissional %j sees all: %s, "Todas": %s',
  (proprias, veTodas, incluirTodas, esperado) => {
    const lista = agendasDoProfissional(opcoes, proprias, { veTodas, incluirTodas });
    expect(lista.map(({ valor }) => valor).join(' ')).toBe(esperado);
  },
);

// An empty text counts as unset, like null.
it.each([
  ['00:20', '00:30', '00:20'],
  ['', '00:30', '00:30'],
  [null, null, '00:15'],
])('slot length of an agenda with %j in an establishment with %j', (agenda, padrao, esperado) => {
  expect(fatorHorarios({ fatorHorariosAgenda: agenda }, { fatorHorariosAgenda: padrao })).toBe(
    esperado,
  );
  expect(fatorHorarios(null, null)).toBe('00:15');
});
