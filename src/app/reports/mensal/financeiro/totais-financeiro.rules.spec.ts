/*
 * Feeds `tabelaTotais` one agenda and one sum row in both modes, with and without a package
 * amount, and checks columns, values and the mark of the sum row.
 */
import { tabelaTotais } from './totais-financeiro.rules';

const agenda = (nmAgenda: string, vlPacote: number | null, ordem = 1) => ({
  nmAgenda,
  ordem,
  vlTotal: 100,
  vlPago: 80,
  vlPacote,
});

it.each<[string, boolean, number | null, string[], (number | null)[]]>([
  ['by the day of the money', true, 30, ['Caixa', 'Pacote', 'Caixa + Pacote'], [80, 0, 80]],
  ['without packages', true, null, ['Caixa'], [80]],
  ['by the day of the service', false, 30, ['Total', 'Pago', 'Pacote'], [100, 80, null]],
  ['that without packages', false, null, ['Total', 'Pago'], [100, 80]],
])('%s', (_, caixa, vlPacote, colunas, valores) => {
  // The sum row goes last, as its `vlPacote` decides on the columns. Bia's null becomes 0 by the
  // day of the money and stays null otherwise.
  const tabela = tabelaTotais([agenda('Bia', null), agenda('Total', vlPacote, 3)], caixa);
  expect(tabela.colunas).toEqual(colunas);
  expect(tabela.linhas[0]).toEqual({ nome: 'Bia', valores, total: false });
  expect(tabela.linhas[1].total).toBe(true);
});

it('takes a report without totals', () => {
  expect(tabelaTotais(null, true).linhas).toEqual([]);
});
