/*
 * Lists the edit screens of a restaurant in two groups, its organisation and its menu, for the
 * common edit check. Both groups rely on the same seeds: an oven area, a category for pizzas and
 * two items, one of them inactive. Most screens have the same shape and are made by cadastro, the
 * rest are written out. The order within each list matters, because a record stored for one screen
 * stays there for those after it.
 */
import type { Tela } from './tela';

/** An establishment of its own: others order at those of the demo. */
const LOJA = 'lojaDosPedidos';
/**
 * Common start of all paths here. The check reads the establishment from the segment after /e/, so
 * it has to be the LOJA of the seeds.
 */
const R = `/admin/e/${LOJA}/r`;

/** What the records below refer to. */
export const DO_RESTAURANTE = {
  [`/estabelecimentos/${LOJA}`]: {
    id: LOJA,
    nome: 'Loja dos Pedidos',
    funcionalidades: ['Restaurantes', 'Pedidos - Impressão'],
  },
  [`/estabelecimentos/${LOJA}/restaurante/areas/todas/forno`]: { id: 'forno', nome: 'Forno' },
  [`/estabelecimentos/${LOJA}/restaurante/cardapio/categorias/pizzas`]: {
    id: 'pizzas',
    nome: 'Pizzas',
    idCategoriaPai: null,
    ativa: true,
  },
  [`/estabelecimentos/${LOJA}/restaurante/cardapio/itens/mussarela`]: {
    id: 'mussarela',
    nome: 'Mussarela',
    categoria: 'pizzas',
    valor: 40,
    publico: true,
    ativo: true,
  },
  [`/estabelecimentos/${LOJA}/restaurante/cardapio/itens/suco`]: {
    id: 'suco',
    nome: 'Suco',
    categoria: 'pizzas',
    variacoes: [{ nome: 'Jarra', valor: 20 }],
    publico: true,
    ativo: false,
  },
};

/**
 * Makes a screen whose nome changes from "Antes" to "Depois". cadastro('mesas', 'mesas/todas', …)
 * opens "/admin/e/lojaDosPedidos/r/mesas/teste" and checks "restaurante/mesas/todas/teste" below
 * the establishment. A registro may bring its own nome, but outro comes last and cannot be
 * overridden: it is the unknown field that each of these screens must keep. Use grava where a save
 * changes more than the name.
 */
const cadastro = (
  caminho: string,
  documento: string,
  registro: Tela['registro'],
  grava: Tela['grava'] = {},
): Tela => ({
  caminho: `${R}/${caminho}/teste`,
  documento: `restaurante/${documento}/teste`,
  registro: { nome: 'Antes', ...registro, outro: { mantido: true } },
  campo: 'Nome',
  texto: 'Depois',
  grava: { nome: 'Depois', ...grava },
});

/**
 * The printer settings know just the printer for "forno", which matches the only area seeded. The
 * area "teste" stored right afterwards has none, so with the order reversed the settings would be
 * incomplete for their screen. The pick-up place refers to "forno" as well, and the opening hours
 * to the category "pizzas"; renaming either seed means renaming it here. The hours have no nome to
 * change, hence an entry of their own that edits termino.
 */
export const RESTAURANTE: Tela[] = [
  // Before the area that follows: every area needs a printer.
  {
    caminho: `${R}/config-impressao`,
    documento: 'restaurante/configImpressao',
    registro: {
      impressora: 'star',
      padraoImpressao: 'Ticket Completo',
      tamanhoFonte: 'Grande',
      imprimeTelefone: true,
      imprimeCategoria: false,
      situacaoPedidosImpressao: ['Confirmado'],
      impressoraPrincipal: 'forno',
      impressoras: [{ valor: 'forno', label: 'EPSON-1' }],
    },
    campo: 'Linha separação na impressao!',
    texto: '-----',
    grava: { strLinha: '-----' },
  },
  cadastro('areas', 'areas/todas', { profissionais: null }),
  cadastro('mesas', 'mesas/todas', { ordem: 3, ativa: true }),
  cadastro('locais-retirada', 'locaisRetirada/todas', { area: 'forno', ativo: true }),
  cadastro('tele-entrega', 'teleEntregas/todas', {
    valor: 8,
    gratis: { valorMinimo: 50, mensagem: null },
    publica: false,
    ativa: true,
  }),
  {
    caminho: `${R}/horarios-atendimento/teste`,
    documento: 'restaurante/horarios/atendimento/teste',
    registro: { dias: [1, 2], inicio: '18:00', termino: '23:00', categorias: ['pizzas'] },
    campo: 'Término (Horas:Minutos)',
    texto: '23:30',
    grava: { termino: '23:30' },
  },
  {
    caminho: `${R}/nfce`,
    documento: 'restaurante/nfce',
    registro: {
      cnpj: '11.222.333/0001-81',
      naturezaOperacao: 'VENDA',
      focusNFe: { tokenProducao: 'segredo', tokenHomologacao: null },
    },
    campo: 'Natureza da Operação',
    texto: 'VENDA AO CONSUMIDOR',
    grava: { naturezaOperacao: 'VENDA AO CONSUMIDOR' },
  },
];

/**
 * The combo holds items of "pizzas", and the category stored next becomes a child of "pizzas",
 * after which those items could no longer be sold there. The combo's variacoes maps an item to one
 * of its variations: "Jarra" must be the name seeded for "suco". That item is inactive, yet saving
 * the combo has to keep it. Item, flavour and ingredient also refer to "pizzas". In the settings,
 * only labelPedidos may change among many switches and choices, so a default written over a stored
 * false would show up.
 */
export const CARDAPIO: Tela[] = [
  // Before the category that follows: what has categories below it sells no items of its own.
  cadastro('cardapio/combos', 'cardapio/combos', {
    // One of them is out of use at the moment.
    itens: ['mussarela', 'suco'],
    variacoes: { suco: 'Jarra' },
    valor: 5,
    ativo: true,
  }),
  cadastro('cardapio/categorias', 'cardapio/categorias', {
    idCategoriaPai: 'pizzas',
    variacoes: [{ nome: 'Grande', valor: 60, ativa: true }],
    exibirBotaoTelaInicial: true,
    exibirCampoObservacoes: false,
    adicionarCarinho: true,
    publica: true,
    ativa: true,
    possuiFilhas: false,
  }),
  cadastro('cardapio/itens', 'cardapio/itens', {
    categoria: 'pizzas',
    valor: 39.9,
    imagens: null,
    fidelizacao: { pontos: 4 },
    publico: true,
    ativo: false,
  }),
  cadastro('cardapio/sabores', 'cardapio/sabores', {
    categoria: 'pizzas',
    ingredientes: [{ id: 'queijo' }],
    valor: 3,
    somarOcorrencias: false,
    ativo: true,
  }),
  cadastro('cardapio/ingredientes', 'cardapio/ingredientes', {
    categorias: ['pizzas'],
    qtdMinima: 0,
    qtdMaxima: 2,
    valor: 2.5,
  }),
  {
    caminho: `${R}/configuracoes`,
    documento: 'restaurante/configuracoes',
    registro: {
      labelCardapio: 'Menu',
      labelPedidos: 'Comandas',
      labelNovoPedido: 'Pedir',
      labelBotaoCardapioTelaInicial: '',
      bloqueiarRealizacaoPedidos: false,
      bloquearPedidosForaHorarioAtendimento: false,
      situacaoPedidoCliente: 'Confirmado',
      clienteObrigatorio: true,
      mostrarEndereco: true,
      exibirInformacoesExtrasPedidos: false,
      agruparItens: false,
      sempreMostrarModalAdicao: false,
      horasAntecedencia: 2,
      fatorHorariosEntrega: '',
      permiteAtualizacaoValores: false,
      notificarProfissionaisInternamente: false,
      separarPainelAreas: true,
      exibirItensPrivadosCardapioPublicoProfissional: false,
      layoutCardapio: 'Grid',
      separacaoItens: 'Com Quebra Linha',
      separacaoSabores: 'Com Quebra Linha',
      numeracaoPedidos: 'Única',
      ordenacaoPedidos: 'Horário',
    },
    campo: 'Label p/ Pedidos',
    texto: 'Pedidos da Casa',
    grava: { labelPedidos: 'Pedidos da Casa' },
  },
];
