import {
  falta,
  itensVisiveis,
  type ItemTreeview,
  marcarItem,
  marcarValor,
  montarItens,
  status,
  valoresMarcados,
} from '../src/app/forms/form-campo-treeview/arvore.rules';
import { report, text } from './report';
import { time } from './timing';

/** With so many clients in nested groups, a click must be through within a frame. */
const CLIENTES = 10_000;
const LIMITE_MS = 16;
const CLIQUES = 200;
const LINHAS_NA_TELA = 30;

const folha = (id: number) => ({ valor: id, label: `Cliente ${id}` });
const grupo = (label: string, filhos: object[]) => ({ valor: label, label, filhos });
const agrupar = (nome: string, nos: object[], tamanho: number) =>
  Array.from({ length: nos.length / tamanho }, (_, i) =>
    grupo(`${nome} ${i}`, nos.slice(i * tamanho, (i + 1) * tamanho)),
  );
const clientes = Array.from({ length: CLIENTES }, (_, i) => folha(i));
const opcoes = agrupar('Cidade', agrupar('Bairro', clientes, 20), 25) as never[];

const abertura = time(() => montarItens(opcoes, true));
const itens = abertura.result;
const abertos = new Uint8Array(itens.length).fill(1);

/** All that a click makes the field do: the new marks, the form's value, the rows, and the boxes of those on screen. */
function clicar(marcas: Int32Array, item: ItemTreeview) {
  const novas = marcarItem(itens, marcas, item, falta(itens, marcas, item));
  const visiveis = itensVisiveis(itens, abertos, null, null);
  const caixas = visiveis.slice(0, LINHAS_NA_TELA).map((linha) => status(linha, novas));
  return { marcas: novas, valor: valoresMarcados(itens, novas), caixas };
}

/** The plain way: one flag a row; every group looks through its descendants, and every row through its ancestors. */
function clicarSimples(marcadas: boolean[], item: ItemTreeview) {
  const novas = marcadas.slice().fill(!marcadas[item.indice], item.indice, item.fim);
  for (let i = itens.length - 1; i >= 0; i--) {
    const { fim } = itens[i];
    if (fim > i + 1) novas[i] = novas.slice(i + 1, fim).every(Boolean);
  }
  const valor = itens.filter(({ indice, fim }) => fim === indice + 1 && novas[indice]);
  const visiveis = itens.filter(({ pai }) => {
    while (pai >= 0 && abertos[pai]) pai = itens[pai].pai;
    return pai < 0;
  });
  return { marcadas: novas, valor: valor.map((linha) => linha.valor), visiveis };
}

// The row that marks everything, then groups and single clients all over the tree.
const alvos = Array.from({ length: CLIQUES }, (_, i) => itens[(i * 53) % itens.length]);
let marcas = marcarValor(itens, [], 'valor');
let marcadas = itens.map(() => false);
const tempos: number[] = [];
const temposSimples: number[] = [];
for (const alvo of alvos) {
  const { ms, result } = time(() => clicar(marcas, alvo));
  const simples = time(() => clicarSimples(marcadas, alvo));
  marcas = result.marcas;
  marcadas = simples.result.marcadas;
  tempos.push(ms);
  temposSimples.push(simples.ms);
  if ((result.valor?.length ?? 0) !== simples.result.valor.length) {
    throw new Error(`Both ways must mark the same clients (row ${alvo.indice})`);
  }
}

const media = (valores: number[]) => valores.reduce((a, b) => a + b) / valores.length;
report(`slowest click in a tree of ${CLIENTES} clients`, Math.max(...tempos), 'ms', {
  atMost: LIMITE_MS,
  beside: `recounting every group ${text(Math.max(...temposSimples))}`,
});
report('mean click', media(tempos), 'ms', {
  beside: `recounting every group ${text(media(temposSimples))}`,
});
report('opening the tree', abertura.ms, 'ms');
