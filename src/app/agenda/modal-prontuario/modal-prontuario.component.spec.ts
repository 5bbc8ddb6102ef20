/*
 * Takes a record through a refused save and back. The first dialog saves into a stub, and the
 * reopening callback handed to that stub supplies the inputs of a second dialog, whose description
 * must equal what was typed.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { EdicoesRecusadas } from '../../core/data/edicoes-recusadas';
import { ModalProntuarioComponent } from './modal-prontuario.component';

const E = '/estabelecimentos/clinica';

async function abrir(entradas: object) {
  const tela = TestBed.createComponent(ModalProntuarioComponent);
  const todas = { ...entradas, fechar: async () => undefined };
  for (const [nome, valor] of Object.entries(todas)) tela.componentRef.setInput(nome, valor);
  tela.autoDetectChanges();
  const modal = tela.componentInstance;
  // Waits for loading to end and the templates to arrive; the first template, being truthy, is
  // also the result.
  const modelo = await vi.waitUntil(() => !modal['carregando']() && modal['modelos']()?.[0]);
  return { tela, modal, modelo, campos: modal['formulario'].controls };
}

it('brings back what was refused as it was, the text of a template once', async () => {
  const { ambiente, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'clinica' } });
  await semear(ambiente, {
    [E]: { id: 'clinica', nome: 'Clínica', fusoHorario: 'UTC' },
    [`${E}/agendamentos/visita`]: {
      id: 'visita',
      estabelecimento: 'clinica',
      agendas: ['a'],
      data: '2026-01-05',
      inicio: '09:00',
    },
    [`${E}/modelosProntuariosAtendimento/m`]: { id: 'm', nome: 'Pele', descricao: 'Pele: ' },
  });
  await entrar({ estabelecimentos: { clinica: { administrador: true } } });
  // The stub never runs the callback that stores, and its null counts as not saved.
  const enviar = vi.spyOn(TestBed.inject(EdicoesRecusadas), 'enviar').mockResolvedValue(null);
  const { campos, modal, modelo, tela } = await abrir({ id: 'visita' });
  campos.modelo.setValue(modelo);
  campos.descricao.setValue('Pele: sensível');
  await modal['salvar']();
  tela.destroy();

  const [edicao] = enviar.mock.calls[0];
  if ('abrir' in edicao) await edicao.abrir();
  // The inputs that reopening passed on are used for a fresh component, as a real dialog would get
  // them.
  const outra = await abrir(modais.modaisAbertos[0].entradas as object);
  await outra.tela.whenStable();
  // The template comes back as null, so its listener adds nothing to a text that already begins
  // with it.
  expect(outra.campos.descricao.value).toBe('Pele: sensível');
});
