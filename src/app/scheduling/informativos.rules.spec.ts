/*
 * Checks how answers to a service's questions are filled from the client's file, merged with those
 * given, and kept or dropped when the questions or the person change.
 */
import { expect, it } from 'vitest';
import {
  comRespostasGuardadas,
  juntarRespostas,
  respostasDoCliente,
  semRespostasDaPessoa,
} from './informativos.rules';

it("answers from the client's file, but never over the customer's own answer", () => {
  const informativos = [
    { id: 'cpf', titulo: 'CPF', tipo: 'cpf', campoCliente: 'cpf' },
    { id: 'rua', titulo: 'Rua', campoCliente: 'localizacao.endereco' },
    { id: 'email', titulo: 'E-mail', campoCliente: 'email' },
    { id: 'alergia', titulo: 'Alergia' },
  ];
  const cliente = { cpf: '123', localizacao: { endereco: 'Rua A' }, email: '' };
  const conhecidas = respostasDoCliente(informativos, cliente);
  expect(conhecidas.map(({ id, valor }) => [id, valor])).toEqual([
    ['cpf', '123'],
    ['rua', 'Rua A'],
  ]);
  const dadas = [
    { id: 'alergia', titulo: 'Alergia', valor: 'Não' },
    { id: 'cpf', titulo: 'CPF', valor: '456' },
    { id: 'rua', titulo: 'Rua', valor: null },
  ];
  // An answer given replaces the known one in its place, a null one does not count, and answers
  // without a known counterpart follow.
  expect(juntarRespostas(conhecidas, dadas).map(({ id, valor }) => [id, valor])).toEqual([
    ['cpf', '456'],
    ['rua', 'Rua A'],
    ['alergia', 'Não'],
  ]);
  // Both cpf and rua have a campoCliente, so they go even where the customer typed the value.
  expect(semRespostasDaPessoa(informativos, dadas)).toEqual([dadas[0]]);
});

it('keeps stored answers to questions that nobody asks any more, and no others', () => {
  const resposta = (id: string, valor: unknown = id) => ({ id, titulo: id, valor });
  const guardadas = [resposta('peso', 31), resposta('cor'), resposta('alergia')];
  const perguntas = [resposta('cor'), resposta('alergia'), resposta('raça')];
  const dadas = [resposta('raça'), resposta('cor', 'preto')];
  // Stored places decide the order: peso 0, cor 1, and raça, never stored, last. The stored
  // alergia is still asked but now unanswered, so it is not brought back.
  expect(comRespostasGuardadas(dadas, guardadas, perguntas)).toEqual([
    guardadas[0],
    dadas[1],
    dadas[0],
  ]);
  // With nothing to keep, the very same array comes back, not a copy.
  expect(comRespostasGuardadas(dadas, null, perguntas)).toBe(dadas);
  expect(comRespostasGuardadas(null, guardadas, null)).toEqual(guardadas);
});
