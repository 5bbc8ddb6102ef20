/*
 * Runs the order dialog against a seeded backend, from opening to saving. The helper abrir
 * prepares the data, mounts the dialog and returns handles to its form, its products and the
 * stored order. The tests then act through the dialog's own methods and compare totals, rows,
 * questions and what was stored.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { ModaisService } from '../../core/dialogs/modais.service';
import { FormatoFidelizacao } from '../../core/enums/fidelizacao';
import { FormaRetirada, SituacoesPedido } from '../../core/enums/pedido';
import type { NoItem } from '../../restaurant/cardapio-publicado.model';
import type { ItemPedido, Pedido } from '../../restaurant/pedido.model';
import { ModalPedidoComponent } from './modal-pedido.component';

const E = '/estabelecimentos/e';
const R = `${E}/restaurante`;
const { Imediata, Mesa, TeleEntrega } = FormaRetirada;

const no = (valor: string, preco: number): NoItem => ({
  valor,
  label: valor,
  extras: {
    tipo: 'item',
    publico: true,
    categoria: 'pratos',
    nomeCategoria: 'Pratos',
    valor: preco,
  },
});
const [nhoque, sopa] = [no('nhoque', 40), no('sopa', 12.5)];
const item = (id: string, valor: number, mais: Partial<ItemPedido> = {}): ItemPedido => ({
  id,
  item: 'nhoque',
  nome: `Prato ${id}`,
  area: null,
  valor,
  ...mais,
});
/**
 * The total of 50 is the sum of the two dishes, 40 and 10. The tests spread this object and
 * replace only what they are about.
 */
const guardado = {
  id: 'p',
  numero: 7,
  data: '2027-01-01',
  horario: '12:00',
  situacao: SituacoesPedido.Confirmado,
  formaRetirada: Imediata,
  clienteNaoCadastrado: { nome: 'Bia' },
  itens: { 1: item('1', 40), 2: item('2', 10) },
  valor: 50,
  // Nobody asks for it any more.
  informativos: [{ id: 'troco', titulo: 'Troco', valor: '50' }],
  cancelado: false,
  quitado: false,
} satisfies Partial<Pedido>;

/**
 * Opens a new order with null, or the given one. The caller gets the dialog only once it has
 * settled.
 */
async function abrir(pedido: Partial<Pedido> | null) {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'e' } });
  await nucleo.entrar({ estabelecimentos: { e: { administrador: true } } });
  const categoria = {
    valor: 'pratos',
    label: 'Pratos',
    extras: { tipo: 'categoria', publica: true },
    filhos: [nhoque, sopa],
  };
  // The only delivery option, at 6, so an order that is delivered can get no other.
  const centro = { valor: 'centro', label: 'Centro', extras: { valor: 6, strValor: 'R$ 6,00' } };
  await semear(nucleo.ambiente, {
    [E]: { id: 'e', nome: 'Cantina', fusoHorario: 'UTC', funcionalidades: [] },
    [`${R}/configuracoes`]: { opcoesRetiradaPedidos: [Imediata, Mesa, TeleEntrega] },
    [`${R}/cardapio`]: { opcoes: JSON.stringify([categoria]) },
    [`${R}/mesas`]: { opcoes: JSON.stringify([{ valor: 'm', label: 'Mesa 1' }]) },
    [`${R}/locaisRetirada`]: { opcoes: '[]' },
    [`${R}/teleEntregas`]: { opcoes: JSON.stringify([centro]) },
    [`${R}/pedidos/realizados/p`]: guardado,
    [`${E}/config/fidelizacao`]: { formato: FormatoFidelizacao.Cashback },
  });
  const modais = TestBed.inject(ModaisService);
  const tela = TestBed.createComponent(ModalPedidoComponent);
  const fechar = vi.fn(async () => undefined);
  tela.componentRef.setInput('pedido', pedido);
  tela.componentRef.setInput('fechar', fechar);
  tela.autoDetectChanges();
  const modal = tela.componentInstance;
  const { campos } = modal['form'];
  // For a new order the form chooses the first way of collection itself, once the options have
  // arrived. Without this wait a test could set the field before that, or read it while empty.
  await vi.waitFor(() => expect(campos.formaRetirada.value).toBeTruthy());
  // The menu loads on its own, and nothing can be offered before it is there.
  await vi.waitUntil(() => modal['produtos'].oferecidos().length);
  return {
    modal,
    campos,
    fechar,
    produtos: modal['produtos'],
    // Functions rather than values, so that each call reads the state of that moment.
    pedido: () => modal['form'].pedido(),
    texto: () => String(tela.nativeElement.textContent),
    // Answers the confirmation without showing it: false stands for somebody who declines.
    perguntar: (resposta: boolean) => vi.spyOn(modais, 'confirmacao').mockResolvedValue(resposta),
    ler: (id: string) => nucleo.banco.obterDocServer<Pedido>(`${R}/pedidos/realizados/${id}`),
    mudar: (mais: object) =>
      semear(nucleo.ambiente, { [`${R}/pedidos/realizados/p`]: { ...guardado, ...mais } }),
  };
}

it('asks before a new order is dropped, once there is something in it', async () => {
  const { modal, produtos, pedido, perguntar, fechar } = await abrir(null);
  const pergunta = perguntar(false);
  // The way of collection was filled in by the app and leaves its field untouched, so it does not
  // count as a change and closing asks nothing.
  expect(pedido()).toMatchObject({ formaRetirada: Imediata });
  await modal['fecharModal']();
  expect(fechar).toHaveBeenCalledWith({ role: 'fechar' });
  expect(pergunta).not.toHaveBeenCalled();

  await produtos.adicionar(sopa);
  await modal['fecharModal']();
  expect(pergunta).toHaveBeenCalledOnce();
  // Still the one call from before: the declined question kept the dialog open.
  expect(fechar).toHaveBeenCalledOnce();
});

it('asks for the size of what was picked from the menu: without one it would cost nothing', async () => {
  const { produtos } = await abrir(null);
  const suco = no('suco', 0);
  suco.extras.variacoes = [{ valor: 'copo', label: 'Copo', extras: { valor: 8 } }];
  // The first dialog returns the juice, whose own price is 0. The second is closed without a
  // choice, so no row may appear.
  const abrirModal = vi
    .spyOn(TestBed.inject(ModaisService), 'abrirModal')
    .mockResolvedValueOnce({ role: 'adicionar', data: suco })
    .mockResolvedValueOnce({ role: 'fechar' });
  await produtos.abrirCardapio();
  expect(abrirModal).toHaveBeenCalledTimes(2);
  expect(produtos.linhas()).toHaveLength(0);
});

it('charges the delivery as long as the order is delivered', async () => {
  const { campos, produtos, pedido } = await abrir(null);
  await produtos.adicionar(sopa);
  campos.formaRetirada.setValue(TeleEntrega);
  // The soup at 12.50 and the delivery at 6 make 18.50. The test never picks centro; the dialog
  // does so itself.
  await vi.waitFor(() =>
    expect(pedido()).toMatchObject({ valor: 18.5, teleEntrega: { opcao: 'centro' } }),
  );
  await new Promise((resolve) => setTimeout(resolve, 400));
  // The second row is the delivery fee. Removing it lowers the total to 12.50 at once, but the
  // order is still delivered, so the fee comes back.
  await produtos.remover(produtos.linhas()[1]);
  expect(pedido().valor).toBe(12.5);
  await vi.waitFor(() => expect(pedido().valor).toBe(18.5));
  campos.formaRetirada.setValue(Mesa);
  await vi.waitFor(() =>
    expect(pedido()).toMatchObject({ valor: 12.5, mesa: 'm', teleEntrega: null }),
  );
  // With the change to a table the fee has gone for good and the soup is left alone.
  expect(produtos.linhas()).toHaveLength(1);
});

it('shows the cashback that was spent on an order, and what is still owed', async () => {
  // The 2 points on the dish are not what is shown as spent: that comes from the order's own -15.
  const itens = { 1: item('1', 40, { valorPago: 15, fidelizacao: { pontos: 2 } }) };
  const fidelizacao = { pontos: -15 };
  const pago = { ...guardado, itens, valor: 40, valorPago: 15, fidelizacao };
  const { produtos, pedido, texto } = await abrir(pago);
  await vi.waitFor(() =>
    expect(texto()).toMatch(/Cashback: R\$ -15,00\s+Resto a pagar R\$\s25,00/),
  );
  await produtos.adicionar(sopa);
  // The soup raises the total from 40 to 52.50. Less the 15 already paid, 37.50 is owed, and the
  // cashback stays as it was.
  await vi.waitFor(() => expect(texto()).toMatch(/Resto a pagar R\$\s37,50/));
  expect(pedido()).toMatchObject({ valor: 52.5, fidelizacao });
});

it('corrects an order of which a part was paid, beside others', async () => {
  const { modal, campos, produtos, perguntar, fechar, ler, mudar } = await abrir(guardado);
  // Meanwhile the customer pays for a part of the first dish, and a colleague adds a third one.
  const itens = { 1: item('1', 40, { valorPago: 15 }), 2: item('2', 10), 3: item('3', 5) };
  const prometido = new Date('2027-01-01T12:45:00Z');
  await mudar({ itens, mesa: 'm', dataPrevisaoEntrega: prometido });
  // Waits until the dialog's live copy has the third dish. The payment came with the same write,
  // and the question below depends on it.
  await vi.waitUntil(() => produtos['guardado']()?.itens?.['3']);
  const pergunta = perguntar(false);
  await produtos.remover(produtos.linhas()[0]);
  expect(pergunta).toHaveBeenCalledWith(expect.stringContaining("'Prato 1' já tem R$ 15,00"));
  // The declined question leaves the first dish in place. The colleague's dish is not among the
  // rows here, yet it must survive the saving.
  expect(produtos.linhas()).toHaveLength(2);

  await produtos.remover(produtos.linhas()[1]);
  await produtos.adicionar(sopa);
  campos.observacoes.setValue('sem sal');
  await modal['gravar']();
  expect(fechar).toHaveBeenCalledWith({ role: 'salvar' });
  // The live order follows a moment later.
  await vi.waitFor(async () => {
    const corrigido = await ler('p');
    // Dish 1 at 40, the colleague's dish 3 at 5 and the soup at 12.50 make 57.50. The table was
    // set by the other write and is kept, as are the payment and the old answer.
    expect(corrigido).toMatchObject({
      observacoes: 'sem sal',
      informativos: guardado.informativos,
      mesa: 'm',
      situacao: SituacoesPedido.Confirmado,
      valor: 57.5,
      itens: { 1: { valorPago: 15 }, 3: { valor: 5 } },
    });
    // Dishes 1 and 3 and the soup: dish 2 was removed here and must not return from the stored
    // order.
    expect(Object.keys(corrigido!.itens!)).toHaveLength(3);
    // The dialog never touched the promised time, so saving must not lose or shift it.
    expect(corrigido!.dataPrevisaoEntrega?.toDate()).toEqual(prometido);
  });
});
