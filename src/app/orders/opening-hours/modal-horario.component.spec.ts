/*
 * Types an impossible time into the first row and expects a warning instead of a save, then types
 * a real one and expects the save to go through. The services are replaced by fixed values, with
 * today a Thursday that the single weekly rule covers.
 */
import { of } from 'rxjs';
import { userEvent } from 'vitest/browser';
import { mostrarCampos } from '../../../testing/formulario';
import { ModaisDeTeste } from '../../../testing/modais';
import { ModaisService } from '../../core/dialogs/modais.service';
import { HojeService } from '../../core/time/hoje.service';
import { HorariosService } from '../../restaurant/horarios.service';
import { ModalHorarioComponent } from './modal-horario.component';

it('saves no former time for one that could not be read', async () => {
  const modais = new ModaisDeTeste();
  const salvarHorarioAtendimentoDia = vi.fn(async () => true);
  const { fixture, achar } = mostrarCampos(
    ModalHorarioComponent,
    { provide: ModaisService, useValue: modais },
    { provide: HojeService, useValue: { hoje$: of('2027-01-14') } },
    {
      provide: HorariosService,
      useValue: {
        obterHorariosAtendimento: () => of([{ dias: [4], inicio: '11:00', termino: '15:00' }]),
        // Null means that nothing is stored; with undefined the component would go on waiting and
        // list no day.
        obterHorarioAtendimentoDia: () => of(null),
        salvarHorarioAtendimentoDia,
      },
    },
  );
  fixture.componentRef.setInput('fechar', vi.fn());
  await fixture.whenStable();
  const digitar = async (texto: string) => {
    achar('td:nth-of-type(2) .campo').click();
    await userEvent.keyboard(texto);
    (document.activeElement as HTMLElement).blur();
    // Queued before the save button is pressed, for the confirmation that comes ahead of the check
    // of the typed text.
    modais.respostas.push(true);
    await fixture.whenStable();
  };
  const salvar = () => achar('.operacoes ion-button').click();
  // Hour 25 and minute 75 do not exist, so the field keeps its former time and only its warning
  // tells that the text was refused.
  await digitar('2575');
  salvar();
  await expect.poll(() => modais.alertas.at(-1)).toContain('Horário inválido');
  expect(salvarHorarioAtendimentoDia).not.toHaveBeenCalled();

  await digitar('2200');
  // Its second press counts after a moment.
  await expect
    .poll(() => (salvar(), salvarHorarioAtendimentoDia), { interval: 500 })
    .toHaveBeenCalled();
});
