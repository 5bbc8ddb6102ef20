/*
 * Runs the service of the tabs against a seeded test backend, from opening and numbering to
 * closing and deleting. Each test builds its own establishment through `montar`, changes tabs
 * through the service and then reads the stored documents or the live streams. Streams are polled,
 * since a change reaches them some time after the write.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { SituacoesComanda } from '../core/enums/comanda';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { HojeService } from '../core/time/hoje.service';
import type { Agendamento } from '../scheduling/agendamento.model';
import type { Comanda } from './comanda.model';
import { GestaoComandasService } from './gestao-comandas.service';

const E = '/estabelecimentos/salao';
const data = '2027-01-10';

async function montar() {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await nucleo.entrar({ estabelecimentos: { salao: { administrador: true } } });
  // `mais` comes last, so a booking can replace the defaults; `outro` thereby moves from agenda a
  // to b.
  const agendamento = (id: string, mais: object) => ({
    [`${E}/agendamentos/${id}`]: { id, estabelecimento: 'salao', data, agendas: ['a'], ...mais },
  });
  // One record for each case of closing: `corte` is still to be done, `barba` is cancelled,
  // `outro` is on no tab, and the order is already out for delivery. The feature in the
  // establishment switches the history of situations on.
  await semear(nucleo.ambiente, {
    [E]: { id: 'salao', funcionalidades: [Funcionalidades.agendamentosHistoricoSituacoes] },
    [`${E}/comandas/c`]: { id: 'c', data, agendas: ['a', 'b'], situacao: 'Aberta', cliente: 'ana' },
    ...agendamento('corte', { comanda: 'c', situacao: 'Confirmado', valor: 50 }),
    ...agendamento('barba', { comanda: 'c', situacao: 'Cancelado', valor: 30 }),
    ...agendamento('outro', { situacao: 'Confirmado', agendas: ['b'] }),
    [`${E}/restaurante/pedidos/realizados/p`]: {
      id: 'p',
      comanda: 'c',
      situacao: 'Saiu p/ Entrega',
      valor: 9,
    },
  });
  const comandas = TestBed.inject(GestaoComandasService);
  const ler = <T extends object>(caminho: string) =>
    nucleo.banco.obterDocServer<T>(`${E}/${caminho}`);
  return { ...nucleo, comandas, ler };
}

it('closes a tab with what was to be done on it, once', async () => {
  const { comandas, ler, modais } = await montar();
  const filas$ = comandas.obterFilasPorAgendaDia(data);
  // The tab waits for a and b, but `corte` has taken its place at a. That leaves 1 for a, and for
  // b the tab plus `outro`, 2. The cancelled `barba` does not count.
  await expect.poll(() => firstValueFrom(filas$)).toEqual({ a: 1, b: 2 });

  expect(await comandas.fecharComanda('c')).toBe(true);
  expect(await ler('comandas/c')).toMatchObject({ situacao: 'Fechada', cliente: 'ana' });
  // The history receives the situation that the booking had before it was closed.
  expect(await ler('agendamentos/corte')).toMatchObject({
    situacao: 'Realizado',
    historicoSituacoes: [{ situacao: 'Confirmado' }],
  });
  expect(await ler('agendamentos/barba')).toMatchObject({ situacao: 'Cancelado' });
  expect(await ler('restaurante/pedidos/realizados/p')).toMatchObject({
    situacao: 'Saiu p/ Entrega',
  });
  // The tab is no longer open and `corte` no longer confirmed, so only `outro` still waits.
  await expect.poll(() => firstValueFrom(filas$)).toEqual({ b: 1 });

  // With an id only the given fields are written; the tab is not opened again.
  await comandas.salvarComanda({ id: 'c', observacoes: 'Janela' });
  expect(await ler('comandas/c')).toMatchObject({ situacao: 'Fechada', observacoes: 'Janela' });
  // The situation is checked again as part of the write, so a second closing changes nothing and
  // the person reads why.
  expect(await comandas.fecharComanda('c')).toBeNull();
  expect(modais.erros.at(-1)).toContain('já não está aberta');
});

it('opens a tab, which the server numbers, and deletes it alone', async () => {
  const { comandas, ler } = await montar();
  const { id } = (await comandas.salvarComanda({ data, agendas: ['a'] }))!;
  // The seeded tab of the same day has number 1.
  expect(await ler<Comanda>(`comandas/${id}`)).toMatchObject({ situacao: 'Aberta', numero: 2 });
  await comandas.excluirComanda('c');
  expect(await ler<Comanda>('comandas/c')).toBeNull();
  expect(await ler<Agendamento>('agendamentos/corte')).toMatchObject({ comanda: 'c' });

  // Who still has it open does not bring back half of it.
  expect(await comandas.salvarComanda({ id: 'c', observacoes: 'Janela' })).toBeNull();
  expect(await ler<Comanda>('comandas/c')).toBeNull();
});

it('keeps what yesterday left open, apart from the new tab with the same number', async () => {
  const { comandas } = await montar();
  const hoje = '2027-01-11';
  // From here on the seeded tab of the 10th is one of yesterday.
  vi.spyOn(TestBed.inject(HojeService), 'hoje').mockReturnValue(hoje);
  const { id: nova } = (await comandas.salvarComanda({ data: hoje }))!;
  const abertas$ = comandas.obterComandasEmUso({ data: hoje, situacao: SituacoesComanda.Aberta });
  const ids = async () => (await firstValueFrom(abertas$)).map(({ id }) => id);
  const opcoes = async (registro?: Partial<Agendamento>) =>
    (await firstValueFrom(comandas.obterOpcoesComandasDia(hoje, registro))).map(
      ({ label }) => label,
    );
  await expect.poll(ids).toEqual(['c', nova]);
  // Both have number 1, as numbers begin anew each day; only the addition tells them apart.
  await expect.poll(() => opcoes()).toEqual(['Comanda 1 (ontem)', 'Comanda 1']);

  await comandas.fecharComanda('c');
  await expect.poll(ids).toEqual([nova]);
  await expect.poll(() => opcoes()).toEqual(['Comanda 1']);
  // An order of after midnight stays on it when somebody corrects the order.
  await expect
    .poll(() => opcoes({ data: hoje, comanda: 'c' }))
    .toEqual(['Comanda 1 (ontem)', 'Comanda 1']);
  // The record is of the 10th but the choices are for the 11th, so its closed tab is not added.
  await expect.poll(() => opcoes({ data, comanda: 'c' })).toEqual(['Comanda 1']);
});
