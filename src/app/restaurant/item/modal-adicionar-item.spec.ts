/*
 * Runs the dialog against a seeded menu and configuration, with an administrator signed in, and
 * changes the form of its MontagemItem directly instead of tapping fields. `montar` waits for the
 * menu before it hands the dialog over, as nothing is priced until then. The tests tell the
 * calculated price from the typed one, and read protected members through brackets.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import type { NovoItem } from '../itens-pedido.rules';
import { ModalAdicionarItemComponent } from './modal-adicionar-item.component';

const RESTAURANTE = '/estabelecimentos/cantina/restaurante';
/**
 * An upgrade costs 5 and may be taken twice, so one unit costs 20, 25 or 30.
 */
const ITEM = {
  valor: 'xis',
  label: 'Xis',
  extras: {
    tipo: 'item',
    publico: true,
    categoria: 'lanches',
    nomeCategoria: 'Lanches',
    valor: 20,
    upgrades: [{ id: 'b', nome: 'Bacon', max: 2, valor: 5 }],
  },
};
const CARDAPIO = [
  {
    valor: 'lanches',
    label: 'Lanches',
    labelCompleto: 'Lanches',
    extras: { tipo: 'categoria', publica: true, adicionarCarinho: true },
    filhos: [ITEM],
  },
];

async function montar(itemPedido: NovoItem) {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'cantina' } });
  await semear(ambiente, {
    '/estabelecimentos/cantina': { id: 'cantina', funcionalidades: [] },
    [`${RESTAURANTE}/cardapio`]: { opcoes: JSON.stringify(CARDAPIO) },
    [`${RESTAURANTE}/configuracoes`]: { permiteAtualizacaoValores: true },
  });
  await entrar({ estabelecimentos: { cantina: { administrador: true } } });
  const fechar = vi.fn();
  const tela = TestBed.createComponent(ModalAdicionarItemComponent);
  for (const [nome, valor] of Object.entries({ itemPedido, fechar })) {
    // Both inputs are required and must be set before the first change detection, which runs
    // `ngOnInit`.
    tela.componentRef.setInput(nome, valor);
  }
  tela.autoDetectChanges();
  const modal = tela.componentInstance;
  await vi.waitFor(() => expect(modal['montagem'].no()).toBeTruthy());
  await tela.whenStable();
  return {
    modal,
    formulario: modal['montagem'].formulario,
    fechar,
    pronto: () => tela.whenStable(),
  };
}

it('prices a new item as it is put together', async () => {
  const { modal, formulario, fechar, pronto } = await montar({ item: 'xis' });
  await vi.waitFor(() => expect(modal['valor'].value).toBe(20));

  // Two portions of bacon at 5 make 10, so one unit costs 20 + 10 = 30, and three cost 90.
  formulario.patchValue({ upgrades: [{ id: 'b', nome: 'Bacon', quantidade: 2, valor: 10 }] });
  formulario.patchValue({ quantidade: 3 });
  await pronto();
  expect(modal['total']()).toBe(90);
  // Called directly, past the form's validation; the item must still carry the price of one unit,
  // 30, and not the total.
  await modal['responder']('salvar');
  expect(fechar).toHaveBeenCalledWith({
    role: 'salvar',
    data: expect.objectContaining({
      item: 'xis',
      categoria: 'lanches',
      nomeCategoria: 'Lanches',
      nome: 'Xis',
      valor: 30,
      quantidade: 3,
    }),
  });
});

it('keeps the price that the staff typed until a part of the item changes', async () => {
  // The price differs from the menu's 20 on purpose, so that a recalculation would show.
  const itemPedido = { id: '1', item: 'xis', nome: 'Xis', valor: 12.5 };
  const { modal, formulario, pronto } = await montar(itemPedido);
  await vi.waitFor(() => expect(modal['valor'].enabled).toBe(true));
  // The unit price stays 12.5, and 2 * 12.5 = 25.
  formulario.patchValue({ quantidade: 2 });
  await pronto();
  expect(modal['total']()).toBe(25);

  // Now a part changes, and the menu's price takes over: 20 + 5 = 25 for one unit, no longer for
  // two.
  formulario.patchValue({ upgrades: [{ id: 'b', nome: 'Bacon', quantidade: 1, valor: 5 }] });
  await pronto();
  expect(modal['valor'].value).toBe(25);
});
