/*
 * Passes markup through `limparHtml` and compares what is left: web links gain a target and rel,
 * while scripts, images, ids and handlers go.
 */
import { limparHtml } from './html';

// Browsers ignore leading spaces and tabs inside an address, so ` java\tscript:` counts as
// `javascript:` and must go too.
it.each([
  [
    '<a href="https://x.com" onclick="f()">x</a>',
    '<a href="https://x.com" target="_system" rel="noopener">x</a>',
  ],
  ['<a href="javascript:alert(1)">x</a>', '<a>x</a>'],
  ['<a href=" java\tscript:alert(1)">x</a>', '<a>x</a>'],
  // Text that looks like a link's attribute stays text.
  ['<p class="a" title="b">href="x"</p>', '<p class="a">href="x"</p>'],
  ['<p href="https://x.com" id="a" style="color: red">x</p>', '<p style="color: red">x</p>'],
  ['<p style="color: rgb(1, 2, 3)">x</p>', '<p style="color: rgb(1, 2, 3)">x</p>'],
  // An address in a style would tell its owner who reads the text.
  ['<p style="background: u\\72l(https://x.com/a.png) red">x</p>', '<p>x</p>'],
  ['<p style="list-style: image-set(\'//x.com/a\' 1x)">x</p>', '<p>x</p>'],
  ['<p style="--a: url(//x.com)">x</p>', '<p>x</p>'],
  ['<ol start="3" id="a"><li>x</li></ol>', '<ol start="3"><li>x</li></ol>'],
  [
    '<table><tbody><tr><td colspan="2" width="9">x</td></tr></tbody></table>',
    '<table><tbody><tr><td colspan="2">x</td></tr></tbody></table>',
  ],
  ['<script>f()</script><img src=x onerror=f()><h1>Oi</h1>', '<h1>Oi</h1>'],
  [null, ''],
])('cleans %s', async (html, limpo) => {
  // Both sides are parsed and compared as nodes, so the order of attributes doesn't matter. A
  // template's content is inert: its scripts don't run.
  const modelo = document.createElement('template');
  modelo.innerHTML = limpo;
  const saida = document.createElement('template');
  saida.innerHTML = await limparHtml(html);
  expect(saida.content.isEqualNode(modelo.content)).toBe(true);
});
