/*
 * Checks the payment form's calculations as plain functions, without Angular: amounts,
 * instalments, refusals, the joint agenda option and what orders owe. Records are cast from
 * objects with just the fields a case reads.
 */
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import type { Pedido } from '../../restaurant/pedido.model';
import type { DadosPagamento } from '../plano-pagamento.model';
import type { RegistroFinanceiro } from '../registro-financeiro.model';
import {
  aoMudarPago,
  comTodasAsAgendas,
  criarParcelas,
  pagoComDesconto,
  pendenciaPedidos,
  recusaPagamento,
  valoresDosRegistros,
} from './formulario-pagamento.rules';

it('follows the chosen records and the typed amounts', () => {
  const registros = [{ valor: 19.99 }, { valor: 130.01 }] as RegistroFinanceiro[];
  expect(valoresDosRegistros(registros)).toEqual({
    valorTotal: 150,
    valorPago: 150,
    valorRestante: 0,
    desconto: 0,
  });
  expect(pagoComDesconto(150, 10)).toBe(135);
  // Half of 101 cents is 50.5 and rounds up to 51.
  expect(pagoComDesconto(1.01, 50)).toBe(0.51);
});

// 140 of 150 is 93.33 %, so the discount rounds from 6.67 to 7. Paying more than the total clamps
// both results to 0, and paying nothing counts as an open rest, not as a discount of 100 %.
it.each([
  [150, 140, 7, 10],
  [150, 160, 0, 0],
  [150, 0, 0, 150],
  [0, 20, 0, 0],
])('of %d, %d paid are a discount of %d%% or a rest of %d', (total, pago, desconto, resto) => {
  expect(aoMudarPago(total, pago)).toEqual({ desconto, valorRestante: resto });
});

it('makes instalments of equal value, one a month', () => {
  // The two cents left over when 10001 is divided by 3 go to the first part. Dates count from the
  // first one, so March is back on the 31st after a short February.
  expect(criarParcelas(100.01, 3, '2027-01-31')).toEqual([
    { data: '2027-01-31', valor: 33.35 },
    { data: '2027-02-28', valor: 33.33 },
    { data: '2027-03-31', valor: 33.33 },
  ]);
});

// 0.1 + 0.2 is not exactly 0.3 in floating point, yet it must pass. With 100 owed and 60 paid, a
// rest of 40 fits and 50 does not.
it.each<[Partial<DadosPagamento>, string | null]>([
  [{ tipo: 'parcelado', valorPago: 0.3, parcelas: parcelas(0.1, 0.2) }, null],
  [
    { tipo: 'cartao', valorPago: 90, parcelas: parcelas(80) },
    'As parcelas somam R$ 80,00, mas o valor a parcelar é R$ 90,00!',
  ],
  [{ tipo: 'parcial', valorPago: 60, valorRestante: 40 }, null],
  [
    { tipo: 'parcial', valorPago: 60, valorRestante: 50 },
    'O valor restante não pode passar de R$ 40,00!',
  ],
])('checks what was typed: %j', (dados, recusa) => {
  const registros = [{ valor: 100 }] as RegistroFinanceiro[];
  expect(recusaPagamento({ registros, ...dados } as DadosPagamento)).toBe(recusa);
});

function parcelas(...valores: number[]) {
  return valores.map((valor) => ({ data: '2027-01-31', valor }));
}

it('offers several own agendas together', () => {
  const opcoes: OpcaoAgenda[] = [
    { valor: 'a', label: 'A' },
    { valor: 'b', label: 'B' },
  ];
  expect(comTodasAsAgendas(opcoes)[0]).toMatchObject({ valor: ['a', 'b'], label: 'Todas' });
  expect(comTodasAsAgendas(opcoes.slice(1))).toHaveLength(1);
  const todas: OpcaoAgenda = { valor: true, label: 'Todas' };
  expect(comTodasAsAgendas([todas, ...opcoes])).toEqual([todas, ...opcoes]);
});

it('counts what an order owes once, however many of its items are open', () => {
  const pedido = { id: 'p', valor: 80, valorPago: 20 } as Pedido;
  // 80 less 20 paid is 60; counting both rows would give 120.
  expect(pendenciaPedidos([{ pedido }, { pedido }])).toBe(60);
});
