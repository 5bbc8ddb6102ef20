import { describe, expect, it } from 'vitest';
import type { Cardapio, NoCardapio, NoCategoria, NoItem } from './cardapio-publicado.model';
import {
  adicionarItem,
  cobrarEntrega,
  faltasEstoque,
  faltasMinimo,
  removerItem,
} from './itens-pedido.rules';
import type { ItemPedido, Pedido } from './pedido.model';
import {
  atualizarPrecos,
  escolherIngrediente,
  escolherSabores,
  montarItem,
  pontosItem,
  troco,
  valorVariacao,
} from './precos.rules';

const opcao = (valor: string, preco?: number) => ({
  valor,
  label: valor,
  extras: { valor: preco },
});
const ingrediente = (id: string, min: number, max: number, valor: number) => ({
  id,
  nome: id,
  min,
  max,
  valor,
});
const item = (id: string, categoria: string, extras: Partial<NoItem['extras']>): NoItem => ({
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

const CARDAPIO: Cardapio = new Map<string, NoCardapio>(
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

let ultimo = 1_700_000_000_000;
const contexto = (agrupar = false) => ({
  cardapio: CARDAPIO,
  agrupar,
  novoId: () => String((ultimo += 10)),
});
const VAZIO: Pedido = { id: '', itens: null };

describe('what is chosen', () => {
  it.each([
    // min, max, chosen, upgrade -> quantity, value at R$ 2
    [0, 3, undefined, false, 1, 0],
    [0, 3, 0, false, 0, 0],
    [0, 3, 9, false, 3, 4],
    [2, 3, undefined, false, 2, 2],
    [2, 3, -5, false, 2, 2],
    [1, 2, undefined, true, 0, 0],
    [0, 2, 2, true, 2, 4],
    [0, 2, 0.5, true, 0, 0],
  ])('min %s, max %s, %s chosen', (min, max, escolhida, upgrade, quantidade, valor) =>
    expect(escolherIngrediente(ingrediente('i', min, max, 2), escolhida, upgrade)).toMatchObject({
      quantidade,
      valor,
    }),
  );

  it('charges a repeated flavour once, unless the menu adds it up', () => {
    const nos = (CARDAPIO.get('pizzas') as NoCategoria).extras.sabores;
    const valores = (...ids: string[]) =>
      escolherSabores(
        nos,
        ids.map((id) => ({
          id,
          ingredientes: [{ ...ingrediente('alho', 0, 0, 0), quantidade: 2 }],
        })),
      ).map(({ valor }) => valor);
    expect(valores('camarao', 'camarao', 'trufa', 'trufa', 'calabresa', 'gone')).toEqual([
      11.2,
      1.15,
      19.99,
      19.99,
      null,
    ]);
  });

  it('needs a choice in every group of a composite variation', () => {
    const grupos = {
      0: { label: 'Massa', opcoes: [opcao('Fina'), opcao('Alta', 3)] },
      1: { label: 'Tamanho', opcoes: [opcao('P', 10.1)] },
    };
    expect(valorVariacao(grupos, { Massa: 'Alta', Tamanho: 'P' })).toBe(13.1);
    expect(valorVariacao(grupos, { Massa: 'Alta' })).toBeNull();
    expect(valorVariacao(grupos, 'P')).toBeNull();
  });

  it('shows a price while the choice is incomplete', () => {
    const pizza = CARDAPIO.get('pizza') as NoItem;
    const pizzas = CARDAPIO.get('pizzas') as NoCategoria;
    expect(montarItem({ variacao: 'Grande', combo: 'trio' }, pizza, pizzas)).toMatchObject({
      valorSemCombo: 68.7,
      valor: 81.6,
      incompleto: true,
    });
  });

  it.each([
    [4, 39, 3, 5, 12],
    [2, 39, undefined, 5, 3.9],
    [1, 39, undefined, null, null],
    [1, 0, undefined, 5, null],
  ])('%s units at %s earn points', (quantidade, valor, pontos, percentual, esperado) => {
    const no = item('x', 'c', { ...(pontos && { fidelizacao: { pontos } }) });
    expect(pontosItem(quantidade, valor, no, percentual)).toBe(esperado);
  });
});

describe('items of an order', () => {
  const suco = { item: 'suco', categoria: 'bebidas', nome: 'suco', area: 'bar', valor: 12.1 };

  it('are one entry each, or one for all, and share their points', () => {
    const tres = { ...suco, quantidade: 3, fidelizacao: { pontos: 10 } };
    const separados = adicionarItem(VAZIO, tres, contexto());
    const itens = Object.values(separados.itens!);
    expect(itens).toHaveLength(3);
    expect(itens.every((um) => !('quantidade' in um))).toBe(true);
    expect(itens.map((um) => um.fidelizacao?.pontos)).toEqual([3.34, 3.33, 3.33]);
    expect(separados).toMatchObject({ valor: 36.3, areas: ['bar'] });

    const entrega = { valor: 'centro', label: 'Centro' };
    const { pedido } = cobrarEntrega(separados, entrega, contexto().novoId);
    expect(pedido.areas).toEqual(['bar', null]);

    const juntos = adicionarItem(VAZIO, tres, contexto(true));
    expect(Object.values(juntos.itens!)).toMatchObject([{ quantidade: 3, total: 36.3 }]);
    const [id] = Object.keys(juntos.itens!);
    const um = adicionarItem(juntos, { ...suco, id, quantidade: 1 }, contexto(true));
    expect(um.valor).toBe(12.1);
    expect(removerItem(um, id)).toMatchObject({ itens: null, areas: [], valor: 0 });
  });

  it('take the parts of their combo along, and the delivery fee stays last', () => {
    const entrega = {
      valor: 'centro',
      label: 'Centro',
      extras: { valor: 6, gratis: { valorMinimo: 90, mensagem: 'Quase' } },
    };
    const { novoId } = contexto();
    const pizza = {
      item: 'pizza',
      categoria: 'pizzas',
      variacao: 'Média',
      sabores: [{ id: 'calabresa', nome: '' }],
      combo: 'trio',
      valor: 64.9,
    };
    let pedido = adicionarItem(VAZIO, pizza, contexto());
    const [dono] = Object.keys(pedido.itens!);
    const primeira = cobrarEntrega(pedido, entrega, novoId);
    expect(primeira).toMatchObject({ mensagem: 'Quase', pedido: { valor: 70.9 } });
    expect(cobrarEntrega(primeira.pedido, entrega, novoId).pedido).toBe(primeira.pedido);

    pedido = adicionarItem(primeira.pedido, { ...suco, valor: 25.1 }, contexto());
    expect(Object.values(pedido.itens!).filter(({ itemCombo }) => itemCombo === dono)).toHaveLength(
      2,
    );
    const gratis = cobrarEntrega(pedido, entrega, novoId);
    expect(gratis).toMatchObject({ mensagem: null, pedido: { valor: 90 } });
    expect(Object.keys(gratis.pedido.itens!).sort().at(-1)).toBe(
      Object.values(gratis.pedido.itens!).find(({ categoria }) => categoria === 'tele-entrega')!.id,
    );

    const semCombo = adicionarItem(pedido, { ...pizza, id: dono, combo: null }, contexto());
    expect(Object.values(semCombo.itens!).some(({ itemCombo }) => itemCombo)).toBe(false);
    expect(Object.values(removerItem(pedido, dono).itens!)).toHaveLength(2);
  });

  it('tell what is missing', () => {
    const pizzas = adicionarItem(
      VAZIO,
      { item: 'pizza', categoria: 'pizzas', quantidade: 2 },
      contexto(true),
    );
    expect(faltasMinimo(pizzas.itens, CARDAPIO)).toEqual([
      "Pedido mínimo de 3 unidades, adicione mais 1 unidade de qualquer ítem da categoria 'pizzas'!",
    ]);
    const sucos = adicionarItem(VAZIO, { ...suco, quantidade: 4 }, contexto());
    expect(faltasEstoque(sucos.itens, CARDAPIO)).toEqual(["Temos somente 3 de 'suco' em estoque!"]);
  });

  it('count the change from what the cashback leaves', () => {
    expect(troco({ valor: 87.5 }, 100)).toBe(12.5);
    expect(troco({ valor: 87.5, valorPago: 10.1 }, 70)).toBe(-7.4);
    expect(troco({ valor: 87.5 }, null)).toBeNull();
  });
});

it('leaves out what is no longer sold so, and what customers may not have', () => {
  const itens: Record<string, ItemPedido> = {
    1: { id: '1', item: 'gone', valor: 5 },
    2: { id: '2', item: 'vinho', valor: 90 },
    3: {
      id: '3',
      item: 'pizza',
      variacao: 'Família',
      sabores: [{ id: 'trufa', nome: '' }],
      valor: 84,
    },
    4: {
      id: '4',
      item: 'pizza',
      variacao: 'Média',
      sabores: [{ id: 'gone', nome: '' }],
      valor: 52,
      combo: 'trio',
    },
    5: { id: '5', item: 'suco', itemCombo: '4', combo: 'trio', valor: 0 },
    6: { id: '6', item: 'suco', valor: 1, quantidade: 2, total: 2 },
    7: { id: '7', item: 'agua', valor: 0 },
  };
  const ids = (equipe: boolean) => Object.keys(atualizarPrecos({ itens }, CARDAPIO, equipe).itens!);
  expect(ids(false)).toEqual(['6', '7']);
  expect(ids(true)).toEqual(['2', '6', '7']);
  expect(atualizarPrecos({ itens }, CARDAPIO, false)).toMatchObject({ valor: 24.2 });
});

/** Small and always the same, so that a failure can be looked at. */
function acaso(semente: number) {
  return (ate: number) => {
    semente = (Math.imul(semente, 1_103_515_245) + 12_345) & 0x7fffffff;
    return (semente >> 8) % ate;
  };
}

it('counts thousands of random and forged carts like a child with coins', () => {
  for (let n = 0; n < 5_000; n++) {
    const ate = acaso(n + 1);
    const grande = ate(2);
    const sabores = Array.from(
      { length: 1 + ate(2) },
      () => ['calabresa', 'camarao', 'trufa'][ate(3)],
    );
    const alhos = sabores.map(() => ate(4));
    const [queijos, bordas, quantidade] = [1 + ate(3), ate(3), 1 + ate(4)];
    const combo = !ate(3);

    let moedas = grande ? 6870 : 5200;
    moedas += (queijos - 1) * 410 + bordas * 735 + (combo ? 1290 : 0);
    sabores.forEach((sabor, i) => {
      if (sabor === 'trufa') moedas += 1999;
      if (sabor === 'camarao' && sabores.indexOf('camarao') === i) moedas += 1005;
      if (sabor === 'camarao') moedas += Math.max(alhos[i] - 1, 0) * 115;
    });

    const mentira = ate(100) - 50;
    const forjar = (id: string, quantidade: number) => ({
      id,
      nome: id,
      quantidade,
      valor: mentira,
    });
    const escolhido = {
      item: 'pizza',
      categoria: 'bebidas',
      variacao: grande ? 'Grande' : 'Média',
      sabores: sabores.map((id, i) => ({
        id,
        nome: id,
        valor: mentira,
        ingredientes: [forjar('alho', alhos[i])],
      })),
      ingredientes: [forjar('queijo', queijos), forjar('gone', 3)],
      // What the item contains is no extra of it.
      upgrades: [forjar('borda', bordas), forjar('queijo', 2)],
      combo: combo ? 'trio' : 'gone',
      valor: 1 + Math.abs(mentira),
      quantidade,
    };
    const carrinho = adicionarItem(VAZIO, escolhido, contexto(!ate(2)));
    const conferido = atualizarPrecos(carrinho, CARDAPIO, false);
    const formulario = montarItem(
      escolhido,
      CARDAPIO.get('pizza') as NoItem,
      CARDAPIO.get('pizzas') as NoCategoria,
    );
    expect({ n, valor: Math.round(conferido.valor! * 100) }).toEqual({
      n,
      valor: moedas * quantidade,
    });
    expect({ n, valor: formulario.valor }).toEqual({ n, valor: moedas / 100 });
    expect(atualizarPrecos(conferido, CARDAPIO, false)).toEqual(conferido);
  }
});
