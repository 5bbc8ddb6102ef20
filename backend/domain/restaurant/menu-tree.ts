/*
 * Builds the menu that is ordered from and stores it as JSON text in the field opcoes of one
 * document. Triggers on the records below that document call publishMenu, which has Menu read all
 * of them, put the tree together and compare the text with the stored one. Records pass through
 * the readers defined at the top, so the tree holds only fields named there. Menu does its lookups
 * in maps filled once by the constructor, and tree then walks down from the top categories. The
 * categories trigger also keeps possuiFilhas in step with the actual parents.
 */
import { TipoNotificacao } from '../../../src/app/core/enums/notificacao';
import { compararPor } from '../../../src/app/core/utils/comparar';
import { isNull } from '../../../src/app/core/utils/opcoes';
import {
  hierarquia,
  linhaCompleta,
  opcaoIngrediente,
  type OpcaoIngrediente,
} from '../../../src/app/restaurant/cardapio.rules';
import type { Ingrediente, Variacoes } from '../../../src/app/restaurant/cardapio.model';
import type {
  NoCardapio,
  NoCategoria,
  NoCombo,
  NoIngrediente,
  NoItem,
  NoSabor,
} from '../../../src/app/restaurant/cardapio-publicado.model';
import { precosPublicados } from '../../../src/app/restaurant/precos-cardapio.rules';
import type { Change, Documents, Write } from '../../types';
import { groupBy } from '../lists';
import { notify } from '../notifications';
import { on } from '../on';
import * as read from '../reading';

/**
 * The triggers take it with {e} as a pattern; publishMenu and parents put the establishment's id
 * in its place.
 */
const MENU = '/estabelecimentos/{e}/restaurante/cardapio';

/** The whole menu in one document: what customers and staff order from. */
export const triggers = [
  on(
    ['categorias', 'itens', 'combos', 'sabores', 'ingredientes'].map((kind) => `${MENU}/${kind}`),
    ({ e }, _, db) => [...parents(e, db), ...publishMenu(e, db, tellAdministrators)],
  ),
  // Every open phone reads the menu again: while there is enough of everything that can wait a minute.
  on(`${MENU}/estoque`, ({ e }, changes, db) =>
    changes.some(changesOffer) ? publishMenu(e, db) : [],
  ),
];

/** One document holds 1 MiB, and its path and field some of that. */
const MOST_BYTES = 1_000_000;

const price = read.number(0, 1e9);
const quantity = read.number(0, 1e6);
const picture = read.record({ url: read.text });
/** A row without a number takes the ingredient's; one that holds null has none. */
const orNone =
  <T>(describe: read.Read<T>): read.Read<T | null> =>
  (value) =>
    value === null ? null : describe(value);
const rows = read.listOf(
  read.whole(
    { id: read.id },
    { min: orNone(quantity), max: orNone(quantity), valor: orNone(price) },
  ),
  100,
);
const order = { nome: read.text, ordem: read.number() };

const variations = read.listOf(
  read.whole({ nome: read.text }, { valor: price, ativa: read.flag }),
  100,
);
const groups = read.mapOf(read.whole({ label: read.text, variacoes: variations }, {}));
/**
 * A list means one choice of size. Anything that isn't such a list is tried as named groups with a
 * list each, such as Massa and Molho.
 */
const sizes = (value: unknown): Variacoes | undefined => variations(value) ?? groups(value);

const category = read.record({
  ...order,
  idCategoriaPai: read.id,
  possuiFilhas: read.flag,
  descricao: read.text,
  foto: picture,
  variacoes: sizes,
  area: read.id,
  upgrades: rows,
  combos: read.listOf(read.id),
  horasAntecedencia: quantity,
  desconto: read.number(0, 100),
  quantidadeMinimaItens: quantity,
  exibirCampoObservacoes: read.flag,
  adicionarCarinho: read.flag,
  publica: read.flag,
  ativa: read.flag,
});
const item = read.record({
  ...order,
  categoria: read.id,
  codigo: read.text,
  descricao: read.text,
  foto: picture,
  imagens: read.mapOf(picture),
  variacoes: sizes,
  ingredientes: rows,
  upgrades: rows,
  sabores: quantity,
  saboresObrigatorios: quantity,
  combos: read.listOf(read.id),
  valor: price,
  fidelizacao: read.record({ pontos: quantity }),
  publico: read.flag,
  ativo: read.flag,
});
const flavour = read.record({
  ...order,
  categoria: read.id,
  foto: picture,
  ingredientes: rows,
  valor: price,
  somarOcorrencias: read.flag,
  ativo: read.flag,
});
/**
 * The keys of variacoes are the ids in itens. A value is the name of a size, or for grouped sizes
 * the choice by group, such as Fina for Massa.
 */
const combo = read.record({
  ...order,
  foto: picture,
  itens: read.listOf(read.id),
  variacoes: read.mapOf<string | Record<string, string>>(
    (value) => read.text(value) ?? read.mapOf(read.text)(value),
  ),
  valor: price,
  ativo: read.flag,
});
const ingredient = read.record({
  nome: read.text,
  qtdMinima: quantity,
  qtdMaxima: quantity,
  valor: price,
});
const stock = read.record({ saldo: read.number() });

/**
 * The readers describe only the fields; the id is added when the records are read.
 */
type Category = ReturnType<typeof category> & { id: string };
type Item = ReturnType<typeof item> & { id: string };
type Rows = ReturnType<typeof rows>;

/** To be called every minute too: stock that only went down is published then. */
export function publishMenu(
  e: string,
  db: Documents,
  tooLarge: (e: string, db: Documents) => Write[] = () => [],
): Write[] {
  // The trigger on stock leaves tooLarge at its default, which writes nothing, so a menu that
  // doesn't fit brings the administrators no message with each change of stock.
  const path = MENU.replace('{e}', e);
  const opcoes = JSON.stringify(new Menu(path, db).tree());
  // Comparing text works because the records are sorted and the fields are put together in the
  // same order each time. An unchanged menu causes no write, which makes frequent calls cheap.
  if (opcoes === db.get(path)?.['opcoes']) return [];
  // The last one that fitted stays published.
  if (Buffer.byteLength(opcoes) > MOST_BYTES) return tooLarge(e, db);
  return [{ set: path, value: { opcoes } }];
}

/** Whoever changes the menu would not notice that customers go on seeing the old one. */
const tellAdministrators = (e: string, db: Documents): Write[] =>
  db.ids(`/estabelecimentos/${e}/administradores`).map((member) =>
    notify(
      member,
      {
        tipo: TipoNotificacao.CardapioNaoPublicado,
        titulo: 'Cardápio grande demais',
        conteudo:
          'As últimas alterações ainda não aparecem para os clientes. Inative o que não é mais vendido ou encurte descrições!',
        estabelecimento: e,
        info: {},
      },
      db,
    ),
  );

/** An item is sold out, there is some again, or it is no longer counted. */
const changesOffer = ({ before, after }: Change): boolean => {
  // There are three states: no record means not counted, false sold out, true available. Going
  // from 5 to 3 changes nothing, from 1 to 0 does, and so does deleting the record. A record
  // without a number counts as sold out.
  const [old, now] = [before, after].map((stored) => stored && (stock(stored).saldo ?? 0) > 0);
  return old !== now;
};

/**
 * Brings possuiFilhas in line with the categories that name a parent. Only flags that differ are
 * written, so a run after these writes finds nothing left to do.
 */
function parents(e: string, db: Documents): Write[] {
  const path = `${MENU.replace('{e}', e)}/categorias`;
  const all = read.all(db, path, category);
  // Categories out of use count here too, so a parent whose only child is inactive keeps its flag.
  // Top categories add an empty value that matches no id.
  const above = new Set(all.map(({ idCategoriaPai }) => idCategoriaPai));
  return all
    .filter(({ id, possuiFilhas = false }) => possuiFilhas !== above.has(id))
    .map(({ id }) => ({ update: `${path}/${id}`, value: { possuiFilhas: above.has(id) } }));
}

/** Puts the nodes together from the records; what is out of use is left out, and empty fields too. */
class Menu {
  private readonly categories: Category[];
  /**
   * Only items in use, which is what the check of the combos relies on.
   */
  private readonly items: Map<string, Item>;
  private readonly ingredients: Map<string, OpcaoIngrediente>;
  private readonly combos: Map<string, NoCombo>;
  /**
   * By category, only those in use; flavours without a category lie under undefined.
   */
  private readonly flavours: Map<string | undefined, NoSabor[]>;
  private readonly withFlavours: Set<string | undefined>;
  /**
   * No entry means the item isn't counted, which is not the same as 0, sold out.
   */
  private readonly stock: Map<string, number>;
  private readonly itemsOf: Map<string | undefined, Item[]>;

  /**
   * The order of the steps matters: rows looks up the ingredients, so they come before the
   * flavours, and the combos need the items. In inUse a record without ativo or ativa counts as in
   * use, and the sorting by ordem, then nome, decides the order in the menu.
   */
  constructor(path: string, db: Documents) {
    const inUse = <T extends { ordem?: number; nome?: string; ativo?: boolean; ativa?: boolean }>(
      kind: string,
      describe: (value: unknown) => T,
    ) =>
      read
        .all(db, `${path}/${kind}`, describe)
        .filter(({ ativo, ativa }) => ativo ?? ativa ?? true)
        .sort(compararPor('ordem', 'nome'));

    this.categories = inUse('categorias', category) as Category[];
    const items = inUse('itens', item) as Item[];
    this.items = new Map(items.map((one) => [one.id, one]));
    this.itemsOf = groupBy(items, ({ categoria }) => categoria);
    this.ingredients = new Map(
      read
        .all(db, `${path}/ingredientes`, ingredient)
        .map((one) => [one.id, opcaoIngrediente({ nome: '', ...one } as Ingrediente)!]),
    );
    // A balance below zero is published as 0.
    this.stock = new Map(
      read.all(db, `${path}/estoque`, stock).map(({ id, saldo = 0 }) => [id, Math.max(0, saldo)]),
    );
    // Flavours out of use count here, unlike in the map below. If all of a category's flavours are
    // switched off, its items still ask for flavours and are priced with an empty list, instead of
    // turning into items without any.
    this.withFlavours = new Set(
      read.all(db, `${path}/sabores`, flavour).map(({ categoria }) => categoria),
    );
    this.flavours = new Map(
      [...groupBy(inUse('sabores', flavour), ({ categoria }) => categoria)].map(
        ([id, flavours]) => [
          id,
          flavours.map(({ valor, somarOcorrencias = true, ingredientes, ...one }) => ({
            ...this.option(one),
            extras: filled({ valor, somarOcorrencias, ingredientes: this.rows(ingredientes) }),
          })),
        ],
      ),
    );
    // Combos without items, or with an item missing from this.items, are left out: one of a and b
    // disappears as soon as b is inactive. The inner pair is wrapped in a list because flatMap
    // takes one level away.
    this.combos = new Map(
      inUse('combos', combo).flatMap(({ itens = [], variacoes, valor, ...one }) =>
        // One that lacks a part is worth less than it costs.
        itens.length && itens.every((id) => this.items.has(id))
          ? [
              [
                one.id,
                {
                  ...this.option(one),
                  extras: {
                    ...filled({ valor }),
                    itens: itens.map((id) => ({ id, ...filled({ variacao: variacoes?.[id] }) })),
                  },
                },
              ] as const,
            ]
          : [],
      ),
    );
  }

  tree(): NoCardapio[] {
    // Holds the categories not placed yet; the whole walk shares this one set and takes from it.
    const known = new Set(this.categories.map(({ id }) => id));
    // What lies below a category that is out of use is out of use as well.
    return this.categories
      .filter(({ idCategoriaPai }) => !idCategoriaPai)
      .map((top) => this.category(top, known));
  }

  /**
   * Takes itself out of left before it looks for children, so no category is placed twice and the
   * recursion ends. It returns the node with all that lies below it.
   */
  private category(one: Category, left: Set<string>): NoCategoria {
    left.delete(one.id);
    // The chain begins with the category itself and goes up. The searches below rely on that, as
    // the nearest setting has to win; the label needs it the other way round, as in "Pizzas -
    // Doces" for Doces below Pizzas.
    const above = hierarquia(one.id, this.categories as (Category & { idCategoriaPai: string })[]);
    const labelCompleto = above
      .map(({ nome }) => nome)
      .reverse()
      .join(' - ');
    const children = this.categories
      .filter(({ id, idCategoriaPai }) => idCategoriaPai === one.id && left.has(id))
      .map((child) => this.category(child, left));
    // A 0 is passed over, so a subcategory can't lift a minimum set above it. The id is published
    // with the number because the category that sets it may be one further up.
    const counted = above.find(({ quantidadeMinimaItens }) => quantidadeMinimaItens);
    // Items are listed only where no child category is left to show; a category that has both
    // shows its children, and its own items don't appear.
    return {
      ...this.option(one),
      labelCompleto,
      filhos: children.length ? children : this.itemNodes(one, above, labelCompleto),
      extras: {
        tipo: 'categoria',
        publica: one.publica ?? true,
        adicionarCarinho: one.adicionarCarinho ?? true,
        exibirCampoObservacoes: one.exibirCampoObservacoes ?? true,
        ...filled({
          descricao: one.descricao,
          horasAntecedencia: one.horasAntecedencia,
          quantidadeMinimaItens: counted && ([counted.id, counted.quantidadeMinimaItens!] as const),
          upgrades: this.rows(one.upgrades),
          combos: this.combosOf(one.combos),
          sabores: this.flavours.get(one.id),
        }),
      } as NoCategoria['extras'],
    };
  }

  private itemNodes(of: Category, above: Category[], nomeCategoria: string): NoItem[] {
    const area = above.find((one) => one.area)?.area;
    // Unlike the minimum quantity, 0 counts here: a subcategory with 0 is free of a discount of 10
    // set above it.
    const desconto = above.find((one) => one.desconto !== undefined)?.desconto;
    return (this.itemsOf.get(of.id) ?? []).flatMap((one) => {
      // The item may come from another category; here nobody could choose what it asks for.
      const sabores = (this.withFlavours.has(of.id) && one.sabores) || undefined;
      // Kept between 1 and sabores: for two flavours a stored 3 becomes 2, and 0 or nothing
      // becomes 1. An item without flavours has no such number.
      const saboresObrigatorios =
        sabores && Math.min(Math.max(one.saboresObrigatorios ?? 1, 1), sabores);
      // Gets the flavour numbers as corrected above, not as stored, so that prices and published
      // limits fit together.
      const prices = precosPublicados(
        { ...one, categoria: of.id, sabores, saboresObrigatorios },
        this.categories as never,
        this.flavours.get(of.id) ?? [],
        desconto,
      );
      // Without a result the item isn't published, as when all its sizes are out of use.
      if (!prices) return [];
      return {
        ...this.option(one),
        extras: {
          tipo: 'item' as const,
          publico: one.publico ?? true,
          categoria: of.id,
          nomeCategoria,
          ...filled({
            area,
            codigo: one.codigo,
            descricao: one.descricao,
            imagens: Object.values(one.imagens ?? {}).flatMap(({ url }) => (url ? { url } : [])),
            ...prices,
            ingredientes: this.rows(one.ingredientes),
            upgrades: this.rows(one.upgrades),
            combos: this.combosOf(one.combos),
            sabores,
            saboresObrigatorios,
            fidelizacao: one.fidelizacao?.pontos === undefined ? undefined : one.fidelizacao,
            quantidadeEstoque: this.stock.get(one.id),
          }),
        } as NoItem['extras'],
      };
    });
  }

  /**
   * The id goes into valor and the name into label; avatar is there only if the picture has an
   * address.
   */
  private option({ id, nome = '', foto }: { id: string; nome?: string; foto?: { url?: string } }) {
    return { valor: id, label: nome, ...(foto?.url && { avatar: { url: foto.url } }) };
  }

  private rows(list: Rows): NoIngrediente[] {
    return (list ?? []).flatMap((row) => {
      // Rows whose ingredient no longer exists are dropped. The row is completed from the
      // ingredient before empty fields are removed; the other way round, a null that means "none"
      // would be lost and replaced by the ingredient's number.
      const known = this.ingredients.get(row.id);
      return known ? { nome: known.label, ...filled(linhaCompleta(row, known)) } : [];
    });
  }

  private combosOf(ids: string[] = []): NoCombo[] {
    // Ids of combos that are out of use or incomplete vanish here; the others keep the order of
    // the list.
    return ids.flatMap((id) => this.combos.get(id) ?? []);
  }
}

/** Without the fields that say nothing: the tree must fit into one document. */
function filled<T extends object>(fields: T): T {
  // A 0 stays, since a price of 0 or a stock of 0 does say something. Readers of the tree have to
  // take a missing list as an empty one.
  const kept = Object.entries(fields).filter(
    ([, value]) => !isNull(value) && !(Array.isArray(value) && value.length === 0),
  );
  return Object.fromEntries(kept) as T;
}
