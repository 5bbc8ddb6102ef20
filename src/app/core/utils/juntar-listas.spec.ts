/*
 * Checks the merge of two people's edits as a table, one row for each combination of adding,
 * removing, changing and reordering.
 */
import { juntarListas } from './juntar-listas';

const [a, b, c, d] = ['a', 'b', 'c', 'd'].map((id) => ({ id }));
/**
 * Has neither `id` nor `valor`, so it matches no stored entry and is kept as an addition.
 */
const nova = { base64: 'data:' };
const comEndereco = { ...a, url: 'https://' };

// Entries untouched in `minha` are taken from the list as stored by now, which is why
// `comEndereco` replaces `a`. Texts have no key to match by, hence null.
it.each<[string, unknown[], unknown[], unknown[], unknown[] | null]>([
  // what, mine, before, by now, together
  ['both added', [a, nova], [a], [a, b], [a, nova, b]],
  ['both began', [nova], [], [b], [nova, b]],
  ['I removed, they added', [b], [a, b], [a, b, c], [b, c]],
  ['they removed, I added', [a, b, nova], [a, b], [b], [b, nova]],
  ['they removed all', [a, nova], [a], [], [nova]],
  ['they changed one', [a, b, nova], [a, b], [comEndereco, b], [comEndereco, b, nova]],
  ['both changed one', [{ ...a, n: 1 }], [a], [{ ...a, n: 2 }], [{ ...a, n: 1 }]],
  ['I ordered them anew', [c, b, a], [a, b, c], [a, b, c, d], [c, b, a, d]],
  ['pairs', [{ valor: 'x' }], [], [{ valor: 'y' }], [{ valor: 'x' }, { valor: 'y' }]],
  ['plain texts', ['x'], [], ['y'], null],
])('%s', (_, minha, antes, agora, juntas) => {
  expect(juntarListas(minha, antes, agora)).toEqual(juntas);
});
