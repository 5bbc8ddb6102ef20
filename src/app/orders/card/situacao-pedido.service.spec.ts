/*
 * Cancels part-paid orders against a seeded backend and judges the outcome by the stored order.
 * The dialogs are answered from queues filled beforehand: `respostas` for the question about the
 * money, `respostasAlerta` for the typed reason. `abrirPopover` is replaced so that Cancelado is
 * chosen at once.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { SituacoesPedido } from '../../core/enums/pedido';
import type { Pedido } from '../../restaurant/pedido.model';
import { SituacaoPedidoService } from './situacao-pedido.service';

const E = '/estabelecimentos/e';
const CAMINHO = `${E}/restaurante/pedidos/realizados/p`;
const { Cancelado, Confirmado } = SituacoesPedido;

it.each([
  { quem: 'administrador', resposta: null, fica: { situacao: Confirmado, valorPago: 57.86 } },
  { quem: 'administrador', resposta: false, fica: { situacao: Cancelado, valorPago: 57.86 } },
  { quem: 'administrador', resposta: true, fica: { situacao: Cancelado, valorPago: 0 } },
  // Without the right to take a payment back.
  { quem: 'profissional', resposta: false, fica: { situacao: Confirmado, valorPago: 57.86 } },
  { quem: 'profissional', resposta: true, fica: { situacao: Cancelado, valorPago: 57.86 } },
])('a part-paid order is cancelled by $quem who answers $resposta', async (caso) => {
  const { ambiente, banco, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await entrar({ estabelecimentos: { e: { [caso.quem]: true } } });
  const itens = { 1: { id: '1', valor: 111, valorPago: 57.86 } };
  const pedido = { id: 'p', situacao: Confirmado, valor: 111, valorPago: 57.86, itens };
  await semear(ambiente, { [E]: { funcionalidades: [] }, [CAMINHO]: pedido });

  // Queued before the call, because `atualizarSituacao` passes through all its dialogs in one go.
  modais.respostas.push(caso.resposta);
  modais.respostasAlerta.push({ role: 'salvar', data: { values: { motivo: 'Desistiu' } } });
  const abrirPopover = async () => ({ role: 'situacao', data: { escolha: Cancelado } });
  Object.assign(modais, { abrirPopover });
  // Paid since the card was pressed.
  const cartao = { ...pedido, valorPago: 0 };
  await TestBed.inject(SituacaoPedidoService).atualizarSituacao(new Event('click'), cartao);
  expect(modais.erros).toEqual([]);
  // The amount of the stored order has to be named, although the card handed in has `valorPago:
  // 0`.
  expect(modais.alertas.at(-1)).toContain('R$ 57,86');
  // What is read live answers a moment later.
  await vi.waitFor(async () =>
    expect(await banco.obterDocServer<Pedido>(CAMINHO)).toMatchObject(caso.fica),
  );
});

it('an order whose payment has an invoice stays as it is when its money was to go back', async () => {
  const { ambiente, banco, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const itens = { 1: { id: '1', valor: 30, valorPago: 12 } };
  const pedido = { id: 'p', situacao: Confirmado, valor: 30, valorPago: 12, itens };
  // The `nfce` on the payment sets this case apart from the administrator above who also answers
  // true.
  await semear(ambiente, {
    [E]: { funcionalidades: [] },
    [CAMINHO]: pedido,
    [`${E}/restaurante/pedidos/pagamentos/n`]: { id: 'n', pedido: 'p', valor: 12, nfce: 'nota' },
  });
  modais.respostas.push(true);
  modais.respostasAlerta.push({ role: 'salvar', data: { values: { motivo: 'Desistiu' } } });
  Object.assign(modais, {
    abrirPopover: async () => ({ role: 'situacao', data: { escolha: Cancelado } }),
  });
  await TestBed.inject(SituacaoPedidoService).atualizarSituacao(new Event('click'), pedido);
  // Both Confirmado and the 12 paid remain: undoing the payment is tried before the situation
  // changes, and `cancelar` ends there when it does not succeed.
  expect(await banco.obterDocServer<Pedido>(CAMINHO)).toMatchObject(pedido);
});
