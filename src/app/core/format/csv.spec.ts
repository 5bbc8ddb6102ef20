import { formatarRetornoCsv } from './csv';
import { formatarValor } from './numbers';

it.each([
  [1234567.89, (p: { value: number }) => formatarValor(p.value, 'valor'), '1234567,89'],
  [-3, () => 'R$ -3,00', '-3,00'],
  [1234.5, undefined, 1234.5],
  ['=HYPERLINK("http://x")', undefined, '\'=HYPERLINK("http://x")'],
  ['x', () => '@SUM(A1)', "'@SUM(A1)"],
  ['a-b', undefined, 'a-b'],
])('exports the cell %s', (value, valueFormatter, esperado) => {
  const column = { getColDef: () => ({ valueFormatter }) };
  expect(formatarRetornoCsv({ value, column })).toBe(esperado);
});
