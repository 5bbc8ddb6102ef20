/*
 * Checks how `completarRespostas` joins the answers known from a client's file with those already
 * given, using one small client and three questions.
 */
import type { Cliente } from '../../clients/cliente.model';
import type { InformativoServico } from '../../core/establishment/servico.model';
import { completarRespostas } from './perguntas.rules';

/**
 * Without `campoCliente` the question is tied to no field of the file, as with 'livre'.
 */
const pergunta = (id: string, campoCliente?: string): InformativoServico => ({
  id,
  titulo: id,
  campoPreenchimento: true,
  campoCliente,
});
const resposta = (id: string, valor: unknown) => ({ id, titulo: id, mostrar: false, valor });
/**
 * Has no `rg`, so the question tied to it must yield no answer in any case below.
 */
const cliente = { usuario: 'ana', cpf: '1', localizacao: { endereco: 'Rua A' } } as Cliente;
const perguntas = [pergunta('livre'), pergunta('cpf', 'cpf'), pergunta('rg', 'rg')];

it.each([
  ['takes what the file knows', null, [resposta('cpf', '1')]],
  ['keeps a given answer', [resposta('cpf', '2')], [resposta('cpf', '2')]],
  ['fills an empty answer', [resposta('cpf', '')], [resposta('cpf', '1')]],
  [
    'leaves the others as they are',
    [resposta('livre', 'x')],
    [resposta('cpf', '1'), resposta('livre', 'x')],
  ],
])('%s', (_, atuais, esperado) => {
  expect(completarRespostas(perguntas, cliente, atuais)).toEqual(esperado);
});

// The second expectation gives an answer and still wants null: null says that the file adds
// nothing, not that there are no answers.
it('reads inside records, and has nothing to add without a file', () => {
  const endereco = [pergunta('rua', 'localizacao.endereco')];
  expect(completarRespostas(endereco, cliente, null)).toEqual([resposta('rua', 'Rua A')]);
  expect(completarRespostas(endereco, null, [resposta('rua', 'B')])).toBeNull();
});
