/*
 * Sends payments through the services to a seeded backend and reads the documents back, so what
 * was stored counts as well as what the call returned. `montar` signs in an administrator and
 * seeds one unpaid booking and one unpaid entry, from which the cases start. They pay both records
 * together, one from its row, or an agenda's part of a visit. Several cases let two payments
 * compete or repeat one, because a payment that came too late must be refused while a repeat after
 * a lost answer must succeed without paying twice.
 */
import { TestBed } from '@angular/core/testing';
import { filter, firstValueFrom } from 'rxjs';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import type { Agendamento } from '../scheduling/agendamento.model';
import { calcularPagamentoAgenda } from './extrato-agendas.rules';
import { ConsultasFinanceirasService } from './consultas-financeiras.service';
import { FinanceiroService } from './financeiro.service';
import type { Lancamento } from './lancamento.model';
import { PagamentosService } from './pagamentos.service';
import type { DadosPagamento } from './plano-pagamento.model';
import { registroFinanceiro } from './registro-financeiro.rules';

const E = '/estabelecimentos/salao';

async function montar() {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await nucleo.entrar({ estabelecimentos: { salao: { administrador: true } } });
  // Has no `cliente`, unlike the entry below, so bia is the one client that the seeded records
  // name as owing.
  const agendamento = {
    id: 'a',
    estabelecimento: 'salao',
    data: '2026-01-05',
    inicio: '09:00',
    situacao: 'Realizado',
    situacaoPagamento: 'Pendente',
    valor: 100,
    agendas: ['ana'],
  };
  const lancamento = {
    id: 'l',
    tipo: 'Entrada',
    descricao: 'Pomada',
    cliente: 'bia',
    valor: 50,
    situacaoPagamento: 'Pendente',
    dataLancamento: new Date('2026-01-05T12:00:00Z'),
  };
  // The time zone matters to the case about days: an entry's `data` and `mes` follow the
  // establishment's clock, not UTC.
  await semear(nucleo.ambiente, {
    [E]: { id: 'salao', fusoHorario: 'America/Sao_Paulo', funcionalidades: [] },
    [`${E}/agendamentos/a`]: agendamento,
    [`${E}/lancamentos/l`]: lancamento,
  });
  // Pays half of both records: they are worth 100 + 50 = 150, of which 75 is paid and 75 stays
  // open. A case that changes one of these amounts through `dados` has to keep the other in step.
  const pagamento = (id: string, dados: Partial<DadosPagamento> = {}): DadosPagamento => ({
    id,
    usuario: 'cliente',
    registros: [
      registroFinanceiro({
        tipo: 'agendamento',
        registro: agendamento as unknown as Agendamento,
      }),
      registroFinanceiro({ tipo: 'lancamento', registro: lancamento as unknown as Lancamento }),
    ],
    tipo: 'parcial',
    situacaoPagamento: 'Dinheiro',
    dataSituacaoPagamento: new Date(),
    valorPago: 75,
    valorRestante: 75,
    ...dados,
  });
  const ler = <T>(caminho: string) => nucleo.banco.obterDocServer<T>(`${E}/${caminho}`);
  return { ...nucleo, pagamento, ler, pagamentos: TestBed.inject(PagamentosService) };
}

it('stores a payment once, whoever else tries and however often it is sent', async () => {
  const { pagamentos, pagamento, ler, modais } = await montar();
  // Same records and amounts under two ids. The different payment situation shows on the booking
  // afterwards whose payment was stored.
  const [meu, outro] = [pagamento('meu'), pagamento('outro', { situacaoPagamento: 'Pix' })];
  const pagos = await Promise.all([meu, outro].map((dados) => pagamentos.pagarRegistros(dados)));

  // Either of the two may win, so the case goes by the results: the winner resolves with true, the
  // refused one with null.
  const [feito, recusado] = pagos[0] ? [meu, outro] : [outro, meu];
  expect(pagos.filter(Boolean)).toHaveLength(1);
  // Who is refused has read one of the records, or both, after they were paid.
  expect(modais.erros).toEqual([expect.stringMatching(/já foi pago(.|\n)*(Horário|Pomada)/)]);
  // The part paid for bookings goes into an entry named after the payment's id. None under the
  // refused id means that nothing was written for it.
  expect(await ler(`lancamentos/${recusado.id}-horarios`)).toBeNull();

  // The same payment under the same id counts as success. The booking's part is still 100 * 75 /
  // 150 = 50 below, not doubled.
  expect(await pagamentos.pagarRegistros(feito)).toBe(true);
  expect(await ler(`lancamentos/${feito.id}-horarios`)).toMatchObject({
    valor: 50,
    valores: { a: 50 },
    cliente: 'cliente',
  });
  // The entry's share is 50 * 75 / 150 = 25, which leaves 50 - 25 = 25 open. Counting the repeat
  // would have changed these amounts.
  expect(await ler('lancamentos/l')).toMatchObject({ valorPago: 25, valorPendente: 25 });
  expect(await ler('agendamentos/a')).toMatchObject({ situacaoPagamento: feito.situacaoPagamento });
  expect(modais.erros).toHaveLength(1);
});

it('refuses a new proof before anything is written where there is no place for it', async () => {
  const { pagamentos, pagamento, ler } = await montar();
  const comprovante = { arquivo: { mimeType: 'image/jpeg', base64: 'data:image/jpeg;base64,AA' } };
  // A picture that is still base64 has yet to be stored, which is what makes this proof a new one.
  const dados = pagamento('p', { pgto: { formaPagamento: 'pix', comprovante } });
  await expect(pagamentos.pagarRegistros(dados)).rejects.toThrow(
    'Não foi possível salvar este comprovante!',
  );
  // `pagarRegistros` checks the place for the proof before it plans any write. With the check
  // after the write, the booking would be paid although the call rejects.
  expect(await ler('agendamentos/a')).toMatchObject({ situacaoPagamento: 'Pendente' });
});

it('pays one record from its row, unless the row is old', async () => {
  const { pagamentos, ler, modais } = await montar();
  const pagar = (situacaoPagamento: 'Pix' | 'Dinheiro', vista?: string) =>
    pagamentos.pagarRegistro({ tipo: 'lancamento', id: 'l' }, vista, {
      situacaoPagamento,
      dataSituacaoPagamento: new Date(),
    });
  expect(await pagar('Pix')).toBe(true);
  // The row still shows `Pendente` while `Pix` is stored, so this is refused with null and a
  // message. The next call names what is really stored and may replace it.
  expect(await pagar('Dinheiro', 'Pendente')).toBeNull();
  expect(modais.erros).toHaveLength(1);
  expect(await pagar('Dinheiro', 'Pix')).toBe(true);
  expect(await ler('lancamentos/l')).toMatchObject({ situacaoPagamento: 'Dinheiro' });
});

it('takes no payment for a price that somebody has changed since', async () => {
  const { pagamentos, ler, modais } = await montar();
  // The 90 is what gets stored; the price it was worked out from is passed separately as `valor`
  // below. One object serves the three calls, so the repeat sends identical fields, date included.
  const campos = {
    situacaoPagamento: 'Pix' as const,
    dataSituacaoPagamento: new Date(),
    valor: 90,
  };
  const pagar = (valor: number) =>
    pagamentos.pagarRegistro({ tipo: 'agendamento', id: 'a' }, 'Pendente', campos, { valor });
  // Worked out from 60 while 100 is stored: refused, and the booking keeps its price and
  // situation.
  expect(await pagar(60)).toBeNull();
  expect(modais.erros).toEqual([expect.stringContaining('valor')]);
  expect(await ler('agendamentos/a')).toMatchObject({ valor: 100, situacaoPagamento: 'Pendente' });
  expect(await pagar(100)).toBe(true);
  // By now 90 is stored, which no longer matches the 100 seen. It still succeeds because
  // `pagarRegistro` compares the payment itself before it looks at the price.
  expect(await pagar(100), 'after a lost answer').toBe(true);
  expect(await ler('agendamentos/a')).toMatchObject({ valor: 90, situacaoPagamento: 'Pix' });
});

it('no longer names a client as owing something once it is paid', async () => {
  const { pagamentos } = await montar();
  let devem: unknown;
  // One subscription stays open across the payment, so the emptied answer has to reach a listener
  // that already had the old one.
  const pendentes = TestBed.inject(ConsultasFinanceirasService)
    .consultarClientesPendentes()
    .subscribe((resposta) => (devem = resposta));
  await vi.waitFor(() => expect(devem).toEqual({ bia: true }));
  await pagamentos.pagarRegistro({ tipo: 'lancamento', id: 'l' }, 'Pendente', {
    situacaoPagamento: 'Pix',
    dataSituacaoPagamento: new Date(),
  });
  await vi.waitFor(() => expect(devem).toEqual({}));
  pendentes.unsubscribe();
});

it('keeps author and time of an entry, and moves it to its new day', async () => {
  const { ler } = await montar();
  const financeiro = TestBed.inject(FinanceiroService);
  // 01:00 UTC on 6 January is still 22:00 on the 5th in São Paulo, hence the `data` expected
  // below.
  const salvo = await financeiro.salvarLancamento({
    tipo: 'Saída',
    valor: 10,
    dataLancamento: new Date('2026-01-06T01:00:00Z'),
  });
  const caminho = `lancamentos/${salvo!.id}`;
  const antes = await ler<Lancamento>(caminho);
  expect(antes).toMatchObject({ mes: '2026-01', data: '2026-01-05', valor: 10 });
  // Sends just the id and the new date. Amount, author and time of entry must survive from the
  // stored record.
  await financeiro.salvarLancamento({
    id: salvo!.id,
    dataLancamento: new Date('2026-02-01T12:00Z'),
  });
  expect(await ler(caminho)).toMatchObject({
    mes: '2026-02',
    data: '2026-02-01',
    valor: 10,
    usuario: antes!.usuario,
    dataCadastro: antes!.dataCadastro,
  });
  const doDia = await firstValueFrom(financeiro.obterLancamentos('2026-02-01'));
  expect(doDia?.map(({ id }) => id)).toEqual([salvo!.id]);
});

it('pays an agenda once for the same visit, and names it to whoever was too late', async () => {
  const { pagamentos, ambiente, ler } = await montar();
  await semear(ambiente, {
    [`${E}/agenda/ana`]: { nome: 'Ana', comissaoEstabelecimento: 50 },
    [`${E}/servicos/corte`]: { nome: 'Corte' },
    [`${E}/agendamentos/a`]: {
      estabelecimento: 'salao',
      data: '2026-01-05',
      inicio: '09:00',
      situacao: 'Realizado',
      situacaoPagamento: 'Pix',
      valor: 100,
      agendas: ['ana'],
      servicos: ['corte'],
    },
  });
  const filtro = { agenda: 'ana', mes: '2026-01' };
  // Skips empty answers, since `firstValueFrom` would otherwise settle for one before the
  // statement is there.
  const extrato = () =>
    firstValueFrom(
      TestBed.inject(ConsultasFinanceirasService)
        .obterDadosExtratoPagamentoAgendas(filtro)
        .pipe(filter((resposta) => !!resposta)),
    );
  const { registros: linhas } = await extrato();
  // Half of the visit's 100 goes to the agenda, so the payout is 50.
  const { valor, valores, pagamento } = calcularPagamentoAgenda(linhas);
  expect(valor).toBe(50);
  // Both payouts use `linhas` as read before either was stored, like two screens opened at the
  // same time.
  const pagar = (id: string) =>
    pagamentos.pagarAgenda(
      {
        id,
        tipo: 'Pagamento Agenda',
        agendaDestino: 'ana',
        valor,
        valores,
        pagamento,
        situacaoPagamento: 'Pago',
        dataSituacaoPagamento: new Date('2026-01-10T12:00:00Z'),
        dataLancamento: new Date('2026-01-10T12:00:00Z'),
      },
      linhas,
      filtro,
    );
  // `pagarAgenda` rejects where the other payments resolve with null, so `Promise.all` would hide
  // the result of the winner.
  const pagos = await Promise.allSettled(['p', 'q'].map(pagar));
  const [pago, recusado] = pagos[0].status === 'fulfilled' ? ['p', 'q'] : ['q', 'p'];
  expect(pagos).toContainEqual({
    status: 'rejected',
    reason: expect.objectContaining({
      message: expect.stringMatching(/Corte: 05\/01\/2026 09:00/),
    }),
  });
  expect(await ler(`lancamentos/${recusado}`)).toBeNull();
  expect((await extrato()).totais).toMatchObject({ vlLiberado: 0, vlPago: 50 });
  // Pressed again because the answer got lost.
  expect(await pagar(pago)).toBe(true);
  // Its lines are paid and no entry exists under its own id, which is what separates it from the
  // repeat above.
  await expect(pagar(recusado)).rejects.toThrow('Corte');
});
