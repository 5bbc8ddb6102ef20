/*
 * Runs the repetition dialog against seeded data and faked dialogs. One case proves that a day
 * taken by a booking under another package is still skipped; the other reads the question asked
 * before paid visits are deleted. Protected members are reached by bracket access, and the queries
 * are awaited because the lists fill asynchronously.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { ModalReplicarComponent } from './modal-replicar.component';

const E = '/estabelecimentos/salao';
/**
 * The day in UTC, as the seeded time zone is UTC too; 86,400,000 milliseconds make one day.
 */
const dia = (distancia: number) =>
  new Date(Date.now() + distancia * 86_400_000).toISOString().slice(0, 10);

it('repeats a booking on no day that has it already, whoever paid for it', async () => {
  const { ambiente, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  const base = {
    id: '1',
    estabelecimento: 'salao',
    usuario: 'ana',
    pacote: 'p',
    data: dia(1),
    inicio: '09:00',
    termino: '09:30',
    duracao: '00:30',
    agendas: ['a'],
    servicos: ['s'],
  } as Agendamento;
  await semear(ambiente, {
    [E]: { id: 'salao', nome: 'Salão', fusoHorario: 'UTC' },
    [`${E}/agendamentos/1`]: base,
    [`${E}/agendamentos/2`]: { ...base, id: '2', data: dia(8) },
    // The package had nothing left for it.
    [`${E}/agendamentos/3`]: { ...base, id: '3', data: dia(15), pacote: null },
  });
  await entrar({ administradorGeral: true });
  const tela = TestBed.createComponent(ModalReplicarComponent);
  tela.componentRef.setInput('agendamento', base);
  tela.componentRef.setInput('fechar', async () => undefined);
  tela.autoDetectChanges();
  const modal = tela.componentInstance;
  // Booking 1 is the open one and 3 has no package, so 2 alone is listed. Waiting for it also
  // makes sure that the query has answered before anything is repeated.
  await vi.waitFor(() => expect(modal['replicas']().map(({ id }) => id)).toEqual(['2']));

  // Stands in for choosing weekly in the popover; the next line answers the alert with a quantity
  // of 3.
  Object.assign(modais, { abrirPopover: async () => ({ role: 'replicar', data: 'Semanal' }) });
  modais.respostasAlerta.push({ role: 'quantidade', data: { values: { quantidade: '3' } } });
  await modal['replicar'](new Event('click'), base);
  // Three weeks from day 1 are days 8, 15 and 22. The first two are taken, the second by a booking
  // that the list doesn't show, so one row remains.
  expect(modal['alteracoes']().map((linha) => linha.getRawValue().data)).toEqual([dia(22)]);
});

it('says what becomes of the money before it deletes paid visits', async () => {
  const { ambiente, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  // The id sets the week: '0' is day 1, '1' day 8, '2' day 15 and '3' day 22.
  const visita = (id: string, campos: object = {}) => ({
    id,
    estabelecimento: 'salao',
    usuario: 'ana',
    data: dia(7 * Number(id) + 1),
    inicio: '09:00',
    duracao: '00:30',
    agendas: ['a'],
    servicos: ['s'],
    situacaoPagamento: 'Pendente',
    ...campos,
  });
  const visitas = [
    visita('0'),
    visita('1', { situacaoPagamento: 'Pix' }),
    visita('2', { situacaoPagamento: 'Dinheiro' }),
    visita('3'),
  ];
  // Belongs to visit 2 alone. Visit 1 is marked as paid without an entry, which is what makes the
  // two warnings differ.
  const entrada = { tipo: 'Entrada', situacaoPagamento: 'Dinheiro', agendamentos: ['2'] };
  await semear(ambiente, {
    [E]: { id: 'salao', nome: 'Salão', fusoHorario: 'UTC' },
    [`${E}/lancamentos/l`]: { ...entrada, id: 'l', valor: 50, valores: { 2: 50 } },
    ...Object.fromEntries(visitas.map((um) => [`${E}/agendamentos/${um.id}`, um])),
  });
  await entrar({ administradorGeral: true });
  const tela = TestBed.createComponent(ModalReplicarComponent);
  tela.componentRef.setInput('agendamento', visitas[0]);
  tela.componentRef.setInput('fechar', async () => undefined);
  tela.autoDetectChanges();
  const modal = tela.componentInstance;
  await vi.waitFor(() => expect(modal['replicas']()).toHaveLength(3));

  // Rows stay in the list between the calls, so deletions add up: 3, then 3 and 2, then all three.
  // That is why the last question speaks of 2 paid visits.
  const perguntar = async (...ids: string[]) => {
    for (const um of modal['replicas']().filter(({ id }) => ids.includes(id))) {
      modal['excluirAgendamento'](um);
    }
    await modal['salvar']();
    return modais.alertas.pop();
  };
  expect(await perguntar('3')).not.toContain('pagamento');
  expect(await perguntar('2')).toMatch(/para um .+ continua no caixa, e o restante deixa/);
  expect(await perguntar('1')).toMatch(
    /para 2 .+ recebido por 1 deles também sairá do caixa.+ continua no caixa/,
  );
});
