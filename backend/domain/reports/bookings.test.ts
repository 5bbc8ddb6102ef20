/*
 * Puts one set of stored visits before both booking routes as different callers, and compares the
 * ids that come back. A second case asks the first route for single services and compares the
 * amounts. The records, the question and the member go into askReport together, so each case
 * stands alone.
 */
import { expect, test } from 'vitest';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { askReport } from '../../testing/report';
import { routes } from './bookings';

const { agendaPodeVisualizarTodasAgendas: todas, financeiroPodeVisualizarRelatoriosMensais } =
  PermissoesProfissional;

test.each<[string, PermissoesProfissional[] | null, string | true, string]>([
  ['an administrator', null, true, '1 2 3 4'],
  ['who may see all', [todas, financeiroPodeVisualizarRelatoriosMensais], true, '1 2 3 4'],
  ['who sees all agendas, but no reports', [todas], true, '1 2'],
  ['a member', [], true, '1 2'],
  ['a member who asks for another agenda', [], 'b', ''],
  ['a member who asks for a strange agenda', [], 'c', ''],
])('%s gets the bookings of the right agendas', async (_, permissoes, agenda, expected) => {
  // The hour is a digit after '1', so 0 starts at 10:00 and 3 at 13:00, which fixes the order of
  // the expected ids. With automatico set on each visit, the route for continuous series returns
  // them too.
  const visit = (hour: number, agendas: string[]) => ({
    data: '2026-05-04',
    inicio: `1${hour}:00`,
    agendas,
    replica: { automatico: true },
  });
  const records = {
    'agendamentos/1': visit(0, ['a']),
    'agendamentos/2': visit(1, ['a', 'b']),
    'agendamentos/3': visit(2, ['c']),
    'agendamentos/4': visit(3, []),
  };
  // Null stands for the administrator, who is passed as no member at all; an empty list is a
  // member with agenda 'a' and no rights.
  const member = permissoes ? { agendas: ['a'], permissoes } : undefined;
  expect(routes).toHaveLength(2);
  for (const route of routes) {
    const { registros } = await askReport<{ registros: { id: string }[] }>(
      route,
      { agenda, mes: '2026-05' },
      records,
      member,
    );
    expect(registros.map(({ id }) => id).join(' ')).toBe(expected);
  }
});

test('asked for a service, a visit counts with what that service brings', async () => {
  const visit = {
    data: '2026-05-04',
    cobrado: true,
    servicos: ['cut', 'beard'],
    valores: { cut: 60, beard: 40 },
    valor: 100,
  };
  const worth = async (question: object) => {
    const { registros } = await askReport<{ registros: { valor: number }[] }>(
      routes[0],
      { mes: '2026-05', ...question },
      { 'agendamentos/1': visit },
    );
    return registros.map(({ valor }) => valor);
  };
  expect(await worth({})).toEqual([100]);
  // Of the 100 only the 40 of 'beard' remain.
  expect(await worth({ filtros: ['mensal', 'servico'], servico: ['beard'] })).toEqual([40]);
});
