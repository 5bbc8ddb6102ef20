/*
 * Checks who on the staff may create, change or delete an entry, and which actions its form offers
 * them. The first table tries rights one at a time against an entry before and after a change,
 * where null means that it does not exist yet or any more. The second reads the combined answer of
 * `direitosSobre`, which asks the same rule about small trial changes.
 */
import { PermissoesProfissional } from '../core/enums/profissional';
import type { Lancamento } from './lancamento.model';
import { direitosSobre, podeGravarLancamento } from './permissoes-lancamento.rules';

const {
  agendaPodeAtualizarSituacaoPagamento: pagamento,
  agendaPodeExcluirAgendamento: excluir,
  financeiroDesfazerPagamento: desfazer,
  financeiroEntradasSaidasLancamento: lancar,
  financeiroExtratoPgtoAgendas: pagarAgendas,
  financeiroLancamentoPagamentoAgenda: vales,
} = PermissoesProfissional;

/**
 * Without a `situacaoPagamento` it counts as still owed, and so stays open to everybody;
 * `recebida` does not.
 */
const entrada: Partial<Lancamento> = { tipo: 'Entrada', valor: 10 };
const recebida: Partial<Lancamento> = { ...entrada, situacaoPagamento: 'Pix' };
const saida: Partial<Lancamento> = { tipo: 'Saída', valor: 10, descricao: 'Luz' };
const vale: Partial<Lancamento> = { tipo: 'Pagamento Agenda', valor: 10 };

// The last column lists the rights that suffice on their own. An expense turned into income still
// needs `lancar`, because the type is looked at on both sides of the change.
it.each<[string, Partial<Lancamento> | null, Partial<Lancamento> | null, string[]]>([
  ['what a client pays', null, entrada, ['', lancar, pagamento, pagarAgendas, vales]],
  ['an expense', null, saida, [lancar]],
  ['another expense', saida, { ...saida, descricao: 'Água' }, [lancar]],
  ['an expense hidden as income', saida, entrada, [lancar]],
  ['a deleted expense', saida, null, [lancar]],
  ['a paid expense', saida, { ...saida, situacaoPagamento: 'Pix', valor: 9 }, [lancar, pagamento]],
  ['an advance', null, vale, [pagarAgendas, vales]],
  ['what is owed', entrada, null, ['', lancar, pagamento, pagarAgendas, vales]],
  ['what was received', recebida, null, [lancar]],
  ['another description of it', recebida, { ...recebida, descricao: 'Pomada' }, [lancar]],
  ['a payment that was none', recebida, entrada, [lancar, pagamento]],
  ['its proof', recebida, { ...recebida, pgto: {} }, ['', lancar, pagamento, pagarAgendas, vales]],
])('%s', (_, antes, depois, esperadas) => {
  // The filter keeps this order and `toEqual` compares it, so expected lists must follow it.
  const permitem = ['', lancar, pagamento, pagarAgendas, vales].filter((permissao) =>
    podeGravarLancamento(
      { administrador: false, agendas: [], permissoes: [permissao] },
      antes,
      depois,
    ),
  );
  expect(permitem).toEqual(esperadas);
});

it('who may delete visits deletes a client’s package along with them', () => {
  const membro = { administrador: false, agendas: [], permissoes: [excluir] };
  const pacote: Partial<Lancamento> = { ...recebida, tipo: 'Pacote' };
  expect(podeGravarLancamento(membro, pacote, null)).toBe(true);
  // The right to delete visits covers a package's deletion, not a new amount.
  expect(podeGravarLancamento(membro, pacote, { ...pacote, valor: 5 })).toBe(false);
  expect(podeGravarLancamento(membro, recebida, null)).toBe(false);
});

it('who has entered what was received corrects it', () => {
  const membro = { administrador: false, agendas: [], permissoes: [] };
  // Having entered it suffices without any right, though not for an expense, as the table below
  // shows.
  expect(podeGravarLancamento(membro, recebida, null, true)).toBe(true);
});

/**
 * `valores` makes it pay for a visit, so deleting it depends on `desfazer` alone and `lancar` no
 * longer helps.
 */
const pagaVisita = { ...recebida, valores: { v: 10 } };
it.each<[string, Partial<Lancamento>, string[], boolean, string]>([
  ['who has no right', recebida, [], false, 'duplicar'],
  ['who has entered it', recebida, [], true, 'alterar pagar duplicar excluir'],
  ['who may enter', recebida, [lancar], false, 'alterar pagar duplicar excluir'],
  ['who may change payments', recebida, [pagamento], false, 'pagar duplicar'],
  ['what is owed', entrada, [], false, 'alterar pagar duplicar excluir'],
  ['an expense', saida, [], true, ''],
  ['what pays a visit', pagaVisita, [lancar], false, 'alterar pagar duplicar'],
  ['the same for who takes payments back', pagaVisita, [desfazer], false, 'duplicar excluir'],
])('the form offers for a stored entry: %s', (_, lancamento, permissoes, proprio, esperado) => {
  const membro = { administrador: false, agendas: [], permissoes };
  // With `pagamento`, the trial amount of 10 + 1 = 11 passes as a payment field, but the trial
  // description does not: `pagar` without `alterar`.
  const direitos = direitosSobre(membro, lancamento as Lancamento, proprio);
  const sim = Object.entries(direitos).flatMap(([nome, pode]) => (pode ? nome : []));
  expect(sim.join(' ')).toBe(esperado);
});
