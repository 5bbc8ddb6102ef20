import { buscarRegistros } from '../src/app/core/format/search';
import { buscarPalavras } from '../src/app/core/format/word-index';
import { buscarItens } from '../src/app/orders/editor/busca-itens.rules';
import type { NoItem } from '../src/app/restaurant/cardapio-publicado.model';
import { report } from './report';
import { time } from './timing';

/** Among this many options with three fields, the matching words must answer a key press within a frame. */
const OPCOES = 15_000;
const LIMITE_MS = 16;

const NOMES = 'Ana Maria João Antônio Conceição Luís Guilherme Beatriz Sebastião Inês'.split(' ');
const SOBRENOMES = 'Souza Assunção Pereira Gonçalves Araújo Lima Ribeiro Magalhães Brandão'.split(
  ' ',
);
const CHAVES = ['label', 'extras.apelido', 'extras.telefone'];

const opcoes = Array.from({ length: OPCOES }, (_, i) => {
  const nome = NOMES[i % NOMES.length];
  const sobrenomes = [i, i * 7 + 3].map((n) => SOBRENOMES[n % SOBRENOMES.length]).join(' ');
  return {
    valor: String(i),
    label: `${nome} ${sobrenomes}`,
    extras: {
      apelido: `${nome.slice(0, 3)} ${i}`,
      telefone: `(11) 9${String(10_000_000 + i * 37)}`,
    },
  };
});

const indice = time(() => buscarPalavras('a', opcoes, CHAVES)).ms;
// As the server delivers it: every record is a new object, one has changed.
const entrega = opcoes.map((opcao) => ({ ...opcao, extras: { ...opcao.extras } }));
entrega[7].label = 'Outro Nome';
const mudanca = time(() => buscarPalavras('a', entrega, CHAVES)).ms;

// Typed key by key: common and rare terms, and one that no record holds.
const teclas = ['conceicao magalhaes', 'souza 14999', '98765', 'xilofone'].flatMap((termo) =>
  Array.from(termo, (_, i) => termo.slice(0, i + 1)),
);
const tempos = teclas.map((termo) => time(() => buscarPalavras(termo, opcoes, CHAVES)).ms);
const pior = Math.max(...tempos);

buscarRegistros('xilofone', opcoes, CHAVES);
const tolerante = time(() => buscarRegistros('gonsalves sebastiao', opcoes, CHAVES)).ms;

report(`slowest key press, among ${OPCOES} options`, pior, 'ms', { atMost: LIMITE_MS });
report('index, once a list', indice, 'ms');
report('index, after one record changed', mudanca, 'ms');
report('tolerant search, after a pause', tolerante, 'ms');

/** The editor of an order offers at each key what resembles the typed words, too. */
const ITENS = 400;
const PRATOS = 'Pizza Lasanha Ravióli Nhoque Risoto Filé Salada Suco Vinho Pudim'.split(' ');
const SABORES = 'calabresa quatro queijos, frango catupiry, manga, da casa, da serra'.split(', ');
const itens = Array.from({ length: ITENS }, (_, i) => {
  const label = `${PRATOS[i % PRATOS.length]} ${SABORES[(i * 7) % SABORES.length]} ${i}`;
  return { valor: String(i), label, extras: { codigo: String(1000 + i) } };
}) as NoItem[];
const digitados = ['raviolli quejo', 'suco de manga', 'pitsa calabreza'].flatMap((termo) =>
  Array.from(termo, (_, i) => termo.slice(0, i + 1)),
);
const piorItem = Math.max(
  ...digitados.map((termo) => time(() => buscarItens(termo, itens, false)).ms),
);
report(`slowest key press, among ${ITENS} items of a menu`, piorItem, 'ms', { atMost: LIMITE_MS });
