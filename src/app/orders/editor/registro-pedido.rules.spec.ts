import { expect, it } from 'vitest';
import { CategoriaTeleEntrega, FormaRetirada } from '../../core/enums/pedido';
import { montarPedido, type ValoresPedido } from './registro-pedido.rules';

const item = (id: string, valor: number, mais = {}) => ({ id, valor, area: 'cozinha', ...mais });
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
  const salvar = (mais: Partial<ValoresPedido>) =>
    montarPedido(valores({ ...aberto, cadastrado: false, ...mais }), aberto);
  expect(salvar({})).toMatchObject(aberto);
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
  const noBalcao = montarPedido(valores({ formaRetirada: FormaRetirada.Imediata }));
  expect(noBalcao).toMatchObject({ valor: 20, areas: ['cozinha'], teleEntrega: null });
  expect(Object.keys(noBalcao.itens!)).toEqual(['1']);
});
