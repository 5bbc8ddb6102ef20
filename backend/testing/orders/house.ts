/*
 * Sets up a restaurant on the test server, with staff, two clients, settings and a small menu, and
 * puts together the contents of orders by the app's own rules. The people are created first,
 * because the cashback they begin with is filed under their ids; settings and menu then go into
 * the database in one commit. Choosing an item or charging a delivery reads the published lists
 * again, so both follow what is published by then. Random choices come from the dice passed in. A
 * refused call is returned as text, whereas a failed report throws.
 */
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { FormatoFidelizacao } from '../../../src/app/core/enums/fidelizacao';
import { FormaRetirada } from '../../../src/app/core/enums/pedido';
import { porId } from '../../../src/app/restaurant/cardapio.rules';
import type {
  Cardapio,
  NoCardapio,
  NoItem,
} from '../../../src/app/restaurant/cardapio-publicado.model';
import { cobrarEntrega, type NovoItem } from '../../../src/app/restaurant/itens-pedido.rules';
import type { PagamentoRealizado, Pedido } from '../../../src/app/restaurant/pedido.model';
import {
  combosOferecidos,
  montarItem,
  obterCategoria,
  pontosItem,
  upgradesOferecidos,
} from '../../../src/app/restaurant/precos.rules';
import type { OpcaoTeleEntrega } from '../../../src/app/restaurant/restaurante.model';
import { DAY, HOUR } from '../../domain/clock';
import type { Data } from '../../types';
import type { TestServer } from '../server';
import type { Editor } from './steps';

/**
 * Must return a whole number from 0 up to, but not including, the given one, since the results
 * serve as list positions and quantities.
 */
export type Dice = (below: number) => number;
/**
 * An empty list has no element at any position, so the result is undefined; callers that add "!"
 * rely on a list that has something in it.
 */
export const pick = <T>(list: readonly T[], dice: Dice): T | undefined => list[dice(list.length)];

/** What clients have before the walk begins, and what there is of the item that is counted. */
export const CASHBACK = 30;
export const JUICES = 12;
/** Of what is spent, it comes back. */
const PERCENT = 10;

type Person = Awaited<ReturnType<TestServer['person']>>;
/**
 * The part of an order that charging a delivery works on, so that it can be done before there is a
 * whole order.
 */
export type Products = Pick<Pedido, 'itens' | 'areas' | 'valor'>;

/** A restaurant whose small menu has everything in it, with its orders as the app's rules make them. */
export class House {
  readonly menuPath: string;
  /** Windows of the staff in which an order is being corrected. */
  readonly editors: Editor[] = [];
  /**
   * The last number given to an item; newItemId() counts on from it.
   */
  private lastItem = 1_700_000_000_000;

  private constructor(
    private readonly back: TestServer,
    readonly e: string,
    readonly staff: Person,
    readonly clients: Person[],
  ) {
    this.menuPath = `/estabelecimentos/${e}/restaurante/cardapio`;
  }

  static async open(back: TestServer, e: string): Promise<House> {
    const staff = await back.person({ [e]: { administrador: true } });
    const clients = [
      await back.person({ [e]: { cliente: true } }),
      await back.person({ [e]: { cliente: true } }),
    ];
    // The house has to exist before its documents, since their paths and the clients' visits are
    // made from its fields.
    const house = new House(back, e, staff, clients);
    const documents = { ...house.settings(), ...house.menuRecords() };
    await back.db.commit(Object.entries(documents).map(([path, value]) => ({ set: path, value })));
    return house;
  }

  private settings(): Record<string, Data> {
    const E = `/estabelecimentos/${this.e}`;
    const { amazonS3, fidelizacao, financeiroEnvioComprovantes, restaurantes } = Funcionalidades;
    // A path and its document, as Object.fromEntries takes them below. The client gets the
    // cashback from yesterday's visit, which has no value, so it brings points but no sale.
    const earned = (usuario: string) => [
      `${E}/agendamentos/antes-${usuario}`,
      {
        usuario,
        data: this.day(1),
        inicio: '10:00',
        situacao: 'Realizado',
        situacaoPagamento: 'Pix',
        fidelizacao: { pontos: CASHBACK },
      },
    ];
    // The two deliveries differ on purpose of the rules: centro costs 6 whatever is ordered, while
    // bairro costs 8.5 and has a minimum value of 100 from which it is free.
    return {
      [E]: {
        id: this.e,
        fusoHorario: 'America/Sao_Paulo',
        funcionalidades: [amazonS3, fidelizacao, financeiroEnvioComprovantes, restaurantes],
      },
      [`${E}/config/fidelizacao`]: {
        formato: FormatoFidelizacao.Cashback,
        percentual: PERCENT,
        cashback: { utilizacaoCliente: true },
      },
      [`${E}/formasPagamento/pix`]: { nome: 'Pix', publica: true, ativa: true },
      [`${E}/restaurante/nfce`]: { focusNFe: { tokenProducao: 'x' } },
      [`${E}/restaurante/mesas/todas/mesa`]: { nome: '1', ativa: true },
      [`${E}/restaurante/teleEntregas/todas/centro`]: {
        nome: 'Centro',
        valor: 6,
        ativa: true,
        publica: true,
      },
      [`${E}/restaurante/teleEntregas/todas/bairro`]: {
        nome: 'Bairro',
        valor: 8.5,
        ativa: true,
        publica: true,
        gratis: { valorMinimo: 100 },
      },
      ...Object.fromEntries(this.clients.map(({ id }) => earned(id))),
    };
  }

  private menuRecords(): Record<string, Data> {
    const category = { idCategoriaPai: null, publica: true };
    const item = { publico: true };
    // The paths are relative to the menu, and the records refer to one another by the last part of
    // them: pizzas offers the combo trio and the upgrade borda, and trio consists of suco and
    // agua. Renaming one means changing those that point to it. Suco alone has a stock, which
    // makes it the item whose units are counted. Prices such as 33.33 and 4.33 make multiples and
    // discounts run into rounding.
    const records: Record<string, Data> = {
      'ingredientes/borda': { nome: 'Borda', categorias: ['pizzas'] },
      'ingredientes/queijo': { nome: 'Queijo', qtdMinima: 0, qtdMaxima: 3, valor: 4.33 },
      'categorias/pizzas': {
        ...category,
        nome: 'Pizzas',
        area: 'forno',
        combos: ['trio'],
        upgrades: [{ id: 'borda', min: 0, max: 2, valor: 8 }],
        variacoes: [
          { nome: 'Média', valor: 40.1 },
          { nome: 'Grande', valor: 60 },
        ],
      },
      'categorias/massas': { ...category, nome: 'Massas', area: 'cozinha', desconto: 10 },
      'categorias/bebidas': { ...category, nome: 'Bebidas', area: 'bar' },
      'itens/pizza': { ...item, nome: 'Pizza', categoria: 'pizzas', sabores: 2 },
      'itens/nhoque': {
        ...item,
        nome: 'Nhoque',
        categoria: 'massas',
        valor: 33.33,
        ingredientes: [{ id: 'queijo' }],
      },
      'itens/suco': { ...item, nome: 'Suco', categoria: 'bebidas', valor: 12 },
      'itens/agua': { ...item, nome: 'Água', categoria: 'bebidas', valor: 3.35 },
      'sabores/trufa': { nome: 'Trufa', categoria: 'pizzas', valor: 5.5 },
      'sabores/alho': { nome: 'Alho', categoria: 'pizzas', valor: 0 },
      'combos/trio': { nome: 'Trio', itens: ['suco', 'agua'], valor: 9 },
      'estoque/suco': { item: 'suco', quantidade: JUICES, saldo: JUICES },
    };
    // Puts the menu's path in front, so the result can be merged with the settings and committed
    // with them.
    return Object.fromEntries(
      Object.entries(records).map(([path, value]) => [`${this.menuPath}/${path}`, value]),
    );
  }

  get db() {
    return this.back.db;
  }
  /**
   * Each id is 10 higher than the one before, so ids do not repeat within a house and their order
   * is that of creation. As an arrow field it can be handed to cobrarEntrega without losing the
   * house.
   */
  readonly newItemId = (): string => String((this.lastItem += 10));

  /** So many days ago, "yyyy-MM-dd". */
  day = (ago: number): string =>
    new Date(Date.now() - 3 * HOUR - ago * DAY).toISOString().slice(0, 10);

  /**
   * With an empty id the path ends in a slash; orders() cuts that off to get the path of the whole
   * list.
   */
  orderPath = (id: string): string =>
    `/estabelecimentos/${this.e}/restaurante/pedidos/realizados/${id}`;
  /** In the order in which they came. */
  orders = (): Pedido[] =>
    this.db.list<Pedido>(this.orderPath('').slice(0, -1)).sort((a, b) => a.numero! - b.numero!);
  payments = (): PagamentoRealizado[] =>
    this.db.list(`/estabelecimentos/${this.e}/restaurante/pedidos/pagamentos`);

  /**
   * Read and parsed again at each call, so a caller that needs one consistent menu should keep the
   * result, as chooseItem() does.
   */
  menu = (): Cardapio => porId(this.published<NoCardapio>('cardapio'));
  deliveries = (): OpcaoTeleEntrega[] => this.published('teleEntregas');
  /**
   * The list is stored as JSON text in one field. If nothing has been published yet, the result is
   * an empty list.
   */
  private published<T>(list: string): T[] {
    const stored = this.db.get(`/estabelecimentos/${this.e}/restaurante/${list}`);
    return JSON.parse(String(stored?.['opcoes'] ?? '[]')) as T[];
  }

  /** What somebody puts together on the item's page; null when a size is not offered any more. */
  chooseItem(dice: Dice): NovoItem | null {
    const menu = this.menu();
    // The published menu mixes several kinds of entries in one map; only items can be ordered. At
    // least one must be there, since the choice below counts on it.
    const items = [...menu.values()].filter(({ extras }) => extras.tipo === 'item') as NoItem[];
    const no = pick(items, dice)!;
    const category = obterCategoria(menu, no.extras.categoria);
    const { variacoes, sabores = 0, ingredientes } = no.extras;
    // A quantity from 0 to 3, so an extra may be offered and not taken, and may also go beyond
    // what is allowed, as borda does with 3 where its maximum is 2.
    const some = (id: string) => ({ id, nome: '', quantidade: dice(4), valor: 0 });
    // An item without flavours gets an empty list and uses no throw for it. The pizza, with 2,
    // gets one or two, and the same flavour may come up twice.
    const flavours = Array.from({ length: sabores && 1 + dice(sabores) }, () => ({
      id: pick(category!.extras.sabores ?? [], dice)!.valor,
      nome: '',
    }));
    // The app's rule decides what of this choice stands, what it costs and whether something is
    // missing. A combo is taken in one throw of three, and then it is the first on offer.
    const { escolha, valor, incompleto } = montarItem(
      {
        variacao: Array.isArray(variacoes) ? pick(variacoes, dice)!.valor : null,
        sabores: flavours,
        ingredientes: ingredientes?.map(({ id }) => some(id)),
        upgrades: upgradesOferecidos(no, category).map(({ id }) => some(id)),
        combo: dice(3) ? null : combosOferecidos(no, category)[0]?.valor,
      },
      no,
      category,
    );
    const { categoria, nomeCategoria, area = null } = no.extras;
    const item = { categoria, nomeCategoria, area, item: no.valor, nome: no.label, ...escolha };
    // An incomplete choice is dropped before the quantity is thrown, so it uses one throw less.
    // Otherwise one to three units are ordered, and the points are counted for that quantity.
    return incompleto ? null : { ...item, valor, ...this.counted(item.item, valor, 1 + dice(3)) };
  }

  /** So many of an item, and what they earn. */
  counted(item: string, valor: number | null | undefined, quantidade: number) {
    // The item is looked up in the menu as it is now, so the points can be counted again when only
    // the quantity of an ordered item changes.
    const pontos = pontosItem(quantidade, valor, this.menu().get(item) as NoItem, PERCENT);
    // No points are stored as null, not as a record of 0.
    return { quantidade, fidelizacao: pontos ? { pontos } : null };
  }

  handOver(dice: Dice): Partial<Pedido> {
    const { Imediata, Mesa, TeleEntrega } = FormaRetirada;
    const formaRetirada = pick([Imediata, Mesa, TeleEntrega], dice)!;
    // Thrown even if the order is not delivered, so each way of handing over uses the same number
    // of throws.
    const opcao = pick(['centro', 'bairro'], dice);
    // The fields that do not apply are null and not left out, so that spreading the result over an
    // order also clears a former table or address.
    return {
      formaRetirada,
      mesa: formaRetirada === Mesa ? 'mesa' : null,
      teleEntrega:
        formaRetirada === TeleEntrega ? { opcao, endereco: { endereco: 'Rua A, 1' } } : null,
    };
  }

  /** As the form charges the delivery that is chosen in it. */
  charged<P extends Products>(products: P, { teleEntrega }: Partial<Pedido>): P {
    // Without a delivery the option is undefined, and the same rule is called with it, so both
    // cases take one path.
    const option = this.deliveries().find(({ valor }) => valor === teleEntrega?.opcao);
    return cobrarEntrega(products, option, this.newItemId).pedido;
  }

  /** 'ok', or what the person reads. */
  async call(name: string, params: Data, person = this.staff): Promise<string> {
    // Passing through JSON gives the server what a browser would send: undefined fields drop out
    // and dates become text.
    const plain = JSON.parse(JSON.stringify({ e: this.e, ...params })) as Data;
    const { status, body } = await this.back.call(name, plain, person.token);
    // A refusal is an outcome that a step may expect, so it is returned and does not throw.
    return status === 200 ? 'ok' : String((body['error'] as Data | undefined)?.['message']);
  }

  async ask<T>(path: string, body?: Data): Promise<T> {
    const init = body && { method: 'POST', body: JSON.stringify(body) };
    const answer = await fetch(`${this.back.url}/api/${path}/${this.staff.token}`, init);
    // Reports have no refusal to expect, so a status other than 200 stops here with the path and
    // the answer.
    if (answer.status !== 200) throw new Error(`${path}: ${answer.status} ${await answer.text()}`);
    return (await answer.json()) as T;
  }
}
