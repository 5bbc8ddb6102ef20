/*
 * Renders two bookings at the same time as separate rows and checks that each row holds its own
 * client's answer.
 */
import { TestBed } from '@angular/core/testing';
import { montarNucleo } from '../../../../testing/nucleo';
import type { Agendamento } from '../../../scheduling/agendamento.model';
import { linhasAgendamentos, linhasPartidas } from '../../../scheduling/registros-agenda.rules';
import { RegistroAgendamentoComponent } from './registro-agendamento.component';

it('shows what each client of a shared time has answered beside that client', async () => {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await nucleo.entrar({ administradorGeral: true });
  const agendamento = (id: string, valor: string) =>
    ({
      id,
      data: '2027-01-14',
      inicio: '09:00',
      termino: '10:00',
      agendas: ['ana'],
      servicos: ['yoga'],
      situacao: 'Confirmado',
      cliente: { nome: id },
      informativos: [{ id: 'alergia', titulo: 'Alergia', valor, mostrar: true }],
    }) as Agendamento;
  // The bookings differ only in client and answer, so they share one time, which is then parted
  // into a row for each client.
  const linhas = linhasPartidas(
    linhasAgendamentos([agendamento('Rui', 'Látex'), agendamento('Lia', 'Iodo')]),
  );

  const textos = linhas.map((linha) => {
    const fixture = TestBed.createComponent(RegistroAgendamentoComponent);
    fixture.componentRef.setInput('registro', linha);
    // Line breaks become spaces because `.` in the patterns below does not match them.
    return () => (fixture.nativeElement as HTMLElement).innerText.replace(/\s+/g, ' ');
  });
  await expect.poll(textos[0]).toMatch(/09:00.*Rui.*Alergia: Látex/);
  // The lookahead fails if 09:00 stands anywhere in the text: only the first row of a shared time
  // shows its start.
  await expect.poll(textos[1]).toMatch(/^(?!.*09:00).*Lia.*Alergia: Iodo/);
});
