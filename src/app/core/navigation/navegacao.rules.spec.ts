/*
 * Checks the pure navigation rules without a router: tables of a history, a path and a level with
 * the move they must give, and of typed addresses with what is opened.
 */
import { completarEndereco, proximoHistorico } from './navegacao.rules';

describe('proximoHistorico', () => {
  // Negative levels count from the end: with three entries, -1 becomes 3 - 1 + 1 = 3 and keeps two
  // below /c, while -9 is clamped to 0 and acts like no level.
  it.each([
    { de: '/ /a /b', para: '/c', da: 'avancar / /a /b /c' },
    { de: '/ /a /b', para: '/c', nivel: 0, da: 'avancar / /a /b /c' },
    { de: '/ /a /b', para: '/c', nivel: -1, da: 'avancar / /a /c' },
    { de: '/ /a /b', para: '/c', nivel: -2, da: 'avancar / /c' },
    { de: '/ /a /b', para: '/c', nivel: -3, da: 'raiz /c' },
    { de: '/ /a /b', para: '/c', nivel: -9, da: 'avancar / /a /b /c' },
    { de: '/ /a /b', para: '/c', nivel: 2, da: 'avancar / /c' },
    { de: '/ /a /b', para: '/c', nivel: 9, da: 'avancar / /a /b /c' },
    { de: '/ /a /b', para: '/c', nivel: 1, da: 'raiz /c' },
    { de: '/ /a /b', para: '/a', da: 'voltar / /a' },
    { de: '/ /a /b /c', para: '/a', nivel: 3, da: 'voltar / /a' },
    { de: '/ /a /b', para: '/a', nivel: 1, da: 'raiz /a' },
    { de: '/ /a /b', para: '/b', da: null },
    { de: '/ /a /b', para: '/b', nivel: -1, da: null },
    { de: '/ /a /b', para: '/b', nivel: 1, da: 'raiz /b' },
  ])('$de, then $para at level $nivel: $da', ({ de, para, nivel, da }) => {
    // A null result passes through unjoined, so the rows without a move compare with null itself.
    const movimento = proximoHistorico(de.split(' '), para, nivel);
    expect(movimento && [movimento.transicao, ...movimento.historico].join(' ')).toBe(da);
  });
});

it.each([
  [' salao.com.br/termos ', 'https://salao.com.br/termos'],
  ['http://salao.com.br', 'http://salao.com.br'],
  ['tel:+5511999998888', 'tel:+5511999998888'],
  ['/arquivos/a.pdf', '/arquivos/a.pdf'],
])('opens %s as %s', (digitado, url) => expect(completarEndereco(digitado)).toBe(url));
