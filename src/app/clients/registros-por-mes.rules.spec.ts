/*
 * Checks how many months start open for a given rule, limit and record count per month.
 */
import { mesesAbertos } from './registros-por-mes.rules';

// With limit 25, [25, 1] opens both months, since 25 is not yet more than 25; [40, 1] stops after
// the first.
it.each([
  ['Recolhidos', 25, [1], 0],
  [null, 25, [1], 0],
  ['Expandidos', 25, [10, 10, 10, 10], 3],
  ['Expandidos', 15, [10, 10, 10], 2],
  ['Expandidos', 25, [25, 1], 2],
  ['Expandidos', 25, [40, 1], 1],
] as const)(
  '%s, limit %i: of %j, the first %i months are open',
  (regra, limite, meses, abertos) => {
    // Counts down from 2026-09, so the newest month comes first.
    const resumo = meses.map((quantidade, i) => ({ mes: `2026-0${9 - i}`, quantidade }));
    expect(Object.keys(mesesAbertos(resumo, regra, limite))).toEqual(
      resumo.slice(0, abertos).map(({ mes }) => mes),
    );
  },
);
