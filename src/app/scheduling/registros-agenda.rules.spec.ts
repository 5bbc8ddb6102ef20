/*
 * Checks how bookings become rows: which of them share one, how stages get rows of their own on a
 * chosen agenda, and how a shared row is parted again.
 */
import type { Agendamento } from './agendamento.model';
import { continua, linhasAgendamentos, linhasPartidas } from './registros-agenda.rules';

it('puts bookings of the same start and services into one row, and stages into rows of their own', () => {
  const base = { data: '2026-05-04', inicio: '09:00', servicos: ['x', 'y'] };
  const etapa = (id: string, agenda: string, inicio: string) => ({ id, agenda, inicio });
  const agendamentos = [
    { ...base, id: '1' },
    { ...base, id: '2' },
    { ...base, id: '3', servicos: ['y', 'x'] },
    {
      ...base,
      id: '4',
      etapas: [etapa('e', 'a', '10:00'), etapa('f', 'b', '10:30'), etapa('g', 'a', '11:00')],
    },
  ] as Agendamento[];
  // Writes a row as its time and the ids in it, a stage's id right behind that of its booking, as
  // in '10:00 4e'.
  const linhas = (agenda?: string, agrupar?: boolean) =>
    linhasAgendamentos(agendamentos, agenda, agrupar).map(({ horario, registros }) =>
      [horario, ...registros.map((r) => r.agendamento.id + (r.etapa?.id ?? ''))].join(' '),
    );
  expect(linhas()).toEqual(['09:00 1 2 4', '09:00 3']);
  // Stage f lies on agenda b and drops out. Booking 3 stays apart because the order of its
  // services is part of the key.
  expect(linhas('a')).toEqual(['09:00 1 2', '09:00 3', '10:00 4e', '11:00 4g']);
  expect(linhas('a', false)).toEqual(['09:00 1', '09:00 2', '09:00 3', '10:00 4e', '11:00 4g']);
});

it('parts a shared row into one for each booking, which go on from the first', () => {
  const base = { data: '2026-05-04', inicio: '09:00', servicos: ['x'] };
  const agendamentos = [
    { ...base, id: '1' },
    { ...base, id: '2' },
    { ...base, id: '3', inicio: '10:00' },
  ];
  const linhas = linhasPartidas(linhasAgendamentos(agendamentos as Agendamento[]));
  // Only the second part of a shared row goes on; booking 3 was alone in its row and has no part
  // number.
  expect(linhas.map((linha) => [linha.id, linha.horario, continua(linha)])).toEqual([
    ['1', '09:00', false],
    ['2', '09:00', true],
    ['3', '10:00', false],
  ]);
});
