/*
 * Checks the rules about ways to pay with small hand-made records, without Angular or a database.
 * One builder makes the options for the first two tests, while the sorting and editing tests build
 * plain records. Together they pin down which situations are offered, what clients may use, how
 * ways are ordered and which parts of a stored payment survive an edit.
 */
import type { SituacoesPagamento } from '../core/enums/financeiro';
import {
  aceitaComprovante,
  pagamentoEditado,
  compararFormasPagamento,
  formasParaClientes,
  opcoesSituacaoPagamento,
} from './formas-pagamento.rules';
import type { FormaPagamento, OpcaoFormaPagamento } from './pagamento.model';

/**
 * The cast lets an option carry only what the rules read; publica is true unless a test says
 * otherwise.
 */
const forma = (valor: string, formaPadrao: SituacoesPagamento, publica = true) =>
  ({ valor, label: valor, extras: { formaPadrao, publica } }) as OpcaoFormaPagamento;

it('offers only the situations that the establishment has a way to pay for', () => {
  const valores = (...args: Parameters<typeof opcoesSituacaoPagamento>) =>
    opcoesSituacaoPagamento(...args).map(({ valor }) => valor);
  expect(valores([], ['Pendente', 'Pacote'])).toEqual([
    ...['Pago', 'Dinheiro', 'Pix', 'Pagamento Online', 'Cartão Débito'],
    ...['Cartão Crédito', 'Boleto', 'Convênio', 'Cheque'],
  ]);
  const pix = forma('chave', 'Pix');
  expect(valores([pix])).toEqual(['Pendente', 'Pix']);
  expect(opcoesSituacaoPagamento([pix], ['Pendente'])[0].extras).toMatchObject({
    cor: 'pix',
    formasPagamento: [pix],
  });
  expect(opcoesSituacaoPagamento([])[3].extras).not.toHaveProperty('formasPagamento');
});

it('lets clients pay with what is public and can be proved', () => {
  const formas = [
    forma('caixa', 'Dinheiro'),
    forma('chave', 'Pix'),
    forma('banco', 'Boleto', false),
  ];
  // "caixa" falls out because Dinheiro takes no proof, "banco" because it is not public.
  expect(formasParaClientes(formas).map(({ valor }) => valor)).toEqual(['chave']);
  expect(aceitaComprovante('Pagamento Online')).toBe(true);
  expect(aceitaComprovante('Dinheiro')).toBe(false);
});

it('sorts ways to pay by their situation, then by name', () => {
  // Fiado is none of the known situations, so its position is the length of their list and it
  // comes last.
  const formas = [
    ['outra', 'Fiado'],
    ['b', 'Pix'],
    ['a', 'Pix'],
    ['z', 'Dinheiro'],
  ].map(([nome, formaPadrao]) => ({ nome, formaPadrao }) as FormaPagamento);
  const nomes = formas.sort(compararFormasPagamento).map(({ nome }) => nome);
  expect(nomes).toEqual(['z', 'a', 'b', 'outra']);
});

it('keeps of a stored payment what the form does not show', () => {
  const arquivo = { id: 'foto', doc: 'd', caminho: 'c' };
  const guardado = { formaPagamento: 'x', comprovante: { arquivo, validacao: null } };
  const novo = { mimeType: 'image/png', base64: 'data:' };
  const editar = (formaPagamento: string | null, outro: object | null, situacao = 'Pix') => {
    const comprovante = { arquivo: outro as typeof arquivo | null };
    return pagamentoEditado({ formaPagamento, comprovante }, guardado, situacao);
  };
  // The copy is another object with the same content, so it counts as unchanged and validacao
  // stays.
  expect(editar('y', { ...arquivo })).toEqual({ ...guardado, formaPagamento: 'y' });
  expect(editar('x', null)).toEqual({ formaPagamento: 'x' });
  // A new picture replaces the whole proof, so validacao of the old one goes with it.
  expect(editar('x', novo)).toEqual({ formaPagamento: 'x', comprovante: { arquivo: novo } });
  // Chosen while another situation asked for a proof.
  expect(editar('x', novo, 'Dinheiro')).toEqual({ formaPagamento: 'x' });
  expect(editar(null, arquivo)).toBeUndefined();
});
