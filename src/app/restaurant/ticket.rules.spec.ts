/*
 * Composes tickets from sample orders, runs them through the printer's own layout and compares the
 * resulting lines of text. That way the tests also cover what the printer leaves out for lack of a
 * value and the accents it drops. One pizza and one juice serve most cases; each test passes only
 * the changes to the job data, the order or the formatters that it is about. The result is a list
 * of documents, each a list of lines, so an empty outer list means nothing is printed.
 */
import { describe, expect, it } from 'vitest';
import { TipoImpressao } from '../core/enums/restaurante';
import type { DocumentoImpressao } from '../media/printer/documento-impressao.model';
import { comporImpressao } from '../media/printer/documento-impressao.rules';
import type { ItemPedido, Pedido } from './pedido.model';
import { comporTickets, type DadosTicket } from './ticket.rules';

const formatar = {
  formatarData: (_: unknown, padrao = '') => padrao,
  formatarInformacao: (_: string, telefone: unknown) => (telefone ? `tel ${telefone}` : ''),
};

const ingrediente = (nome: string, quantidade: number) => ({
  id: nome,
  nome,
  quantidade,
  valor: 0,
});

/**
 * Covers three portion counts: 0 prints as removed, 3 as two extra, and 1 is the standard and
 * prints nowhere. The second flavour has no ingredient list at all.
 */
const PIZZA: ItemPedido = {
  id: '2',
  area: 'forno',
  nomeCategoria: 'Pizzas',
  nome: 'Grande',
  variacao: { Borda: 'Catupiry', Massa: 'Fina' },
  valor: 50.1,
  sabores: [
    {
      id: 'c',
      nome: 'Calabresa',
      ingredientes: [ingrediente('Cebola', 0), ingrediente('Queijo', 3), ingrediente('Orégano', 1)],
    },
    { id: 'm', nome: 'Marguerita' },
  ],
  combo: 'c1',
};
/**
 * The total is for both glasses, 2 x 10.10 = 20.20; a ticket line shows that total, a voucher the
 * price of one.
 */
const SUCO: ItemPedido = {
  id: '1',
  area: 'bar',
  nome: 'Suco',
  quantidade: 2,
  valor: 10.1,
  total: 20.2,
  ingredientes: [ingrediente('Gelo', 2), ingrediente('Açúcar', 0)],
  upgrades: [ingrediente('Hortelã', 2)],
  observacoes: 'sem canudo',
};

/** The paper's lines; what the printer leaves out is not there. */
const imprimir = (documento: DocumentoImpressao) =>
  comporImpressao(documento, 58).map((linha) =>
    linha.tipo === 'texto' ? linha.texto : linha.tipo === 'separador' ? '---' : '',
  );

/**
 * The sample order's value, 70.30, equals 50.10 + 20.20, so a full ticket ends in a single total
 * unless a test changes the items or the value.
 */
const compor = (
  mudancas: Partial<DadosTicket>,
  pedido: Partial<Pedido> = {},
  formatos: typeof formatar = formatar,
) =>
  comporTickets(
    {
      trabalho: { id: 't', data: null!, pedido: 'p', tipo: TipoImpressao.Completa },
      pedido: { id: 'p', numero: 7, valor: 70.3, itens: { 2: PIZZA, 1: SUCO }, ...pedido },
      config: {},
      agora: new Date(0),
      estabelecimento: 'Cantina da Serra',
      combos: { c1: 'Casal' },
      ...mudancas,
    },
    formatos,
  ).map(imprimir);

const DATA = 'Data: dd/MM/yyyy HH:mm:ss';
/**
 * Two portions of ice are one beyond the standard, so it has no count mark, while the two of mint
 * were added on top and keep theirs.
 */
const SUCO_IMPRESSO = [
  ...['(2x) Suco - R$ 20,20', 'Adicionar: Gelo, (2x) Hortela', 'Remover: Acucar'],
  ...['Obs: sem canudo', '---'],
];

describe('Tickets of orders', () => {
  it('a complete one shows head, items in their order, total and foot', () => {
    const config = { cabecalho: 'Rua Um|Centro', rodape: 'Volte sempre', imprimeCategoria: true };
    expect(compor({ config }, { clienteNaoCadastrado: { nome: 'Rui' } })).toEqual([
      [
        ...['Cantina da Serra', 'Rua Um', 'Centro', 'Pedido: 7', DATA, 'Cliente: Rui', ''],
        ...['---', ...SUCO_IMPRESSO],
        'Pizzas - Grande (Borda: Catupiry, Massa: Fina) - R$ 50,10',
        ...['Sabores:', '- Calabresa (Adicionar: (2x) Queijo) (Remover: Cebola)', '- Marguerita'],
        ...['Combo: Casal', '---', 'Total R$ 70,30', '', 'Volte sempre'],
      ],
    ]);
  });

  // Without any text, two bars are two blank lines. With text, bars separate lines, so two leading
  // bars also give two blank ones and a trailing bar gives one.
  it.each([
    ['||', ['', '']],
    ['||Rua Um', ['', '', 'Rua Um']],
    ['Rua Um|', ['Rua Um', '']],
    ['Rua Um| |Centro', ['Rua Um', '', 'Centro']],
  ])('%j at head and foot leaves its blank lines on the paper', (texto, linhas) => {
    const [ticket] = compor({ config: { cabecalho: texto, rodape: texto } });
    expect(ticket.slice(0, linhas.length + 2)).toEqual([
      'Cantina da Serra',
      ...linhas,
      'Pedido: 7',
    ]);
    // The extra blank line in front is the gap between the totals and the foot.
    expect(ticket.slice(-linhas.length - 1)).toEqual(['', ...linhas]);
  });

  // In the last row the client's file is not given: the name falls back to the visitor's, but the
  // phone does not, and its label stays with nothing after it.
  it.each<[string, Partial<Pedido>, string[]]>([
    ['a visitor', { formaRetirada: 'Tele Entrega' }, ['Cliente: Rui', 'Telefone: tel 9']],
    ['who fetches it', { formaRetirada: 'Retirar no Local' }, ['Cliente: Rui']],
    ['a client', { cliente: 'x', formaRetirada: 'Tele Entrega' }, ['Cliente: Rui', 'Telefone:']],
  ])('the phone of %s', (_, pedido, esperado) => {
    const visitante = { nome: 'Rui', telefone: '9' };
    const config = { imprimeTelefone: true };
    const [ticket] = compor({ config }, { ...pedido, clienteNaoCadastrado: visitante });
    expect(ticket.filter((linha) => /^(Cliente|Telefone)/.test(linha))).toEqual(esperado);
  });

  it("an area's one shows that area's items only, and none without items", () => {
    const trabalho = (area: string) => ({
      trabalho: { id: 't', data: null!, pedido: 'p', tipo: TipoImpressao.Areas, area },
      area: 'Bar',
    });
    // The juice alone comes to 20.20 against 70.30 for the order, hence two totals. There is
    // neither client nor visitor, so the client line is gone.
    expect(compor(trabalho('bar'))).toEqual([
      [
        ...['Cantina da Serra', 'Pedido: 7', DATA, 'Area: Bar', '', '---', ...SUCO_IMPRESSO],
        ...['Total Itens R$ 20,20', 'Total Pedido R$ 70,30'],
      ],
    ]);
    expect(compor(trabalho('copa'))).toEqual([]);
  });

  // A promised moment wins over the chosen hour; a date without an hour is shown only when it lies
  // after today, which is 2026-03-01 here.
  it.each<[string, Partial<Pedido>, string | undefined]>([
    ['promised', { horario: '12:30', dataPrevisaoEntrega: {} as never }, 'dd/MM/yy HH:mm'],
    ['for an hour', { data: '2026-03-02', horario: '12:30' }, '2026-03-02T12:30:00'],
    ['for another day', { data: '2026-03-02' }, '2026-03-02'],
    ['for now', { data: '2026-03-01' }, undefined],
  ])('an order that is %s says so', (_, pedido, esperado) => {
    // Strings come back as they are, so the expected text reveals which value was handed to the
    // formatter.
    const hoje = (valor: unknown, padrao = '') =>
      padrao === 'yyyy-MM-dd' ? '2026-03-01' : typeof valor === 'string' ? valor : padrao;
    const [linhas] = compor({}, pedido, { ...formatar, formatarData: hoje });
    const previsao = linhas.find((linha) => linha.startsWith('Previsao Entrega'));
    expect(previsao).toBe(esperado && `Previsao Entrega: ${esperado}`);
  });

  it('a delivery shows where to and how it is paid', () => {
    // A fee without a value prints as free in the head, and its item line has no price.
    const taxa = { id: '3', categoria: 'tele-entrega', nome: 'Centro', valor: null };
    const [linhas] = compor(
      { config: { imprimeTelefone: true }, cliente: { nome: 'Ana', telefone: '9' } },
      {
        cliente: 'ana',
        formaRetirada: 'Tele Entrega',
        teleEntrega: { endereco: { endereco: 'Rua Dois, 3' }, formaPagamento: 'Dinheiro' },
        itens: { 3: taxa },
        valor: 10,
        fidelizacao: { pontos: -2.5 },
      },
    );
    // The first three lines, name, number and date, are skipped. The items come to 0 and the order
    // to 10, so both totals show; the cashback of -2.50 then leaves 7.50 to pay.
    expect(linhas.slice(3)).toEqual([
      ...['Cliente: Ana', 'Telefone: tel 9', 'Forma Retirada: TELE ENTREGA'],
      ...['Tele Entrega: Centro Gratis', 'Forma Pagamento: Dinheiro', 'Endereco: Rua Dois, 3'],
      ...['', '---', 'Centro', '---', 'Total Itens R$ 0,00', 'Total Pedido R$ 10,00'],
      ...['---', 'Cashback R$ -2,50', 'Resto a pagar R$ 7,50'],
    ]);
  });

  it('each voucher is a document of its own', () => {
    const vale = (item: string) => ({
      trabalho: {
        id: 't',
        data: null!,
        pedido: 'p',
        tipo: TipoImpressao.Vale,
        info: { item, quantidade: 3 },
      },
    });
    // The client is known only by id, so the label stands alone.
    const documento = [
      ...['Cantina da Serra', 'Pedido: 7', DATA, 'Cliente:', '', 'VALE UM', 'Suco', 'R$ 10,10'],
    ];
    expect(compor(vale('1'), { cliente: 'x' })).toEqual([documento, documento, documento]);
    expect(compor(vale('9'))).toEqual([]);
  });
});
