/*
 * Runs the message form in a real browser page and follows one user through three submits: a text
 * that is too short, a valid one, and another straight after it. Toasts are collected by a test
 * double of the dialog service, and emitted messages in an array.
 */
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { page, userEvent } from 'vitest/browser';
import { formularioPronto } from '../../../testing/formulario';
import { ModaisDeTeste } from '../../../testing/modais';
import { ModaisService } from '../../core/dialogs/modais.service';
import { FormEnviarMensagemComponent } from './form-enviar-mensagem.component';

it('sends a message as typed and empties the field; a second one has to wait', async () => {
  const modais = new ModaisDeTeste();
  TestBed.configureTestingModule({
    providers: [provideIonicAngular(), { provide: ModaisService, useValue: modais }],
  });
  const fixture = TestBed.createComponent(FormEnviarMensagemComponent);
  const enviadas: string[] = [];
  fixture.componentInstance.salvar.subscribe((mensagem) => enviadas.push(mensagem));
  const campo = page.getByRole('textbox', { name: 'Mensagem' });
  const enviar = async (texto: string) => {
    await userEvent.fill(campo, texto);
    await page.getByRole('button', { name: 'Enviar' }).click();
  };
  await formularioPronto();

  // One letter is below the minimum of two, so a toast appears and nothing is emitted.
  await enviar('a');
  await expect.poll(() => modais.toasts).toEqual(['Informe no mínimo 2 caractéres!']);
  // The outer spaces and the line break show that the text is not trimmed.
  await enviar(' Chego às 9h.\nAté! ');
  await expect.poll(() => enviadas).toEqual([' Chego às 9h.\nAté! ']);
  await expect.element(campo).toHaveValue('');

  await enviar('Estou aqui');
  // The list already holds one message, so polling would pass at once; the fixed pause gives a
  // wrongly emitted second one time to show up.
  await new Promise((pronto) => setTimeout(pronto, 800));
  expect(enviadas).toHaveLength(1);
  await expect.element(campo).toHaveValue('Estou aqui');
});
