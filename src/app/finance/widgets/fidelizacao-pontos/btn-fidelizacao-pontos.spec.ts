/*
 * Runs the button against a seeded backend and checks the text it shows. The table covers the
 * number format under each loyalty setting, a client without movement and a disabled programme,
 * while the last test follows a balance through a cancellation. Signing in comes before seeding,
 * because the user's id has to be in the bookings and is then given to the component as the
 * client.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../../testing/backend';
import { montarNucleo } from '../../../../testing/nucleo';
import { Funcionalidades } from '../../../core/enums/estabelecimento';
import { MeusHorariosService } from '../../../scheduling/meus-horarios.service';
import { BtnFidelizacaoPontosComponent } from './btn-fidelizacao-pontos.component';

const E = '/estabelecimentos/salao';

// A null `esperado` means that no button may appear; any other value is the trimmed text of the
// button. A null `formato` seeds no settings, which must still give points.
it.each([
  ['points', [Funcionalidades.fidelizacao], 'Pontos', 12.5, '12.5'],
  ['cashback', [Funcionalidades.fidelizacao], 'Cashback (R$)', 12.5, '12,50'],
  ['points and no settings', [Funcionalidades.fidelizacao], null, 12.5, '12.5'],
  ['no movement yet', [Funcionalidades.fidelizacao], 'Pontos', null, ''],
  ['no loyalty programme', [], 'Pontos', 12.5, null],
])('shows the balance with %s', async (_, funcionalidades, formato, pontos, esperado) => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  const { id: usuario } = await entrar();
  await semear(ambiente, {
    [E]: { id: 'salao', fusoHorario: 'UTC', funcionalidades },
    [`${E}/config/fidelizacao`]: formato ? { formato } : null,
    [`${E}/agendamentos/1`]: {
      id: '1',
      estabelecimento: 'salao',
      usuario,
      situacao: 'Realizado',
      data: '2026-01-05',
      inicio: '09:00',
      situacaoPagamento: 'Pago',
      fidelizacao: { pontos },
    },
  });
  const tela = TestBed.createComponent(BtnFidelizacaoPontosComponent);
  tela.componentRef.setInput('cliente', usuario);
  const botao = () => (tela.nativeElement as HTMLElement).querySelector('button');
  if (esperado === null) {
    // Long enough for the others to appear.
    await new Promise((resolve) => setTimeout(resolve, 500));
    // Polling for null would pass at once, before anything had loaded, so the absence is checked
    // once after the wait.
    expect(botao()).toBeNull();
  } else {
    await expect.poll(() => botao()?.textContent?.trim()).toBe(esperado);
  }
});

it('shows the cashback that a cancelled booking gives back', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  const { id: usuario } = await entrar();
  // What the two bookings share; they differ in state, date and the sign of their points.
  const agendamento = { estabelecimento: 'salao', usuario, inicio: '09:00' };
  await semear(ambiente, {
    [E]: {
      id: 'salao',
      fusoHorario: 'UTC',
      funcionalidades: [Funcionalidades.fidelizacao],
      mostrarBotaoCancelamento: true,
    },
    [`${E}/config/fidelizacao`]: { formato: 'Cashback (R$)' },
    [`${E}/agendamentos/1`]: {
      ...agendamento,
      id: '1',
      situacao: 'Realizado',
      data: '2026-01-05',
      situacaoPagamento: 'Pago',
      fidelizacao: { pontos: 40 },
    },
    [`${E}/agendamentos/2`]: {
      ...agendamento,
      id: '2',
      situacao: 'Confirmado',
      data: '2099-01-05',
      dataHoraInicio: new Date('2099-01-05T09:00Z'),
      fidelizacao: { pontos: -10 },
    },
  });
  const tela = TestBed.createComponent(BtnFidelizacaoPontosComponent);
  tela.componentRef.setInput('cliente', usuario);
  const saldo = () => (tela.nativeElement as HTMLElement).textContent?.trim();
  // The 40 earned by the paid booking less the 10 spent on the confirmed one. Waiting for this
  // first also makes sure that the old balance was on show before the cancellation.
  await expect.poll(saldo).toBe('30,00');
  await TestBed.inject(MeusHorariosService).cancelarAgendamento('salao', '2');
  // The -10 no longer counts. Nothing is set on the component in between, so the cancellation
  // itself has to lead to a new reading.
  await expect.poll(saldo).toBe('40,00');
});
