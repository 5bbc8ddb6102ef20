/*
 * Builds the data of one establishment from a seed and stores it on a running test server. The
 * choices come from one shared generator, so the order of draws is part of the result: a draw
 * added or moved changes what is drawn after it. The stages depend on each other too: payments
 * look up the visits and packages stored before them, and payouts are worked out from the server's
 * own report of what is stored by then. Most records go straight to the database; order payments
 * and the payout report go through the server.
 */
import type { Regiao } from '../../src/app/core/format/dates';
import { arredondarReais, reais, restoReais, somarReais } from '../../src/app/core/format/money';
import type { ExtratoPgtoAgendas } from '../../src/app/finance/extrato-agendas.model';
import { calcularPagamentoAgenda } from '../../src/app/finance/extrato-agendas.rules';
import { parcelarPacote } from '../../src/app/finance/formulario-lancamento/formulario-lancamento.rules';
import type { Lancamento } from '../../src/app/finance/lancamento.model';
import { datarLancamento } from '../../src/app/finance/lancamento.rules';
import type { ModoPagamento } from '../../src/app/finance/plano-pagamento.model';
import { planejarPagamento } from '../../src/app/finance/plano-pagamento.rules';
import { registroFinanceiro } from '../../src/app/finance/registro-financeiro.rules';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import { plannedWrites } from '../domain/finance/planned-writes';
import type { Data, Write } from '../types';
import type { TestServer } from './server';

export const MONTH = '2026-03';
/**
 * Index i is day i + 1, so `DAYS[14]` is the 15th. The length of 31 fits `MONTH` and has to change
 * with it.
 */
export const DAYS = Array.from(
  { length: 31 },
  (_, i) => `${MONTH}-${String(i + 1).padStart(2, '0')}`,
);
export const CLIENTS = ['rui', 'lia', 'eva'];
/**
 * The order counts: the first two get a commission of their own, 33 and 34, and the last one has
 * none.
 */
export const AGENDAS = ['bia', 'leo', 'sala'];

/** Numbers from 0 to `below`, the same for the same seed. */
function random(seed: number) {
  let state = seed * 7919;
  return (below: number): number => {
    // `Math.imul` keeps the low 32 bits of the product, and `>>> 0` makes the sum unsigned.
    // Without it the state could turn negative, and so could the index that a draw is used for.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    // The quotient stays below 1, so `below` itself is not reached: `dice(3)` gives 0, 1 or 2.
    return Math.floor((state / 2 ** 32) * below);
  };
}

/** Visits, packages, payments of all kinds, orders, expenses, payouts and cancellations, written as the app does. */
export async function business(
  back: TestServer,
  token: string,
  e: string,
  seed: number,
): Promise<void> {
  const dice = random(seed);
  const path = `/estabelecimentos/${e}`;
  const { db } = back;
  const pick = <T>(list: readonly T[]): T => list[dice(list.length)];
  // Drawn in whole cents, from 10.00 to 159.99.
  const price = () => reais(1000 + dice(15_000));
  // The hour runs from 10 to 22 at a fixed offset of -03:00. From 21:15 on, the instant already
  // falls on the next day in UTC: 22:15 on the 31st is 01:15 on April 1st, which tests that days
  // are cut in local time.
  const at = (day: string) => new Date(`${day}T${10 + dice(13)}:15:00-03:00`);
  // Spreading `false` adds no field, so the commission is absent for `sala`, not zero. The same
  // goes for `corte`, while `barba` has a rate of its own.
  await db.commit([
    { set: path, value: { id: e, fusoHorario: 'America/Sao_Paulo' } },
    ...CLIENTS.map((id) => ({ set: `${path}/clientes/${id}`, value: { usuario: id, nome: id } })),
    ...AGENDAS.map((id, i) => ({
      set: `${path}/agenda/${id}`,
      value: { nome: id, ativa: true, ...(i < 2 && { comissaoEstabelecimento: 33 + i }) },
    })),
    { set: `${path}/servicos/corte`, value: { nome: 'Corte' } },
    { set: `${path}/servicos/barba`, value: { nome: 'Barba', comissaoEstabelecimento: 45.5 } },
  ]);

  // Packages, some paid in instalments that are still to come, with visits that use them up.
  const store = (record: Data, region: Regiao): Write => ({
    set: `${path}/lancamentos/${record['id']}`,
    value: datarLancamento(record as Partial<Lancamento>, region) as Data,
  });
  // The clock stands still at the given moment, so rules that ask for the time get the record's
  // date and not that of the test run.
  const region = (now: Date): Regiao => ({
    TIMEZONE: 'America/Sao_Paulo',
    LOCALE: null,
    obterHorarioAtual: () => now,
  });
  for (const client of CLIENTS) {
    const sold = at(pick(DAYS));
    const pacote = {
      id: `pacote-${client}`,
      tipo: 'Pacote' as const,
      cliente: client,
      valor: price() * 4,
      dataLancamento: sold,
      situacaoPagamento: 'Cartão Crédito' as const,
      dataSituacaoPagamento: sold,
      pacote: { sessoes: 4 },
    };
    // Half of the packages are split into several entries, the others stay one. Both come out as a
    // list, so they are stored the same way.
    const entries = dice(2) ? parcelarPacote(pacote, 18, region(sold)) : [pacote];
    await db.commit(entries.map((one) => store(one as Data, region(sold))));
  }

  // Kept for the last step, which cancels some of these same visits.
  const ids = Array.from({ length: 80 }, (_, i) => `visita${i}`);
  await db.commit(
    ids.map((id) => {
      // Two visits in three have one service, the third has both.
      const servicos = dice(3) ? ['corte'] : ['corte', 'barba'];
      const valores = Object.fromEntries(servicos.map((service) => [service, price()]));
      // Drawn once, because a visit that uses a package must name the package of its own client.
      const usuario = pick(CLIENTS);
      const data = pick(DAYS);
      return {
        set: `${path}/agendamentos/${id}`,
        value: {
          id,
          usuario,
          servicos,
          valores,
          valor: somarReais(Object.values(valores)),
          data,
          inicio: '10:00',
          dataHoraInicio: at(data),
          agendas: [pick(AGENDAS)],
          etapas: servicos.map((servico) => ({ servico, agenda: pick(AGENDAS) })),
          situacao: dice(8) ? 'Realizado' : 'Cancelado',
          situacaoPagamento: 'Pendente',
          dataSituacaoPagamento: at(data),
          ...(!dice(8) && { pacote: `pacote-${usuario}` }),
        },
      };
    }),
  );

  // Payments: in full, in part, with a discount, in instalments; what was left is paid again.
  const pay = async (number: number) => {
    const usuario = pick(CLIENTS);
    // Read again for every payment, so that visits settled by an earlier one drop out. The visits
    // above are written without `cobrado`; one gets through only if it has the field by the time
    // it is read. One to three are taken.
    const stored = db
      .list<Agendamento>(`${path}/agendamentos`, ['usuario', '==', usuario])
      .filter((one) => one.cobrado && one.situacaoPagamento === 'Pendente' && !one.pacote)
      .slice(0, 1 + dice(3));
    // At most one pending entry joins the visits, such as the rest that an earlier partial payment
    // left.
    const rests = db
      .list<never>(`${path}/lancamentos`, ['cliente', '==', usuario])
      .filter(({ situacaoPagamento }) => situacaoPagamento === 'Pendente')
      .slice(0, dice(2));
    const registros = [
      ...stored.map((registro) => registroFinanceiro({ tipo: 'agendamento', registro })),
      ...rests.map((registro) => registroFinanceiro({ tipo: 'lancamento', registro })),
    ];
    const total = somarReais(registros.map(({ valor }) => valor));
    // The client may have nothing open; then this round writes nothing and draws no more numbers.
    if (!total) return;
    const now = at(pick(DAYS));
    // Repeated values weigh the draw: in full and in part come up twice as often as the other two.
    const tipo = pick<ModoPagamento>([
      'total',
      'total',
      'parcial',
      'parcial',
      'parcelado',
      'cartao',
    ]);
    // A partial payment is 37%. Of 100.00 with a discount of 1.11, 37.00 is paid and 61.89 stays
    // open; paid in full, it is 98.89. The other two kinds leave the discount out.
    const paid = tipo === 'parcial' ? arredondarReais(total * 0.37) : total;
    const discount = dice(3) ? 0 : 1.11;
    // The first instalment takes the rounding: 100.00 becomes 33.34, 33.33 and 33.33, so the three
    // add up to the total again.
    const plan = planejarPagamento(
      {
        id: `pagamento${number}`,
        usuario,
        registros,
        tipo,
        situacaoPagamento: pick(['Pix', 'Dinheiro']),
        dataSituacaoPagamento: now,
        valorPago: tipo === 'total' ? restoReais(paid, discount) : paid,
        valorRestante: tipo === 'parcial' ? restoReais(total, paid, discount) : 0,
        parcelas: [0, 1, 2].map((i) => ({
          data: `2026-0${3 + i}-15`,
          valor: i ? arredondarReais(total / 3) : restoReais(total, 2 * arredondarReais(total / 3)),
        })),
      },
      [...stored, ...rests],
      {
        estabelecimento: e,
        regiao: region(now),
        recibo: !!dice(2),
        imprimirRecibo: false,
        historicoSituacoes: false,
        autoria: {} as never,
      },
    );
    await db.commit(plannedWrites(plan));
  };
  // One after the other, since each payment reads what the previous ones stored; side by side, two
  // could pay the same visit.
  for (let i = 0; i < 30; i++) await pay(i);

  // Sales, expenses and advances of the house.
  await db.commit(
    Array.from({ length: 20 }, (_, i) => {
      const now = at(pick(DAYS));
      const tipo = pick(['Entrada', 'Saída', 'Pagamento Agenda']);
      // Only a payout names an agenda and only income names a client; an expense has neither.
      const record = {
        id: `caixa${i}`,
        tipo,
        valor: price(),
        dataLancamento: now,
        situacaoPagamento: pick(['Pix', 'Dinheiro', 'Pendente']),
        dataSituacaoPagamento: now,
        ...(tipo === 'Pagamento Agenda' && { agendaDestino: pick(AGENDAS) }),
        ...(tipo === 'Entrada' && { cliente: pick(CLIENTS) }),
      };
      return store(record, region(now));
    }),
  );

  // Orders, some paid in part or with a discount.
  const orders = Array.from({ length: 12 }, (_, i) => `pedido${i}`);
  await db.commit(
    orders.map((id) => {
      const itens = Object.fromEntries(
        ['1', '2', '3'].map((item) => [item, { id: item, nome: `Item ${item}`, valor: price() }]),
      );
      const valor = somarReais(Object.values(itens).map((item) => item.valor));
      const data = pick(DAYS);
      const value = { id, cliente: pick(CLIENTS), itens, valor, data, dataCadastro: at(data) };
      return {
        set: `${path}/restaurante/pedidos/realizados/${id}`,
        value: { ...value, cancelado: !dice(8), situacao: 'Confirmado' },
      };
    }),
  );
  for (const pedido of orders) {
    const { itens, cancelado } = db.get<Data>(`${path}/restaurante/pedidos/realizados/${pedido}`)!;
    // A cancelled order ends the test before the draw. Of the others, about one in four stays
    // unpaid.
    if (cancelado || !dice(4)) continue;
    // Half of the time the first item is left out, which leaves the order partly paid.
    const paid = Object.entries(itens as Record<string, { valor: number }>).slice(dice(2));
    const total = somarReais(paid.map(([, { valor }]) => valor));
    const desconto = dice(2) ? 0.77 : 0;
    // The items keep their full prices and only `valor` carries the discount: items of 30.00 and
    // 40.00 with 0.77 off give 69.23.
    const payment = {
      pedido,
      desconto,
      valor: restoReais(total, desconto),
      formaPagamento: 'Pix',
      data: at(pick(DAYS)).toISOString(),
      itens: Object.fromEntries(paid.map(([item, { valor }]) => [item, valor])),
    };
    const { status, body } = await back.call(
      'salvarPagamentosPedidos',
      { e, id: `caixa-${pedido}`, pagamentos: [payment] },
      token,
    );
    // Stops here, as later figures would otherwise be built on a payment that was refused.
    if (status !== 200) throw new Error(JSON.stringify(body));
  }

  // Half the month is paid out, then some of it changes: prices, and visits that are cancelled after all.
  for (const agenda of AGENDAS) {
    const answer = await fetch(`${back.url}/api/financeiro/extrato/agendas/${e}/${token}`, {
      method: 'POST',
      body: JSON.stringify({
        agenda,
        filtros: ['periodo'],
        periodo: { inicio: DAYS[0], termino: DAYS[14] },
      }),
    });
    const { registros } = (await answer.json()) as ExtratoPgtoAgendas;
    const { valor, valores, pagamento } = calcularPagamentoAgenda(registros);
    // The 21st, after the paid period of the 1st to the 15th has ended.
    const now = at(DAYS[20]);
    const record = {
      id: `acerto-${agenda}`,
      tipo: 'Pagamento Agenda',
      agendaDestino: agenda,
      valor,
      valores,
      pagamento,
      dataLancamento: now,
      situacaoPagamento: 'Pix',
      dataSituacaoPagamento: now,
    };
    // An agenda with nothing to receive gets no payout entry.
    if (valor > 0) await db.commit([store(record, region(now))]);
  }
  // Has to come after the payouts, so that visits already counted in one can be cancelled. About
  // one in ten is hit, whatever its state.
  await db.commit(
    ids.flatMap((id): Write[] =>
      dice(10) ? [] : [{ update: `${path}/agendamentos/${id}`, value: { situacao: 'Cancelado' } }],
    ),
  );
}
