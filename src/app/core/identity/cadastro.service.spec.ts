/*
 * Runs the account service on the set-up that montarNucleo gives. One test signs somebody in,
 * seeds cards, reads them as options and removes one; the other sends a message with nobody signed
 * in.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { CadastroService } from './cadastro.service';

it("offers the person's own saved cards, and lets go of them", async () => {
  const { ambiente, entrar } = montarNucleo();
  const cadastro = TestBed.inject(CadastroService);
  const { id } = await entrar();
  const visa = { numero: '**** 1111', titular: 'ANA', bandeira: 'visa', validade: '03/29' };
  // The second card belongs to another profile, so the single option expected below also shows
  // that the list is bound to the signed-in person.
  await semear(ambiente, {
    [`/usuarios/${id}/cartoes/a`]: { id: 'a', ...visa },
    '/usuarios/outra/cartoes/b': { id: 'b', ...visa },
  });
  const { numero, ...extras } = visa;
  // The stream may first answer from before the seeding, so the read is repeated until the card is
  // there.
  await vi.waitFor(async () =>
    expect(await firstValueFrom(cadastro.obterOpcoesCartoes())).toEqual([
      { valor: 'a', label: numero, extras },
    ]),
  );
  expect(await cadastro.excluirCartao('a')).toBe(true);
  expect(await firstValueFrom(cadastro.obterCartoes())).toEqual([]);
});

it('takes a message of somebody who is signed out', async () => {
  const { modais } = montarNucleo();
  const mensagem = { usuario: null, nome: 'Rui', telefone: '(11) 98888-7777', mensagem: 'Olá' };
  expect(await TestBed.inject(CadastroService).enviarMensagemAplicativo(mensagem)).toMatchObject({
    ...mensagem,
    emailEnviado: false,
  });
  expect(modais.erros).toEqual([]);
});
