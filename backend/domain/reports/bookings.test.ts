import { expect, test } from 'vitest';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { openStores } from '../../documents/stores';
import { routes } from './bookings';

const E = '/estabelecimentos/e';
const { agendaPodeVisualizarTodasAgendas: todas, financeiroPodeVisualizarRelatoriosMensais } =
  PermissoesProfissional;

test.each<[string, object, string[], string | true, string]>([
  ['an administrator', { administrador: true }, [], true, '1 2 3 4'],
  ['who may see all', {}, [todas, financeiroPodeVisualizarRelatoriosMensais], true, '1 2 3 4'],
  ['who sees all agendas, but no reports', {}, [todas], true, '1 2'],
  ['a member', {}, [], true, '1 2'],
  ['a member who asks for another agenda', {}, [], 'b', '2'],
  ['a member who asks for a strange agenda', {}, [], 'c', ''],
])('%s gets the bookings of the right agendas', async (_, roles, permissoes, agenda, expected) => {
  const db = (await openStores(null)).get('teste').documents;
  const agendas = [['a'], ['a', 'b'], ['c'], []];
  const replica = { automatico: true };
  await db.commit([
    { set: '/contas/u', value: { usuario: 'p' } },
    { set: '/permissoes/p', value: { estabelecimentos: { e: { profissional: true, ...roles } } } },
    { set: `${E}/profissionais/p`, value: { agendas: ['a'], permissoes } },
    ...agendas.map((held, i) => ({
      set: `${E}/agendamentos/${i + 1}`,
      value: { data: '2026-05-04', inicio: `1${i}:00`, agendas: held, replica },
    })),
  ]);
  const body = { agenda, filtros: ['mensal'], mes: '2026-05' };
  const session = { uid: 'u', phone: null };
  const reports = routes.filter(({ method }) => method === 'POST');
  expect(reports).toHaveLength(2);
  for (const { answer } of reports) {
    const { registros } = (await answer({ path: { e: 'e' }, body, db, session })) as {
      registros: { id: string }[];
    };
    expect(registros.map(({ id }) => id).join(' ')).toBe(expected);
  }
});
