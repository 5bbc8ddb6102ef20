/*
 * Stores a fixed list of sample orders for the restaurant establishment, with payments for those
 * marked as paid. Each entry names people, dishes and places by readable keys, which become ids
 * when the order is built. An order is built from the menu and delivery options already in the
 * store, then committed, and then read back to work out its payment. The menu therefore has to be
 * there first, and the order's commit has to come before its payment. Times are counted back from
 * the moment of the run.
 */
import { FormaRetirada, SituacoesPedido } from '../../src/app/core/enums/pedido';
import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import { somarReais } from '../../src/app/core/format/money';
import { porId } from '../../src/app/restaurant/cardapio.rules';
import type { NoCardapio } from '../../src/app/restaurant/cardapio-publicado.model';
import {
  adicionarItem,
  cobrarEntrega,
  type NovoItem,
} from '../../src/app/restaurant/itens-pedido.rules';
import type { Pedido } from '../../src/app/restaurant/pedido.model';
import {
  atualizarPrecos,
  ehTaxaEntrega,
  pontosItem,
  valorTotal,
} from '../../src/app/restaurant/precos.rules';
import type { OpcaoTeleEntrega } from '../../src/app/restaurant/restaurante.model';
import { payItems } from '../domain/finance/order-payments';
import type { Data, Documents, Write } from '../types';
import type { Making } from './client-records';
import type { Estabelecimento } from './records';

/**
 * A short form of an order, which make() expands. A customer with an account goes in `cliente` as
 * a person's key; a guest goes in `nome` as plain text and earns no points.
 */
interface DemoOrder {
  cliente?: string;
  nome?: string;
  /** Since it was placed. */
  minutos: number;
  situacao: SituacoesPedido;
  forma: FormaRetirada;
  /** A table, a place or a district. */
  onde?: string;
  itens: Escolha[];
  /**
   * When set, a payment is written after the order; when absent, the order stays unpaid and a
   * delivery falls back to Pix as its intended form of payment.
   */
  pago?: SituacoesPagamento;
  /** Areas where it is ready. */
  prontas?: string[];
  /**
   * Spread last over the finished order, so a field given here wins over the one that make()
   * worked out.
   */
  campos?: Data;
}

/**
 * A dish by its menu name, then what differs from a plain single one. Flavours are given by name
 * here, while the app's rules take them as objects with an id.
 */
type Escolha = [nome: string, mais?: Omit<Partial<NovoItem>, 'sabores'> & { sabores?: string[] }];

const { AguardandoConfirmacao, Confirmado, SaiuEntrega, Realizado, Cancelado } = SituacoesPedido;
const { Mesa, Local, TeleEntrega } = FormaRetirada;
const GRANDE = 'Grande, 8 fatias';
/**
 * In minutes, the unit of `minutos`: 9 * DAY is 12,960 minutes before the run.
 */
const DAY = 24 * 60;

/** In every state that the staff and the customers see. */
const ORDERS: DemoOrder[] = [
  {
    cliente: 'camila',
    minutos: 9 * DAY,
    situacao: Realizado,
    forma: TeleEntrega,
    onde: 'Canela',
    itens: [['Pizza meio a meio', { variacao: GRANDE, sabores: ['Camarão', 'Marguerita'] }]],
    pago: SituacoesPagamento.Pix,
  },
  {
    cliente: 'ana',
    minutos: 3 * DAY,
    situacao: Realizado,
    forma: TeleEntrega,
    onde: 'Centro',
    itens: [
      ['Ravióli de ricota', { quantidade: 3 }],
      ['Tiramisù'],
      ['Suco de uva', { quantidade: 2 }],
    ],
    pago: SituacoesPagamento.CartaoCredito,
  },
  {
    cliente: 'otavio',
    minutos: DAY,
    situacao: Cancelado,
    forma: Local,
    onde: 'Balcão',
    itens: [['Polenta frita']],
    campos: { justificativaCancelamento: 'O cliente desistiu.' },
  },
  {
    cliente: 'julia',
    minutos: 95,
    situacao: Realizado,
    forma: Mesa,
    onde: 'Mesa 2',
    itens: [['Capeletti na manteiga'], ['Água mineral', { quantidade: 2 }]],
    pago: SituacoesPagamento.Dinheiro,
  },
  {
    cliente: 'otavio',
    minutos: 50,
    situacao: SaiuEntrega,
    forma: TeleEntrega,
    onde: 'Planalto',
    itens: [
      [
        'Pizza de um sabor',
        { variacao: GRANDE, sabores: ['Calabresa'], combo: 'Pizza e refrigerante' },
      ],
    ],
    prontas: ['Forno', 'Bar'],
  },
  {
    nome: 'Seu Antônio',
    minutos: 32,
    situacao: Confirmado,
    forma: Mesa,
    onde: 'Mesa 5',
    itens: [
      ['Bruschetta da casa'],
      [
        'Massa do seu jeito',
        { variacao: { Massa: 'Talharim', Molho: 'Pesto' }, observacoes: 'Pouco sal' },
      ],
      ['Vinho da casa (taça)', { quantidade: 2 }],
    ],
    prontas: ['Bar'],
  },
  {
    cliente: 'camila',
    minutos: 21,
    situacao: Confirmado,
    forma: Local,
    onde: 'Janela da Rua Garibaldi',
    itens: [['Espaguete à bolonhesa', { combo: 'Massa e taça' }], ['Sagu com creme']],
    campos: { emDestaque: true, observacoes: 'Levar talheres' },
  },
  {
    cliente: 'julia',
    minutos: 6,
    situacao: AguardandoConfirmacao,
    forma: TeleEntrega,
    onde: 'Centro',
    itens: [
      [
        'Pizza meio a meio',
        { variacao: 'Família, 12 fatias', sabores: ['Quatro queijos', 'Calabresa'] },
      ],
    ],
  },
  {
    nome: 'Beatriz (visitante)',
    minutos: 2,
    situacao: AguardandoConfirmacao,
    forma: Local,
    onde: 'Balcão',
    itens: [['Tortéi de moranga', { quantidade: 2 }]],
  },
];

/** Made from the published menu by the app's own rules; the till's part by the server's. */
export async function demoOrders(one: Estabelecimento, { db, id }: Making): Promise<void> {
  if (one.key !== 'restaurante') return;
  const e = id(one.key);
  const path = `/estabelecimentos/${e}/restaurante`;
  const staff = id(one.administrador);
  for (const [number, order] of ORDERS.entries()) {
    // The id comes from the position in ORDERS, so an entry inserted in the middle shifts the ids
    // of those after it.
    const pedido = id(`pedido ${number}`);
    const stored = `${path}/pedidos/realizados/${pedido}`;
    // At the table the staff takes the order.
    const usuarioCadastro = order.forma === Mesa ? staff : null;
    const value = { ...make(order, path, db, id), id: pedido, usuarioCadastro };
    // Committed by itself, because paid() reads the stored order back and would find nothing if
    // both went in one batch.
    await db.commit([{ set: stored, value }]);
    if (order.pago) await db.commit(paid(e, stored, pedido, order, staff, db));
  }
}

/**
 * Adds the dishes one at a time, prices the whole, adds the delivery fee, and then marks what is
 * ready and what earns points. Returns the order without its id and without who registered it,
 * which the caller adds.
 */
function make(order: DemoOrder, path: string, db: Documents, id: (key: string) => string): Data {
  // The lists are kept as JSON text in the field `opcoes`. A missing document gives an empty list
  // instead of an error.
  const options = <T>(document: string) =>
    JSON.parse(String(db.get(`${path}/${document}`)?.['opcoes'] ?? '[]')) as T[];
  const cardapio = porId(options<NoCardapio>('cardapio'));
  const placed = new Date(Date.now() - order.minutos * 60_000);
  let last = placed.getTime();
  // Ids for the order's lines: milliseconds counting up from the time of placing in steps of 10.
  // The first is that time plus 10, the second plus 20, so no two lines of an order share one.
  const novoId = () => String((last += 10));

  let pedido: Pick<Pedido, 'itens' | 'areas' | 'valor'> = { itens: null };
  for (const [nome, { sabores, combo, ...mais } = {}] of order.itens) {
    // `mais` is spread first, so the ids looked up below it cannot be overwritten by the entry's
    // own fields.
    const item = {
      ...mais,
      item: id(`cardapio/itens ${nome}`),
      sabores: sabores?.map((sabor) => ({ id: id(`cardapio/sabores ${sabor}`), nome: sabor })),
      combo: combo ? id(`cardapio/combos ${combo}`) : null,
    };
    pedido = adicionarItem(pedido, item, { cardapio, agrupar: false, novoId });
  }
  // The rules hand back a new value, so the result has to be assigned again. Prices are set once
  // all the dishes are in, and before the delivery fee joins them as one more line.
  pedido = atualizarPrecos(pedido, cardapio, true);
  const { forma, onde = '' } = order;
  // Matched by the district's exact label; a spelling that differs leaves `entrega` undefined.
  const entrega = options<OpcaoTeleEntrega>('teleEntregas').find(({ label }) => label === onde);
  if (forma === TeleEntrega) ({ pedido } = cobrarEntrega(pedido, entrega, novoId));

  const areas = order.prontas?.map((area) => id(`areas/todas ${area}`)) ?? [];
  const done = order.situacao === Realizado;
  // Guests and cancelled orders earn nothing.
  const earns = order.cliente && order.situacao !== Cancelado;
  const itens = Object.values(pedido.itens ?? {}).map((item) => {
    const pontos =
      earns && !ehTaxaEntrega(item) && pontosItem(item.quantidade, item.valor, null, 5);
    // A completed order has all its lines done; otherwise those whose area is among `prontas`. The
    // key is left out, not set to false, for the rest.
    return {
      ...item,
      ...((done || areas.includes(item.area ?? '')) && { realizado: true }),
      fidelizacao: pontos ? { pontos } : null,
    };
  });
  // Summed from the lines, so that the order's total agrees with them; a sum of zero is stored as
  // null.
  const pontos = somarReais(itens.map(({ fidelizacao }) => fidelizacao?.pontos));
  return {
    ...pedido,
    itens: Object.fromEntries(itens.map((item) => [item.id, item])),
    cliente: order.cliente ? id(order.cliente) : null,
    clienteNaoCadastrado: order.nome ? { nome: order.nome, telefone: '+5554999123456' } : null,
    situacao: order.situacao,
    dataCadastro: placed,
    dataSituacao: placed,
    data: day(placed),
    dataPrevisaoEntrega: new Date(placed.getTime() + 45 * 60_000),
    formaRetirada: forma,
    mesa: forma === Mesa ? id(`mesas/todas ${onde}`) : null,
    localRetirada: forma === Local ? id(`locaisRetirada/todas ${onde}`) : null,
    teleEntrega:
      forma === TeleEntrega
        ? {
            opcao: entrega?.valor,
            endereco: {
              endereco: `Rua das Hortênsias, 120, ${onde}`,
              pontoReferencia: 'Portão verde',
            },
            formaPagamento: order.pago ?? SituacoesPagamento.Pix,
          }
        : null,
    fidelizacao: pontos ? { pontos } : null,
    ...order.campos,
  };
}

/**
 * Builds the writes that settle the whole order, without committing them.
 */
function paid(
  e: string,
  path: string,
  pedido: string,
  { pago, minutos }: DemoOrder,
  usuario: string,
  db: Documents,
): Write[] {
  const stored = db.get<Data & Pedido>(path)!;
  // Paid 60 minutes after it was placed: an order from 95 minutes ago was paid 35 minutes ago. A
  // paid entry needs `minutos` of at least 60, or its payment falls in the future. Lines with a
  // total of zero are left out of `itens`.
  const payment = {
    pedido,
    usuario,
    data: new Date(Date.now() - (minutos - 60) * 60_000),
    valor: stored.valor!,
    formaPagamento: pago!,
    itens: Object.fromEntries(
      Object.values(stored.itens!)
        .filter((item) => valorTotal(item))
        .map((item) => [item.id, valorTotal(item)]),
    ),
  };
  return payItems(e, path, stored, `demo-${pedido}`, payment, {
    dataSituacaoPagamento: payment.data,
  });
}

/** The establishment's day, three hours behind. */
const day = (moment: Date) =>
  new Date(moment.getTime() - 3 * 60 * 60_000).toISOString().slice(0, 10);
