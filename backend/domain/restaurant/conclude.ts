/*
 * Makes stored orders out of carts, for signed-in callers and for guests, and keeps carts and
 * orders in step through triggers. Both ways in first look up which items the same person has
 * ordered before, let orderOf check and price the cart, and then commit the writes of `place`: the
 * order, its tickets and the messages to the staff. A signed-in caller's cart lies in the database
 * under the caller's id and is deleted in the same commit; a guest's comes with the call. Item ids
 * are what makes a repeated call harmless, so they must survive from cart to order.
 */
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { TipoNotificacao } from '../../../src/app/core/enums/notificacao';
import { SituacoesPedido } from '../../../src/app/core/enums/pedido';
import { formatarValor } from '../../../src/app/core/format/numbers';
import type { ConfigImpressao } from '../../../src/app/restaurant/impressao-pedido.model';
import type { Pedido } from '../../../src/app/restaurant/pedido.model';
import { trabalhosImpressao } from '../../../src/app/restaurant/pedido.rules';
import { ehTaxaEntrega } from '../../../src/app/restaurant/precos.rules';
import type { Condition, Data, Documents, Write } from '../../types';
import { documentId, ErroNegocio, type Call } from '../call';
import { notify } from '../notifications';
import { on } from '../on';
import { checkNotBlocked, firstFile } from '../people';
import * as read from '../reading';
import { callerProfile, memberOf } from '../rights';
import { orderOf } from './cart';
import { cartsOf, ordersOf, settingsOf } from './settings';

export const triggers = [
  // A window that was late, or offline, saves the cart that another one has sent: it would stand there as still open.
  on('/estabelecimentos/{e}/restaurante/pedidos/andamento', ({ e }, changes, db) =>
    changes.flatMap(({ path, after }) => {
      // The deletion of a cart fires this too, also the one made below; there is nothing left to
      // do then.
      if (!after) return [];
      const { items } = itemsOrderedBy(e, path.split('/').at(-1)!, after, db);
      const products = Object.entries(contents(after).itens ?? {}).filter(
        ([, item]) => !item.itemCombo && !ehTaxaEntrega(item),
      );
      // An empty cart stays: `every` is true for an empty list, hence the test of the length. A
      // single product that was not ordered keeps the whole cart.
      return products.length && products.every(([id]) => items.has(id)) ? [{ delete: path }] : [];
    }),
  ),
  // Who ordered as a guest follows the orders once there is a profile with that phone.
  on('/usuarios', (_, changes, db) =>
    changes.flatMap(({ path, before, after }) => {
      const telefone = after?.['telefone'];
      // Goes on only when a phone number is new or has changed, as each run searches the orders of
      // all establishments.
      if (!telefone || before?.['telefone'] === telefone) return [];
      return db.ids('/estabelecimentos').flatMap((e) =>
        db
          .entries(ordersOf(e), ['clienteNaoCadastrado.telefone', '==', telefone])
          .filter(([, { cliente }]) => !cliente)
          .map(([id]) => ({
            update: `${ordersOf(e)}/${id}`,
            value: { cliente: path.split('/').at(-1) },
          })),
      );
    }),
  ),
];

const contents = read.record({
  itens: read.mapOf(read.record({ itemCombo: read.id, categoria: read.text })),
});
const contact = read.record({ nome: read.text, telefone: read.text, captcha: read.text });

/**
 * The caller's cart becomes an order. Reading, checking and writing happen without an `await` in between; called again
 * after a lost answer, it finds the items in the order that it made.
 */
export async function concluirPedidoRestaurante(params: Data, call: Call): Promise<void> {
  const { db } = call;
  const caller = callerProfile(call);
  const e = establishment(params['estabelecimento'], db);
  const path = `${cartsOf(e)}/${caller}`;
  const cart = db.get(path);
  const equipe = !!memberOf(e, caller, db);
  // Staff order for the client named in the cart, or for nobody on file. For customers the cart
  // has no say: the client is the caller.
  const cliente = equipe ? (read.id(cart?.['cliente']) ?? null) : caller;
  const ordered = itemsOrderedBy(e, caller, cart, db);
  // The cart went with the first call.
  if (!cart) {
    // Without a cart, an order of the last 90 seconds means that this call already succeeded, so
    // it ends without an error.
    if (ordered.recent) return db.commit([]);
    throw new ErroNegocio('O seu pedido não possui nenhum item!');
  }
  const order = orderOf(e, cart, { cliente, equipe }, ordered.items, db);
  // All of it was ordered before, so only the leftover cart goes.
  if (!order) return db.commit([{ delete: path }]);
  if (!equipe) checkNotBlocked(e, { client: caller }, db);
  const { nome, telefone } = contact(cart['clienteNaoCadastrado']);
  // One commit for everything: an order stored without the deletion of its cart would leave the
  // cart open, and the reverse would lose the order.
  await db.commit([
    ...place(
      e,
      {
        ...order,
        cliente,
        clienteNaoCadastrado: equipe && !cliente && nome ? { nome, telefone } : null,
        ...(equipe && { usuarioCadastro: caller }),
        situacao: settingsOf(e, db).situacaoPedidoCliente ?? SituacoesPedido.AguardandoConfirmacao,
      },
      caller,
      db,
    ),
    { delete: path },
    ...(equipe ? [] : firstFile(e, caller, db)),
  ]);
}

/** Somebody who is not signed in; the establishment calls back to confirm who it is. */
export async function concluirPedidoSemCadastro(params: Data, { db }: Call): Promise<void> {
  const e = establishment(params['e'], db);
  const features = read.listOf(read.text)(db.get(`/estabelecimentos/${e}`)?.['funcionalidades']);
  if (!features?.includes(Funcionalidades.pedidosUsuarioNaoCadastrado)) {
    throw new ErroNegocio('Faça o login para realizar o seu pedido!');
  }
  const cart = (params['pedido'] ?? {}) as Data;
  const { nome, telefone = '', captcha } = contact(cart['clienteNaoCadastrado']);
  // The number needs a plus and 8 to 15 digits, with no spaces: "+5511999990000" passes. A missing
  // one is '' and fails.
  if (!nome || !/^\+\d{8,15}$/.test(telefone)) {
    throw new ErroNegocio('Informe o seu nome e o número do seu Whatsapp!');
  }
  if (!captcha) throw new ErroNegocio('Confirme que você não é um robô!');
  // A guest has no id, so the phone number tells whose earlier orders these are.
  const ordered = itemsOrdered(
    e,
    ['clienteNaoCadastrado.telefone', '==', telefone],
    cart['pedidoOriginal'],
    db,
  );
  const guest = { cliente: null, equipe: false };
  const order = orderOf(e, cart, guest, ordered.items, db);
  // Nothing to delete here, as the cart was never stored.
  if (!order) return db.commit([]);
  // If a profile has this phone, the order belongs to it at once; otherwise the trigger on
  // '/usuarios' links it later.
  const profile = db.entries('/usuarios', ['telefone', '==', telefone]).at(0)?.[0] ?? null;
  checkNotBlocked(e, { client: profile, phone: telefone }, db);
  await db.commit(
    place(
      e,
      {
        ...order,
        cliente: profile,
        clienteNaoCadastrado: { nome, telefone },
        situacao: SituacoesPedido.AguardandoConfirmacao,
      },
      null,
      db,
    ),
  );
}

function establishment(given: unknown, db: Documents): string {
  const e = documentId(given);
  if (!db.get(`/estabelecimentos/${e}`)) throw new ErroNegocio('Este estabelecimento não existe!');
  return e;
}

/** A minute and a half: as long as anybody presses the same button again. */
const RECENT = 90_000;

/**
 * Staff are found by who entered the order, since its client is somebody else or nobody.
 */
const itemsOrderedBy = (e: string, caller: string, cart: Data | null, db: Documents) =>
  itemsOrdered(
    e,
    [memberOf(e, caller, db) ? 'usuarioCadastro' : 'cliente', '==', caller],
    cart?.['pedidoOriginal'],
    db,
  );

/** Ids of items are made on the device, once for each that is put into the cart. */
function itemsOrdered(e: string, whose: Condition, corrected: unknown, db: Documents) {
  // The order being corrected is left out: its items would otherwise count as ordered, and the
  // corrected cart would be taken for a repeat.
  const orders = db.entries(ordersOf(e), whose).filter(([id]) => id !== corrected);
  const since = Date.now() - RECENT;
  return {
    items: new Set(orders.flatMap(([, { itens }]) => Object.keys(itens ?? {}))),
    recent: orders.some(([, { dataCadastro }]) => Number(dataCadastro) > since),
  };
}

/** Stores the order, tells the staff and queues its tickets. */
function place(e: string, order: Data, caller: string | null, db: Documents): Write[] {
  const now = new Date();
  const id = db.newId();
  const path = `/estabelecimentos/${e}`;
  const config = printSettings(path, db);
  const stored = { ...order, id, dataCadastro: now, dataSituacao: now };
  // Tickets are queued here only for an order that starts out confirmed; one that awaits
  // confirmation gets none yet.
  const jobs =
    order['situacao'] === SituacoesPedido.Confirmado
      ? trabalhosImpressao(stored as unknown as Pedido, config)
      : [];
  return [
    { set: `${ordersOf(e)}/${id}`, value: config ? stored : { ...stored, dataImpressao: null } },
    ...jobs.map((job, i) => {
      // Zeros in front keep the ids in order when sorted as text: "-002" comes before "-010".
      const jobId = `${id}-${String(i).padStart(3, '0')}`;
      return {
        set: `${path}/restaurante/pedidos/impressao/${jobId}`,
        value: { ...job, id: jobId, data: now },
      };
    }),
    ...tellStaff(e, id, stored, caller, db),
  ];
}

function printSettings(path: string, db: Documents): ConfigImpressao | null {
  const features = read.listOf(read.text)(db.get(path)?.['funcionalidades']) ?? [];
  // Either of the two features is enough; with neither, the configuration is not even read.
  const prints = [
    Funcionalidades.pedidosImpressao,
    Funcionalidades.financeiroImpressaoReciboPagamentoClientes,
  ].some((feature) => features.includes(feature));
  return prints ? db.get<ConfigImpressao>(`${path}/restaurante/configImpressao`) : null;
}

/** Everybody who works there, but for who took the order. */
export function tellStaff(
  e: string,
  id: string,
  order: Data,
  caller: string | null,
  db: Documents,
): Write[] {
  const path = `/estabelecimentos/${e}`;
  const client = read.id(order['cliente']);
  // Tries the establishment's own file on the client first, then the name given with the order,
  // then the client's profile.
  const nome =
    (client && db.get<{ nome?: string }>(`${path}/clientes/${client}`)?.nome) ??
    contact(order['clienteNaoCadastrado']).nome ??
    // Who orders for the first time gets a file along with the order.
    (client && db.get<{ nome?: string }>(`/usuarios/${client}`)?.nome);
  const valor = `R$ ${formatarValor(Number(order['valor'] ?? 0), 'valor')}`;
  // A set, because somebody can be both administrator and professional and should be told once.
  const staff = new Set([...db.ids(`${path}/administradores`), ...db.ids(`${path}/profissionais`)]);
  return [...staff]
    .filter((member) => member !== caller)
    .map((member) =>
      notify(
        member,
        {
          tipo: TipoNotificacao.NovoPedido,
          titulo: 'Novo pedido',
          conteudo: [nome, order['formaRetirada'], valor].filter(Boolean).join(' - '),
          estabelecimento: e,
          info: { id },
        },
        db,
      ),
    );
}
