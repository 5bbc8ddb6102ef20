import type { ServicoEscolhido } from './horario.model';
import { somarPontosFidelizacao, somarValor, valorSemCashback } from './valores-agendamento.rules';

const servico = (valor: number | null, pontos?: number): ServicoEscolhido => ({
  valor: 'corte',
  label: 'Corte',
  extras: { valor, fidelizacao: pontos === undefined ? null : { pontos } },
});

it('adds up the price in whole cents; a package pays it, and services without a price have none', () => {
  const servicos = [servico(0.1), servico(0.2), servico(null)];
  expect(somarValor(servicos)).toBe(0.3);
  expect(somarValor(servicos, true)).toBeNull();
  expect(somarValor([servico(null)])).toBeNull();
});

it.each<[string, ServicoEscolhido[], number | null, number | null]>([
  ['points of their own', [servico(50, 5), servico(30, 2)], null, 7],
  ['a share of the price for the others', [servico(50, 5), servico(33.33)], 10, 8.33],
  ['none of their own, whatever the share', [servico(50, 0)], 10, null],
  ['nothing without a share', [servico(50)], null, null],
])('earns %s', (_, servicos, percentual, pontos) => {
  expect(somarPontosFidelizacao(servicos, percentual)).toBe(pontos);
});

it('takes used cashback off the price, but not the points that are earned', () => {
  expect(valorSemCashback({ valor: 50.1, fidelizacao: { pontos: -20.2 } })).toBe(29.9);
  expect(valorSemCashback({ valor: 50, fidelizacao: { pontos: 5 } })).toBe(50);
});
