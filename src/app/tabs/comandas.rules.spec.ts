/*
 * Checks the rules of the tabs on plain objects, without a service or a database: the queue of
 * each agenda from open tabs and confirmed bookings, what a form leaves to be written, and the day
 * on which something added counts. The two helpers build just the fields that the queue reads.
 */
import { comandaParaSalvar, diaDoConsumo, filasPorAgenda } from './comandas.rules';

const comanda = (id: string, ...agendas: string[]) => ({ id, agendas });
const agendamento = (da: string | null, ...agendas: string[]) => ({ comanda: da, agendas });

it.each([
  ['a tab waits for all its agendas', [comanda('1', 'a', 'b')], [], { a: 1, b: 1 }],
  ['its booking takes over', [comanda('1', 'a', 'b')], [agendamento('1', 'a')], { a: 1, b: 1 }],
  [
    'a client with two bookings waits twice',
    [comanda('1', 'a')],
    [agendamento('1', 'a'), agendamento('1', 'a')],
    { a: 2 },
  ],
  [
    'a booking of another tab does not',
    [comanda('1', 'a'), comanda('2', 'a')],
    [agendamento('2', 'a')],
    { a: 2 },
  ],
  ['without a tab', [{ id: '1' }], [agendamento(null, 'a', 'b')], { a: 1, b: 1 }],
])('the queue of each agenda: %s', (_caso, comandas, agendamentos, filas) => {
  expect(filasPorAgenda(comandas, agendamentos)).toEqual(filas);
});

it('writes what was changed in the form, and leaves out what only looks different in it', () => {
  const guardada = { id: 'c', data: '2027-01-10', clienteNaoCadastrado: { nome: 'Ana' } };
  const formulario = {
    data: '2027-01-10',
    agendas: [],
    cliente: null,
    observacoes: 'Janela',
    clienteNaoCadastrado: { nome: 'Ana', telefone: null, dependente: null },
  };
  // `observacoes` is the one field that differs. The three fields of the group count as equal to
  // the stored name alone, because null and missing are the same there.
  expect(comandaParaSalvar(formulario, { ...guardada, agendas: [] })).toEqual({
    id: 'c',
    observacoes: 'Janela',
  });
  // Without the name the group compares as null, which differs from the stored Ana; written is the
  // form's own value, nulls included.
  const clienteNaoCadastrado = { ...formulario.clienteNaoCadastrado, nome: null };
  expect(comandaParaSalvar({ ...formulario, clienteNaoCadastrado }, guardada)).toMatchObject({
    clienteNaoCadastrado: { nome: null },
  });
});

it.each([
  ['2027-01-10', 'Aberta', '00:05', '2027-01-11'],
  ['2027-01-10', 'Fechada', '00:05', '2027-01-10'],
  ['2027-01-08', 'Aberta', '00:05', '2027-01-08'],
  ['2027-01-10', 'Aberta', '09:00', '2027-01-10'],
  ['2027-01-11', 'Aberta', '09:00', '2027-01-11'],
  ['2027-01-12', 'Aberta', '00:05', '2027-01-12'],
] as const)('what is added to a tab of %s, %s, at %s is of %s', (data, situacao, hora, dia) => {
  // Only the first row is open, of yesterday and before 06:00 at once, so only it moves to today.
  const agora = { hoje: '2027-01-11', ontem: '2027-01-10', hora };
  expect(diaDoConsumo({ data, situacao }, agora)).toBe(dia);
});
