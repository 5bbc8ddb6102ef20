/*
 * Builds a menu for tests of the order rules. Small builders fill in the usual fields, and the
 * finished nodes go into one map under their valor, so a repeated id would replace the earlier
 * node. The map is a single shared object: a test that alters a node alters it for whatever else
 * uses this module instance.
 */
import type {
  Cardapio,
  NoCardapio,
  NoCategoria,
  NoItem,
} from '../app/restaurant/cardapio-publicado.model';
import type { ContextoItem } from '../app/restaurant/itens-pedido.rules';

/**
 * Without a price the key extras.valor still exists, with the value undefined.
 */
export const opcao = (valor: string, preco?: number) => ({
  valor,
  label: valor,
  extras: { valor: preco },
});
export const ingrediente = (id: string, min: number, max: number, valor: number) => ({
  id,
  nome: id,
  min,
  max,
  valor,
});
/**
 * The extras are spread last, so they override the defaults: vinho passes publico as false and
 * becomes a private item. The categoria given here should be the id of a category node, as pizza
 * names pizzas.
 */
export const item = (id: string, categoria: string, extras: Partial<NoItem['extras']>): NoItem => ({
  valor: id,
  label: id,
  extras: {
    tipo: 'item',
    publico: true,
    categoria,
    nomeCategoria: categoria,
    area: 'a',
    ...extras,
  },
});
const categoria = (id: string, extras: Partial<NoCategoria['extras']>): NoCategoria => ({
  valor: id,
  label: id,
  labelCompleto: id,
  extras: {
    tipo: 'categoria',
    publica: true,
    adicionarCarinho: true,
    exibirCampoObservacoes: true,
    ...extras,
  },
});

/** A published menu with sizes, flavours, extras, a combo and a stock. */
export const CARDAPIO: Cardapio = new Map<string, NoCardapio>(
  [
    categoria('pizzas', {
      quantidadeMinimaItens: ['pizzas', 3],
      upgrades: [ingrediente('borda', 0, 2, 7.35), ingrediente('queijo', 0, 3, 4.1)],
      combos: [
        {
          valor: 'trio',
          label: 'trio',
          extras: { valor: 12.9, itens: [{ id: 'suco' }, { id: 'suco' }] },
        },
      ],
      sabores: [
        { valor: 'calabresa', label: 'calabresa', extras: { somarOcorrencias: true } },
        {
          valor: 'camarao',
          label: 'camarao',
          extras: {
            valor: 10.05,
            somarOcorrencias: false,
            ingredientes: [ingrediente('alho', 0, 3, 1.15)],
          },
        },
        { valor: 'trufa', label: 'trufa', extras: { valor: 19.99, somarOcorrencias: true } },
      ],
    }),
    item('pizza', 'pizzas', {
      variacoes: [opcao('Média', 52), opcao('Grande', 68.7)],
      sabores: 2,
      saboresObrigatorios: 1,
      ingredientes: [ingrediente('queijo', 1, 3, 4.1)],
    }),
    categoria('bebidas', {}),
    item('suco', 'bebidas', { valor: 12.1, quantidadeEstoque: 3 }),
    item('agua', 'bebidas', { valor: 0 }),
    item('vinho', 'bebidas', { valor: 90, publico: false }),
    item('prato', 'bebidas', {
      valor: 20,
      ingredientes: [ingrediente('ovo', 2, 4, 2), ingrediente('sal', 0, 3, 2)],
      upgrades: [ingrediente('bacon', 0, 2, 3.33)],
    }),
  ].map((no) => [no.valor, no]),
);

/**
 * Shared by all contexts, so two of them never give out the same id.
 */
let ultimo = 1_700_000_000_000;

/** For items that enter an order. */
export const contexto = (agrupar = false): ContextoItem => ({
  cardapio: CARDAPIO,
  agrupar,
  // Adds before it returns: the first id ends in 010, the next in 020. All have 13 digits, so they
  // also sort as strings in the order they were made.
  novoId: () => String((ultimo += 10)),
});
