/*
 * Checks the wording of the question asked before a format change, for both formats and for
 * singular, plural and absent counts.
 */
import { FormatoFidelizacao } from '../../../core/enums/fidelizacao';
import { perguntaFormato } from './formato.rules';

// The last row expects no mention of own points anywhere; its s flag lets the dot cross the blank
// lines between paragraphs.
it.each([
  ['Cashback', { servicos: 2, itens: 1 }, /2 serviços e 1 item do cardápio têm .* em reais/],
  ['Cashback', { servicos: 1, itens: 0 }, /1 serviço tem pontuação própria.* em reais/],
  ['Pontos', { servicos: 0, itens: 3 }, /3 itens do cardápio têm .* em pontos/],
  ['Pontos', { servicos: 0, itens: 0 }, /^(?!.*pontuação própria).*$/s],
] as const)('who changes the format to %s with %o is told what it does', (nome, numeros, texto) => {
  const pergunta = perguntaFormato(FormatoFidelizacao[nome], numeros);
  expect(pergunta).toMatch(texto);
  expect(pergunta).toContain(nome === 'Cashback' ? 'cada ponto passa a valer' : 'a ser 1 ponto');
});
