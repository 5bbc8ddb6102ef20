/*
 * Checks the pure rules for repeating a booking: which days are kept, what a copy inherits, how a
 * series gets its original, and how changes are sorted and compared. The cases share one booking
 * without a series, whose visit ends at midnight.
 */
import type { Agendamento } from '../../scheduling/agendamento.model';
import {
  type AlteracaoReplica,
  excluirReplica,
  mesmoAtendimento,
  novasReplicas,
  criarReplica,
  ordenarAlteracoes,
  replicasDasBases,
} from './alteracoes-replica.rules';

const base = {
  id: 'b',
  estabelecimento: 'e',
  usuario: 'ana',
  data: '2024-03-25',
  inicio: '23:30',
  termino: '00:00',
  duracao: '00:30',
  agendas: ['a', 'b'],
  servicos: ['s'],
  comanda: 'c',
  situacao: 'Confirmado',
} as Agendamento;
/**
 * Built from a deletion for its day, times and default weekly frequency, then turned into an
 * addition.
 */
const modelo: AlteracaoReplica = {
  ...excluirReplica(base),
  operacao: 'adicionar',
  idBase: 'b',
  automatico: true,
};
const replicar = (vezes: number, fora: string[]) => {
  // Counts the ids handed out, which shows that days left out use none: two kept days end with n2.
  let ids = 0;
  return novasReplicas(
    modelo,
    vezes,
    (data) => fora.includes(data),
    () => `n${++ids}`,
  );
};

it('leaves out holidays and what is there already; the mark is on the last that is really made', () => {
  const novas = replicar(4, ['2024-04-01', '2024-04-22']);
  expect(novas.map(({ id, data, automatico }) => [id, data, automatico])).toEqual([
    ['n1', '2024-04-08', false],
    ['n2', '2024-04-15', true],
  ]);
  // With its single day left out, the result is an empty list, not a later day.
  expect(replicar(1, ['2024-04-01'])).toEqual([]);
});

it('a repetition copies its booking, joins its series, and lasts as long as was typed', () => {
  // Starting at 23:30, one hour ends at 00:30, so the end is derived from the typed duration and
  // wraps past midnight.
  const nova = { ...replicar(1, [])[0], duracao: '01:00' };
  const novo = criarReplica(nova, base);
  expect(novo).toEqual({
    id: 'n1',
    estabelecimento: 'e',
    usuario: 'ana',
    agendas: ['a', 'b'],
    servicos: ['s'],
    data: '2024-04-01',
    inicio: '23:30',
    termino: '00:30',
    duracao: '01:00',
    replica: { original: 'b', frequencia: 'Semanal', automatico: true },
  });
  // Already a repetition itself, so its copies must point to b and not to c.
  const segunda = { ...base, id: 'c', replica: { original: 'b', frequencia: 'Semanal' as const } };
  expect(criarReplica(nova, segunda).replica.original).toBe('b');

  const quinzenal = { ...nova, frequencia: 'Quinzenal' as const };
  // Two changes for b leave one entry with the frequency of the later one; c has a replica already
  // and gets none.
  expect(
    replicasDasBases([nova, quinzenal, { ...nova, idBase: 'c' }], { b: base, c: segunda }),
  ).toEqual({ b: { original: 'b', frequencia: 'Quinzenal', automatico: false } });
  expect(replicasDasBases([excluirReplica(base), nova], { b: base }), 'it is moved').toEqual({});
});

it('orders by day and start, and knows the same visit in another order', () => {
  const linhas = [
    { data: '2024-01-02', inicio: '08:00' },
    { data: '2024-01-01', inicio: '09:00' },
    { data: '2024-01-03', inicio: '' },
  ];
  expect(ordenarAlteracoes(linhas)).toEqual([linhas[2], linhas[1], linhas[0]]);
  expect(mesmoAtendimento(base, { ...base, agendas: ['b', 'a'] })).toBe(true);
  expect(mesmoAtendimento(base, { ...base, servicos: [] })).toBe(false);
});
