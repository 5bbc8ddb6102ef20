import { describe, expect, it } from 'vitest';
import { CategoriaTeleEntrega, SituacoesPedido } from '../core/enums/pedido';
import type { ItemPedido, Pedido } from './pedido.model';
import { avisoPagoDemais, corrigirPedido, motivoSemMudanca, perguntaExcluir } from './pedido.rules';

const item = (id: string, mais: Partial<ItemPedido> = {}): ItemPedido => ({
  id,
  valor: 10,
  ...mais,
});
const itens = (...lista: ItemPedido[]) => Object.fromEntries(lista.map((um) => [um.id, um]));
const taxa = (id: string, mais = {}) => item(id, { categoria: CategoriaTeleEntrega, ...mais });

it('warns that what came for a deleted order leaves the cash, but not for cashback', () => {
  expect(perguntaExcluir({ valorPago: 30, fidelizacao: { pontos: -5 } })).toContain('caixa');
  expect(perguntaExcluir({ valorPago: 5, fidelizacao: { pontos: -5 } })).not.toContain('caixa');
});

describe('a correction', () => {
  it('writes only what was changed: an empty field is none', () => {
    const aberto = { id: 'p', mesa: '4', teleEntrega: { opcao: 'x' } };
    const editado = {
      ...aberto,
      mesa: '5',
      teleEntrega: { opcao: 'x', valorDinheiro: null },
      observacoes: '',
      comanda: null,
    };
    expect(corrigirPedido(aberto as Pedido, aberto, editado)).toEqual({ mesa: '5' });
  });

  it.each([
    ['taken off', itens(item('1'), item('2')), itens(item('1')), ['1']],
    [
      'paid while it was taken off',
      itens(item('1'), item('2', { valorPago: 4 })),
      itens(item('1')),
      ['1', '2'],
    ],
    [
      'added by somebody else',
      itens(item('1'), item('2'), item('3')),
      itens(item('1')),
      ['1', '3'],
    ],
  ])('an item %s', (_, guardados, editados, ficam) => {
    const aberto = { itens: itens(item('1'), item('2')) };
    const corrigido = corrigirPedido({ id: 'p', itens: guardados }, aberto, { itens: editados });
    expect(Object.keys(corrigido.itens!)).toEqual(ficam);
    expect(corrigido.valor).toBe(ficam.length * 10);
  });

  it('a paid delivery fee moves behind a new item', () => {
    const aberto = { itens: itens(item('1'), taxa('2')) };
    const guardado = { id: 'p', itens: itens(item('1'), taxa('2', { valorPago: 10 })) };
    const editado = { itens: itens(item('1'), item('3'), taxa('4')) };
    const { itens: corrigidos } = corrigirPedido(guardado, aberto, editado);
    expect(corrigidos).toEqual(itens(item('1'), item('3'), taxa('4', { valorPago: 10 })));
  });
});

const { AguardandoConfirmacao, Cancelado, Confirmado, Realizado, SaiuEntrega } = SituacoesPedido;

it.each([
  { vista: AguardandoConfirmacao, guardada: Confirmado, nova: SaiuEntrega, muda: true },
  { vista: Confirmado, guardada: SaiuEntrega, nova: Realizado, muda: true },
  // A new forecast is no reason to cook it again.
  { vista: Confirmado, guardada: SaiuEntrega, nova: Confirmado, muda: false },
  { vista: Confirmado, guardada: Realizado, nova: Cancelado, muda: false },
  { vista: Cancelado, guardada: Cancelado, nova: Confirmado, muda: true },
])('seen as $vista, $guardada by now: becomes $nova, $muda', ({ vista, guardada, nova, muda }) => {
  expect(motivoSemMudanca(vista, guardada, nova) === null).toBe(muda);
});

it('no correction leaves an item below what was paid for it', () => {
  const pago = item('1', { nome: 'Suco', valorPago: 10 });
  const barato = { ...pago, valor: 8 };
  expect(avisoPagoDemais(itens(pago), itens(barato))).toContain("'Suco'");
  expect(avisoPagoDemais(itens(pago), itens({ ...pago, valor: 12 }))).toBeNull();
  // Nor is it in the way of others for ever.
  expect(avisoPagoDemais(itens(barato), itens(barato, item('2')))).toBeNull();
});
