/*
 * Checks the price rules against a fixed sample menu, first function by function with hand-worked
 * figures, then over whole carts. The last test draws 5,000 pizzas, stores false prices in them
 * and reckons the right sum separately in whole cents. Each cart must come to that sum after
 * `atualizarPrecos`, and `montarItem` must show the same figure for one unit. Expected values
 * therefore depend on the shared menu: a price changed there has to be changed here too.
 */
import { describe, expect, it } from 'vitest';
import { CARDAPIO, contexto, ingrediente, item, opcao } from '../../testing/cardapio';
import type { NoCategoria, NoItem } from './cardapio-publicado.model';
import { adicionarItem } from './itens-pedido.rules';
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

describe('what is chosen', () => {
  // Choices are truncated, then held between the limits. With 0 to 3 allowed, 9 becomes 3, and as
  // the first portion belongs to the item, two are paid: 2 × 2 = 4. As an upgrade, both of 2
  // portions are paid.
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
    // The first "camarao" costs 10.05 plus 1.15 for its second portion of garlic; the repeated one
    // pays only the garlic. "trufa" adds up, so it costs 19.99 twice. A flavour that costs nothing
    // gives null instead of 0, and an unknown one gives no entry.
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
    // A partial choice gives null, not the 3 already known, so it can't pass for a full price.
    expect(valorVariacao(grupos, { Massa: 'Alta' })).toBeNull();
    expect(valorVariacao(grupos, 'P')).toBeNull();
  });

  it('shows a price while the choice is incomplete', () => {
    const pizza = CARDAPIO.get('pizza') as NoItem;
    const pizzas = CARDAPIO.get('pizzas') as NoCategoria;
    // The size is known but the flavour is missing. The combo adds 12.9 to 68.7.
    expect(montarItem({ variacao: 'Grande', combo: 'trio' }, pizza, pizzas)).toMatchObject({
      valorSemCombo: 68.7,
      valor: 81.6,
      incompleto: true,
    });
  });

  // Own points win over the percentage: 4 × 3 = 12. Without them, 5% of 2 × 39 gives 3.9. Nothing
  // earned is null, not 0.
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

it('counts the change from what the cashback leaves', () => {
  expect(troco({ valor: 87.5 }, 100)).toBe(12.5);
  // 87.5 less 10.1 leaves 77.4 to pay, so 70 falls short by 7.4.
  expect(troco({ valor: 87.5, valorPago: 10.1 }, 70)).toBe(-7.4);
  expect(troco({ valor: 87.5 }, null)).toBeNull();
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
  // Item 4 loses its only flavour and drops out, which takes item 5 along, since that belongs to
  // its combo. Staff get back only item 2.
  const ids = (equipe: boolean) => Object.keys(atualizarPrecos({ itens }, CARDAPIO, equipe).itens!);
  expect(ids(false)).toEqual(['6', '7']);
  expect(ids(true)).toEqual(['2', '6', '7']);
  expect(atualizarPrecos({ itens }, CARDAPIO, false)).toMatchObject({ valor: 24.2 });
});

/** Small and always the same, so that a failure can be looked at. */
function acaso(semente: number) {
  // Every call moves the seed on, so an added or reordered draw changes all later ones. The low
  // bits are shifted away because they repeat in short cycles, which a small `ate` would expose.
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
    // The first cheese is included in the base price, whereas every border is paid. A "Grande"
    // with 2 cheeses, 1 border and no combo makes 6870 + 410 + 735 = 8015.
    moedas += (queijos - 1) * 410 + bordas * 735 + (combo ? 1290 : 0);
    sabores.forEach((sabor, i) => {
      if (sabor === 'trufa') moedas += 1999;
      if (sabor === 'camarao' && sabores.indexOf('camarao') === i) moedas += 1005;
      // Garlic is charged for repeated flavours too; the lower bound keeps 0 portions from giving
      // money back.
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
    const carrinho = adicionarItem<Pedido>({ id: '', itens: null }, escolhido, contexto(!ate(2)));
    const conferido = atualizarPrecos(carrinho, CARDAPIO, false);
    const formulario = montarItem(
      escolhido,
      CARDAPIO.get('pizza') as NoItem,
      CARDAPIO.get('pizzas') as NoCategoria,
    );
    // Carrying `n` makes a failure name its seed. Rounding is needed because 19.99 * 100 falls
    // just short of 1999.
    expect({ n, valor: Math.round(conferido.valor! * 100) }).toEqual({
      n,
      valor: moedas * quantidade,
    });
    expect({ n, valor: formulario.valor }).toEqual({ n, valor: moedas / 100 });
    // Pricing an already priced cart again must change nothing.
    expect(atualizarPrecos(conferido, CARDAPIO, false)).toEqual(conferido);
  }
});
