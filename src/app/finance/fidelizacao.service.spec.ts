/*
 * Exercises the loyalty service against a seeded backend in which the signed-in user has one paid
 * visit worth 40 points in a Cashback programme. Each test builds its own setup through the shared
 * helper, overriding only the programme settings it cares about. Together they cover the spending
 * limit, the statement kept on the device and the reasons for refusing a spend.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { FidelizacaoService } from './fidelizacao.service';

const E = '/estabelecimentos/salao';

async function montar(config: object) {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  const usuario = await nucleo.entrar();
  // The given settings are spread last, so a test can replace even the format.
  await semear(nucleo.ambiente, {
    [E]: { id: 'salao', fusoHorario: 'UTC', funcionalidades: [Funcionalidades.fidelizacao] },
    [`${E}/config/fidelizacao`]: { formato: 'Cashback (R$)', ...config },
    [`${E}/agendamentos/1`]: {
      id: '1',
      estabelecimento: 'salao',
      usuario: usuario.id,
      situacao: 'Realizado',
      data: '2026-01-05',
      inicio: '09:00',
      situacaoPagamento: 'Pago',
      fidelizacao: { pontos: 40 },
    },
  });
  return { ...nucleo, usuario, fidelizacao: TestBed.inject(FidelizacaoService) };
}

it.each([
  ['no limit', { utilizacaoCliente: true }, { saldo: 40 }],
  ['a limit', { utilizacaoCliente: true, limiteUtilizacaoPorVez: 15 }, { saldo: 15 }],
  ['no use by clients', { utilizacaoCliente: false }, null],
])('tells what a client may spend at once with %s', async (_, cashback, esperado) => {
  const { fidelizacao, usuario } = await montar({ cashback });
  expect(await fidelizacao.consultarCashbackDisponviel(usuario.id)).toEqual(esperado);
});

it("keeps the own statement for an hour, and nobody else's", async () => {
  const { fidelizacao, usuario, ambiente } = await montar({ apenasRegistrosCliente: true });
  const saldo = async (cliente: string, cache: boolean) =>
    (await fidelizacao.consultarPontuacaoCliente(cliente, cache))?.at(-1)?.saldo;
  // This first read fills the device copy that the next steps depend on.
  expect(await saldo(usuario.id, true)).toBe(40);
  await semear(ambiente, { [`${E}/agendamentos/1`]: null });
  // Still 40 although the visit is gone, because the answer comes from the device.
  expect(await saldo(usuario.id, true)).toBe(40);
  // Another client's id does not match the kept copy, so the backend is asked.
  expect(await saldo('outro', true)).toBeUndefined();
  expect(await saldo(usuario.id, false)).toBeUndefined();
  expect(await firstValueFrom(fidelizacao.pontuarCliente())).toMatchObject({
    funcionario: false,
    apenasCliente: true,
    cashback: true,
  });
});

it('refuses cashback that the client does not have, or that is more than there is to pay', async () => {
  const { fidelizacao, usuario } = await montar({});
  const gasto = (pontos: number) => ({ usuario: usuario.id, fidelizacao: { pontos } });
  const motivo = (pontos: number, antes: number | null, resto: number) =>
    fidelizacao.motivoSemPontos(gasto(pontos), antes === null ? null : gasto(antes), resto);
  expect(await motivo(-40, null, 10)).toBeNull();
  expect(await motivo(-41, null, 9)).toBe('O cliente tem somente R$ 40,00 de cashback!');
  // The 5 already spent on the stored visit count as available: 41 - 5 = 36, within 40.
  expect(await motivo(-41, -5, 9)).toBeNull();
  // 30 is within the balance, but a negative rest is refused before the balance is read.
  expect(await motivo(-30, null, -1)).toBe('O cashback é maior do que o valor a pagar!');
  // Positive points are earned, not spent, so nothing is checked.
  expect(await motivo(60, null, 0)).toBeNull();
  // Nobody waits for an answer that does not come.
  vi.spyOn(fidelizacao, 'consultarPontuacaoCliente').mockReturnValue(new Promise(() => undefined));
  // The time limit yields null instead of a statement, and an unknown balance refuses nothing.
  expect(await motivo(-41, null, 9)).toBeNull();
});
