/*
 * Checks the money rules of a booking: its total, the amount of each service, the points it earns
 * and what is left after cashback. The rules are pure functions, so the cases are plain inputs and
 * results. Many of them pin down the difference between null, for nothing known or earned, and an
 * amount of 0.
 */
import type { ServicoEscolhido } from './horario.model';
import {
  pontosDosValores,
  somarPontosFidelizacao,
  somarValor,
  valorPadrao,
  valoresPorServico,
  valorSemCashback,
} from './valores-agendamento.rules';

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

// Own points win over the share, even when they are 0, and a sum of 0 becomes null. In the mixed
// case 10% of 33.33 is rounded to 3.33 and added to the fixed 5.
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
  expect(valorSemCashback({ valor: 60, fidelizacao: { pontos: -100 } })).toBe(0);
});

// Agreed amounts are taken as they are, zeros included. Otherwise the price is split by the list
// prices: 100 over 60 and 30 gives 66.67 and 33.33, which still add up to 100.
it.each([
  ['what was agreed', { valor: 50, valores: { corte: 0, barba: 50 } }, { corte: 0, barba: 50 }],
  ['its price', { valor: 90 }, { corte: 60, barba: 30 }],
  ['its part of an older price', { valor: 100 }, { corte: 66.67, barba: 33.33 }],
  ['nothing known', { valor: null }, {}],
])('each service of a booking has %s', (_, agendamento, valores) => {
  const guardado = { ...agendamento, servicos: ['corte', 'barba'] };
  expect(valoresPorServico(guardado, { corte: servico(60), barba: servico(30) })).toEqual(valores);
});

const pacote = { servico: 'corte', valorSessao: 30 };
/**
 * One visit is left, and it takes the whole balance of 30.02 instead of the usual 30, so that no
 * cents remain.
 */
const ultimaSessao = { ...pacote, sessoes: 3, sessoesSaldo: 1, valorSaldo: 30.02 };

it.each([
  ['the price list', {}, null, 50],
  ['a package of this service', {}, pacote, 30],
  ['the last visit of a package', {}, ultimaSessao, 30.02],
  ['a package of another one', {}, { servico: 'barba' }, 50],
  ['what was agreed', { corte: 42 }, pacote, 42],
  ['agreed to be left open', { corte: null }, null, null],
])('a service costs %s', (_, guardados, doPacote, valor) => {
  expect(valorPadrao(servico(50), guardados, doPacote)).toBe(valor);
});

it('counts points from the agreed amounts, and fixed ones as they are', () => {
  const corte = servico(50);
  const barba = { ...servico(50, 4), valor: 'barba' };
  expect(pontosDosValores([corte], { corte: 33.33 }, 10)).toBe(3.33);
  // 10% of the agreed 10 is 1, plus the fixed 4 of the second service; its agreed 99 plays no
  // part.
  expect(pontosDosValores([corte, barba], { corte: 10, barba: 99 }, 10)).toBe(5);
  expect(pontosDosValores([corte], { corte: null }, 10)).toBeNull();
});
