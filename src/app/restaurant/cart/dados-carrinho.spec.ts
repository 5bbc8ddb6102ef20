/*
 * Runs the cart form's service against seeded data, with the streams between form, stored cart and
 * session at work. Both tests subscribe to the combined view first, because receiving the stored
 * cart, setting the validators and saving on a change all hang on that subscription. They then
 * wait for a state to settle, since results arrive asynchronously, and unsubscribe at the end.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { FormaRetirada } from '../../core/enums/pedido';
import { PedidosService } from '../pedidos.service';
import { DadosCarrinho } from './dados-carrinho';

const E = '/estabelecimentos/e';
const nhoque = {
  valor: 'nhoque',
  label: 'Nhoque',
  extras: { tipo: 'item', publico: true, categoria: 'pratos', valor: 10 },
};
const pratos = {
  valor: 'pratos',
  label: 'Pratos',
  extras: { tipo: 'categoria', publica: true },
  filhos: [nhoque],
};

it('lets a guest who signs in with the page open order at once', async () => {
  const { ambiente, entrar } = montarNucleo({
    casca: { estabelecimento: 'e' },
    providers: [DadosCarrinho],
  });
  // Without this feature a save with nobody signed in resolves with null, and the menu has to sell
  // the dish, or it would leave the cart.
  await semear(ambiente, {
    [E]: { funcionalidades: [Funcionalidades.pedidosUsuarioNaoCadastrado] },
    [`${E}/restaurante/cardapio`]: { opcoes: JSON.stringify([pratos]) },
  });
  const pedidos = TestBed.inject(PedidosService);
  const dados = TestBed.inject(DadosCarrinho);
  const aberta = dados.dados$.subscribe();
  await pedidos.salvarPedidoAndamento({
    itens: { 1: { id: '1', item: 'nhoque', categoria: 'pratos', nome: 'Nhoque', valor: 10 } },
    formaRetirada: FormaRetirada.Imediata,
  });
  await vi.waitFor(() => expect(dados.lerPedido().valor).toBe(10));
  expect(dados.formulario.valid, 'nobody knows the guest').toBe(false);

  const { id } = await entrar();
  // Signing in merges the guest's cart into the user's own, and the form takes the user's id as
  // its client; the validators follow in their own time.
  await vi.waitFor(() => expect(dados.lerPedido()).toMatchObject({ cliente: id, valor: 10 }));
  await vi.waitFor(() => expect(dados.formulario.valid).toBe(true));
  aberta.unsubscribe();
});

it('takes no order before it knows what the establishment asks', async () => {
  const { ambiente } = montarNucleo({
    casca: { estabelecimento: 'e' },
    providers: [DadosCarrinho],
  });
  const cpf = { id: 'cpf', titulo: 'CPF', campoPreenchimento: true, obrigatorio: true };
  await semear(ambiente, {
    [E]: { funcionalidades: [Funcionalidades.pedidosUsuarioNaoCadastrado] },
    [`${E}/informativosServicos/cpf`]: cpf,
    [`${E}/restaurante/configuracoes`]: { informativos: ['cpf'] },
  });
  const dados = TestBed.inject(DadosCarrinho);
  const { informativos } = dados.formulario.controls;
  // Each view is kept with the validity at that moment, because a form that was valid for an
  // instant would not show in the last one.
  const visoes: [perguntado: unknown, valido: boolean][] = [];
  const aberta = dados.dados$.subscribe(({ perguntado }) =>
    visoes.push([perguntado, informativos.valid]),
  );
  await vi.waitFor(() => expect(visoes.at(-1)).toEqual([true, false]));
  expect(visoes).not.toContainEqual([true, true]);
  aberta.unsubscribe();
});
