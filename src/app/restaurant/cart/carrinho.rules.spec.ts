/*
 * Pins down the pure functions behind the cart page: turning form values into an order, counting
 * its points, taking stored changes back into the form, telling what the menu changed and listing
 * what blocks sending. The tests pass plain objects in and compare what comes out, with no
 * injection or streams. The delivery order at the top is shared between tests and varied by
 * spreading, so none of them may change it in place.
 */
import { CARDAPIO } from '../../../testing/cardapio';
import { FormaRetirada } from '../../core/enums/pedido';
import type { Pedido } from '../pedido.model';
import {
  avisosCarrinho,
  camposRecebidos,
  montarCarrinho,
  mudancaDoCardapio,
  pontosPedido,
} from './carrinho.rules';

describe('the cart', () => {
  const itens = {
    1: { id: '1', categoria: 'massas', area: 'cozinha', valor: 40 },
    2: { id: '2', categoria: 'tele-entrega', valor: 6 },
  };
  const teleEntrega = { opcao: 'centro' };
  const entrega = { formaRetirada: FormaRetirada.TeleEntrega, itens, valor: 46, teleEntrega };

  it('charges a delivery only while there is one', () => {
    expect(montarCarrinho(entrega)).toMatchObject({ itens, valor: 46, teleEntrega });
    // Another way of handing over drops item 2, the fee, and the total is worked out again: 46
    // less 6 leaves 40.
    expect(montarCarrinho({ ...entrega, formaRetirada: FormaRetirada.Mesa })).toMatchObject({
      itens: { 1: itens[1] },
      areas: ['cozinha'],
      valor: 40,
      teleEntrega: null,
    });
    // A fee is no product: once it is filtered out nothing is left, and the items become null, not
    // an empty object.
    const soTaxa = { formaRetirada: FormaRetirada.Mesa, itens: { 2: itens[2] } };
    expect(montarCarrinho(soTaxa).itens).toBeNull();
  });

  it.each<[string, Partial<Pedido>, Pedido['fidelizacao']]>([
    ['points', { fidelizacao: { pontos: 3 } }, { pontos: 3 }],
    ['cashback in place of them', { fidelizacao: { pontos: 3 }, valorPago: 15 }, { pontos: -15 }],
    ['neither', { fidelizacao: { pontos: null } }, null],
  ])('keeps %s', (_, valores, fidelizacao) => {
    expect(montarCarrinho({ ...valores, cadastrado: 'sim' }).fidelizacao).toEqual(fidelizacao);
  });

  it('earns what the present prices give, whatever its items earned when they were chosen', () => {
    // The 1 point stored on the item is not read: only the item, quantity and value of a line
    // count.
    const suco = { id: '1', item: 'suco', valor: 20, quantidade: 2, fidelizacao: { pontos: 1 } };
    const taxa = { id: '2', item: 'centro', categoria: 'tele-entrega', valor: 6 };
    const regra = { funcionario: false, apenasCliente: true, cashback: true, percentual: 5 };
    const pontos = (outra = {}) =>
      pontosPedido({ 1: suco, 2: taxa }, CARDAPIO, { ...regra, ...outra });
    expect(pontos()).toBe(2);
    // Staff earn nothing here because the rule is also limited to clients; it takes both flags.
    expect(pontos({ funcionario: true })).toBeNull();
    expect(pontosPedido({ 1: suco }, CARDAPIO, null)).toBeNull();
  });

  it('names the client in one way', () => {
    const valores = { cliente: 'ana', clienteNaoCadastrado: { nome: 'Bia' } };
    expect(montarCarrinho({ ...valores, cadastrado: 'sim' })).not.toHaveProperty(
      'clienteNaoCadastrado',
    );
    expect(montarCarrinho({ ...valores, cadastrado: 'nao' })).not.toHaveProperty('cliente');
  });

  it('takes new items over, and leaves what is being typed', () => {
    const anterior = { itens, observacoes: 'sem cebola', mesa: 'm1' };
    const atual = { itens, observacoes: 'sem cebola e alho', mesa: 'm1' };
    // The form still holds the m1 that was stored before, so m2 goes in; its notes differ from the
    // stored ones, so they stay. Changed items bring areas and total along, and areas that did not
    // come become null.
    const recebido = { itens: { 1: itens[1] }, valor: 40, observacoes: 'sem cebola', mesa: 'm2' };
    expect(camposRecebidos(recebido, anterior, atual)).toEqual({
      itens: { 1: itens[1] },
      areas: null,
      valor: 40,
      mesa: 'm2',
    });
    // The echo of what was typed a moment ago, and what another window has changed or emptied.
    expect(camposRecebidos({ ...anterior, mesa: null }, anterior, atual)).toEqual({ mesa: null });
    // The address is still being typed, and known to nobody yet.
    const antes = { itens, teleEntrega: { opcao: null, endereco: null } };
    // Null on both sides is no change, so the empty address is left out and cannot overwrite one
    // that is being typed.
    const escolhido = { itens, teleEntrega: { opcao: 'centro', endereco: null } };
    expect(camposRecebidos(escolhido, antes, antes)).toEqual({ teleEntrega: { opcao: 'centro' } });
  });

  it('notices what the menu has changed since the customer looked', () => {
    expect(mudancaDoCardapio(entrega, entrega)).toBeNull();
    // No id is missing, so the step from 46 to 47 alone counts as the change.
    expect(mudancaDoCardapio(entrega, { ...entrega, valor: 47 })).toEqual({ sumiram: false });
    expect(mudancaDoCardapio(entrega, { itens: { 1: itens[1] }, valor: 40 })).toEqual({
      sumiram: true,
    });
  });

  it('says what keeps an order from being sent', () => {
    const fechado = { msgForaHorarioAtendimento: 'Fechado' };
    const impedem = (...dados: Parameters<typeof avisosCarrinho>) =>
      avisosCarrinho(...dados).map(({ texto, impede }) => [texto, impede]);
    expect(impedem(fechado, true, [])).toEqual([['Fechado', false]]);
    // The closing message is now the blocking reason itself, and is listed once, not again as a
    // warning.
    expect(
      impedem({ ...fechado, bloquearPedidosForaHorarioAtendimento: true }, true, ['Faltam 2']),
    ).toEqual([
      ['Fechado', true],
      ['Faltam 2', true],
    ]);
    expect(impedem({ ...fechado, bloqueiarRealizacaoPedidos: true }, false, null)).toEqual([
      [expect.stringContaining('Pedidos ainda não podem ser realizados'), true],
    ]);
  });
});
