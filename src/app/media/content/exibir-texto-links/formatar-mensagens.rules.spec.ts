/*
 * Checks how formatarMensagens cuts a text into plain pieces and addresses.
 */
import { formatarMensagens } from './formatar-mensagens.rules';

it.each([
  ['Veja https://a.com/x, e volte', ['Veja ', '<https://a.com/x,>', ' e volte']],
  ['https://a.com e\nhttps://a.com', ['<https://a.com>', ' e\n', '<https://a.com>']],
  ['http://a.com ou a.com\n', ['http://a.com ou a.com\n']],
  ['', []],
  [null, []],
])('finds the addresses in %j', (texto, esperados) => {
  // Angle brackets mark the links, so one list of strings shows kind, content and order.
  const trechos = formatarMensagens(texto).map((t) => (t.tipo === 'link' ? `<${t.url}>` : t.texto));
  expect(trechos).toEqual(esperados);
});
