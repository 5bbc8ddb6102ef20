/*
 * Checks that a full device and a lost connection, both coded `unavailable`, get different
 * messages, and that an error without a code keeps its own.
 */
import { mensagemGravacao, SEM_CONEXAO, SEM_ESPACO } from './writes';

it.each([
  [{ code: 'unavailable', message: 'Failed to persist write: QuotaExceededError' }, SEM_ESPACO],
  [{ code: 'unavailable', message: 'The client is offline.' }, SEM_CONEXAO],
  [{ message: 'Já foi pago!' }, 'Já foi pago!'],
])('says why %j was not saved', (erro, mensagem) => {
  expect(mensagemGravacao(erro)).toBe(mensagem);
});
