/*
 * Runs the service for linked entries against a seeded backend, where one visit of 90 is paid by
 * two pending instalments. A deletion has two steps, a question prepared from what is stored and
 * an excluir that looks again, and several tests change the records between the two. Others break
 * the connection, to keep "nobody can tell" apart from "there are none". Each test seeds its own
 * data through montar, then reads the outcome back from the server.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../testing/backend';
import { cortarLinha } from '../../testing/linha';
import { montarNucleo } from '../../testing/nucleo';
import type { Lancamento } from './lancamento.model';
import { LancamentosLigadosService } from './lancamentos-ligados.service';
import { PagamentosService } from './pagamentos.service';

const E = '/estabelecimentos/salao';

/** A visit that waits for two instalments. */
async function montar() {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await nucleo.entrar({ estabelecimentos: { salao: { administrador: true } } });
  // Each instalment names the visit in agendamentos and gives its share in valores. The service
  // needs both: a visit that is named but has no share is left out when it gathers what the entry
  // pays.
  const parcela = (id: string) => ({
    id,
    tipo: 'Entrada',
    descricao: id,
    cliente: 'bia',
    valor: 45,
    valores: { v: 45 },
    agendamentos: ['v'],
    situacaoPagamento: 'Pendente',
    dataLancamento: new Date('2026-01-05T12:00:00Z'),
  });
  // The visit is stored as 'Pago' although both instalments still wait, and 45 + 45 covers its 90.
  // So a change to 'Pendente' in a test can only come from the deletion under test.
  await semear(nucleo.ambiente, {
    [E]: { id: 'salao', fusoHorario: 'America/Sao_Paulo' },
    [`${E}/agendamentos/v`]: {
      id: 'v',
      estabelecimento: 'salao',
      usuario: 'bia',
      data: '2026-01-05',
      inicio: '09:00',
      situacao: 'Realizado',
      situacaoPagamento: 'Pago',
      valor: 90,
      agendas: ['ana'],
    },
    [`${E}/lancamentos/p1`]: parcela('p1'),
    [`${E}/lancamentos/p2`]: parcela('p2'),
  });
  const ler = <T = Lancamento>(caminho: string) =>
    nucleo.banco.obterDocServer<T>(`${E}/${caminho}`);
  return { ...nucleo, ler, ligados: TestBed.inject(LancamentosLigadosService) };
}

it('who deletes open instalments knows what becomes of the visit, which is owed again in the end', async () => {
  const { ligados, ler, modais, ambiente } = await montar();
  const [p1, p2] = [await ler('lancamentos/p1'), await ler('lancamentos/p2')];
  const primeira = await ligados.prepararExclusao(p1!);
  expect(primeira?.pergunta).toContain(
    'R$\u00a045,00 do horário de 05/01/2026 09:00 deixam de ser cobrados.',
  );
  // Prepared while p1 is still stored, so this question counts p1 as another payer of the visit.
  const ambas = await ligados.prepararExclusao(p2!);
  expect(await primeira?.excluir()).toBe(true);
  // p2 still stands for its 45, so losing p1 alone doesn't make the visit owed again.
  expect(await ler('agendamentos/v')).toMatchObject({ situacaoPagamento: 'Pago' });

  // Asked while the first one was there, the answer was given to another question.
  expect(await ambas?.excluir()).toBeNull();
  expect(modais.erros).toEqual([expect.stringContaining('outra pessoa alterou')]);
  // Now p2 is the last payer, and the question changes from a part that is no longer charged to
  // the full 90 that is owed again.
  const ultima = await ligados.prepararExclusao(p2!);
  expect(ultima?.pergunta).toContain('volta a ser cobrado por inteiro: R$\u00a090,00.');
  // Paid in the meantime, p2 is no longer pending as it was when the question was asked; that
  // difference alone is enough to refuse.
  await semear(ambiente, { [`${E}/lancamentos/p2`]: { ...p2!, situacaoPagamento: 'Pix' } });
  expect(await ultima?.excluir()).toBeNull();
  // With p2 pending again, the same prepared deletion goes through: excluir compares the stored
  // records anew on each call and keeps nothing from the refusal before.
  await semear(ambiente, { [`${E}/lancamentos/p2`]: p2 });
  modais.erros.length = 0;
  expect(await ultima?.excluir()).toBe(true);
  expect(await ler('agendamentos/v')).toMatchObject({
    situacaoPagamento: 'Pendente',
    quitado: false,
  });
});

it('what a colleague receives while somebody is asked is not deleted', async () => {
  const { ligados, ler, modais, ambiente } = await montar();
  const caminho = `${E}/lancamentos/pomada`;
  const pomada = { id: 'pomada', tipo: 'Entrada', valor: 30, situacaoPagamento: 'Pendente' };
  await semear(ambiente, { [caminho]: pomada });
  // Without valores or valorPendente the entry is linked to nothing, so no payers are looked up
  // and the deletion goes straight to FinanceiroService, with the entry as it was when the person
  // was asked.
  const exclusao = await ligados.prepararExclusao(pomada as Lancamento);
  await semear(ambiente, { [caminho]: { ...pomada, situacaoPagamento: 'Pix' } });
  expect(await exclusao?.excluir()).toBeNull();
  expect(modais.erros).toEqual([expect.stringContaining('acabou de ser pago')]);
  // Read again, the entry is known as paid when the question is asked, so being paid is no longer
  // a surprise and it may go.
  const paga = await ligados.prepararExclusao((await ler('lancamentos/pomada'))!);
  expect(await paga?.excluir()).toBe(true);
  expect(await ler('lancamentos/pomada')).toBeNull();
});

it('what the server does not tell is not "none"', async () => {
  const { ligados, ler, modais } = await montar();
  expect(await ligados.mostrar({ tipo: 'agendamento', id: 'v' })).toBe(true);
  expect(modais.modaisAbertos).toMatchObject([{ entradas: { lancamentos: ['p1', 'p2'] } }]);
  // p1 pays the visit, but no entry pays p1: a certain "none" is false, and no dialog opens.
  expect(await ligados.mostrar({ tipo: 'lancamento', id: 'p1' })).toBe(false);
  expect(await ligados.decideSozinho({ tipo: 'lancamento', id: 'p1' })).toBe(true);
  // Here false means that others decide: the two instalments were found and shown, with the notice
  // that the payment was not changed.
  expect(await ligados.decideSozinho({ tipo: 'agendamento', id: 'v' })).toBe(false);
  expect(modais.modaisAbertos[1]).toMatchObject({
    entradas: { aviso: expect.stringContaining('não foi alterado'), lancamentos: ['p1', 'p2'] },
  });
  // Read before the connection is broken, as ler asks the server too.
  const p1 = await ler('lancamentos/p1');

  // Both ways to send a request fail, so it doesn't matter which of them the data layer uses.
  const rede = vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  const xhr = vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(() => {
    throw new TypeError('Failed to fetch');
  });
  // The failed query leaves no list at all, and that null is passed on instead of becoming false,
  // which would let decideSozinho allow the change.
  expect(await ligados.mostrar({ tipo: 'agendamento', id: 'v' })).toBeNull();
  expect(await ligados.prepararExclusao(p1!)).toBeNull();
  expect(modais.erros[0]).toContain('nada foi alterado');
  rede.mockRestore();
  xhr.mockRestore();
});

it('an advance can be deleted on a dead line, too: the server refuses it when a payout has deducted it', async () => {
  const { ligados, ambiente } = await montar();
  // The advance has no shares and nothing pending, so the only thing asked of the server is
  // whether a payout deducted it. That query may fail: it then counts as no payout found.
  const vale = { id: 'vale', tipo: 'Pagamento Agenda', agendaDestino: 'ana', valor: 50 };
  await semear(ambiente, { [`${E}/lancamentos/vale`]: vale });
  const reparar = cortarLinha();
  expect(await ligados.prepararExclusao(vale as Lancamento)).not.toBeNull();
  reparar();
}, 30_000);

it('what several clients had paid on a tab is owed by each again', async () => {
  const { ambiente, ler } = await montar();
  const pago = { situacaoPagamento: 'Pix', dataSituacaoPagamento: new Date() };
  // The instalments make way for one entry that pays the whole 90 and has no client of its own.
  await semear(ambiente, {
    [`${E}/lancamentos/p1`]: null,
    [`${E}/lancamentos/p2`]: null,
    [`${E}/lancamentos/mesa`]: {
      ...pago,
      id: 'mesa',
      tipo: 'Entrada',
      cliente: null,
      valor: 90,
      valores: { v: 90 },
      agendamentos: ['v'],
    },
  });
  const registro = { tipo: 'lancamento', id: 'mesa' } as const;
  const campos = { situacaoPagamento: 'Pendente' as const, pgto: undefined };
  // Setting the payment back to pending removes the tab's entry rather than keeping it as a debt
  // without a debtor; the visit itself becomes pending again.
  expect(await TestBed.inject(PagamentosService).pagarRegistro(registro, 'Pix', campos)).toBe(true);
  expect(await ler('lancamentos/mesa')).toBeNull();
  expect(await ler('agendamentos/v')).toMatchObject({ situacaoPagamento: 'Pendente' });
});
