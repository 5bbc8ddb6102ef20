/*
 * Checks that the comparator of the first column orders "dd/MM/yyyy" by the day; sorted as plain
 * texts, "01/01/2027" would come first.
 */
import type { ColDef } from 'ag-grid-community';
import { COLUNAS_CONTINUOS } from './colunas-agendamentos';

it('sorts by the day, also over the end of a month and of a year', () => {
  const { comparator } = COLUNAS_CONTINUOS[0] as ColDef;
  const dias = ['01/01/2027', '31/12/2026', '02/12/2026', '30/11/2026'];
  expect(dias.sort(comparator as (a: string, b: string) => number)).toEqual([
    '30/11/2026',
    '02/12/2026',
    '31/12/2026',
    '01/01/2027',
  ]);
});
