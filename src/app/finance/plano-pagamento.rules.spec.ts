/*
 * Checks how a payment of bookings, entries and orders becomes writes, without any storage. Small
 * builders make records and a payment, `escritas` runs the planner against records nobody has
 * touched and returns the written fields by record id, and the cases compare those fields. Fixed
 * examples come first, with their amounts worked out by hand. Then come a tab, a refusal and a
 * payment sent twice. Seeded random payments finally check that the cents add up in each record
 * and over the whole payment.
 */
import type { Regiao } from '../core/format/dates';
import { centavos, somarCentavos } from '../core/format/money';
import type { Pedido } from '../restaurant/pedido.model';
import type { Agendamento } from '../scheduling/agendamento.model';
import type { Lancamento } from './lancamento.model';
import type { ContextoPagamento, DadosPagamento } from './plano-pagamento.model';
import {
  lancamentoDoComprovante,
  pagamentosPedidos,
  planejarPagamento,
  registrosDoPlano,
} from './plano-pagamento.rules';
import { recusaPagamento } from './modal-financeiro/formulario-pagamento.rules';
import { registroFinanceiro } from './registro-financeiro.rules';

/**
 * 12:30 in São Paulo. Instalments take this clock time on their due date, which is why the dates
 * expected below end in 15:30Z.
 */
const AGORA = new Date('2027-01-15T15:30:00Z');
const regiao: Regiao = {
  TIMEZONE: 'America/Sao_Paulo',
  LOCALE: null,
  // A fixed clock makes the dates of new entries comparable as whole values.
  obterHorarioAtual: () => AGORA,
};
/**
 * Receipts, printing and history are off here, so a case that needs one switches it on through the
 * second argument of `escritas`.
 */
const contexto: ContextoPagamento = {
  estabelecimento: 'e',
  regiao,
  recibo: false,
  imprimirRecibo: false,
  historicoSituacoes: false,
  autoria: { usuario: 'eu', dataCadastro: undefined },
};

/**
 * The start at 13:00Z is 10:00 in the region, the time that shows up in names such as "Horário:
 * 10/01/2027 10:00".
 */
const horario = (id: string, valor: number | null, resto: Partial<Agendamento> = {}) =>
  registroFinanceiro({
    tipo: 'agendamento',
    registro: {
      ...({ id, valor, agendas: ['ana'], situacao: 'Confirmado' } as Agendamento),
      dataHoraInicio: new Date('2027-01-10T13:00:00Z') as never,
      ...resto,
    },
  });
/**
 * Its agenda differs from that of the bookings, so an expected `agendas` list tells whose records
 * went into a new entry.
 */
const entrada = (id: string, valor: number | null, resto: Partial<Lancamento> = {}) =>
  registroFinanceiro({
    tipo: 'lancamento',
    registro: {
      ...({ id, valor, tipo: 'Entrada', descricao: `Venda ${id}` } as Lancamento),
      agendas: ['bia'],
      ...resto,
    },
  });

/**
 * The id is the prefix of every new entry: `p-horarios`, `p-restante`, `p-parcela-1`. The
 * milliseconds of the payment time matter as well, for they help to tell one payment from another.
 */
const pagamento = (dados: Partial<DadosPagamento>): DadosPagamento => ({
  id: 'p',
  usuario: 'cliente',
  registros: [],
  tipo: 'total',
  situacaoPagamento: 'Dinheiro',
  dataSituacaoPagamento: new Date('2027-01-15T15:00:12.345Z'),
  valorPago: 0,
  ...dados,
});

/** The written fields by record id, as if nobody else had changed anything. */
function escritas(dados: DadosPagamento, outro: Partial<ContextoPagamento> = {}) {
  // The records of the form serve as the stored ones, so the check for changes made by others
  // passes.
  const atuais = registrosDoPlano(dados).map(({ registro }) => registro);
  const plano = planejarPagamento(dados, atuais, { ...contexto, ...outro });
  // A refusal arrives as text. Thrown, it shows up as the reason of the failure instead of an odd
  // mismatch of fields.
  if (typeof plano === 'string') throw new Error(plano);
  // The last part of the path is the record id. Two writes to one id would leave only the later
  // one here.
  return Object.fromEntries(
    plano.map((escrita) => [
      escrita.caminho!.split('/').at(-1)!,
      ('valor' in escrita ? escrita.valor : {}) as Partial<Agendamento & Lancamento>,
    ]),
  );
}

it('writes only the situation of what is simply paid', () => {
  const registros = [horario('h', 100), entrada('l', 50)];
  const dados = pagamento({ registros, valorPago: 150, pgto: { formaPagamento: 'caixa' } });
  const comum = {
    situacaoPagamento: 'Dinheiro',
    dataSituacaoPagamento: dados.dataSituacaoPagamento,
    pgto: { formaPagamento: 'caixa' },
  };
  // 100 + 50 is just what was paid, so no share needs storing: both amounts of the entry are null,
  // and the exact comparison also rules out a new entry.
  expect(escritas(dados)).toEqual({
    h: comum,
    l: { ...comum, valorPago: null, valorPendente: null },
  });
  // With receipts the same money has to be explained: the entry names its 50, and the 100 of the
  // booking get an entry of their own.
  expect(escritas(dados, { recibo: true, imprimirRecibo: true })).toMatchObject({
    l: { valorPago: 50, valorPendente: 0 },
    'p-horarios': { valor: 100, valores: { h: 100 }, dataImpressao: null, cliente: 'cliente' },
  });
});

// Half of the 180 is paid, so each record is halved: 100 into 50 and 50, 50 into 25 and 25, 30
// into 15 and 15. The entry keeps its 15 itself, which leaves 90 - 15 = 75 for the bookings, while
// the open 90 covers the three records together.
it('leaves an entry over what is still owed of a partial payment', () => {
  const registros = [horario('a', 100), horario('b', 50), entrada('l', 30)];
  const dados = pagamento({ registros, tipo: 'parcial', valorPago: 90, valorRestante: 90 });
  expect(escritas(dados)).toMatchObject({
    l: { valorPago: 15, valorPendente: 15 },
    'p-horarios': {
      valor: 75,
      descricao: 'Pagamento parcial de horários.',
      valores: { a: 50, b: 25 },
      agendas: ['ana'],
      agendamentos: ['a', 'b'],
      mes: '2027-01',
      data: '2027-01-15',
      usuario: 'eu',
    },
    'p-restante': {
      valor: 90,
      situacaoPagamento: 'Pendente',
      descricao: 'Restante a pagar de horários. + Restante do lançamento: Venda l',
      valores: { a: 50, b: 25, l: 15 },
      agendas: ['ana', 'bia'],
      lancamentos: ['l'],
    },
  });
});

// The amounts follow what each record owes. 135 of 150 is 90 %, so 100 becomes 90 and 50 becomes
// 45; 220 for 200 adds 10 to each. A visit without a price owes 0 and would get nothing by
// proportion, so it takes what the entry leaves: 80 - 30 = 50. Two cents over four equal records
// cannot be split evenly: they stay with the first entries, and the booking gets an entry of 0
// rather than a negative one.
it.each<[string, Partial<DadosPagamento>, object]>([
  [
    'a discount in full',
    { registros: [entrada('l', 100), horario('h', 50)], valorPago: 135 },
    { l: { valorPago: 90, valorPendente: 0 }, 'p-horarios': { valor: 45, valores: { h: 45 } } },
  ],
  [
    'a remainder typed down to nothing',
    { registros: [horario('h', 100)], tipo: 'parcial', valorPago: 80, valorRestante: 0 },
    { 'p-horarios': { valor: 80, valores: { h: 80 } } },
  ],
  [
    'a tip',
    { registros: [horario('h', 100), entrada('l', 100)], valorPago: 220 },
    { l: { valorPago: 110, valorPendente: 0 }, 'p-horarios': { valor: 110 } },
  ],
  [
    'a visit without a price',
    { registros: [horario('h', null), entrada('l', 30)], valorPago: 80 },
    { l: { valorPago: 30 }, 'p-horarios': { valor: 50, valores: { h: 50 } } },
  ],
  [
    'a few cents',
    { registros: [...'abc'].map((id) => entrada(id, 1)).concat(horario('h', 1)), valorPago: 0.02 },
    { a: { valorPago: 0.01 }, c: { valorPago: 0 }, 'p-horarios': { valor: 0 } },
  ],
  [
    'cashback spent before',
    { registros: [horario('h', 100, { valorPago: 30 })], valorPago: 63 },
    { 'p-horarios': { valor: 63, valores: { h: 63 } } },
  ],
])('shares %s', (_, dados, esperado) => {
  // Only the fields named in a row are compared; others may be written too.
  expect(escritas(pagamento(dados))).toMatchObject(esperado);
});

// Each instalment is a third of 150 and so carries a third of each record: 30 of the 90 and 20 of
// the 60. The old entry counts as paid with 0 received and 60 pending, because its money now comes
// through the instalments.
it('spreads each record over the instalments of a card', () => {
  const registros = [horario('h', 90), entrada('l', 60)];
  const parcelas = ['2027-01-31', '2027-02-28', '2027-03-31'].map((data) => ({ data, valor: 50 }));
  const feito = escritas(pagamento({ registros, tipo: 'cartao', valorPago: 150, parcelas }));
  expect(feito).toMatchObject({
    h: { situacaoPagamento: 'Pago' },
    l: { situacaoPagamento: 'Pago', valorPago: 0, valorPendente: 60 },
    'p-parcela-2': {
      valor: 50,
      situacaoPagamento: 'Cartão Crédito',
      dataLancamento: AGORA,
      dataSituacaoPagamento: new Date('2027-02-28T15:30:00Z'),
      valores: { h: 30, l: 20 },
      descricao:
        'Pagamento parcelado no cartão, 2ª parcela.\n\nHorário: 10/01/2027 10:00\nEntrada: Venda l',
    },
  });
  // Two records and three instalments: no extra entry for the bookings, whose money would
  // otherwise be counted twice.
  expect(Object.keys(feito)).toHaveLength(5);
  // Without a card the two dates change places: the entry lies on its due date, and its open
  // situation dates from now.
  expect(
    escritas(pagamento({ registros, tipo: 'parcelado', valorPago: 150, parcelas })),
  ).toMatchObject({
    'p-parcela-3': {
      situacaoPagamento: 'Pendente',
      dataLancamento: new Date('2027-03-31T15:30:00Z'),
      data: '2027-03-31',
      dataSituacaoPagamento: AGORA,
    },
  });
});

// Each round pays the four instalments of the round before with four new ones. If descriptions
// were simply nested, the text would multiply with every round.
it('says once what instalments are for that are put into instalments again', () => {
  let registros = [entrada('l', 120)];
  for (let vez = 0; vez < 6; vez++) {
    const valor = 120 / 4;
    const parcelas = Array.from({ length: 4 }, () => ({ data: '2027-02-01', valor }));
    const feito = escritas(pagamento({ registros, tipo: 'parcelado', valorPago: 120, parcelas }));
    // Only the new instalments go on to the next round, not the updates of the old ones. They get
    // an id with the round in it, since the payment is `p` each time and its new entries would
    // otherwise share ids with the records it pays.
    registros = Object.entries(feito as Record<string, Partial<Lancamento>>)
      .filter(([id]) => id.startsWith('p-parcela'))
      .map(([id, parcela]) => entrada(id, valor, { ...parcela, id: `plano-${vez}-${id}` }));
  }
  const ultimas = registros.map(({ registro }) =>
    ((registro as Lancamento).descricao ?? '').split('\n'),
  );
  expect(ultimas[1].slice(0, 3)).toEqual([
    ...['Pagamento parcelado, 2ª parcela.', '', 'Entrada: Pagamento parcelado, 1ª parcela.'],
  ]);
  expect(ultimas[1]).toContain('Entrada: Venda l');
  // Heading, blank line, four instalments and the first sale: the length stays at seven however
  // many rounds went before.
  expect(ultimas[1]).toHaveLength(7);
});

// Item 1 costs 60 and has 20 paid, so 40 is left; item 2 owes its 10; item 3 has no price and owes
// nothing. Together that is the 50 charged for the order.
it('pays a tab: visits are done, and orders are charged with what is left of each item', () => {
  const pedido = {
    id: 'o',
    valor: 70,
    valorPago: 20,
    itens: {
      1: { id: '1', valor: 20, quantidade: 3, total: 60, valorPago: 20 },
      2: { id: '2', valor: 10 },
      3: { id: '3', valor: null },
    },
  } as unknown as Pedido;
  const dados = pagamento({
    usuario: null,
    comanda: 'c',
    registros: [horario('h', 40), registroFinanceiro({ tipo: 'pedido', registro: pedido })],
    valorPago: 90,
  });
  // The 90 include the 50 of the order, which the server books. The entry for the bookings must
  // therefore show 40 and not 90.
  const feito = escritas(dados, { recibo: true, historicoSituacoes: true });
  expect(feito).toMatchObject({
    h: { situacao: 'Realizado', historicoSituacoes: [{ situacao: 'Confirmado' }] },
    'p-horarios': { valor: 40, cliente: null },
  });
  expect(pagamentosPedidos(dados)).toMatchObject([
    { pedido: 'o', valor: 50, desconto: 0, itens: { 1: 40, 2: 10 } },
  ]);
  // A booking is among the records, so the proof belongs to the new entry; the order plays no part
  // in the choice.
  expect(lancamentoDoComprovante(dados)).toBe('p-horarios');
});

it('refuses what somebody else has paid, changed or deleted, and knows its own payment again', () => {
  const registros = [horario('h', 40), entrada('l', 60)];
  const dados = pagamento({ registros, valorPago: 100 });
  // The stored records stand in the order of the form, with null for a deleted one. Only the
  // second differs, so the booking could still be paid.
  const tentar = (mudanca: object | null) =>
    planejarPagamento(
      dados,
      [
        registros[0].registro as Agendamento,
        mudanca && ({ ...registros[1].registro, ...mudanca } as Lancamento),
      ],
      contexto,
    );
  // Paid by other means, worth 61 instead of 60, or gone: any of these stops the whole payment,
  // and the text names only the record concerned.
  for (const mudanca of [{ situacaoPagamento: 'Pix' }, { valor: 61 }, null]) {
    expect(tentar(mudanca)).toBe(
      'Nada foi registrado, pois já foi pago ou alterado:\n\nEntrada: Venda l',
    );
  }
  const meu = { situacaoPagamento: 'Dinheiro', dataSituacaoPagamento: dados.dataSituacaoPagamento };
  const pagos = registros.map(({ registro }) => ({ ...registro, ...meu }) as never);
  // Same situation and same time on every record: this payment was stored before, so there is
  // nothing to write and nothing to complain about.
  expect(planejarPagamento(dados, pagos, contexto)).toEqual([]);
  // One millisecond later it is a different payment, and the records count as paid by somebody
  // else.
  const depois = { ...dados, dataSituacaoPagamento: new Date('2027-01-15T15:00:12.346Z') };
  expect(planejarPagamento(depois, pagos, contexto)).toContain('Horário: 10/01/2027 10:00');
});

describe('any payment', () => {
  // A fixed seed gives the same payments on each run, so a failing case can be repeated.
  let semente = 20270115;
  // A whole number from 0 up to and including the limit. The mask keeps 31 bits, so the quotient
  // stays below 1 and the limit is not exceeded.
  const ate = (limite: number) => {
    semente = (Math.imul(semente, 1103515245) + 12345) & 0x7fffffff;
    return Math.floor((semente / 0x80000000) * (limite + 1));
  };
  // The options are worked out before one is picked, so each `ate` among them moves the seed on,
  // chosen or not.
  const um = <T>(...opcoes: T[]) => opcoes[ate(opcoes.length - 1)];

  function qualquer() {
    const registros = Array.from({ length: 1 + ate(5) }, (_, i) => {
      // From 0.01 to 300.01, so no record is free. Free visits have their own case above.
      const valor = (1 + ate(30_000)) / 100;
      return ate(1) ? horario(`r${i}`, valor) : entrada(`r${i}`, valor);
    });
    const total = somarCentavos(registros.map(({ valor }) => centavos(valor)));
    // The exact sum, less, up to 50.00 more as a tip, or a few cents, where rounding is hardest.
    const pago = um(total, ate(total), total + ate(5000), ate(50));
    const tipo = um('total' as const, 'parcial' as const, 'parcelado' as const, 'cartao' as const);
    const falta = Math.max(0, total - pago);
    // Only a partial payment may leave something open; in the other modes whatever is missing is a
    // discount.
    const aberto = tipo === 'parcial' ? um(falta, ate(falta)) : 0;
    // The second instalment is cut from the amount paid, so both add up to it, and either may be
    // 0.
    const segunda = ate(pago);
    const dados = pagamento({
      registros,
      tipo,
      valorPago: pago / 100,
      valorRestante: aberto / 100,
      parcelas: [pago - segunda, segunda].map((valor) => ({
        data: '2027-02-01',
        valor: valor / 100,
      })),
    });
    return { dados, registros, total, pago, aberto, desconto: falta - aberto };
  }

  it('adds up to the cent, in every record and in all', () => {
    for (let vez = 0; vez < 5000; vez++) {
      const { dados, registros, total, pago, aberto, desconto } = qualquer();
      const caso = JSON.stringify({ ...dados, registros: registros.map((r) => [r.tipo, r.valor]) });
      // The form has to accept the payment too, so the sums below are checked on payments a user
      // could really send.
      expect(recusaPagamento(dados), caso).toBeNull();
      const feito = escritas(dados, { recibo: um(true, false) });
      // What is left to pay is kept apart, because it must not count as money taken.
      const { 'p-restante': restante, ...outros } = feito;
      const novos = Object.entries(outros).filter(([id]) => id.startsWith('p-'));
      const parteDe = (id: string, entradas: Partial<Lancamento>[]) =>
        somarCentavos(entradas.map(({ valores }) => centavos(valores?.[id])));
      const entradas = novos.map(([, lancamento]) => lancamento);
      const emParcelas = 'p-parcela-1' in feito;

      // An instalment must be explained to the cent by the shares of the records in it.
      for (const { valor, valores } of emParcelas ? entradas : []) {
        expect(somarCentavos(Object.values(valores!).map(centavos)), caso).toBe(centavos(valor));
      }
      let dosLancamentos = 0;
      for (const { id, tipo, valor } of registros) {
        const cheio = centavos(valor);
        const resto = parteDe(id, restante ? [restante] : []);
        // No new entry means that the booking was simply paid, so its whole amount counts.
        let parte = entradas.length ? parteDe(id, entradas) : cheio;
        // Outside instalments an entry keeps its share on itself, not in the entry for the
        // bookings. Null there means paid in full.
        if (tipo === 'lancamento' && !emParcelas) {
          const { valorPago, valorPendente } = feito[id];
          parte = valorPago == null ? cheio : centavos(valorPago);
          dosLancamentos += parte;
          expect(centavos(valorPendente), caso).toBe(resto);
        }
        // With a tip nobody gets less than was owed and nothing stays open. Without a discount,
        // paid and open parts make up the amount exactly.
        if (pago > total) expect([parte >= cheio, resto], caso).toEqual([true, 0]);
        else if (!desconto) expect(parte + resto, caso).toBe(cheio);
        else {
          // A discount is shared in proportion. Rounding to whole cents may move a record by one
          // cent, not more.
          const esperado = cheio - (cheio * desconto) / total;
          expect(Math.abs(parte + resto - esperado), caso).toBeLessThanOrEqual(1);
        }
      }
      expect(centavos(restante?.valor), caso).toBe(aberto);
      if (entradas.length) {
        const lancados = entradas.map(({ valor }) => centavos(valor));
        // Shares kept on the entries plus the new entries give exactly what was taken, so no cent
        // is lost or booked twice.
        expect(dosLancamentos + somarCentavos(lancados), caso).toBe(pago);
        expect(Math.min(...lancados), caso).toBeGreaterThanOrEqual(0);
      }
    }
  });

  it('changes nothing of its records but how they were paid', () => {
    const campos = ['situacaoPagamento', 'dataSituacaoPagamento', 'pgto'];
    const doLancamento = [...campos, 'valorPago', 'valorPendente'];
    for (let vez = 0; vez < 500; vez++) {
      const { dados, registros } = qualquer();
      const feito = escritas(dados);
      for (const { id, tipo } of registros) {
        const permitidos = tipo === 'lancamento' ? doLancamento : campos;
        // The list of allowed fields must contain the written ones, not the reverse: a record may
        // get fewer fields, but no others, and above all no new `valor`.
        expect(permitidos).toEqual(expect.arrayContaining(Object.keys(feito[id])));
      }
    }
  });
});
