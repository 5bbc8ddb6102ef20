/*
 * Checks the payout sums, the amounts by line and the references kept for the entry, with one
 * mixed selection and an empty one.
 */
import type { LinhaExtratoAgenda } from './extrato-agendas.model';
import { calcularPagamentoAgenda } from './extrato-agendas.rules';

const linha = (id: string, campos: Partial<LinhaExtratoAgenda>) =>
  ({ id, tipo: 'Horário', liberado: true, ...campos }) as LinhaExtratoAgenda;

it('pays the released lines less the advances', () => {
  const linhas = [
    linha('a-corte', { agendamento: 'a', servico: 'corte', vlLiberado: 30.1 }),
    linha('a-barba', { agendamento: 'a', servico: 'barba', vlLiberado: 19.9 }),
    linha('b-corte', { agendamento: 'b', servico: 'corte', vlBloqueado: 10 }),
    linha('p', { tipo: 'Pedido', vlLiberado: 5 }),
    linha('v', { tipo: 'Vale / Adiantamento', vale: 'v', vlLiberado: -20 }),
    linha('c-corte', { agendamento: 'c', servico: 'corte', vlBloqueado: 99, liberado: false }),
  ];
  // Services make 30.1 + 19.9 + 10 = 60, blocked amount of b included; with 5 for the order and 20
  // deducted, 45 remains. Line c isn't released, so its 99 appears nowhere.
  expect(calcularPagamentoAgenda(linhas)).toEqual({
    vlServicos: 60,
    vlPedidos: 5,
    vlVales: 20,
    valor: 45,
    valores: { 'a-corte': 30.1, 'a-barba': 19.9, 'b-corte': 10, p: 5, v: -20 },
    pagamento: { servicos: { a: ['corte', 'barba'], b: ['corte'] }, vales: ['v'], pedidos: ['p'] },
  });
  // Negating an empty sum would give -0, which the matcher tells apart from 0.
  expect(calcularPagamentoAgenda([])).toMatchObject({ valor: 0, vlVales: 0 });
});
