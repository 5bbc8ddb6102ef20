/*
 * Makes a data folder with two houses furnished alike, one with a year of records and one without,
 * and keeps it for the other runs of the day. A demo server works on a draft folder, from which
 * `furnish` copies the demo's setup into both houses before `fill` adds the records to one. The
 * steps of `fill` depend on their order: payments read the bookings, the cash book counts the
 * entries already there, and orders read the clients. The draft gets its final name last, so a
 * folder under that name is a finished one.
 */
import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { demoBookings } from '../backend/demo/bookings';
import { clientFiles } from '../backend/demo/clients';
import { id } from '../backend/demo/demo';
import { plannedWrites } from '../backend/domain/finance/planned-writes';
import { openStores } from '../backend/documents/stores';
import { clockOf } from '../backend/domain/clock';
import { payItems } from '../backend/domain/finance/order-payments';
import { followClock } from '../backend/domain/passing-time';
import { DEFAULT_PROJECT, startServer } from '../backend/server';
import type { Data, Documents, Write } from '../backend/types';
import { Funcionalidades } from '../src/app/core/enums/estabelecimento';
import { SituacoesPagamento, TipoLancamento } from '../src/app/core/enums/financeiro';
import { FormaRetirada, SituacoesPedido } from '../src/app/core/enums/pedido';
import type { Regiao } from '../src/app/core/format/dates';
import { datarLancamento } from '../src/app/finance/lancamento.rules';
import { planejarPagamento } from '../src/app/finance/plano-pagamento.rules';
import { registroFinanceiro } from '../src/app/finance/registro-financeiro.rules';
import type { NoCardapio } from '../src/app/restaurant/cardapio-publicado.model';
import { porId } from '../src/app/restaurant/cardapio.rules';
import { adicionarItem } from '../src/app/restaurant/itens-pedido.rules';
import type { Pedido } from '../src/app/restaurant/pedido.model';
import { atualizarPrecos, valorTotal } from '../src/app/restaurant/precos.rules';
import type { Agendamento } from '../src/app/scheduling/agendamento.model';
import { largeMenu } from './large-menu';

/** A year of a house that has everything, beside one that is the same and has no records. */
export const HOUSE = 'casa-grande';
export const EMPTY_HOUSE = 'casa-vazia';

const ADMINISTRATOR = 'rafael';

/**
 * `entries` is the total that the cash book is brought up to before the orders are paid, not the
 * number that `cashBook` makes.
 */
const SIZE = { agendas: 12, clients: 10_000, entries: 50_000, orders: 30_000 };
/** Days with bookings, and how many an agenda takes on each at most: 50,000 in all. */
const PERIOD = { past: 335, ahead: 30, most: 12 };
/**
 * The most writes in one commit.
 */
const AT_ONCE = 5_000;
const DAY = 24 * 60 * 60 * 1000;

/** What it holds is around the day on which it was made. */
const today = new Date().toISOString().slice(0, 10);
/**
 * One folder for each day, in UTC, fixed when this module is loaded.
 */
const kept = join(dirname(fileURLToPath(import.meta.url)), '../.data/large-house', today);

/**
 * The data folder that holds both, made on the first run of a day: delete it when what makes it has changed. Whoever
 * writes works on a copy.
 */
export async function largeHouse(): Promise<string> {
  if (existsSync(kept)) return kept;
  console.log('Making a year of data, which is kept for the other runs of this day...');
  // Removes the folders of earlier days, and a draft left by a run that failed.
  rmSync(dirname(kept), { recursive: true, force: true });
  const draft = `${kept}.new`;
  mkdirSync(draft, { recursive: true });
  // `demo` matters here: `furnish` copies the barbershop and the restaurant that it provides. Port
  // 0 takes whichever is free, so this can run beside another server.
  const server = await startServer({
    port: 0,
    host: '127.0.0.1',
    dataFolder: draft,
    smsCode: '',
    appFolder: draft,
    log: () => undefined,
    demo: true,
  });
  const db = server.stores.get(DEFAULT_PROJECT).documents;
  // One commit for each house. It has to come before `fill`, which reads the categories and the
  // menu from the database.
  for (const house of [EMPTY_HOUSE, HOUSE]) await db.commit(furnish(house, db));
  await fill(db);
  await followClock(db)();
  // The server lets go of the draft before the stores are opened on it again.
  await server.close();
  // Opened once more, it has no outdated entries.
  const stores = await openStores(join(draft, 'documents'));
  stores.get(DEFAULT_PROJECT);
  await stores.close();
  // A rename within one folder, so `kept` appears at once and complete. If a step before this
  // fails, the next run finds no `kept` and starts again.
  renameSync(draft, kept);
  return kept;
}

const pathOf = (house: string) => `/estabelecimentos/${house}`;

/** The demo's barbershop and restaurant in one, with more agendas and a longer menu. */
function furnish(house: string, db: Documents): Write[] {
  const path = pathOf(house);
  const [barbershop, restaurant] = ['barbearia', 'restaurante'].map((key) => pathOf(id(key)));
  // Copies the documents directly in each collection under the same keys, so that references
  // between them still hold in the new house.
  const copies = (from: string, collections: string[]) =>
    collections.flatMap((name) =>
      db
        .entries(`${from}/${name}`)
        .map(([key, value]) => ({ set: `${path}/${name}/${key}`, value })),
    );
  // Collections below `restaurante`: the first is copied from `restaurante/areas/todas` of the
  // demo to the same place in this house.
  const places = ['areas/todas', 'mesas/todas', 'locaisRetirada/todas', 'horarios/atendimento'];
  const agendas = Array.from({ length: SIZE.agendas }, (_, i) => `agenda${i}`);
  return [
    {
      set: path,
      value: {
        ...db.get(barbershop),
        id: house,
        nome: house === HOUSE ? 'Casa Grande' : 'Casa Vazia',
        funcionalidades: [
          ...(db.get(barbershop)!['funcionalidades'] as string[]),
          Funcionalidades.restaurantes,
        ],
        admin: { ...(db.get(barbershop)!['admin'] as Data), nome: house },
      },
    },
    {
      set: `${path}/administradores/${id(ADMINISTRATOR)}`,
      value: { ...db.get(`${barbershop}/administradores/${id(ADMINISTRATOR)}`) },
    },
    ...agendas.map((agenda, i) => ({
      set: `${path}/agenda/${agenda}`,
      value: {
        id: agenda,
        nome: `Agenda ${i + 1}`,
        ordem: i,
        ativa: true,
        oculta: false,
        tamanhoAgenda: 30,
        atendimentosParalelos: 1,
        comissaoEstabelecimento: 40 + i,
      },
    })),
    ...copies(barbershop, ['servicos', 'horariosAtendimento']).map(({ set, value }) => ({
      set,
      // Open every day: whenever this runs, today has bookings.
      value: { ...value, agendas, ...(value['dias'] ? { dias: [0, 1, 2, 3, 4, 5, 6] } : {}) },
    })),
    ...copies(barbershop, ['categoriasLancamentos', 'formasPagamento']),
    {
      set: `${path}/restaurante/configuracoes`,
      value: db.get(`${restaurant}/restaurante/configuracoes`)!,
    },
    ...copies(
      restaurant,
      places.map((name) => `restaurante/${name}`),
    ),
    ...Object.entries(largeMenu(`${path}/restaurante`, () => 'assets/confirmado.svg')).map(
      ([set, value]) => ({ set, value }),
    ),
  ];
}

/**
 * Commits in order, in parts of 5,000: 10,000 clients take two commits. Each part stands alone, so
 * a failure leaves the earlier ones written. An empty list commits nothing.
 */
async function commit(writes: Write[], db: Documents): Promise<void> {
  for (let from = 0; from < writes.length; from += AT_ONCE)
    await db.commit(writes.slice(from, from + AT_ONCE));
}

async function fill(db: Documents): Promise<void> {
  const path = pathOf(HOUSE);
  await commit(
    clientFiles(9, SIZE.clients).map((file) => ({
      set: `${path}/clientes/${file.usuario}`,
      value: file,
    })),
    db,
  );
  await commit(demoBookings(HOUSE, [], id, db, PERIOD), db);
  await commit(payments(db), db);
  await commit(cashBook(db), db);
  await orders(db);
}

/**
 * A region whose clock stands still at the moment given. The app's rules ask it for the time, and
 * so date a record on its own day instead of on the day of this run.
 */
const region = (now: Date): Regiao => ({
  TIMEZONE: 'America/Sao_Paulo',
  LOCALE: null,
  obterHorarioAtual: () => now,
});

/** What took place is paid with a receipt, now and then in part. */
function payments(db: Documents): Write[] {
  // Reads the bookings back from the database, so they must be committed by now.
  const visits = db.list<Agendamento>(`${pathOf(HOUSE)}/agendamentos`, [
    'situacao',
    '==',
    'Realizado',
  ]);
  return visits.flatMap((stored, number): Write[] => {
    // A visit that is still pending, or has no value or a value of 0, gets no payment. Its number
    // is used up all the same, so the ids of the payments have gaps.
    if (stored.situacaoPagamento === SituacoesPagamento.Pendente || !stored.valor) return [];
    // The stored visit is marked as paid already. The plan is made from a copy set back to
    // pending, as it was before its payment.
    const registro = { ...stored, situacaoPagamento: SituacoesPagamento.Pendente };
    const now = stored.dataHoraInicio as unknown as Date;
    // Visits 0, 20, 40 and so on leave 10 unpaid: of a value of 50, 40 is paid and the payment is
    // "parcial".
    const rest = number % 20 ? 0 : 10;
    const plan = planejarPagamento(
      {
        id: `pagamento${number}`,
        usuario: stored.usuario,
        registros: [registroFinanceiro({ tipo: 'agendamento', registro })],
        tipo: rest ? 'parcial' : 'total',
        situacaoPagamento: SituacoesPagamento.Pix,
        dataSituacaoPagamento: now,
        valorPago: stored.valor - rest,
        valorRestante: rest,
      },
      [registro],
      {
        estabelecimento: HOUSE,
        regiao: region(now),
        recibo: true,
        imprimirRecibo: false,
        historicoSituacoes: false,
        autoria: { usuario: id(ADMINISTRATOR), dataCadastro: now as never },
      },
    );
    // The visits are paid already.
    return plannedWrites(plan).filter((write) => 'set' in write);
  });
}

/** What the house sells and spends besides. */
function cashBook(db: Documents): Write[] {
  const path = `${pathOf(HOUSE)}/lancamentos`;
  const categories = db.ids(`${pathOf(HOUSE)}/categoriasLancamentos`);
  // Makes up the difference to the 50,000 wanted: with 40,000 entries from payments, 10,000 are
  // added. If there are more than enough already, the length is negative, which `Array.from` takes
  // as 0.
  const count = SIZE.entries - db.count(path);
  return Array.from({ length: count }, (_, number) => {
    // Spreads the entries evenly back in time: number 0 is the newest and the last is 335 days
    // old.
    const moment = new Date(Date.now() - ((number + 1) / count) * PERIOD.past * DAY);
    // Every fourth entry, from number 0 on, is a `Saida` and the others are `Entrada`. Values run
    // from 10 to 99 and then start over.
    const value = {
      id: `caixa${number}`,
      tipo: number % 4 ? TipoLancamento.Entrada : TipoLancamento.Saida,
      categorias: [categories[number % categories.length]],
      descricao: `Venda ${number}`,
      valor: 10 + (number % 90),
      situacaoPagamento: SituacoesPagamento.Dinheiro,
      dataSituacaoPagamento: moment,
      dataLancamento: moment,
      dataCadastro: moment,
      itemExtra: false,
    };
    return { set: `${path}/${value.id}`, value: datarLancamento(value as never, region(moment)) };
  });
}

/** The newest are still being made. */
async function orders(db: Documents): Promise<void> {
  const path = `${pathOf(HOUSE)}/restaurante`;
  const clients = db.ids(`${pathOf(HOUSE)}/clientes`);
  // The menu is stored as JSON text in one field; it is parsed and indexed once here for all
  // 30,000 orders.
  const cardapio = porId(JSON.parse(String(db.get(`${path}/cardapio`)!['opcoes'])) as NoCardapio[]);
  // Takes the day from the house's own clock, so that an order placed late in the evening falls on
  // the day it had there.
  const { day } = clockOf(db.get(pathOf(HOUSE)));
  const stored = (number: number) => `${path}/pedidos/realizados/pedido${number}`;
  const writes = Array.from({ length: SIZE.orders }, (_, number): Write => {
    // Order 0 is placed now, and each further one about 16 minutes before the last, over 335 days.
    const placed = new Date(Date.now() - (number / SIZE.orders) * PERIOD.past * DAY);
    let line = 0;
    // Ids are the time of the order plus 1, 2 or 3. The counter starts again with each order, and
    // the 16 minutes between orders keep their ids apart.
    const context = { cardapio, agrupar: false, novoId: () => String(placed.getTime() + ++line) };
    let order: Pick<Pedido, 'itens' | 'areas' | 'valor'> = { itens: null };
    // One to three items, each added to the result of the one before. Order 5 has 5 % 3 + 1 = 3 of
    // them, from 5, 35 and 155: `c1i5`, `c3i35` and `c3i55`.
    for (const n of [number, number * 7, number * 31].slice(0, 1 + (number % 3)))
      order = adicionarItem(order, { item: `c${n % 4}i${n % 100}` } as never, context);
    // The 20 newest stay confirmed and unpaid; the payments below start at number 20.
    const open = number < 20;
    return {
      set: stored(number),
      value: {
        ...atualizarPrecos(order, cardapio, true),
        id: `pedido${number}`,
        cliente: clients[(number * 31) % clients.length],
        situacao: open ? SituacoesPedido.Confirmado : SituacoesPedido.Realizado,
        formaRetirada: FormaRetirada.Imediata,
        dataCadastro: placed,
        dataSituacao: placed,
        data: day(placed),
      } as Data,
    };
  });
  // The first of each day has the lowest number.
  await commit(writes.reverse(), db);
  const paid = Array.from({ length: SIZE.orders }, (_, number) => number).filter((n) => n >= 20);
  await commit(
    paid.flatMap((number) => {
      // Reads the order as stored, so the commit above has to be complete. The writes for all
      // payments are gathered before the first is committed.
      const order = db.get<Data & Pedido>(stored(number))!;
      const data = order.dataCadastro as unknown as Date;
      // One payment for the full value at the moment of the order, with the total of each item
      // under its id.
      const payment = {
        pedido: order.id,
        usuario: id(ADMINISTRATOR),
        data,
        valor: order.valor!,
        formaPagamento: SituacoesPagamento.Pix,
        itens: Object.fromEntries(
          Object.values(order.itens!).map((item) => [item.id, valorTotal(item)]),
        ),
      };
      // The hyphen keeps the ids apart from those of `cashBook`: `caixa-pedido20` here, `caixa20`
      // there.
      return payItems(HOUSE, stored(number), order, `caixa-${order.id}`, payment, {
        dataSituacaoPagamento: data,
      });
    }),
    db,
  );
}
