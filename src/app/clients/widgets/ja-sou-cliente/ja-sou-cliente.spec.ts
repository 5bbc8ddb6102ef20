/*
 * Takes the widget through its three texts against a seeded establishment: the offer to sign in,
 * then the offer to become a client, then nothing once the client record is stored.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../../testing/backend';
import { montarNucleo } from '../../../../testing/nucleo';
import { EstabelecimentosState } from '../../../shell/states/estabelecimentos.state';
import { JaSouClienteComponent } from './ja-sou-cliente.component';

it('lets a visitor sign in, and who is signed in become a client once', async () => {
  const { ambiente, banco, entrar, modais } = montarNucleo({
    casca: { estabelecimento: 'e' },
    estados: [EstabelecimentosState],
  });
  await semear(ambiente, { '/estabelecimentos/e': { id: 'e' } });
  const tela = TestBed.createComponent(JaSouClienteComponent);
  tela.autoDetectChanges();
  const elemento = tela.nativeElement as HTMLElement;
  // Each text is waited for, since sign-in and the new record reach the screen some time after the
  // call.
  const mostra = (texto: string) =>
    vi.waitFor(() => expect(elemento.textContent?.trim()).toBe(texto));

  await mostra('Fazer Login');
  const { id } = await entrar();
  await mostra('Já sou cliente');

  // The answer is queued before the click, so that it is there when the dialog asks.
  modais.respostas.push(true);
  elemento.querySelector('ion-button')!.click();
  await mostra('');
  expect(await banco.obterDocServer(`/estabelecimentos/e/clientes/${id}`)).toMatchObject({
    usuario: id,
    dataUltimoAcesso: expect.anything(),
  });
});
