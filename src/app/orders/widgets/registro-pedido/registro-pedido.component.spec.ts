/*
 * Runs the order row against a seeded backend with a signed-in user and checks its texts and who
 * may press its buttons. A test calls montar with a configuration and a role, then mostrar to hand
 * in the order, and waits until the expected state appears. The order must be shown before
 * anything is read.
 */
import { TestBed } from '@angular/core/testing';
import { montarNucleo } from '../../../../testing/nucleo';
import { semear } from '../../../../testing/backend';
import { FormaRetirada, SeparacaoItens, SituacoesPedido } from '../../../core/enums/pedido';
import type { Pedido } from '../../../restaurant/pedido.model';
import { RegistroPedidoComponent } from './registro-pedido.component';

const E = '/estabelecimentos/e';
const PEDIDO: Pedido = {
  id: 'p',
  numero: 7,
  data: '2027-01-15',
  horario: '19:30',
  situacao: SituacoesPedido.Confirmado,
  formaRetirada: FormaRetirada.Local,
  localRetirada: 'balcao',
  clienteNaoCadastrado: { nome: 'Zé', telefone: '+5554999123456' },
  valor: 1234.5,
  itens: {
    20: { id: '20', nome: 'Suco', quantidade: 2, observacoes: 'Sem gelo' },
    10: { id: '10', nome: 'Pizza', variacao: 'Grande', sabores: ['A', 'B'].map(sabor) },
  },
  observacoes: 'Tocar a campainha',
};
/**
 * Must stay a function declaration: PEDIDO calls it further up, which works because declarations
 * are hoisted. A const would not be ready yet.
 */
function sabor(nome: string) {
  return { id: nome, nome };
}

/**
 * The role is either administrator or professional, never both, so the button tests can tell them
 * apart.
 */
async function montar(config: object = {}, administrador = true) {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'e' } });
  const papel = administrador ? { administrador: true } : { profissional: true };
  await nucleo.entrar({ estabelecimentos: { e: papel } });
  // The order holds just the id balcao; the name Balcão in the expected texts comes from this
  // record.
  await semear(nucleo.ambiente, {
    [E]: { funcionalidades: [] },
    [`${E}/restaurante/configuracoes`]: config,
    [`${E}/restaurante/locaisRetirada/todas/balcao`]: { id: 'balcao', nome: 'Balcão', ativo: true },
  });
  const fixture = TestBed.createComponent(RegistroPedidoComponent);
  fixture.autoDetectChanges();
  const elemento: HTMLElement = fixture.nativeElement;
  return {
    // Each call starts from PEDIDO again, so changes from an earlier call do not carry over.
    mostrar: (mais: Partial<Pedido> = {}) =>
      fixture.componentRef.setInput('pedido', { ...PEDIDO, ...mais }),
    texto: (seletor: string) =>
      elemento.querySelector<HTMLElement>(seletor)?.innerText.replace(/\s+/g, ' ').trim(),
    // Matches the start of the label, so 'Situação' finds the button whatever follows.
    botao: (nome: string) =>
      elemento.querySelector<HTMLButtonElement>(`[aria-label^="${nome}"]`) ?? undefined,
  };
}

// The remark on an item shows only in the second case, which has the extra information switched
// on. A quantity is written for 2 but not where it is missing.
it.each([
  ['in one line', {}, '(Retirar no Local - Balcão) Pizza (Grande) (A & B) & (2) Suco'],
  [
    'in lines of their own, with all that was said',
    {
      separacaoItens: SeparacaoItens.QuebraLinha,
      separacaoSabores: SeparacaoItens.QuebraLinha,
      exibirInformacoesExtrasPedidos: true,
    },
    '(Retirar no Local - Balcão) Pizza (Grande) - A - B (2) Suco Obs: Sem gelo Obs: Tocar a campainha',
  ],
])('shows an order with its items %s', async (_, config, itens) => {
  const { mostrar, texto } = await montar(config);
  mostrar();
  // Configuration and pickup place arrive asynchronously, so this is tried again until the whole
  // text fits.
  await vi.waitFor(() => expect(texto('app-itens-registro')).toBe(itens));
  expect(texto('.numero')).toBe('7');
  expect(texto('.quando')).toMatch(/15\/01 19:30$/);
  // The country code of the stored number is not shown.
  expect(texto('.visitante')).toBe('Zé (54) 99912-3456');
});

it.each([
  { administrador: true, situacao: SituacoesPedido.Realizado, bloqueada: false },
  { administrador: false, situacao: SituacoesPedido.Realizado, bloqueada: true },
  { administrador: false, situacao: SituacoesPedido.SaiuEntrega, bloqueada: false },
])(
  'a "$situacao" order is moved by an administrator: $administrador',
  async ({ administrador, situacao, bloqueada }) => {
    const { mostrar, botao } = await montar({}, administrador);
    mostrar({ situacao, quitado: true });
    // A button that is not there yet gives undefined, which equals neither true nor false, so this
    // also waits for it to appear.
    await vi.waitFor(() => expect(botao('Situação')?.disabled).toBe(bloqueada));
    // A paid order locks this button for both roles; a pending one opens it, even to a
    // professional who may not change the situation.
    expect(botao('Pagamento: Pago')?.disabled).toBe(true);
    mostrar({ situacao, quitado: false });
    await vi.waitFor(() => expect(botao('Pagamento: Pendente')?.disabled).toBe(false));
  },
);
