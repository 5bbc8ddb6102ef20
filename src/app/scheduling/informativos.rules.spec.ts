import { expect, it } from 'vitest';
import { juntarRespostas, respostasDoCliente, semRespostasDaPessoa } from './informativos.rules';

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
  expect(juntarRespostas(conhecidas, dadas).map(({ id, valor }) => [id, valor])).toEqual([
    ['cpf', '456'],
    ['rua', 'Rua A'],
    ['alergia', 'Não'],
  ]);
  expect(semRespostasDaPessoa(informativos, dadas)).toEqual([dadas[0]]);
});
