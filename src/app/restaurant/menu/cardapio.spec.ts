/*
 * Exercises what happens when a menu item is picked, once on the customer's page and once in the
 * staff's dialog. Both tests dispatch the pick themselves and then read the store, because the
 * picked item waits in `PedidosState` until the screen around the menu takes it. The first follows
 * the address through sign-in and back; the second watches the answer given to `fechar`.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { NavegarPara, VoltarParaTelaAnterior } from '../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { CadastroState } from '../../shell/states/cadastro.state';
import { AdicionarItemPedido } from '../../shell/states/pedidos.actions';
import { PedidosState } from '../../shell/states/pedidos.state';
import { CardapioComponent } from './cardapio.component';
import { ModalCardapioComponent } from './modal-cardapio.component';

const ITEM = { valor: 'xis', label: 'Xis', extras: { tipo: 'item', categoria: 'lanches' } };
const CARDAPIO = '/e/cantina/r/cardapio';

it('who must sign in finds the picked item afterwards; who comes back without is not asked again', async () => {
  const { ambiente, entrar, store } = montarNucleo({
    casca: { estabelecimento: 'cantina' },
    estados: [CadastroState, PedidosState],
  });
  TestBed.inject(Router).resetConfig([{ path: '**', children: [] }]);
  await semear(ambiente, {
    '/estabelecimentos/cantina': { id: 'cantina', funcionalidades: [] },
    '/estabelecimentos/cantina/restaurante/cardapio': { opcoes: '[]' },
  });
  const tela = () => store.selectSnapshot(NavegacaoState.telaAtual);
  const escolhido = () => store.selectSnapshot(PedidosState.adicionarItem);
  const fazer = (acao: object) => firstValueFrom(store.dispatch(acao));

  // The address has to be the menu's before the page exists, since going back from the login is
  // expected to end there.
  await fazer(new NavegarPara({ caminho: CARDAPIO }));
  TestBed.createComponent(CardapioComponent).autoDetectChanges();
  await fazer(new AdicionarItemPedido(ITEM));
  await expect.poll(tela).toBe('/cadastro/login');
  await fazer(new VoltarParaTelaAnterior());
  // Coming back without signing in drops the pick, and the screen stays on the menu instead of
  // leading to the login again.
  await expect.poll(escolhido).toBeNull();
  expect(tela()).toBe(CARDAPIO);

  await fazer(new AdicionarItemPedido(ITEM));
  await expect.poll(tela).toBe('/cadastro/login');
  await entrar();
  await fazer(new VoltarParaTelaAnterior());
  // The path ends in the item's `categoria` and `valor`: `lanches`, then `xis`.
  await expect.poll(tela).toBe('/e/cantina/r/pedido/adicionar/lanches/xis');
  await expect.poll(escolhido).toBeNull();
});

it('the dialog of the staff answers with the picked item, and leaves none behind', async () => {
  const { store } = montarNucleo({ estados: [CadastroState, PedidosState] });
  const fechar = vi.fn();
  const modal = TestBed.createComponent(ModalCardapioComponent);
  modal.componentRef.setInput('fechar', fechar);
  modal.autoDetectChanges();
  await firstValueFrom(store.dispatch(new AdicionarItemPedido(ITEM)));
  // Exactly once, although emptying the state makes the dialog's subscription run again, with
  // null.
  expect(fechar).toHaveBeenCalledExactlyOnceWith({ role: 'adicionar', data: ITEM });
  expect(store.selectSnapshot(PedidosState.adicionarItem)).toBeNull();
});
