/*
 * Runs the change of a booking's situation against a seeded test backend, with the dialogs
 * replaced by functions that answer at once. The tests put a change by somebody else, or a lost
 * connection, into the moment when the list is open, since the service works with a booking read
 * before that. They then look at what was stored and at what the person was asked.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { seguir } from '../../testing/seguir';
import type { ModaisService } from '../core/dialogs/modais.service';
import type { Agendamento } from '../scheduling/agendamento.model';
import { AgendamentosService } from '../scheduling/agendamentos.service';
import { SituacaoAgendamentoService } from './situacao-agendamento.service';

const CAMINHO = '/estabelecimentos/salao/agendamentos/a';
const agendamento = {
  id: 'a',
  estabelecimento: 'salao',
  data: '2027-01-04',
  inicio: '09:00',
  agendas: ['ana'],
  cliente: { nome: 'Vera' },
  situacao: 'Aguardando Confirmação',
} as Agendamento;

it('confirms what the client has cancelled meanwhile only after a question', async () => {
  const { ambiente, banco, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await entrar({ estabelecimentos: { salao: { administrador: true } } });
  await semear(ambiente, {
    '/estabelecimentos/salao': { id: 'salao', fusoHorario: 'UTC' },
    [CAMINHO]: agendamento,
  });
  // Follows the booking live, so that the test can tell when a change has reached the app.
  const linha = seguir(TestBed.inject(AgendamentosService).obterAgendamento('salao', 'a'));
  // Plays the open list: the booking is cancelled in the backend, and the choice comes back once
  // the app has seen that. Without the wait the service might still read the old situation and ask
  // nothing.
  const escolher = async () => {
    await semear(ambiente, { [CAMINHO]: { ...agendamento, situacao: 'Cancelado' } });
    await vi.waitFor(() => expect(linha.valor?.situacao).toBe('Cancelado'));
    return { role: 'situacao', data: 'Confirmado' };
  };
  Object.assign(modais, { abrirPopover: escolher as ModaisService['abrirPopover'] });
  // The answer is queued before the call that asks for it. The service is given the old booking,
  // still "Aguardando Confirmação", in both rounds.
  const confirmar = async (resposta: boolean) => {
    modais.respostas.push(resposta);
    const situacoes = TestBed.inject(SituacaoAgendamentoService);
    await situacoes.atualizarSituacao(new Event('click'), agendamento);
    return (await banco.obterDocServer<Agendamento>(CAMINHO))?.situacao;
  };
  expect(await confirmar(false)).toBe('Cancelado');
  await confirmar(true);
  await vi.waitFor(() => expect(linha.valor?.situacao).toBe('Confirmado'));
});

it('brings a cancelled booking back over another client only after a question', async () => {
  const { ambiente, banco, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await entrar({ estabelecimentos: { salao: { administrador: true } } });
  // A week ahead, because the service skips the check for a taken time on days that have passed.
  // The first ten characters of the ISO text are the day in UTC, the time zone of the seeded
  // establishment.
  const data = new Date(Date.now() + 7 * 86_400_000).toISOString().slice(0, 10);
  const cancelado = { ...agendamento, data, duracao: '01:00', situacao: 'Cancelado' as const };
  // Taken from 09:30 to 10:30, which overlaps the cancelled booking's 09:00 to 10:00 by half an
  // hour.
  const outro = { ...cancelado, cliente: { nome: 'Ivo' }, inicio: '09:30', situacao: 'Confirmado' };
  await semear(ambiente, {
    '/estabelecimentos/salao': { id: 'salao', fusoHorario: 'UTC' },
    [CAMINHO]: cancelado,
    '/estabelecimentos/salao/agendamentos/b': { ...outro, id: 'b' },
  });
  Object.assign(modais, {
    abrirPopover: (async () => ({
      role: 'situacao',
      data: 'Confirmado',
    })) as ModaisService['abrirPopover'],
  });
  const confirmar = async () => {
    const situacoes = TestBed.inject(SituacaoAgendamentoService);
    await situacoes.atualizarSituacao(new Event('click'), cancelado);
    return (await banco.obterDocServer<Agendamento>(CAMINHO))?.situacao;
  };
  expect(await confirmar()).toBe('Cancelado');
  // `splice(0)` also empties the list, so that the last check sees just the alerts of the second
  // round.
  expect(modais.alertas.splice(0)).toEqual([expect.stringContaining('Já ocupado')]);
  // With the other booking gone the time is free, and the same choice is saved without a question.
  await semear(ambiente, { '/estabelecimentos/salao/agendamentos/b': null });
  expect(await confirmar()).toBe('Confirmado');
  expect(modais.alertas).toEqual([]);
});

it('tells of which booking a situation was not saved that was chosen offline', async () => {
  const { ambiente, banco, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await entrar({ estabelecimentos: { salao: { administrador: true } } });
  await semear(ambiente, {
    '/estabelecimentos/salao': { id: 'salao', fusoHorario: 'UTC' },
    [CAMINHO]: agendamento,
  });
  const linha = seguir(TestBed.inject(AgendamentosService).obterAgendamento('salao', 'a'));
  await vi.waitUntil(() => linha.valor);
  // The connection drops while the list is open, after the establishment and the permission have
  // been read.
  const abrirPopover = async () => {
    await banco.desconectar(true);
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    return { role: 'situacao', data: 'Cancelado' };
  };
  const confirmacao = vi.fn(async () => false);
  Object.assign(modais, { abrirPopover, confirmacao });

  await TestBed.inject(SituacaoAgendamentoService).atualizarSituacao(
    new Event('click'),
    agendamento,
  );
  // The new situation shows locally although the backend has not accepted it; the call above has
  // returned by then.
  await vi.waitFor(() => expect(linha.valor?.situacao).toBe('Cancelado'));
  // The booking is deleted in the backend before the app is back online, so the waiting change has
  // nothing left to go to.
  await semear(ambiente, { [CAMINHO]: null });
  vi.restoreAllMocks();
  await banco.desconectar(false);
  // The failure arrives after reconnecting, long after the choice, which is why the question has
  // to name the booking and the situation that was lost.
  await vi.waitFor(() => expect(confirmacao).toHaveBeenCalled());
  expect(confirmacao.mock.calls[0]).toEqual([
    'Não foi possível salvar: o registro não existe mais! A situação "Cancelado" não foi salva. Deseja ver o agendamento?',
    'Vera, 04/01 às 09:00',
    undefined,
    expect.anything(),
  ]);
});
