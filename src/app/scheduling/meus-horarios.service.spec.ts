/*
 * Runs the customer's booking service against a seeded test backend and reads the results back
 * from it. Each test builds its world through montar, writes documents with semear, then either
 * follows live queries with seguir until they show the expected ids, or calls an action and checks
 * the stored booking with ler. Dialogs are played by modais: answers are queued before the call
 * that will ask for them, and alerts are collected in a list. Queries deliver asynchronously, so
 * list contents are awaited with vi.waitFor.
 */
import { TestBed } from '@angular/core/testing';
import { switchMap, throwError } from 'rxjs';
import { semear } from '../../testing/backend';
import { dia, montarSalao, SALAO, VISITA } from '../../testing/salao';
import { seguir } from '../../testing/seguir';
import { ErroRequisicao } from '../core/data/request';
import type { Agendamento } from './agendamento.model';
import { ConsultasAgendamentosService } from './consultas-agendamentos.service';
import { MeusHorariosService } from './meus-horarios.service';
import { PedidosAbertos } from './pedidos-abertos';
import { RegistrosAgendaService } from './registros-agenda.service';

/**
 * The service is injected only after montarSalao has finished, because the first inject fixes the
 * TestBed configuration.
 */
async function montar() {
  const nucleo = await montarSalao({ mostrarBotaoCancelamento: 6 });
  return { ...nucleo, meusHorarios: TestBed.inject(MeusHorariosService) };
}

it("lists the customer's bookings, the staff's, and what is still to pay", async () => {
  const { meusHorarios, ambiente, usuario } = await montar();
  // The fields in mais are spread last, so a booking can override any default, such as its
  // situacao or its agendas.
  const registro = (id: string, distancia: number, mais: object = {}) => ({
    [`${SALAO}/agendamentos/${id}`]: {
      ...VISITA,
      id,
      usuario: usuario.id,
      data: dia(distancia),
      situacao: 'Confirmado',
      dataCadastro: new Date(),
      situacaoPagamento: 'Pendente',
      ...mais,
    },
  });
  // An open entry of 20 for the booking "antes", which itself counts as paid. The two made from it
  // differ only in their agendas, so the filter by agenda alone decides which one shows.
  const resto = (id: string, agendas: string[]) => ({
    [`${SALAO}/lancamentos/${id}`]: {
      id,
      cliente: usuario.id,
      tipo: 'Entrada',
      situacaoPagamento: 'Pendente',
      agendas,
      agendamentos: ['antes'],
      valores: { antes: 20 },
      dataLancamento: new Date(1),
      valor: 20,
    },
  });
  // "hoje" starts at 00:00 to sit on the border between both lists: it has to land in the upcoming
  // one even though its time has passed.
  await semear(ambiente, {
    ...registro('ontem', -1, { situacao: 'Realizado' }),
    ...registro('antes', -2, { situacao: 'Realizado', situacaoPagamento: 'Pago' }),
    ...registro('hoje', 0, { inicio: '00:00' }),
    ...registro('depois', 2, { agendas: ['b'], mensagens: { novasParaEstabelecimento: 2 } }),
    [`${SALAO}/lancamentos/l`]: {
      id: 'l',
      cliente: usuario.id,
      tipo: 'Pacote',
      situacaoPagamento: 'Pendente',
      agendaDestino: 'b',
      dataLancamento: new Date(0),
      valor: 50,
    },
    ...resto('resto', ['b']),
    ...resto('resto-de-outra', ['b', 'c']),
  });
  // Gives undefined while a list is missing or null, which equals no expected array, so waitFor
  // tries again.
  const ids = (lista?: { id: string }[] | null) => lista?.map(({ id }) => id);

  const proximos = seguir(meusHorarios.obterMeusHorarios(false, 'salao'));
  const passados = seguir(meusHorarios.obterMeusHorarios(true, 'salao'));
  await vi.waitFor(() => expect(ids(proximos.valor)).toEqual(['hoje', 'depois']));
  // Past bookings come latest first: one day ago before two days ago.
  await vi.waitFor(() => expect(ids(passados.valor)).toEqual(['ontem', 'antes']));

  const recentes = seguir(
    TestBed.inject(RegistrosAgendaService).obterAgendaNovasMensagens('salao', true),
  );
  // Indexing an empty list throws here, which waitFor treats like a failed expectation and
  // retries. Only "depois" was seeded with new messages for the establishment.
  await vi.waitFor(() => expect(recentes.valor?.[0].registros[0].agendamento.id).toBe('depois'));

  const consultas = TestBed.inject(ConsultasAgendamentosService);
  // Leaving agendas out means no restriction, while an empty array matches nothing.
  const dividas = (agendas?: string[]) =>
    seguir(consultas.obterAgendaClienteFinanceiro('salao', usuario.id, null, agendas));
  const [todas, daB, nenhuma] = [dividas(), dividas(['b']), dividas([])];
  await vi.waitFor(() => expect(ids(todas.valor)).toContain('ontem'));
  // Checked after "ontem" has arrived, so the absence is read from a loaded list. "antes" is
  // missing because it is paid.
  expect(ids(todas.valor)).not.toContain('antes');
  // The entries are dated 0 and 1 milliseconds after the epoch, so "l" comes before "resto".
  await vi.waitFor(() => expect(ids(daB.valor)?.slice(0, 2)).toEqual(['l', 'resto']));
  // An entry that also touches agenda "c" is not shown to somebody limited to "b".
  expect(ids(daB.valor)).not.toContain('resto-de-outra');
  expect(nenhuma.valor).toEqual([]);

  const futuros = seguir(consultas.consultarAgendamentosFuturosCliente(usuario.id));
  // The first value is null, delivered at once on subscribing, before the count is known.
  expect(futuros.valor).toBeNull();
  await vi.waitFor(() => expect(futuros.valor?.quantidade).toBeGreaterThan(1));
});

it('asks whether the client will be there', async () => {
  const { meusHorarios, modais, ambiente, usuario, ler } = await montar();
  const visita = (id: string, distancia: number, situacao: string) => ({
    [`${SALAO}/agendamentos/${id}`]: {
      ...VISITA,
      id,
      usuario: usuario.id,
      data: dia(distancia),
      situacao,
    },
  });
  await semear(ambiente, {
    ...visita('1', 3, 'Confirmado'),
    ...visita('passada', -1, 'Confirmado'),
    ...visita('cancelada', 3, 'Cancelado'),
  });
  const pergunta = { titulo: 'Corte', conteudo: 'Amanhã', estabelecimento: 'salao' };
  const perguntar = (id: string) =>
    meusHorarios.confirmarPresencaAgendamento({ ...pergunta, info: { id } });

  // "passada" is over, "cancelada" is cancelled and "apagada" was never seeded, so all three
  // return before any dialog opens.
  for (const id of ['passada', 'cancelada', 'apagada']) await perguntar(id);
  expect(modais.alertas).toEqual([]);
  // No answer is queued, so the question counts as dismissed and the call has to reject instead of
  // sending anything.
  await expect(perguntar('1')).rejects.toThrow('Opção inválida');

  // Asked about another time than the visit has by now.
  modais.alertas.length = 0;
  // The visit is three days ahead but the question names the present moment. The two starts
  // differ, so the client gets an alert and nothing is sent.
  const antes = { ...pergunta, info: { id: '1' }, dataValidade: new Date() };
  await meusHorarios.confirmarPresencaAgendamento(antes);
  expect(modais.alertas).toEqual([expect.stringContaining('Este horário foi alterado para')]);
  expect(await ler('1')).toMatchObject({ situacao: 'Confirmado' });

  // Both answers must be queued before the call: false declines the visit, and the next dialog
  // asks for the reason.
  modais.respostas.push(false);
  modais.respostasAlerta.push({ data: { values: { motivo: 'Viagem' } } });
  await perguntar('1');
  expect(await ler('1')).toMatchObject({ situacao: 'Cancelado', motivoCancelamento: 'Viagem' });
});

it('knows a cancellation although its answer was lost', async () => {
  const { meusHorarios, ambiente, banco, usuario, ler } = await montar();
  await semear(ambiente, {
    [`${SALAO}/agendamentos/1`]: {
      ...VISITA,
      id: '1',
      usuario: usuario.id,
      data: dia(3),
      situacao: 'Confirmado',
    },
  });
  // Bound before the spy replaces the method, so that the second half can still reach the real
  // function.
  const executar = banco.executarFuncao.bind(banco);
  // It has to be an ErroRequisicao: after any other error the service rethrows without looking at
  // the stored booking.
  const perdida$ = throwError(() => new ErroRequisicao('Sem conexão'));
  // This first call never reaches the backend. The booking stays confirmed, so the service gives
  // up waiting after two seconds and passes the error on.
  const envio = vi.spyOn(banco, 'executarFuncao').mockReturnValueOnce(perdida$);
  await expect(meusHorarios.cancelarAgendamento('salao', '1')).rejects.toThrow('Sem conexão');

  // Here the cancellation is really carried out and only its answer is swapped for the error. The
  // service then finds the booking cancelled and resolves.
  envio.mockImplementationOnce((...chamada) =>
    executar<never>(...chamada).pipe(switchMap(() => perdida$)),
  );
  await meusHorarios.cancelarAgendamento('salao', '1');
  expect((await ler('1')).situacao).toBe('Cancelado');
});

it('asks under the same id until the booking was seen', async () => {
  await montar();
  const pedidos = TestBed.inject(PedidosAbertos);
  const id = await pedidos.abrir('salao', 'ana');
  // Seeing some other booking must leave the request open, otherwise a repeated attempt would get
  // a new id and could book twice.
  await pedidos.encerrarVisto('salao', 'ana', [{ id: 'outro' } as Agendamento]);
  expect(await pedidos.abrir('salao', 'ana')).toBe(id);
  // Open requests are kept per customer, so "bia" does not share the id of "ana".
  expect(await pedidos.abrir('salao', 'bia')).not.toBe(id);
  await pedidos.encerrarVisto('salao', 'ana', [{ id } as Agendamento]);
  expect(await pedidos.abrir('salao', 'ana')).not.toBe(id);
});
