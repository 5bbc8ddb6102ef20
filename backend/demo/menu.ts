/*
 * Turns the tables of dishes, prices and options below into writes for the establishment whose key
 * is 'restaurante'. The tables refer to each other by name, and one helper derives the id from
 * collection and name, so a reference may be written before its target. A name must therefore be
 * spelled alike everywhere and be unique within its collection. Fixed records come first, followed
 * by categories with their items and stock, and finally the flavours. The last two groups are
 * built in loops because their pictures are awaited one by one.
 */
import { FormaRetirada, SituacoesPedido } from '../../src/app/core/enums/pedido';
import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import { TipoImpressao } from '../../src/app/core/enums/restaurante';
import type { ConfigPedidos } from '../../src/app/restaurant/config-pedidos.model';
import type { Write } from '../types';
import type { Making } from './client-records';
import { dish, type Dish } from './pictures';
import type { Estabelecimento } from './records';

/**
 * One row of the menu table. The names in it are resolved to ids only when demoMenu writes the
 * row.
 */
interface Categoria {
  /**
   * Also the source of the id, and what pai and the keys of INGREDIENTES refer to. Renaming a
   * category means changing those too, and the names compared when the area is chosen.
   */
  nome: string;
  /**
   * Name of the parent category; without it, a null parent is stored.
   */
  pai?: string;
  /**
   * Spread over the defaults of the record, so it can replace them, except for the area, which is
   * set afterwards.
   */
  campos?: object;
  /**
   * Names from INGREDIENTES, each offered up to twice.
   */
  upgrades?: string[];
  /**
   * Names from COMBOS. They are turned into ids without a lookup, so a misspelt one would go
   * unnoticed.
   */
  combos?: string[];
  /**
   * The kind of drawing for the category's own picture and for those of all its items.
   */
  prato: Dish;
  /**
   * Left out where a category only groups others, as Massas does.
   */
  itens?: Item[];
}

/**
 * A dish within its category. Its name must be unique across the whole menu, since the id does not
 * include the category.
 */
interface Item {
  nome: string;
  /** None where the size carries the price. */
  valor?: number;
  descricao?: string;
  /**
   * Names from INGREDIENTES, each allowed up to three times. Prices are looked up there, and an
   * unknown name would get none.
   */
  ingredientes?: string[];
  /**
   * Spread last, so it beats the defaults: this is how one dish becomes inactive and one wine not
   * public. Its variacoes may be a plain list or labelled groups under numeric keys.
   */
  campos?: object;
  /**
   * Left out, the item has no stock record. Zero is different: it writes a record with nothing
   * left.
   */
  estoque?: number;
  /** How many pictures it has besides the one in the list. */
  maisFotos?: number;
}

/** By category, with what an extra portion costs. */
const INGREDIENTES: Record<string, Record<string, number>> = {
  Entradas: { 'Queijo ralado': 3, Alho: 0 },
  Recheadas: { 'Queijo colonial': 6, Nozes: 5.5, Manjericão: 0 },
  Longas: { Bacon: 7, 'Molho extra': 4.5 },
  Pizzas: { 'Borda de catupiry': 9.9, Azeitonas: 4, Orégano: 0, Cebola: 2.5 },
};

/**
 * The last size is inactive, so the data also holds a size that is switched off.
 */
const GRANDES = [
  { nome: 'Média, 6 fatias', valor: 52, ativa: true },
  { nome: 'Grande, 8 fatias', valor: 68, ativa: true },
  { nome: 'Família, 12 fatias', valor: 89.9, ativa: true },
  { nome: 'Gigante', valor: 120, ativa: false },
];

/**
 * The position in the list becomes ordem and also selects the drawing, so moving a category
 * changes both its place and its picture.
 */
const CATEGORIAS: Categoria[] = [
  {
    nome: 'Pizzas',
    prato: 'pizza',
    campos: {
      descricao: 'Massa de longa fermentação, assada no forno a lenha.',
      variacoes: GRANDES,
      exibirBotaoTelaInicial: true,
    },
    upgrades: ['Borda de catupiry', 'Azeitonas'],
    combos: ['Pizza e refrigerante'],
    itens: [
      {
        nome: 'Pizza de um sabor',
        campos: { sabores: 1, saboresObrigatorios: 1 },
      },
      {
        nome: 'Pizza meio a meio',
        descricao: 'Dois sabores na mesma pizza. O tamanho define o preço.',
        campos: { sabores: 2, saboresObrigatorios: 2 },
      },
    ],
  },
  { nome: 'Massas', prato: 'massa', campos: { descricao: 'Abertas toda manhã.' } },
  {
    nome: 'Recheadas',
    pai: 'Massas',
    prato: 'massa',
    campos: { desconto: 10 },
    upgrades: ['Nozes', 'Queijo colonial'],
    combos: ['Massa e taça'],
    itens: [
      {
        nome: 'Ravióli de ricota',
        valor: 54,
        descricao: 'Com manteiga, sálvia e nozes tostadas.',
        ingredientes: ['Queijo colonial', 'Nozes', 'Manjericão'],
        maisFotos: 3,
      },
      { nome: 'Capeletti na manteiga', valor: 49.9, ingredientes: ['Queijo colonial'] },
      { nome: 'Tortéi de moranga', valor: 46, ingredientes: ['Queijo colonial', 'Manjericão'] },
    ],
  },
  {
    nome: 'Longas',
    pai: 'Massas',
    prato: 'massa',
    upgrades: ['Bacon', 'Molho extra'],
    combos: ['Massa e taça'],
    itens: [
      { nome: 'Espaguete à bolonhesa', valor: 42, descricao: 'O molho leva seis horas.' },
      {
        nome: 'Massa do seu jeito',
        campos: {
          variacoes: {
            0: {
              label: 'Massa',
              variacoes: [
                { nome: 'Espaguete', valor: 38, ativa: true },
                { nome: 'Talharim', valor: 39.5, ativa: true },
                { nome: 'Sem glúten', valor: 44, ativa: true },
              ],
            },
            1: {
              label: 'Molho',
              variacoes: [
                { nome: 'Pomodoro', valor: 0, ativa: true },
                { nome: 'Pesto', valor: 6.5, ativa: true },
                { nome: 'Quatro queijos', valor: 8, ativa: true },
              ],
            },
          },
        },
      },
      { nome: 'Talharim ao pesto', valor: 46, campos: { ativo: false } },
    ],
  },
  {
    nome: 'Entradas',
    prato: 'entrada',
    itens: [
      { nome: 'Bruschetta da casa', valor: 24, ingredientes: ['Alho', 'Queijo ralado'] },
      { nome: 'Polenta frita', valor: 22.9, ingredientes: ['Queijo ralado'] },
      { nome: 'Sopa de capeletti', valor: 26 },
    ],
  },
  {
    nome: 'Para festas',
    prato: 'entrada',
    campos: {
      descricao: 'Congelados, com um dia de antecedência e a partir de 3 pacotes.',
      quantidadeMinimaItens: 3,
      horasAntecedencia: 24,
    },
    itens: [
      { nome: 'Capeletti congelado (500 g)', valor: 32 },
      { nome: 'Lasanha congelada', valor: 58.5 },
    ],
  },
  {
    nome: 'Sobremesas',
    prato: 'sobremesa',
    itens: [
      { nome: 'Sagu com creme', valor: 14 },
      { nome: 'Tiramisù', valor: 19.5, estoque: 6 },
      { nome: 'Torta de nozes', valor: 17, estoque: 0 },
    ],
  },
  {
    nome: 'Bebidas',
    prato: 'bebida',
    campos: { exibirBotaoTelaInicial: true },
    itens: [
      { nome: 'Suco de uva', valor: 12, campos: { codigo: '7890001' } },
      { nome: 'Água mineral', valor: 5, campos: { codigo: '7890002' } },
      {
        nome: 'Refrigerante',
        campos: {
          variacoes: [
            { nome: 'Lata', valor: 7, ativa: true },
            { nome: '2 litros', valor: 14, ativa: true },
          ],
        },
      },
      { nome: 'Vinho da casa (taça)', valor: 18 },
      { nome: 'Vinho da reserva', valor: 140, campos: { publico: false } },
    ],
  },
];

/** The size carries the price; a flavour only adds its surcharge. */
const SABORES: { nome: string; valor: number; ingredientes?: string[] }[] = [
  { nome: 'Marguerita', valor: 0, ingredientes: ['Orégano'] },
  { nome: 'Calabresa', valor: 0, ingredientes: ['Cebola', 'Orégano'] },
  { nome: 'Portuguesa', valor: 0, ingredientes: ['Cebola', 'Azeitonas'] },
  { nome: 'Quatro queijos', valor: 6 },
  { nome: 'Camarão', valor: 14.5, ingredientes: ['Orégano'] },
];

/**
 * Items are given by name. The optional variacoes maps an item's name to one of its variations, so
 * '2 litros' has to match a variation of Refrigerante.
 */
const COMBOS = [
  { nome: 'Massa e taça', valor: 15, itens: ['Vinho da casa (taça)'] },
  {
    nome: 'Pizza e refrigerante',
    valor: 11,
    itens: ['Refrigerante'],
    variacoes: { Refrigerante: '2 litros' },
  },
];

/**
 * What a row states replaces the defaults used when it is written, so the last one ends up not
 * public. Its null price is stored as null, not as 0.
 */
const ENTREGAS = [
  {
    nome: 'Centro',
    valor: 6,
    gratis: { valorMinimo: 90, mensagem: 'Entrega grátis no Centro a partir de R$ 90,00!' },
  },
  { nome: 'Planalto', valor: 9 },
  { nome: 'Várzea Grande', valor: 12.5 },
  { nome: 'Canela', valor: 18 },
  { nome: 'Hotel parceiro', valor: null, publica: false },
];

/**
 * Each name needs a record in areas/todas, because the printers below refer to these areas by id.
 */
const AREAS = ['Bar', 'Cozinha', 'Forno'];

const { Mesa, Local, TeleEntrega, Imediata } = FormaRetirada;
const { Dinheiro, Pix, CartaoDebito, CartaoCredito } = SituacoesPagamento;

/** Orders are taken at any hour, so that the demo can always be tried. */
const CONFIGURACOES: ConfigPedidos = {
  labelCardapio: 'Cardápio',
  labelPedidos: 'Pedidos',
  labelNovoPedido: 'Novo Pedido',
  labelBotaoCardapioTelaInicial: 'Peça agora',
  msgForaHorarioAtendimento:
    'Agora estamos fechados: o seu pedido será preparado assim que abrirmos.',
  bloquearPedidosForaHorarioAtendimento: false,
  opcoesRetiradaPedidos: [Mesa, Local, TeleEntrega, Imediata],
  opcoesRetiradaPedidosCliente: [TeleEntrega, Local, Mesa],
  situacaoPedidoCliente: SituacoesPedido.AguardandoConfirmacao,
  formasPagamento: [Pix, CartaoCredito, CartaoDebito, Dinheiro],
  mostrarEndereco: true,
  exibirInformacoesExtrasPedidos: true,
  permiteAtualizacaoValores: true,
  notificarProfissionaisInternamente: true,
  quantidadeOpcoesProximosDias: 4,
  fatorHorariosEntrega: '00:30',
  horasAntecedencia: 0.5,
};

/** What the restaurant serves, where and when. */
export async function demoMenu(
  one: Estabelecimento,
  { id, picture }: Pick<Making, 'id' | 'picture'>,
): Promise<Write[]> {
  // The ids below do not include the establishment's key, unlike those in the finance demo. That
  // works because a single establishment gets past this line.
  if (one.key !== 'restaurante') return [];
  const path = `/estabelecimentos/${id(one.key)}/restaurante`;
  // The collection is part of the key, so an item and a flavour with the same name still get
  // different ids.
  const idOf = (collection: string, nome: string) => id(`${collection} ${nome}`);
  // The value comes last, so a field in it could replace the name. The opening hours are the case
  // to watch: their name is just their index, and the whole rule is spread over it.
  const record = (collection: string, nome: string, value: object): Write => ({
    set: `${path}/${collection}/${idOf(collection, nome)}`,
    value: { id: idOf(collection, nome), nome, ...value },
  });
  const category = (nome: string) => idOf('cardapio/categorias', nome);
  const item = (nome: string) => idOf('cardapio/itens', nome);
  // Gives the picture the path of the document that will show it, built in the same way as in
  // record().
  const photo = (collection: string, nome: string, kind: Dish, number: number) => {
    const doc = `${path}/${collection}/${idOf(collection, nome)}`;
    return picture(`foto ${nome}`, doc, dish(kind, number));
  };
  // Flattens the prices of all categories into one table. A name used in two categories would keep
  // only the later price, so ingredient names have to be unique across them.
  const prices = Object.assign({}, ...Object.values(INGREDIENTES)) as Record<string, number>;
  // Turns names into selectable rows. With 'Nozes' and a maximum of 2, the row allows 0 to 2
  // portions at 5.5 each. No list at all becomes null, not an empty list.
  const rows = (names: string[] | undefined, max: number) =>
    names?.map((nome) => ({
      id: idOf('cardapio/ingredientes', nome),
      min: 0,
      max,
      valor: prices[nome],
    })) ?? null;
  const area = (nome: string) => idOf('areas/todas', nome);

  // The fixed records need no pictures and can be built in one go. Positions come from the index:
  // tables count from 1, while deliveries, ingredients and combos count from 0, the ingredients
  // anew in each category.
  const writes: Write[] = [
    { set: `${path}/configuracoes`, value: { ...CONFIGURACOES } },
    {
      set: `${path}/configImpressao`,
      value: {
        padraoImpressao: TipoImpressao.Completa,
        impressoraPrincipal: area('Cozinha'),
        impressoras: AREAS.map((nome) => ({ valor: area(nome), label: nome.toUpperCase() })),
        imprimeTelefone: true,
        rodape: 'Obrigado!|Volte sempre',
      },
    },
    {
      set: `${path}/nfce`,
      value: {
        cnpj: '11222333000181',
        naturezaOperacao: 'Venda ao Consumidor',
        focusNFe: { tokenProducao: 'demonstracao' },
      },
    },
    record('areas/todas', 'Cozinha', { profissionais: one.profissionais.map(id) }),
    record('areas/todas', 'Forno', { profissionais: one.profissionais.map(id) }),
    record('areas/todas', 'Bar', { profissionais: null }),
    ...Array.from({ length: 8 }, (_, i) =>
      record('mesas/todas', `Mesa ${i + 1}`, { ordem: i + 1, ativa: true }),
    ),
    record('locaisRetirada/todas', 'Balcão', { ordem: 1, ativo: true }),
    record('locaisRetirada/todas', 'Janela da Rua Garibaldi', { ordem: 2, ativo: true }),
    ...ENTREGAS.map(({ nome, ...campos }, ordem) =>
      record('teleEntregas/todas', nome, { publica: true, ordem, ativa: true, ...campos }),
    ),
    ...one.horarios.map((rule, number) => record('horarios/atendimento', `${number}`, rule)),
    ...Object.entries(INGREDIENTES).flatMap(([categoria, nomes]) =>
      Object.entries(nomes).map(([nome, valor], ordem) =>
        record('cardapio/ingredientes', nome, {
          categorias: [category(categoria)],
          qtdMinima: 0,
          qtdMaxima: 2,
          valor,
          ordem,
        }),
      ),
    ),
    ...COMBOS.map(({ nome, valor, itens, variacoes = {} }, ordem) =>
      record('cardapio/combos', nome, {
        valor,
        ordem,
        itens: itens.map(item),
        variacoes: Object.fromEntries(
          Object.entries(variacoes).map(([nome, variacao]) => [item(nome), variacao]),
        ),
        ativo: true,
      }),
    ),
  ];
  // A loop with await handles one category at a time, so the writes keep the order of the table.
  for (const [
    ordem,
    { nome, pai, campos, upgrades, combos, prato, itens },
  ] of CATEGORIAS.entries()) {
    // The area is placed after campos and therefore cannot be overridden by a row. Pizzas go to
    // Forno, Bebidas to Bar and the rest to Cozinha.
    writes.push(
      record('cardapio/categorias', nome, {
        idCategoriaPai: pai ? category(pai) : null,
        ordem,
        publica: true,
        ativa: true,
        upgrades: rows(upgrades, 2),
        combos: combos?.map((combo) => idOf('cardapio/combos', combo)) ?? null,
        foto: await photo('cardapio/categorias', nome, prato, ordem),
        ...campos,
        area: area(nome === 'Pizzas' ? 'Forno' : nome === 'Bebidas' ? 'Bar' : 'Cozinha'),
      }),
    );
    // From here on ordem and campos mean those of the item and hide the category's; nome and prato
    // are still the category's.
    for (const [ordem, dados] of (itens ?? []).entries()) {
      // The fields taken out by name need conversion or belong elsewhere. What remains, such as
      // name, price and description, is copied to the record as it is.
      const { campos, ingredientes, estoque, maisFotos = 0, ...fields } = dados;
      const imagens: Record<string, object> = {};
      // The index is part of the picture's key, which keeps the extra pictures apart from each
      // other and from the main one. For the first filled pasta with 3 extras, this fills the keys
      // 0 to 2 with drawings 1 to 3.
      for (let i = 0; i < maisFotos; i++) {
        const doc = `${path}/cardapio/itens/${item(fields.nome)}`;
        imagens[i] = await picture(`foto ${i} ${fields.nome}`, doc, dish(prato, ordem + i + 1));
      }
      // The null price comes before the fields, so it survives only where the item has none and
      // its sizes carry the price. campos comes last and can switch off publico or ativo.
      writes.push(
        record('cardapio/itens', fields.nome, {
          valor: null,
          ...fields,
          categoria: category(nome),
          ordem,
          publico: true,
          ativo: true,
          ingredientes: rows(ingredientes, 3),
          foto: await photo('cardapio/itens', fields.nome, prato, ordem + 1),
          imagens: maisFotos ? imagens : null,
          ...campos,
        }),
      );
      // Compares with undefined on purpose: a plain truth test would also skip the sold-out cake,
      // whose stock is 0.
      if (estoque === undefined) continue;
      // The stock document shares the item's id, so one can be found from the other. Quantity and
      // balance start out equal, as no orders have been counted since the update.
      const stock = { item: item(fields.nome), nome: fields.nome, quantidade: estoque };
      writes.push({
        set: `${path}/cardapio/estoque/${stock.item}`,
        value: { ...stock, saldo: estoque, pedidosAposAtualizacao: 0, dataAtualizacao: new Date() },
      });
    }
  }
  // All flavours belong to Pizzas. Their drawings start at 3, because the category itself uses
  // number 0 and its two items use 1 and 2.
  for (const [ordem, { nome, valor, ingredientes }] of SABORES.entries()) {
    writes.push(
      record('cardapio/sabores', nome, {
        categoria: category('Pizzas'),
        valor,
        ordem,
        somarOcorrencias: false,
        ativo: true,
        ingredientes: rows(ingredientes, 2),
        foto: await photo('cardapio/sabores', nome, 'pizza', ordem + 3),
      }),
    );
  }
  return writes;
}
