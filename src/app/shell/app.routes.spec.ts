/*
 * Reads the first words from the real route table, so renaming one of these four areas fails here;
 * further words may join them.
 */
import { primeirasPalavras } from '../core/navigation/navegacao.rules';
import { ROTAS_APP } from './app.routes';

it('the addresses of the app begin with words that no establishment may be called', () => {
  const palavras = primeirasPalavras(ROTAS_APP);
  expect(palavras).toEqual(expect.arrayContaining(['admin', 'cadastro', 'e', 'localizacao']));
  expect(palavras).not.toContain('');
});
