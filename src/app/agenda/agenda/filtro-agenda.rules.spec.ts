/*
 * Checks by table which form values make a filter complete, with choices given both as plain
 * values and as options.
 */
import { montarFiltro } from './filtro-agenda.rules';

const data = '2027-01-10';
const todas = { valor: true, label: 'Todas' };

it.each([
  { tipoFiltro: 'data', agenda: 'a', data, completo: true },
  { tipoFiltro: 'data', agenda: 'a', data: null, completo: false },
  { tipoFiltro: 'cliente', agenda: 'a', data, completo: false },
  { tipoFiltro: 'cliente', agenda: 'a', data, cliente: { valor: 'x', label: 'X' }, completo: true },
  { tipoFiltro: { valor: 'maisRecentes', label: '' }, agenda: todas, data: null, completo: true },
  { tipoFiltro: 'maisRecentes', agenda: null, data, completo: false },
])('tells whether anything is missing: %o', ({ completo, cliente = null, ...valores }) => {
  // The establishment is fixed, so the row alone decides; a row without cliente passes null for
  // it.
  expect(montarFiltro('salao', { ...valores, cliente }).completo).toBe(completo);
});
