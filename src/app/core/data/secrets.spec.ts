/*
 * Checks that copies made for the log drop secret fields at any depth, and that tokens in
 * addresses are masked.
 */
import { parametrosSemSegredos, semSegredos, semToken } from './secrets';

it('leaves secrets out of a copy and keeps values with a class whole', () => {
  const data = new Date();
  const valor = {
    telefone: { numero: '+5511999990000', token: 'a' },
    lista: [{ tokenPush: 'b', idToken: 'c', data }],
    cartao: { numero: '4111 1111 1111 1111', titular: 'ANA' },
    cvv: '123',
  };
  const copia = semSegredos(valor);
  // `toEqual` passes over keys that hold undefined, which is how `numero` inside `cartao` is
  // blanked; `tokenPush` goes because the pattern matches the start of a name.
  expect(copia).toEqual({
    telefone: { numero: '+5511999990000' },
    lista: [{ data }],
    cartao: { titular: 'ANA' },
  });
  expect(copia.lista[0].data).toBe(data);
  // The copy is built anew, so the caller's own object keeps its token.
  expect(valor.telefone.token).toBe('a');
});

it('leaves the SMS code out of the parameters of its check', () => {
  const params = { telefone: '1', codigo: '123456' };
  expect(parametrosSemSegredos('validarCodigoSmsVerificacao', params)).toEqual({ telefone: '1' });
  expect(parametrosSemSegredos('outra', params)).toEqual(params);
});

it('hides the identity token in an address', () => {
  expect(semToken('/relatorio/2026/eyJhbGciOi.eyJzdWIi.as-d_f')).toBe('/relatorio/2026/(token)');
});
