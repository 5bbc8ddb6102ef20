/*
 * Checks the stage list of a booking and the dialog that corrects one stage, each on its own. The
 * list gets its dialog answers from a queue in the test double, and the dialog gets a fake fechar
 * that collects what it is closed with. Both run on the same seeded establishment with three
 * agendas.
 */
import { TestBed } from '@angular/core/testing';
import { page, userEvent } from 'vitest/browser';
import { semear } from '../../../../testing/backend';
import { formularioPronto } from '../../../../testing/formulario';
import { montarNucleo } from '../../../../testing/nucleo';
import { Funcionalidades } from '../../../core/enums/estabelecimento';
import type { EtapaAgendamento } from '../../agendamento.model';
import { CampoEtapasAgendamentoComponent } from './campo-etapas-agendamento.component';
import { ModalCampoEtapasAgendamentoComponent } from './modal-campo-etapas-agendamento.component';

const E = '/estabelecimentos/salao';
const LAVAR: EtapaAgendamento = {
  id: 'lavar',
  nome: 'Lavar',
  servico: 'corte',
  nomeServico: 'Corte',
  agenda: 'ana',
  inicio: '09:00',
  termino: '09:30',
  duracao: '00:30',
  editavel: true,
};

async function montar() {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  const agenda = (id: string, nome: string) => ({
    [`${E}/agenda/${id}`]: { id, nome, ativa: true },
  });
  await semear(nucleo.ambiente, {
    [E]: { id: 'salao', fusoHorario: 'UTC', funcionalidades: [Funcionalidades.agendamentos] },
    ...agenda('ana', 'Ana'),
    ...agenda('bia', 'Bia'),
    ...agenda('caio', 'Caio'),
    [`${E}/etapasServicos/lavar`]: { id: 'lavar', nome: 'Lavar', agendas: ['ana', 'bia'] },
  });
  await nucleo.entrar({ administradorGeral: true });
  return nucleo;
}

it('opens a stage that may be changed, and takes the answer into the order of time', async () => {
  const { modais } = await montar();
  const fixture = TestBed.createComponent(CampoEtapasAgendamentoComponent);
  const campo = fixture.componentInstance;
  const cortar = { ...LAVAR, id: 'cortar', nome: 'Cortar', inicio: '09:30', termino: '10:00' };
  // Its id equals its service, so it counts as a whole service and not as a stage; it is also
  // locked against changes.
  const cadeira = { ...cortar, id: 'corte', agenda: 'caio', editavel: false };
  campo.writeValue([LAVAR, cortar, cadeira]);
  const mudancas: unknown[] = [];
  campo.registerOnChange((valor) => mudancas.push(valor));

  await expect.element(page.getByText('Caio')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Caio' })).toBeDisabled();
  // The button is disabled, but the method is called directly here: it has to refuse by itself.
  await campo.abrirModal(2, cadeira);
  expect(modais.modaisAbertos).toEqual([]);

  const depois = { ...LAVAR, inicio: '10:00', termino: '10:30' };
  // The answers are used up in this order: the first opening is cancelled and changes nothing, the
  // second one saves.
  modais.respostasModal.push({ role: 'cancelar' }, { role: 'salvar', data: depois });
  await campo.abrirModal(0, LAVAR);
  expect(mudancas).toEqual([]);
  await campo.abrirModal(0, LAVAR);
  // The stage moved from 09:00 to 10:00 and so goes last. The other two share 09:30 to 10:00,
  // where the editable one comes first.
  expect(mudancas).toEqual([[cortar, cadeira, depois]]);
});

it('offers the agendas that perform the stage', async () => {
  await montar();
  const fixture = TestBed.createComponent(ModalCampoEtapasAgendamentoComponent);
  const respostas: unknown[] = [];
  fixture.componentRef.setInput('etapa', LAVAR);
  fixture.componentRef.setInput('fechar', async (resposta: unknown) => respostas.push(resposta));
  // No dialog surrounds the component here, so it needs a size of its own to be visible and
  // clickable.
  (fixture.nativeElement as HTMLElement).style.cssText = 'display: block; height: 600px';

  await page.getByRole('button', { name: 'Bia' }).click();
  // Bia has been pressed by now, so the options are loaded and Caio's absence means something.
  expect(page.getByRole('button', { name: 'Caio' }).elements()).toEqual([]);
  // The mask turns the digits into 00:45, and the end moves from 09:30 to 09:45 with it.
  await userEvent.fill(page.getByLabelText('Duração (Horas:Minutos)'), '0045');
  await formularioPronto();
  await page.getByRole('button', { name: 'Salvar' }).click();
  const data = { ...LAVAR, agenda: 'bia', duracao: '00:45', termino: '09:45' };
  await expect.poll(() => respostas).toEqual([{ role: 'salvar', data }]);
});
