import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { ModalReplicarComponent } from './modal-replicar.component';

const E = '/estabelecimentos/salao';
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
  await vi.waitFor(() => expect(modal['replicas']().map(({ id }) => id)).toEqual(['2']));

  Object.assign(modais, { abrirPopover: async () => ({ role: 'replicar', data: 'Semanal' }) });
  modais.respostasAlerta.push({ role: 'quantidade', data: { values: { quantidade: '3' } } });
  await modal['replicar'](new Event('click'), base);
  expect(modal['alteracoes']().map((linha) => linha.getRawValue().data)).toEqual([dia(22)]);
});
