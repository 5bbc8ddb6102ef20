/*
 * Tries the message field in a real browser, both for what it emits and for how tall it may grow.
 */
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { page, userEvent } from 'vitest/browser';
import { FormEnviarMensagemComponent } from './form-enviar-mensagem.component';

it('sends each message once as typed, also two in a row, and empties the field', async () => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular()] });
  const fixture = TestBed.createComponent(FormEnviarMensagemComponent);
  const enviadas: string[] = [];
  fixture.componentInstance.salvar.subscribe((mensagem) => enviadas.push(mensagem));
  const campo = page.getByRole('textbox', { name: 'Mensagem' });
  const botao = page.getByRole('button', { name: 'Enviar' });

  // Only one character is left after trimming, which is below the minimum of two.
  await userEvent.fill(campo, 'a ');
  await expect.element(botao).toBeDisabled();
  await userEvent.fill(campo, ' Chego às 9h.\nAté! ');
  // The second click finds the field already emptied and sends nothing, while spaces and the line
  // break of the first arrive untouched.
  await botao.dblClick();
  await expect.element(campo).toHaveValue('');
  await userEvent.fill(campo, 'Estou aqui');
  await botao.click();
  await expect.poll(() => enviadas).toEqual([' Chego às 9h.\nAté! ', 'Estou aqui']);

  // However long, it leaves room for the conversation, and the button in reach.
  await userEvent.fill(campo, 'Linha\n'.repeat(90));
  await expect.element(campo).toHaveValue('Linha\n'.repeat(90));
  // Gives the field a frame to grow before it is measured; its limit of 40vh must keep it under
  // half the window.
  await new Promise(requestAnimationFrame);
  expect((fixture.nativeElement as HTMLElement).offsetHeight).toBeLessThan(innerHeight / 2);
});
