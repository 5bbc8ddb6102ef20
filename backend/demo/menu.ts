import { FormaRetirada } from '../../src/app/core/enums/pedido';
import type { Write } from '../types';
import type { Estabelecimento } from './records';

interface Categoria {
  nome: string;
  pai?: string;
  campos?: object;
  ingredientes?: string[];
  itens?: Item[];
}

interface Item {
  nome: string;
  valor: number | null;
  ingredientes?: string[];
  campos?: object;
}

const CATEGORIAS: Categoria[] = [
  { nome: 'Massas', campos: { desconto: 10 } },
  {
    nome: 'Recheadas',
    pai: 'Massas',
    ingredientes: ['Queijo colonial', 'Nozes'],
    itens: [
      { nome: 'Ravióli de ricota', valor: 54, ingredientes: ['Queijo colonial', 'Nozes'] },
      { nome: 'Capeletti na manteiga', valor: 49.9 },
    ],
  },
  {
    nome: 'Longas',
    pai: 'Massas',
    itens: [
      { nome: 'Espaguete à bolonhesa', valor: 42 },
      { nome: 'Talharim ao pesto', valor: 46, campos: { ativo: false } },
    ],
  },
  {
    nome: 'Pizzas',
    campos: {
      variacoes: [
        { nome: 'Média', valor: 52, ativa: true },
        { nome: 'Grande', valor: 68, ativa: true },
        { nome: 'Família', valor: 84, ativa: false },
      ],
    },
    itens: [{ nome: 'Pizza', valor: null, campos: { sabores: 2, saboresObrigatorios: 1 } }],
  },
  {
    nome: 'Bebidas',
    itens: [
      { nome: 'Suco de uva', valor: 12 },
      { nome: 'Vinho da casa (taça)', valor: 18, campos: { publico: false } },
    ],
  },
];
const SABORES = ['Marguerita', 'Calabresa', 'Quatro queijos'];

/** What the restaurant serves, where and when. */
export function demoMenu(one: Estabelecimento, id: (key: string) => string): Write[] {
  if (one.key !== 'restaurante') return [];
  const record = (collection: string, nome: string, value: object): Write => ({
    set: `/estabelecimentos/${id(one.key)}/restaurante/${collection}/${id(`${collection} ${nome}`)}`,
    value: { id: id(`${collection} ${nome}`), nome, ...value },
  });
  const category = (nome: string) => id(`cardapio/categorias ${nome}`);
  const rows = (names: string[] = []) =>
    names.map((nome) => ({ id: id(`cardapio/ingredientes ${nome}`), min: 0, max: 2, valor: null }));

  return [
    record('areas/todas', 'Cozinha', { profissionais: one.profissionais.map(id) }),
    record('areas/todas', 'Bar', { profissionais: null }),
    ...[1, 2, 3, 4].map((ordem) => record('mesas/todas', `Mesa ${ordem}`, { ordem, ativa: true })),
    record('locaisRetirada/todas', 'Balcão', { ordem: 1, ativo: true }),
    record('teleEntregas/todas', 'Centro', { valor: null, publica: true, ordem: 1, ativa: true }),
    record('teleEntregas/todas', 'Bairros', { valor: 9, publica: true, ordem: 2, ativa: true }),
    ...one.horarios.map((rule, number) =>
      record('horarios/atendimento', `${number}`, {
        ...rule,
        formasRetirada: number ? [FormaRetirada.Mesa] : null,
      }),
    ),
    ...CATEGORIAS.map(({ nome, pai, campos }, ordem) =>
      record('cardapio/categorias', nome, {
        idCategoriaPai: pai ? category(pai) : null,
        ordem,
        publica: true,
        ativa: true,
        ...campos,
      }),
    ),
    ...CATEGORIAS.flatMap(({ nome: categoria, itens = [], ingredientes = [] }) => [
      ...ingredientes.map((nome, ordem) =>
        record('cardapio/ingredientes', nome, {
          categorias: [category(categoria)],
          qtdMinima: 0,
          qtdMaxima: 2,
          valor: 6,
          ordem,
        }),
      ),
      ...itens.map(({ nome, valor, campos, ...item }, ordem) =>
        record('cardapio/itens', nome, {
          categoria: category(categoria),
          valor,
          ordem,
          publico: true,
          ativo: true,
          ...campos,
          ingredientes: rows(item.ingredientes),
        }),
      ),
    ]),
    ...SABORES.map((nome, ordem) =>
      record('cardapio/sabores', nome, {
        categoria: category('Pizzas'),
        valor: 0,
        ordem,
        ativo: true,
      }),
    ),
    record('cardapio/combos', 'Massa e taça', {
      itens: ['Espaguete à bolonhesa', 'Vinho da casa (taça)'].map((nome) =>
        id(`cardapio/itens ${nome}`),
      ),
      valor: 8,
      ordem: 1,
      ativo: true,
    }),
  ];
}
