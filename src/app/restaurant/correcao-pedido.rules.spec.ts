/*
 * Exercises `corrigirPedido` and `avisoPagoDemais` with up to three versions of one order:
 * `guardado` is what is stored now, `aberto` what the person saw on opening it, `editado` what
 * they want to save. Where `guardado` differs from `aberto`, somebody else was at work in between.
 * The helpers build items and destinations, and `corrigir` lays the resulting changes over the
 * stored order, so that the tests can look at the order as a whole.
 */
import { describe, expect, it } from 'vitest';
import type { Editado } from '../core/data/record-service';
import { CategoriaTeleEntrega, FormaRetirada, SituacoesPedido } from '../core/enums/pedido';
import { avisoPagoDemais, corrigirPedido } from './correcao-pedido.rules';
import type { ItemPedido, Pedido } from './pedido.model';
import { ehTaxaEntrega, itensEmOrdem } from './precos.rules';

const item = (id: string, mais: Partial<ItemPedido> = {}): ItemPedido => ({
  id,
  valor: 10,
  ...mais,
});
/**
 * Keyed by id, since the rules look items up by `item.id` in all three versions.
 */
const itens = (...lista: ItemPedido[]) => Object.fromEntries(lista.map((um) => [um.id, um]));
/**
 * `item` holds the chosen option, which the rules compare with `teleEntrega.opcao` when that
 * option is no longer on offer.
 */
const taxa = (id: string, opcao = 'centro', mais: Partial<ItemPedido> = {}) =>
  item(id, { categoria: CategoriaTeleEntrega, item: opcao, nome: opcao, valor: 6, ...mais });

/**
 * 'longe' costs 9 but is free from 50 on, 'centro' costs 6 whatever is ordered.
 */
const ENTREGAS = [
  { valor: 'centro', label: 'centro', extras: { valor: 6 } },
  { valor: 'longe', label: 'longe', extras: { valor: 9, gratis: { valorMinimo: 50 } } },
];
const entrega = (opcao: string): Partial<Pedido> => ({
  formaRetirada: FormaRetirada.TeleEntrega,
  mesa: null,
  teleEntrega: { opcao },
});
const NA_MESA = { formaRetirada: FormaRetirada.Mesa, mesa: '4', teleEntrega: null };

function corrigir(guardado: Partial<Pedido>, aberto: Partial<Pedido>, editado: Partial<Pedido>) {
  const mudancas = corrigirPedido(
    { id: 'p', ...guardado },
    aberto,
    editado as Editado<Pedido>,
    ENTREGAS,
  );
  // A text is the refusal to correct; thrown, it can be checked with `toThrow` and never gets
  // spread into the order.
  if (typeof mudancas === 'string') throw new Error(mudancas);
  return { ...guardado, ...mudancas } as Pedido;
}

it('writes only what was changed: an empty field is none', () => {
  const aberto = { id: 'p', mesa: '4', comanda: 'c' };
  const editado = { ...aberto, mesa: '5', teleEntrega: null, observacoes: '' };
  // Without `itens` the correction ends after the plain fields, so neither items nor totals turn
  // up in the result.
  expect(corrigirPedido(aberto, aberto, editado, [])).toEqual({ mesa: '5' });
});

describe('two people correct one order', () => {
  // Stored items, edited items and the ids that should remain. All three cases were opened with
  // items 1 and 2, so leaving out 2 means taking it off, while 3 is unknown to the editor and has
  // to stay.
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
    const corrigido = corrigir({ itens: guardados }, aberto, { itens: editados });
    expect(Object.keys(corrigido.itens!)).toEqual(ficam);
    // Each item costs 10, so the total shows that it was computed from the merged items and not
    // taken from either side.
    expect(corrigido.valor).toBe(ficam.length * 10);
  });

  // Dishes have odd ids and fees even ones, so that what two people add doesn't collide. With one
  // dish of 25 the order comes to 35 and 'longe' is charged; with both it comes to 60, above the
  // 50 that make it free.
  const [um, dois, tres] = [item('1'), item('3', { valor: 25 }), item('5', { valor: 25 })];
  const longe = (id: string) => taxa(id, 'longe', { valor: 9 });
  // The fee in `editado` is never copied, as only dishes are merged; it is charged anew for the
  // destination that results. That destination is the editor's if they changed it since opening,
  // otherwise the stored one.
  it.each([
    {
      caso: 'each adds a dish',
      aberto: { ...entrega('centro'), itens: itens(um, taxa('2')) },
      guardado: { ...entrega('centro'), itens: itens(um, dois, taxa('4')) },
      editado: { ...entrega('centro'), itens: itens(um, tres, taxa('6')) },
      fica: ['1 10', '3 25', '5 25', 'centro 6'],
    },
    {
      caso: 'their dishes together make it free',
      aberto: { ...entrega('longe'), itens: itens(um, longe('2')) },
      guardado: { ...entrega('longe'), itens: itens(um, dois, longe('4')) },
      editado: { ...entrega('longe'), itens: itens(um, tres, longe('6')) },
      fica: ['1 10', '3 25', '5 25', 'longe null'],
    },
    {
      caso: 'the other has chosen another district',
      aberto: { ...entrega('centro'), itens: itens(um, taxa('2')) },
      guardado: { ...entrega('longe'), itens: itens(um, longe('2')) },
      editado: { ...entrega('centro'), itens: itens(um, dois, taxa('4')) },
      fica: ['1 10', '3 25', 'longe 9'],
    },
    {
      caso: 'the other has it served at a table',
      aberto: { ...entrega('centro'), itens: itens(um, taxa('2')) },
      guardado: { ...NA_MESA, itens: itens(um) },
      editado: { ...entrega('centro'), itens: itens(um, dois, taxa('4')) },
      fica: ['1 10', '3 25'],
    },
    {
      caso: 'both have it delivered',
      aberto: { ...NA_MESA, itens: itens(um) },
      guardado: { ...entrega('longe'), itens: itens(um, longe('2')) },
      editado: { ...entrega('centro'), itens: itens(um, taxa('4')) },
      fica: ['1 10', 'centro 6'],
    },
    {
      caso: 'it is saved before the fee has followed the choice',
      aberto: { ...NA_MESA, itens: itens(um) },
      guardado: { ...NA_MESA, itens: itens(um) },
      editado: { ...entrega('centro'), itens: itens(um) },
      fica: ['1 10', 'centro 6'],
    },
  ])('the delivery is charged once: $caso', ({ aberto, guardado, editado, fica }) => {
    const corrigido = corrigir(guardado, aberto, editado);
    const linhas = itensEmOrdem(corrigido.itens);
    // Dishes have no `nome` and show their id, the fee shows its option. A free delivery keeps its
    // line with a `valor` of null.
    expect(linhas.map(({ id, nome, valor }) => `${nome ?? id} ${valor}`)).toEqual(fica);
    const entregue = corrigido.formaRetirada === FormaRetirada.TeleEntrega;
    // Exactly one of address and table may be set, whichever fits `formaRetirada`.
    expect([!!corrigido.teleEntrega, !!corrigido.mesa]).toEqual([entregue, !entregue]);
  });

  it('a dish takes along what came with its combo', () => {
    const prato = item('1', { combo: 'trio' });
    const suco = (id: string) => item(id, { valor: 0, combo: 'trio', itemCombo: '1' });
    const semCombo = { itens: itens(item('1'), item('9')) };
    const comCombo = { itens: itens(prato, suco('2'), item('9')) };
    // Takes the versions in the order stored, opened, edited.
    const ficam = (...[guardado, aberto, editado]: Partial<Pedido>[]) =>
      Object.keys(corrigir(guardado, aberto, editado).itens!);
    // One takes the dish off, to which the other has just added the combo.
    expect(ficam(comCombo, semCombo, { itens: itens(item('9')) })).toEqual(['9']);
    // Both add it.
    const outro = { itens: itens(prato, suco('3'), item('9')) };
    // Juice 2 goes although the editor never saw it: the parts of dish 1 are replaced as a whole,
    // or the combo would have two juices.
    expect(ficam(comCombo, semCombo, outro)).toEqual(['1', '3', '9']);
  });

  it('an order keeps an item, or is cancelled', () => {
    const aberto = { itens: itens(item('1'), item('2')) };
    const so = (id: string) => ({ itens: itens(item(id)) });
    // One person took off 2 and the other 1. The edited 2 is unchanged since opening, so it isn't
    // put back, and nothing would be left.
    expect(() => corrigir(so('1'), aberto, so('2'))).toThrow('sem nenhum item');
    const cancelado = { ...aberto, situacao: SituacoesPedido.Cancelado };
    // Cancelled since it was opened, so the correction is refused before any item is compared.
    expect(() => corrigir(cancelado, aberto, so('1'))).toThrow('cancelou');
  });
});

it('a delivery fee that moves behind a new item stays paid', () => {
  const aberto = { ...entrega('centro'), itens: itens(item('1'), taxa('2')) };
  const guardado = { ...aberto, itens: itens(item('1'), taxa('2', 'centro', { valorPago: 6 })) };
  // The new dish takes id 3 and pushes the fee from 2 to 4, while the 6 were paid on the fee
  // stored as 2. One fee must come out, with its payment.
  const editado = { ...aberto, itens: itens(item('1'), item('3'), taxa('4')) };
  const taxas = Object.values(corrigir(guardado, aberto, editado).itens!).filter(ehTaxaEntrega);
  expect(taxas).toEqual([expect.objectContaining({ valor: 6, valorPago: 6 })]);
});

it.each([
  { eram: 1, sao: 3, pronto: undefined },
  { eram: 3, sao: 2, pronto: true },
])('of $eram that were ready, $sao are wanted: done, $pronto', ({ eram, sao, pronto }) => {
  // The opened and edited versions don't know that the dish is ready; that mark exists in the
  // stored order alone.
  const prato = (quantidade: number) => ({ itens: itens(item('1', { quantidade })) });
  const guardado = { itens: itens(item('1', { quantidade: eram, realizado: true })) };
  expect(corrigir(guardado, prato(eram), prato(sao)).itens!['1'].realizado).toBe(pronto);
});

it('no correction leaves an item below what was paid for it', () => {
  const pago = item('1', { nome: 'Suco', valorPago: 10 });
  // 10 was paid, so a price of 8 is 2 short and refused, while 12 leaves 2 to pay and is fine.
  const barato = { ...pago, valor: 8 };
  expect(avisoPagoDemais(itens(pago), itens(barato))).toContain("'Suco'");
  expect(avisoPagoDemais(itens(pago), itens({ ...pago, valor: 12 }))).toBeNull();
  // Nor is it in the way of others for ever.
  expect(avisoPagoDemais(itens(barato), itens(barato, item('2')))).toBeNull();
});
