/*
 * Checks how a text is cut into plain pieces and addresses, in their order; null and an empty text
 * both give no pieces.
 */
import { separarLinks } from './separar-links.rules';

it.each([
  ['Veja https://a.com/x, e volte', ['Veja ', '<https://a.com/x,>', ' e volte']],
  ['https://a.com e\nhttps://a.com', ['<https://a.com>', ' e\n', '<https://a.com>']],
  ['http://a.com ou a.com\n', ['http://a.com ou a.com\n']],
  ['', []],
  [null, []],
])('finds the addresses in %j', (texto, esperados) => {
  // Angle brackets mark the links, so plain strings show the kind too.
  const trechos = separarLinks(texto).map((t) => (t.tipo === 'link' ? `<${t.texto}>` : t.texto));
  expect(trechos).toEqual(esperados);
});
