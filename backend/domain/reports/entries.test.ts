/*
 * Runs the entries route on six records that differ only in their agendas, and compares the ids of
 * the answer as one text. The member in these cases has agenda a and the permission for monthly
 * reports.
 */
import { expect, test } from 'vitest';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { askReport } from '../../testing/report';
import { routes } from './entries';

const entry = (agendaDestino: string | null, agendas: string[]) => ({
  data: '2026-05-04',
  valor: 10,
  agendaDestino,
  agendas,
});
const records = {
  'lancamentos/house': entry(null, []),
  'lancamentos/own': entry('a', []),
  'lancamentos/visit': entry(null, ['a']),
  'lancamentos/other': entry('b', []),
  'lancamentos/otherVisit': entry(null, ['b']),
  'lancamentos/shared': entry(null, ['a', 'b']),
};

// An agenda of true asks for no single one. 'shared' belongs to b as well, yet a member of a who
// asks for b gets nothing. The order of the ids counts too: no entry has a time of its own, so
// they are expected as listed above.
test.each<[string, boolean, string | true, string]>([
  ['an administrator', true, true, 'house own visit other otherVisit shared'],
  ['an administrator who asks for one agenda', true, 'b', 'other otherVisit shared'],
  ['a member', false, true, 'house own visit shared'],
  ['a member who asks for another agenda', false, 'b', ''],
])('%s gets the entries of the right agendas', async (_, administrator, agenda, expected) => {
  const permissoes = [PermissoesProfissional.financeiroPodeVisualizarRelatoriosMensais];
  const rows = await askReport<{ id: string }[]>(
    routes[0],
    { agenda, mes: '2026-05' },
    records,
    administrator ? undefined : { agendas: ['a'], permissoes },
  );
  expect(rows.map(({ id }) => id).join(' ')).toBe(expected);
});
