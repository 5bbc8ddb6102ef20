/*
 * Takes the card dialog through a save that fails and one that succeeds. In between, the form has
 * to keep its content and the dialog has to stay open; at the end the caller gets the new id, and
 * the full number has reached no log.
 */
import { TestBed } from '@angular/core/testing';
import { montarNucleo } from '../../../testing/nucleo';
import { ModalCartoesComponent } from './modal-cartoes.component';

it('answers with the new card, and keeps what was typed until it is saved', async () => {
  const { entrar, modais } = montarNucleo();
  // Watched from before the dialog exists, so that the last check covers the failed save, too.
  const registros = [vi.spyOn(console, 'error'), vi.spyOn(console, 'warn')];
  const fechar = vi.fn();
  const tela = TestBed.createComponent(ModalCartoesComponent);
  tela.componentRef.setInput('adicionar', true);
  tela.componentRef.setInput('fechar', fechar);
  await tela.whenStable();
  const titulo = () => tela.nativeElement.querySelector('ion-title').textContent;
  expect(titulo()).toBe('Adicionar Cartão');

  const modal = tela.componentInstance;
  const cartao = { numero: '4111 1111 1111 1111', titular: 'ANA LIMA', validade: '12/39' };
  modal['formulario'].setValue(cartao);
  // Nobody is signed in yet.
  await modal['salvarCartao']();
  expect(modais.erros).toEqual(['Não foi possível salvar o cartão, tente novamente!']);
  expect(modal['formulario'].getRawValue()).toEqual(cartao);
  expect(fechar).not.toHaveBeenCalled();

  await entrar();
  await modal['salvarCartao']();
  expect(fechar).toHaveBeenCalledWith({ role: 'salvar', data: expect.any(String) });
  // The list comes through a stream of its own, which may deliver the new card after the dialog
  // has answered.
  await vi.waitFor(() => expect(modal['cartoes']()).toHaveLength(1));
  expect(modal['cartoes']()).toMatchObject([{ numero: '**** **** **** 1111', bandeira: 'Visa' }]);
  expect(JSON.stringify(registros.map(({ mock }) => mock.calls))).not.toContain('4111');
});
