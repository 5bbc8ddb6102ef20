/*
 * Runs the order service against a seeded backend, from the cart over ordering, printing and
 * payment to deletion. Each test builds its own setup with `montar`, seeds the documents it needs
 * and signs somebody in unless it is about a guest, then compares what the service returns with
 * what the server stores. Many tests keep an order or cart as it was read earlier and act on it
 * after the stored one has moved on, as a second open screen would. Where a result arrives by
 * itself after a call, they wait for it.
 */
import { TestBed } from '@angular/core/testing';
import { catchError, firstValueFrom, skipWhile, switchMap, throwError } from 'rxjs';
import { onde } from '../core/data/query';
import { ErroRequisicao } from '../core/data/request';
import { LocalStorage } from '../core/device/local-storage';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { SituacoesPagamento } from '../core/enums/financeiro';
import { FormaRetirada, SituacoesPedido } from '../core/enums/pedido';
import { TipoImpressao } from '../core/enums/restaurante';
import { montarNucleo } from '../../testing/nucleo';
import { criarIdentidade, semear } from '../../testing/backend';
import { FilaImpressaoService } from './fila-impressao.service';
import type { Pedido } from './pedido.model';
import { PedidosService } from './pedidos.service';

/**
 * Must be the establishment that `montar` selects, as the service works on that one while the
 * tests seed and read by these paths.
 */
const E = '/estabelecimentos/e';
const R = `${E}/restaurante`;

/** A menu with one dish, and two prices at which it may be sold. */
const cardapio = (valor: number, publico = true) => ({
  opcoes: JSON.stringify([
    {
      valor: 'pratos',
      label: 'Pratos',
      extras: { tipo: 'categoria', publica: true },
      filhos: [
        {
          valor: 'nhoque',
          label: 'Nhoque',
          extras: { tipo: 'item', publico, categoria: 'pratos', area: 'cozinha', valor },
        },
      ],
    },
  ]),
});
/**
 * Its price of 1 differs from the menus' prices, so a total shows which price counted: two at 42.5
 * make 85, not 2.
 */
const NHOQUE = { item: 'nhoque', categoria: 'pratos', nome: 'Nhoque', area: 'cozinha', valor: 1 };

/**
 * The service is injected after `montarNucleo` has set up the test bed. `semear` and `ler` are
 * bound to that same setup, so a test writes and reads where its service does.
 */
function montar() {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'e' } });
  return {
    ...nucleo,
    pedidos: TestBed.inject(PedidosService),
    // The call inside is the imported function, not this property: a property name creates no
    // variable.
    semear: (documentos: Record<string, object | null>) => semear(nucleo.ambiente, documentos),
    // Reads from the server, so that a value which exists only on the device does not pass for a
    // stored one.
    ler: (caminho: string) => nucleo.banco.obterDocServer<Pedido>(`${R}/pedidos/${caminho}`),
  };
}

it('keeps the cart of who is signed in, at the menu’s prices', async () => {
  const { banco, pedidos, semear, entrar, ler } = montar();
  const ana = await entrar();
  // The earlier order at table 7 is neither paid off nor cancelled. The cart itself names no
  // table, so the 7 expected below can only come from that order.
  await semear({
    [E]: { funcionalidades: [] },
    [`${R}/cardapio`]: cardapio(42.5),
    [`${R}/pedidos/realizados/antes`]: {
      id: 'antes',
      cliente: ana.id,
      cancelado: false,
      quitado: false,
      dataCadastro: new Date(),
      formaRetirada: FormaRetirada.Mesa,
      mesa: '7',
    },
  });
  const carrinho = await pedidos.adicionarItemPedido({ itens: {} }, { ...NHOQUE, quantidade: 2 });
  // The later one counts, also when both are on their way.
  void pedidos.salvarPedidoAndamento({ ...carrinho, observacoes: 'old' });
  // The save before it is not awaited, so both are under way when this one starts.
  const salvo = await pedidos.salvarPedidoAndamento({ ...carrinho, observacoes: 'new' });
  expect(salvo).toMatchObject({ valor: 85, cliente: ana.id });
  expect(await ler(`andamento/${ana.id}`)).toMatchObject({
    valor: 85,
    areas: ['cozinha'],
    observacoes: 'new',
    // As at the table where the customer still sits.
    formaRetirada: FormaRetirada.Mesa,
    mesa: '7',
  });

  // Another window has not heard of the notes yet.
  const lido = { ...carrinho, observacoes: 'old', formaRetirada: FormaRetirada.Mesa };
  // `lido` is what that window had read. Its notes are 'old' on both sides and so count as
  // unchanged; only the table is written, and the newer notes survive.
  await pedidos.salvarPedidoAndamento({ ...lido, mesa: '8' }, { lido });
  expect(await ler(`andamento/${ana.id}`)).toMatchObject({ mesa: '8', observacoes: 'new' });

  // What customers can no longer have leaves the cart.
  await semear({ [`${R}/cardapio`]: cardapio(42.5, false) });
  // Tried again until it holds, since the service may still work with the earlier menu right after
  // the seeding.
  await vi.waitFor(async () =>
    expect(await pedidos.salvarPedidoAndamento(carrinho)).toMatchObject({ itens: null, valor: 0 }),
  );
  // A cart without items is not kept as an empty document, it is removed.
  expect(await ler(`andamento/${ana.id}`)).toBeNull();

  // No screen waits for a save that has no answer yet.
  vi.spyOn(banco, 'removerValor').mockReturnValue(new Promise(() => undefined));
  // Not awaited, as the mocked removal never settles. The read that follows must give the empty
  // cart without it.
  void pedidos.salvarPedidoAndamento(carrinho);
  expect(await firstValueFrom(pedidos.obterPedidoAndamento())).toBeNull();
});

// Ordering takes the cart away, while a screen that is still open may hold its old contents and
// save them afterwards.
it('makes one order of a cart, which no late save brings back', async () => {
  const { banco, pedidos, semear, entrar, ler } = montar();
  const ana = await entrar();
  await semear({
    [E]: { funcionalidades: [Funcionalidades.restaurantes] },
    [`${R}/cardapio`]: cardapio(10),
  });
  const carrinho = await pedidos.adicionarItemPedido({ itens: {} }, NHOQUE);
  const completo = { ...carrinho, formaRetirada: FormaRetirada.Imediata };
  // `concluirPedido` is given no cart, so the complete one has to be stored before it is called.
  await pedidos.salvarPedidoAndamento(completo, { noServidor: true });
  await pedidos.concluirPedido();
  // The same cart as before the order is saved once more: it comes back without items, and no
  // document appears.
  expect(await pedidos.salvarPedidoAndamento(completo)).toMatchObject({ itens: null });
  expect(await ler(`andamento/${ana.id}`)).toBeNull();
  const pedidos$ = banco.obterDocs<Pedido>(`${R}/pedidos/realizados`, [
    onde('cliente', '==', ana.id),
  ]);
  // The list may first come as null or empty; those values are passed over, as `firstValueFrom`
  // would otherwise take one of them.
  expect(await firstValueFrom(pedidos$.pipe(skipWhile((lista) => !lista?.length)))).toMatchObject([
    { numero: 1, valor: 10, situacao: SituacoesPedido.AguardandoConfirmacao },
  ]);
});

it('keeps a guest’s cart on the device, for one establishment', async () => {
  const { pedidos, semear, mudarCasca } = montar();
  await semear({
    [E]: { funcionalidades: [Funcionalidades.pedidosUsuarioNaoCadastrado] },
    '/estabelecimentos/f': { funcionalidades: [Funcionalidades.pedidosUsuarioNaoCadastrado] },
    [`${R}/cardapio`]: cardapio(10),
  });
  // Subscribes anew at each call, so it tells what a screen opened at that moment would get.
  const atual = () => firstValueFrom(pedidos.obterPedidoAndamento());
  expect(await atual()).toBeNull();
  await pedidos.salvarPedidoAndamento(await pedidos.adicionarItemPedido({ itens: {} }, NHOQUE));
  expect(await atual()).toMatchObject({ valor: 10 });
  // The cart stays on the device during the switch: the other establishment must not show it, and
  // the way back must find it unharmed.
  mudarCasca({ estabelecimento: 'f' });
  expect(await atual()).toBeNull();
  mudarCasca({ estabelecimento: 'e' });
  expect(await atual()).toMatchObject({ valor: 10 });

  // Ordered in another tab.
  const aberta = pedidos.obterPedidoAndamento().subscribe();
  // Emptied behind the service's back, as another tab would do it. The event after it is the sign
  // to look again, sent while a subscription is open.
  await TestBed.inject(LocalStorage).clear();
  document.dispatchEvent(new Event('visibilitychange'));
  await vi.waitFor(async () => expect(await atual()).toBeNull());
  aberta.unsubscribe();

  // A new cart is needed here, as the one before went with the storage.
  await pedidos.salvarPedidoAndamento(await pedidos.adicionarItemPedido({ itens: {} }, NHOQUE));
  await pedidos.excluirPedidoAndamento();
  expect(await atual()).toBeNull();
});

// Guest carts live on the device and those of profiles on the server, so signing in has to bring
// the two together without losing items of either.
it('hands a guest’s cart on to who signs in, beside what that person had in it', async () => {
  const { ambiente, entrar, ler, pedidos, semear } = montar();
  // The identity exists before anybody signs in, so that its uid is known and a cart can be seeded
  // under that profile.
  const { uid } = await criarIdentidade(ambiente, '+5511999990001');
  await semear({
    [E]: { funcionalidades: [Funcionalidades.pedidosUsuarioNaoCadastrado] },
    [`${R}/cardapio`]: cardapio(10),
    [`${R}/pedidos/andamento/perfil-${uid}`]: { itens: { 1: { ...NHOQUE, id: '1' } }, mesa: '7' },
  });
  // Stays subscribed across the change from guest to profile, like a page that is left open.
  const aberta = pedidos.obterPedidoAndamento().subscribe();
  const carrinho = await pedidos.adicionarItemPedido({ itens: {} }, { ...NHOQUE, quantidade: 2 });
  const lido = await pedidos.salvarPedidoAndamento({ ...carrinho, observacoes: 'sem sal' });

  const { id } = await entrar();
  // The open page does not know yet whose cart it is.
  await pedidos.salvarPedidoAndamento({ ...lido, observacoes: null }, { lido });
  // One unit was in the profile's cart and two in the guest's: three at the menu's 10 make 30. The
  // notes are kept, although the page's last save had them as null.
  await vi.waitFor(async () =>
    expect(await ler(`andamento/${id}`)).toMatchObject({ valor: 30, observacoes: 'sem sal' }),
  );
  // The copy on the device has to go too, or the same items could be handed on again.
  await vi.waitFor(async () =>
    expect(await TestBed.inject(LocalStorage).get('PEDIDO_ANDAMENTO')).toBeNull(),
  );
  aberta.unsubscribe();
});

it('queues the tickets of a new order, and corrects it beside others', async () => {
  const { banco, pedidos, semear, entrar, ler } = montar();
  const diego = await entrar({ estabelecimentos: { e: { administrador: true } } });
  // `DuasVias` prints one complete ticket at the main printer and one for each area, so two items
  // in two areas make three tickets.
  await semear({
    [E]: { funcionalidades: [Funcionalidades.pedidosImpressao] },
    [`${R}/configImpressao`]: {
      padraoImpressao: TipoImpressao.DuasVias,
      impressoraPrincipal: 'caixa',
    },
  });
  // Each item gets an area of its own, 'a1' for id 1, which makes the tickets and the areas of the
  // order traceable to items.
  const item = (id: string, valor: number) => ({ ...NHOQUE, id, valor, area: `a${id}` });
  const novo = await pedidos.salvarPedido(
    pedidos.atualizarValoresPedido({ itens: { 1: item('1', 10), 2: item('2', 5) } }),
  );
  const id = novo!.id!;
  // Taken by staff, the order is confirmed from the start, whereas one made of a customer's cart
  // awaits confirmation.
  expect(await ler(`realizados/${id}`)).toMatchObject({
    situacao: SituacoesPedido.Confirmado,
    usuarioCadastro: diego.id,
    valor: 15,
  });
  // Waits until all three tickets are there. With any other number the stream goes on unanswered
  // and the test runs into its time limit.
  const fila = await firstValueFrom(
    banco
      .obterDocs<{ area: string }>(`${R}/pedidos/impressao`)
      .pipe(skipWhile((l) => l?.length !== 3)),
  );
  // Sorted, as the order of the tickets does not matter here.
  expect(fila!.map(({ area }) => area).sort()).toEqual(['a1', 'a2', 'caixa']);

  // Kept as the state that the editor opened with. It is passed along with the edited order, so
  // that the save can tell the editor's changes from those of others.
  const aberto = (await ler(`realizados/${id}`))!;
  // Meanwhile the first item is paid, and somebody adds a third.
  await semear({
    [`${R}/pedidos/realizados/${id}`]: {
      ...aberto,
      dataCadastro: new Date(),
      dataSituacao: new Date(),
      mesa: '4',
      itens: { 1: { ...item('1', 10), valorPago: 10 }, 2: item('2', 5), 3: item('3', 1) },
    },
  });
  // Compared with `aberto`, the first item now costs 12 and the second is taken out; the editor
  // knows nothing of the third.
  const itens = { 1: { ...aberto.itens![1], valor: 12 } };
  expect(await pedidos.salvarPedido({ ...aberto, itens, observacoes: 'x' }, aberto)).toBeTruthy();
  // 12 for the first item and 1 for the third make 13. Table and payment come from the others'
  // changes, price and notes from the editor, and area 'a2' went with its item.
  expect(await ler(`realizados/${id}`)).toMatchObject({
    mesa: '4',
    observacoes: 'x',
    valor: 13,
    areas: ['a1', 'a3'],
    itens: { 1: { valor: 12, valorPago: 10 }, 3: { valor: 1 } },
  });
});

it('prints the tickets of a confirmation once, however many confirm', async () => {
  const { pedidos, semear, entrar, ler, banco } = montar();
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  await semear({
    [E]: { funcionalidades: [Funcionalidades.pedidosImpressao] },
    [`${R}/configImpressao`]: {
      padraoImpressao: TipoImpressao.DuasVias,
      impressoraPrincipal: 'balcao',
    },
    [`${R}/pedidos/realizados/p`]: {
      id: 'p',
      situacao: SituacoesPedido.AguardandoConfirmacao,
      justificativaCancelamento: 'x',
      areas: ['cozinha', 'bar'],
    },
  });
  const pedido = (await ler('realizados/p'))!;
  // Only the minute varies, so the stored forecast tells which confirmation was the last to be
  // written.
  const previsao = (minuto: number) => ({
    justificativaCancelamento: null,
    dataPrevisaoEntrega: new Date(2027, 0, 15, 20, minuto),
  });
  const { Confirmado, SaiuEntrega } = SituacoesPedido;
  // Both start from the same order, which still awaits confirmation, so neither knows of the
  // other.
  await Promise.all(
    [15, 30].map((minuto) => pedidos.mudarSituacao(pedido, Confirmado, previsao(minuto))),
  );
  // The order is confirmed by now, so this changes the forecast but gives no reason to print.
  await pedidos.mudarSituacao(pedido, Confirmado, previsao(45));

  const fila = await firstValueFrom(
    banco.obterDocs<{ area: string }>(`${R}/pedidos/impressao`, []),
  );
  // Three confirmations leave three tickets, not nine: the complete one at the main printer, then
  // one for each area.
  expect(fila?.map(({ area }) => area)).toEqual(['balcao', 'cozinha', 'bar']);
  const confirmado = await ler('realizados/p');
  expect(confirmado).toMatchObject({ situacao: Confirmado, justificativaCancelamento: null });
  // The store gives back a timestamp, which has to become a date before the two can be compared.
  expect(confirmado?.dataPrevisaoEntrega?.toDate()).toEqual(previsao(45).dataPrevisaoEntrega);
  expect(confirmado?.dataSituacao).toBeDefined();

  await pedidos.mudarSituacao(confirmado!, SaiuEntrega, {});
  expect(await ler('realizados/p')).toMatchObject({ situacao: SaiuEntrega });
});

it('leaves an order as it was cancelled while others had its situations or its editor open', async () => {
  const { pedidos, semear, entrar, ler, modais } = montar();
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  await semear({
    [E]: { funcionalidades: [] },
    [`${R}/pedidos/realizados/p`]: { id: 'p', situacao: SituacoesPedido.AguardandoConfirmacao },
  });
  const aberto = (await ler('realizados/p'))!;
  const { Cancelado, Confirmado, Realizado } = SituacoesPedido;
  const motivo = { justificativaCancelamento: 'Desistiu' };
  await pedidos.mudarSituacao(aberto, Cancelado, motivo);

  const nenhum = { justificativaCancelamento: null };
  // `aberto` still awaits confirmation while the stored order is cancelled. As the two differ and
  // a cancelled order is closed, the change is refused with null and a message.
  expect(await pedidos.mudarSituacao(aberto, Confirmado, nenhum)).toBeNull();
  expect(await pedidos.mudarSituacao(aberto, Realizado, nenhum)).toBeNull();
  // The editor could undo the cancellation as well, since its save carries a situation too.
  expect(await pedidos.salvarPedido({ ...aberto, situacao: Realizado }, aberto)).toBeNull();
  // One message for each of the three refusals, so none of them went unnoticed.
  expect(modais.erros).toHaveLength(3);
  const cancelado = (await ler('realizados/p'))!;
  expect(cancelado).toMatchObject({ situacao: Cancelado, ...motivo });

  // Without a connection nobody knows what the others did.
  const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  // The spy changes only what `onLine` answers; listeners learn of it through the event.
  window.dispatchEvent(new Event('offline'));
  expect(await pedidos.mudarSituacao(aberto, Realizado, nenhum)).toBeNull();
  expect(modais.erros.pop()).toContain('Sem conexão');
  // Restored before the event, so that whoever reads `onLine` on hearing it finds the connection
  // back.
  rede.mockRestore();
  window.dispatchEvent(new Event('online'));

  // Who sees that it is cancelled may take it up again.
  await pedidos.mudarSituacao(cancelado, Confirmado, nenhum);
  // Seen and stored situation were the same this time, so the change goes through, and the reason
  // for cancelling is cleared with it.
  expect(await ler('realizados/p')).toMatchObject({ situacao: Confirmado, ...nenhum });
});

it('loses nothing, charges and prints once, while counter, kitchen and two tills work on one order', async () => {
  const { pedidos, semear, entrar, ler, banco, modais } = montar();
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const item = (id: string) => ({ id, nome: id, area: 'cozinha', valor: 10 });
  // Tickets go by area and both items belong to the kitchen, so one confirmation means exactly one
  // ticket.
  await semear({
    [E]: { funcionalidades: [Funcionalidades.pedidosImpressao] },
    [`${R}/configImpressao`]: { padraoImpressao: TipoImpressao.Areas },
    [`${R}/pedidos/realizados/p`]: {
      id: 'p',
      situacao: SituacoesPedido.AguardandoConfirmacao,
      areas: ['cozinha'],
      valor: 20,
      itens: { 1: item('1'), 2: item('2') },
    },
  });
  const aberto = (await ler('realizados/p'))!;
  // Turns both outcomes into words, because a rejected payment would otherwise make `Promise.all`
  // reject before the other calls are done.
  const pagar = () =>
    pedidos
      .salvarPagamentosPedidos([
        {
          pedido: 'p',
          data: new Date(),
          valor: 10,
          desconto: 0,
          itens: { 1: 10 },
          formaPagamento: SituacoesPagamento.Pix,
        },
      ])
      .then(
        () => 'pago',
        () => 'recusado',
      );
  const confirmar = () => pedidos.mudarSituacao(aberto, SituacoesPedido.Confirmado, {});
  // Seven calls start together. Those that take an order get the same `aberto`, so each has to
  // change its own part of the stored order and leave the rest.
  const [primeiro, segundo] = await Promise.all([
    pagar(),
    pagar(),
    confirmar(),
    confirmar(),
    pedidos.itemPedidoProntoRealizado(aberto, '2'),
    pedidos.salvarPedido({ ...aberto, itens: { ...aberto.itens, 3: item('3') } }, aberto),
    pedidos.atualizarPedido({ id: 'p', emDestaque: true }),
  ]);

  // Either payment may win; sorting makes the check independent of which one did.
  expect([primeiro, segundo].sort()).toEqual(['pago', 'recusado']);
  expect(modais.erros).toEqual([]);
  // The added item brings the value from 20 to 30. With 10 of it paid, the order is not settled,
  // and every change is found side by side.
  expect(await ler('realizados/p')).toMatchObject({
    situacao: SituacoesPedido.Confirmado,
    emDestaque: true,
    valor: 30,
    quitado: false,
    itens: { 1: { valorPago: 10 }, 2: { realizado: true }, 3: { nome: '3' } },
  });
  const registros = (colecao: string) => firstValueFrom(banco.obterDocs(`${R}/pedidos/${colecao}`));
  expect(await registros('impressao')).toHaveLength(1);
  expect(await registros('pagamentos')).toHaveLength(1);

  // Nobody cooks what is cancelled; what is reprinted afterwards comes out.
  const atual = (await ler('realizados/p'))!;
  // The order was read again after the payment, so the cancellation comes from somebody who could
  // see it.
  await pedidos.mudarSituacao(atual, SituacoesPedido.Cancelado, {});
  // The waiting ticket is withdrawn by itself after the cancellation, hence the wait.
  await vi.waitFor(async () => expect(await registros('impressao')).toEqual([]));
  await TestBed.inject(FilaImpressaoService).reimprimirPedido(atual, TipoImpressao.Completa);
  expect(await registros('impressao')).toHaveLength(1);
});

it('takes a payment for booked when only its answer got lost', async () => {
  const { pedidos, semear, entrar, banco } = montar();
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  await semear({
    [E]: { funcionalidades: [] },
    [`${R}/pedidos/realizados/p`]: { id: 'p', valor: 10, itens: { 1: { id: '1', valor: 10 } } },
  });
  // Each call asks to book the given value on the one item, so the two calls below differ in
  // nothing but the amount.
  const pagar = (valor: number) =>
    pedidos.salvarPagamentosPedidos([
      { pedido: 'p', valor, itens: { 1: valor }, formaPagamento: SituacoesPagamento.Pix },
    ]);
  // Taken before the spy replaces the method and bound to its object, so that the mock reaches the
  // real function and not itself.
  const chamar = banco.executarFuncao.bind(banco);
  const perdida = () => throwError(() => new ErroRequisicao('Sem conexão'));
  // The real call runs first, and then its answer, good or bad, is replaced by the connection
  // error. The caller cannot tell from it whether the payment was booked.
  vi.spyOn(banco, 'executarFuncao').mockImplementation((funcao, params) =>
    chamar(funcao, params).pipe(switchMap(perdida), catchError(perdida)),
  );
  // The payment had reached the server, so the service must not report a failure that would invite
  // a second one.
  await expect(pagar(10)).resolves.toBeUndefined();
  // The order costs 10 and is paid by now. No payment of 11 was booked, so here the error has to
  // reach the caller.
  await expect(pagar(11)).rejects.toThrow('Sem conexão');
});

// Without the printing feature the order itself is marked for the agent, by area. With it, two
// tickets are queued and the order keeps its print date.
it.each([
  { funcionalidades: [], fila: [], pedido: { dataImpressao: null, impressaoCompleta: false } },
  {
    funcionalidades: [Funcionalidades.pedidosImpressao],
    fila: ['cozinha', 'bar'],
    pedido: { dataImpressao: 'antes' },
  },
])('prints an order again through the queue, or the print agent: $fila', async (caso) => {
  const { semear, entrar, ler, banco } = montar();
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const p = { id: 'p', areas: ['cozinha', 'bar'] };
  // The settings ask for one complete ticket, yet the reprint asks for areas: two tickets in the
  // queue show that the request decides.
  await semear({
    [E]: { funcionalidades: caso.funcionalidades },
    [`${R}/configImpressao`]: { padraoImpressao: TipoImpressao.Completa },
    [`${R}/pedidos/realizados/p`]: { ...p, dataImpressao: 'antes' },
  });
  await TestBed.inject(FilaImpressaoService).reimprimirPedido(p, TipoImpressao.Areas);
  expect(await ler('realizados/p')).toMatchObject(caso.pedido);
  const fila = await firstValueFrom(banco.obterDocs<{ area: string }>(`${R}/pedidos/impressao`));
  expect(fila?.map(({ area }) => area)).toEqual(caso.fila);
});

it('deletes and cancels no order with a payment that nobody was asked about', async () => {
  const { pedidos, semear, entrar, ler, modais } = montar();
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  await semear({
    [E]: { funcionalidades: [] },
    [`${R}/pedidos/realizados/p`]: { id: 'p', valor: 10, itens: { 1: { id: '1', valor: 10 } } },
  });
  // Read before the payment, so this copy stays unpaid however the stored order changes.
  const aberto = (await ler('realizados/p'))!;
  await pedidos.salvarPagamentosPedidos([
    { pedido: 'p', valor: 10, itens: { 1: 10 }, formaPagamento: SituacoesPagamento.Pix },
  ]);
  // Whoever deletes from that copy was asked a question that said nothing of money received, so
  // the service has to refuse.
  expect(await pedidos.excluirPedido(aberto)).toBeNull();
  expect(modais.erros.pop()).toContain('foi pago enquanto');
  const motivo = { justificativaCancelamento: 'Desistiu' };
  expect(await pedidos.mudarSituacao(aberto, SituacoesPedido.Cancelado, motivo)).toBeNull();
  expect(modais.erros.pop()).toContain('foi pago neste momento');

  // The brackets get past TypeScript's check for private members; the test needs the path of the
  // payment to change it.
  const [pagamento] = await pedidos['listas'].caminhosPagamentos('p');
  // The payment now stands on an invoice. The order is read afresh for the next attempt, so the
  // refusal is due to the invoice and not to an outdated copy.
  await semear({ [pagamento]: { pedido: 'p', valor: 10, nfce: 'nota' } });
  expect(await pedidos.excluirPedido((await ler('realizados/p'))!)).toBeNull();
  expect(modais.erros.pop()).toContain('cancele primeiro a NFC-e');
  await semear({ [pagamento]: { pedido: 'p', valor: 10 } });
  // With the payment known and no invoice on it, the deletion goes through.
  expect(await pedidos.excluirPedido((await ler('realizados/p'))!)).toBe(true);
  expect(await ler('realizados/p')).toBeNull();
});

it('a client goes on seeing a paid order until it is done', async () => {
  const { pedidos, semear, entrar } = montar();
  const { id: cliente } = await entrar({ estabelecimentos: { e: { cliente: true } } });
  const { Confirmado, Realizado, Cancelado } = SituacoesPedido;
  const itens = { 1: { id: '1', valor: 10, valorPago: 10 } };
  const dataCadastro = new Date();
  // The day lies far ahead so that it does not pass; order 'd' overrides it with a past one.
  const pago = { cliente, dataCadastro, itens, valor: 10, valorPago: 10, data: '2099-01-01' };
  await semear({
    [E]: { funcionalidades: [] },
    [`${R}/pedidos/realizados/a`]: { ...pago, situacao: Confirmado },
    [`${R}/pedidos/realizados/b`]: { ...pago, situacao: Realizado },
    [`${R}/pedidos/realizados/c`]: { ...pago, situacao: Cancelado },
    [`${R}/pedidos/realizados/d`]: { ...pago, situacao: Confirmado, data: '2020-01-01' },
  });
  const ids = (lista: Pedido[] | null) => lista?.map(({ id }) => id);
  // Of four paid orders one remains: 'b' is done, 'c' is cancelled and the day of 'd' is over.
  const esperados = await firstValueFrom(pedidos.obterPedidosEsperados(cliente));
  expect(ids(esperados)).toEqual(['a']);
  // This list leaves out the paid order that is still to come, so a client finds it through the
  // expected ones.
  expect(await firstValueFrom(pedidos.obterPedidosCliente(cliente, false))).toEqual([]);
});
