/*
 * Follows orders through adding, replacing and removing items, and charging delivery, and checks
 * the sums, ids and areas after each step. The functions return new orders, so each result is
 * passed on to the next call and earlier ones can be used again. The shared menu supplies the
 * combo 'trio', the least number of pizzas and the stock of juice that the expectations rest on.
 */
import { CARDAPIO, contexto } from '../../testing/cardapio';
import {
  adicionarItem,
  cobrarEntrega,
  faltasEstoque,
  faltasMinimo,
  produtosPedido,
  removerItem,
} from './itens-pedido.rules';
import type { Pedido } from './pedido.model';

const VAZIO: Pedido = { id: '', itens: null };

describe('items of an order', () => {
  const suco = { item: 'suco', categoria: 'bebidas', nome: 'suco', area: 'bar', valor: 12.1 };

  it('are one entry each, or one for all, and share their points', () => {
    const tres = { ...suco, quantidade: 3, fidelizacao: { pontos: 10 } };
    const separados = adicionarItem(VAZIO, tres, contexto());
    const itens = Object.values(separados.itens!);
    expect(itens).toHaveLength(3);
    expect(itens.every((um) => !('quantidade' in um))).toBe(true);
    // 10 points are 1000 hundredths; divided by 3 that leaves one over, which goes to the first
    // unit: 334, 333 and 333. The sum is still 10.
    expect(itens.map((um) => um.fidelizacao?.pontos)).toEqual([3.34, 3.33, 3.33]);
    expect(separados).toMatchObject({ valor: 36.3, areas: ['bar'] });

    const entrega = { valor: 'centro', label: 'Centro' };
    const { pedido } = cobrarEntrega(separados, entrega, contexto().novoId);
    // The fee is an entry with an area of null, which therefore joins the areas of the order.
    expect(pedido.areas).toEqual(['bar', null]);

    const juntos = adicionarItem(VAZIO, tres, contexto(true));
    expect(Object.values(juntos.itens!)).toMatchObject([{ quantidade: 3, total: 36.3 }]);
    const [id] = Object.keys(juntos.itens!);
    // The same id replaces the entry instead of adding one. With a single unit, `quantidade` and
    // `total` are left out, and the order is worth 12.1 again.
    const um = adicionarItem(juntos, { ...suco, id, quantidade: 1 }, contexto(true));
    expect(um.valor).toBe(12.1);
    expect(removerItem(um, id)).toMatchObject({ itens: null, areas: [], valor: 0 });
  });

  it('take the parts of their combo along, and the delivery fee stays last', () => {
    // Delivery costs 6, and nothing from 90 on.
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
    // 64.9 + 6 = 70.9, still below 90, so the message about free delivery comes along.
    expect(primeira).toMatchObject({ mensagem: 'Quase', pedido: { valor: 70.9 } });
    // The same object, not merely an equal one: callers can tell by it that nothing had to be
    // charged anew.
    expect(cobrarEntrega(primeira.pedido, entrega, novoId).pedido).toBe(primeira.pedido);
    expect(produtosPedido(primeira.pedido.itens)).toMatchObject([{ item: 'pizza' }]);

    // Brings the products to 64.9 + 25.1 = 90, just enough for free delivery.
    pedido = adicionarItem(primeira.pedido, { ...suco, valor: 25.1 }, contexto());
    // The two parts of the combo are entries of their own that point to the pizza by `itemCombo`.
    expect(Object.values(pedido.itens!).filter(({ itemCombo }) => itemCombo === dono)).toHaveLength(
      2,
    );
    const gratis = cobrarEntrega(pedido, entrega, novoId);
    expect(gratis).toMatchObject({ mensagem: null, pedido: { valor: 90 } });
    // A free fee remains an entry of the order, and still has the greatest id, although the juice
    // was added after it.
    expect(Object.keys(gratis.pedido.itens!).sort().at(-1)).toBe(
      Object.values(gratis.pedido.itens!).find(({ categoria }) => categoria === 'tele-entrega')!.id,
    );

    // Paid before there was enough for a free one.
    const { id } = Object.values(pedido.itens!).find(
      ({ categoria }) => categoria === 'tele-entrega',
    )!;
    // The 6 already paid is kept as the price, although delivery would now be free: 90 + 6 = 96.
    const itens = { ...pedido.itens, [id]: { ...pedido.itens![id], valorPago: 6 } };
    const paga = cobrarEntrega({ ...pedido, itens }, entrega, novoId).pedido;
    expect(paga).toMatchObject({ valor: 96, itens: { [id]: { valor: 6, valorPago: 6 } } });

    // The pizza keeps its id but gives up its combo, so the parts that belonged to it must go.
    const semCombo = adicionarItem(pedido, { ...pizza, id: dono, combo: null }, contexto());
    expect(Object.values(semCombo.itens!).some(({ itemCombo }) => itemCombo)).toBe(false);
    // Removing the pizza takes its two parts along; the juice and the fee remain.
    expect(Object.values(removerItem(pedido, dono).itens!)).toHaveLength(2);
  });

  it('tell what is missing', () => {
    const pizzas = adicionarItem(
      VAZIO,
      { item: 'pizza', categoria: 'pizzas', quantidade: 2 },
      contexto(true),
    );
    // The grouped entry counts as 2 units and not as 1, so only 1 of the 3 is missing.
    expect(faltasMinimo(pizzas.itens, CARDAPIO)).toEqual([
      "Pedido mínimo de 3 unidades, adicione mais 1 unidade de qualquer ítem da categoria 'pizzas'!",
    ]);
    // Four entries of one unit each are added up by item before they are compared with the stock
    // of 3.
    const sucos = adicionarItem(VAZIO, { ...suco, quantidade: 4 }, contexto());
    expect(faltasEstoque(sucos.itens, CARDAPIO)).toEqual(["Temos somente 3 de 'suco' em estoque!"]);
  });
});
