/*
 * Runs AgendamentosFuturos, and the section that shows it, against a seeded test backend. Seeded
 * bookings arrive through futuros$, ticks go in through marcar, and results are read back from the
 * server and from the alerts and errors that the dialogs recorded. The list arrives
 * asynchronously, so the tests wait for it before they tick or measure anything. Where the class
 * is made directly, this happens in an injection context, because its fields call inject.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { page } from 'vitest/browser';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { seguir } from '../../../testing/seguir';
import { AgendamentosFuturos } from './agendamentos-futuros';
import { SecaoAgendamentosFuturosComponent } from './secao-agendamentos-futuros.component';

/**
 * Gives one entry keyed by document path, to be spread into a seed. What is passed as mais comes
 * last and so wins over the defaults; the date in 2099 keeps the booking in the future.
 */
const agendamento = (id: string, mais?: object) => ({
  [`/estabelecimentos/e/agendamentos/${id}`]: {
    id,
    usuario: 'ana',
    data: '2099-01-05',
    inicio: '09:00',
    ...mais,
  },
});

it('deletes what is ticked and ends the series, all in one go each', async () => {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'e' } });
  const { ambiente, banco, entrar, modais } = nucleo;
  await semear(ambiente, {
    '/estabelecimentos/e': { id: 'e', nome: 'Loja' },
    '/estabelecimentos/e/lancamentos/p': { id: 'p', tipo: 'Pacote' },
    ...agendamento('a', { pacote: 'p' }),
    ...agendamento('b', { pacote: 'p' }),
    ...agendamento('pago', { situacaoPagamento: 'Pago' }),
    ...agendamento('c', { replica: { original: 'c', frequencia: 'Semanal', automatico: true } }),
  });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const futuros = TestBed.runInInjectionContext(() => new AgendamentosFuturos(of('ana')));
  const lista = seguir(futuros.futuros$);
  await vi.waitFor(() => expect(lista.valor?.quantidade).toBe(4));

  await futuros.marcar('agendamento', 'a', true);
  // No answer is queued, so the question is not confirmed and "a" stays ticked. Package p is not
  // part of it while b is unticked.
  await futuros.excluirSelecionados();
  expect(Object.keys(futuros.selecao()!)).toEqual(['a']);

  expect(modais.alertas.pop()).not.toMatch(/pacote|pagamento/);
  await futuros.marcar('agendamento', 'pago', true);
  // Completes the package, since a is ticked already: p joins the selection and is deleted along
  // with a, b and pago.
  await futuros.marcar('agendamento', 'b', true);
  // The real method waits ten seconds before it calls atualizar; this one reads the list again at
  // once.
  vi.spyOn(futuros, 'sincronizar').mockImplementation(async () => futuros.atualizar());
  // One answer for the deletion, the other for ending the series further down.
  modais.respostas.push(true, true);
  await futuros.excluirSelecionados();
  // The notices are set apart by line breaks, which [^] matches and a plain dot would not.
  expect(modais.alertas.pop()).toMatch(
    /O pacote também será excluído[^]+pagamento registrado para um[^]+ele também sairá do caixa/,
  );
  expect(futuros.selecao()).toBeNull();
  expect(await banco.obterDocServer('/estabelecimentos/e/lancamentos/p')).toBeNull();
  await vi.waitFor(() => expect(lista.valor).toMatchObject({ quantidade: 1, continuos: ['c'] }));

  await futuros.cancelarRegraContinua();
  await vi.waitFor(() => expect(lista.valor).toMatchObject({ quantidade: 1, continuos: [] }));
  // Only automatico is switched off: the stored replica is copied around it, so original survives,
  // and the booking itself stays.
  expect(await banco.obterDocServer('/estabelecimentos/e/agendamentos/c')).toMatchObject({
    usuario: 'ana',
    replica: { original: 'c', automatico: false },
  });
  expect(modais.erros).toEqual([]);
});

it('deletes nothing when one of them was paid while somebody read the question', async () => {
  const { ambiente, banco, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(ambiente, {
    '/estabelecimentos/e': { id: 'e', nome: 'Loja' },
    ...agendamento('a'),
    ...agendamento('b', { situacaoPagamento: 'Pix' }),
  });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const futuros = TestBed.runInInjectionContext(() => new AgendamentosFuturos(of('ana')));
  // Without this, the deletion that succeeds at the end would sit through the ten-second wait.
  vi.spyOn(futuros, 'sincronizar').mockResolvedValue();
  const lista = seguir(futuros.futuros$);
  await vi.waitFor(() => expect(lista.valor?.quantidade).toBe(2));
  await futuros.marcar('agendamento', 'a', true);
  await futuros.marcar('agendamento', 'b', true);

  // The payment is stored while the question is open: after the payments were read for its text,
  // but before anything is written.
  const perguntar = vi.spyOn(modais, 'confirmacao').mockImplementationOnce(async () => {
    await semear(ambiente, agendamento('a', { situacaoPagamento: 'Dinheiro' }));
    return true;
  });
  await futuros.excluirSelecionados();
  // Only a has changed, yet both are refused, because the deletion goes through as a whole or not
  // at all.
  expect(modais.erros.pop()).toMatch(/acabou de ser pago.+ 2 de 2 registros não foram salvos/);
  expect(await banco.obterDocServer('/estabelecimentos/e/agendamentos/b')).not.toBeNull();

  perguntar.mockResolvedValueOnce(true);
  // Both rows are still ticked after the failure. The payments are read afresh, so the question
  // now counts a as well as b.
  await futuros.excluirSelecionados();
  expect(perguntar.mock.lastCall?.[0]).toContain('para 2 dos agendamentos');
  expect(await banco.obterDocServer('/estabelecimentos/e/agendamentos/a')).toBeNull();
});

it('asks again when the client changes: after a failure the list is there, and later ones leave it there', async () => {
  const { ambiente, banco, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  // Writing the client's file again makes the list be queried again, without a call to atualizar.
  const mudarCliente = (nome: string) =>
    semear(ambiente, { '/estabelecimentos/e/clientes/ana': { usuario: 'ana', nome } });
  await semear(ambiente, { '/estabelecimentos/e': { id: 'e' }, ...agendamento('a') });
  await mudarCliente('Ana');
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  // A query that answers null stands for a failed one here.
  const falhar = () => vi.spyOn(banco, 'consultarApi').mockReturnValue(of(null));
  const falha = falhar();
  const futuros = TestBed.runInInjectionContext(() => new AgendamentosFuturos(of('ana')));
  const lista = seguir(futuros.futuros$);
  await vi.waitFor(() => expect(falha).toHaveBeenCalled());
  // No earlier list exists to fall back on, so null comes through.
  expect(lista.valor).toBeNull();

  falha.mockRestore();
  await mudarCliente('Ana L.');
  await vi.waitFor(() => expect(lista.valor?.quantidade).toBe(1));
  const outra = falhar();
  await mudarCliente('Ana Lima');
  // Waiting for the call proves that the query did run again, so the 1 below is the earlier list
  // being kept.
  await vi.waitFor(() => expect(outra).toHaveBeenCalled());
  expect(lista.valor?.quantidade).toBe(1);
});

it('offers to delete once something is ticked, which moves no row', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(ambiente, {
    '/estabelecimentos/e': { id: 'e', nome: 'Loja' },
    ...agendamento('a'),
    ...agendamento('b'),
  });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const tela = TestBed.createComponent(SecaoAgendamentosFuturosComponent);
  tela.componentRef.setInput('cliente', 'ana');
  // The section starts closed, so it is opened here before its rows can be looked for.
  tela.componentInstance['futuros'].aberto.set(true);
  // nth counts from zero: this is the second checkbox.
  const linha = page.getByRole('checkbox').nth(1);
  await expect.element(linha).toBeVisible();
  const excluir = page.getByText('Excluir selecionados');
  // Measures anew at each call, so the position before the click can be compared with the one
  // after it.
  const altura = () => linha.element().getBoundingClientRect().top;
  const antes = altura();
  await expect.element(excluir).not.toBeVisible();
  await linha.click();
  await expect.element(excluir).toBeVisible();
  // Fonts and buttons that are only just there may still shift it by a pixel; a row would move by its height.
  expect(Math.abs(altura() - antes)).toBeLessThan(5);
});
