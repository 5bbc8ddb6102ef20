/*
 * Pins down how the values of the form become a stored order. montarPedido is tested for the
 * choice of client and for the delivery fee. momentoMostrado and momentoEscolhido run as a pair,
 * because the second compares the person's choice with what the first displayed. The builders at
 * the top give a complete order, of which a case overrides only the fields it is about.
 */
import { describe, expect, it } from 'vitest';
import { CategoriaTeleEntrega, FormaRetirada } from '../../core/enums/pedido';
import type { Pedido } from '../../restaurant/pedido.model';
import {
  momentoEscolhido,
  momentoMostrado,
  montarPedido,
  type Momento,
  type ValoresPedido,
} from './registro-pedido.rules';

const item = (id: string, valor: number, mais = {}) => ({ id, valor, area: 'cozinha', ...mais });
/**
 * The total of 26 is 20 for the dish plus 6 for the delivery, so dropping the fee must show in
 * valor.
 */
const valores = (mais: Partial<ValoresPedido>): ValoresPedido => ({
  cadastrado: true,
  cliente: 'ana',
  clienteNaoCadastrado: { nome: 'Bia', telefone: '' },
  formaRetirada: FormaRetirada.TeleEntrega,
  teleEntrega: { opcao: 'centro', valorDinheiro: 50 },
  itens: {
    1: item('1', 20, { fidelizacao: { pontos: 2 } }),
    2: item('2', 6, { categoria: CategoriaTeleEntrega, area: null }),
  },
  areas: ['cozinha', null],
  valor: 26,
  ...mais,
});

it('keeps the client of the chosen kind alone', () => {
  expect(montarPedido(valores({}))).toMatchObject({ cliente: 'ana', clienteNaoCadastrado: null });
  expect(montarPedido(valores({ cadastrado: false }))).toMatchObject({
    cliente: null,
    clienteNaoCadastrado: { nome: 'Bia', telefone: null },
  });
});

it('a guest keeps name, phone and account until the order is for somebody else', () => {
  const ze = { nome: 'Zé', telefone: '+5551999000011' };
  const aberto = { cliente: 'contaDoZe', clienteNaoCadastrado: ze };
  // The opened order is passed too, since the account is kept by comparing its guest's phone with
  // the one in the form.
  const salvar = (mais: Partial<ValoresPedido>) =>
    montarPedido(valores({ ...aberto, cadastrado: false, ...mais }), aberto);
  expect(salvar({})).toMatchObject(aberto);
  // Another phone breaks that match, so contaDoZe must not follow the order to Bia.
  const bia = { nome: 'Bia', telefone: '+5551988887777' };
  expect(salvar({ clienteNaoCadastrado: bia })).toMatchObject({
    cliente: null,
    clienteNaoCadastrado: bia,
  });
  expect(salvar({ cadastrado: true, cliente: 'ana' })).toMatchObject({
    cliente: 'ana',
    clienteNaoCadastrado: null,
  });
});

it('charges a delivery only where the order is delivered', () => {
  expect(montarPedido(valores({}))).toMatchObject({
    valor: 26,
    fidelizacao: { pontos: 2 },
    teleEntrega: { opcao: 'centro' },
  });
  // Without delivery item 2 goes, and with it 6 of the 26 and the null area.
  const noBalcao = montarPedido(valores({ formaRetirada: FormaRetirada.Imediata }));
  expect(noBalcao).toMatchObject({ valor: 20, areas: ['cozinha'], teleEntrega: null });
  expect(Object.keys(noBalcao.itens!)).toEqual(['1']);
});

describe('for when an order is', () => {
  const agora = new Date('2027-01-03T20:15:00Z');
  // Reads UTC, as formatar writes it, so the results do not depend on the machine's time zone.
  const em = (texto: string) => new Date(`${texto.replace(' ', 'T')}:00Z`);
  const formatar = (valor: unknown) => (valor as Date).toISOString().slice(0, 16).replace('T', ' ');
  const corrigir = (pedido: Partial<Pedido>, escolha: Partial<Momento> = {}) => {
    const mostrado = momentoMostrado(pedido, agora, formatar);
    const { data, horario, dataPrevisaoEntrega } = momentoEscolhido(
      { ...mostrado, ...escolha },
      mostrado,
      pedido,
      em,
    );
    const previsao = dataPrevisaoEntrega && formatar(dataPrevisaoEntrega);
    // A null time joins as nothing, hence the trailing blank in some expected texts.
    return [Object.values(mostrado).join(' '), [data, horario, previsao]];
  };
  const [dia, amanha] = ['2027-01-03', '2027-01-04'];
  const naMesa = { id: 'p', data: dia };
  // Belongs to the 3rd but is promised for 00:30 on the 4th. When 00:45 is chosen, the displayed
  // day is unchanged, so data stays the 3rd while the promise is built from the 4th.
  const prometido = { ...naMesa, dataPrevisaoEntrega: em(`${amanha} 00:30`) as never };

  // The last column is data, horario and promise: undefined where an untouched moment had no
  // value, null where a time was taken away.
  it.each<[string, Partial<Pedido>, Partial<Momento>, string, unknown[]]>([
    ['a new one is for now', {}, {}, `${dia} 20:15`, [dia, '20:15', `${dia} 20:15`]],
    ['one at a table has no time', naMesa, {}, `${dia} `, [dia, undefined, undefined]],
    ['unless it gets one', naMesa, { horario: '21:00' }, `${dia} `, [dia, '21:00', `${dia} 21:00`]],
    ['as promised', prometido, {}, `${amanha} 00:30`, [dia, undefined, undefined]],
    [
      'after midnight it stays on its day',
      prometido,
      { horario: '00:45' },
      `${amanha} 00:30`,
      [dia, '00:45', `${amanha} 00:45`],
    ],
    ['promised no more', prometido, { horario: null }, `${amanha} 00:30`, [dia, null, null]],
  ])('%s', (_, pedido, escolha, mostrado, gravado) => {
    expect(corrigir(pedido, escolha)).toEqual([mostrado, gravado]);
  });
});
