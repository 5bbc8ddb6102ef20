/*
 * Runs the ranking route over a handful of stored records of May 2026 and checks which clients get
 * a row, in which order and with what total.
 */
import { expect, test } from 'vitest';
import type { LinhaRankingClientes } from '../../../src/app/reports/relatorios.model';
import { askReport } from '../../testing/report';
import { routes } from './ranking';

test('ranks who came, ordered or bought a package, and nobody who brought none of it', async () => {
  const day = { data: '2026-05-04', valor: 30 };
  const rows = await askReport<LinhaRankingClientes[]>(
    routes[0],
    { mes: '2026-05' },
    {
      ...Object.fromEntries(
        ['Ana', 'Bia', 'Caio', 'Davi'].map((nome) => [`clientes/${nome}`, { nome }]),
      ),
      'agendamentos/1': { ...day, usuario: 'Ana', cobrado: true, valor: 50 },
      'lancamentos/2': { ...day, cliente: 'Bia', tipo: 'Pacote', valor: 40 },
      'restaurante/pedidos/realizados/3': { ...day, cliente: 'Caio' },
      'lancamentos/4': { ...day, cliente: 'Davi', tipo: 'Entrada' },
      'lancamentos/5': { ...day, cliente: 'Ana', tipo: 'Saída' },
    },
  );
  // Davi has only a plain entry, so no row. Ana's outgoing 30 leaves her total at the 50 of her
  // booking, and Caio's 30 is the default of `day`.
  expect(rows.map(({ nmCliente, vlTotal }) => [nmCliente, vlTotal])).toEqual([
    ['Ana', 50],
    ['Bia', 40],
    ['Caio', 30],
  ]);
});
