/*
 * Cuts the line to the server and checks that the connection state notices it, recovers by itself,
 * and that a waiting server call ends in an error instead of hanging.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { cortarLinha } from '../../../testing/linha';
import { montarNucleo } from '../../../testing/nucleo';
import { seguir } from '../../../testing/seguir';
import { Conexao } from './conexao';

it('knows a dead line behind a living network, and when it is back', async () => {
  montarNucleo();
  const conexao = TestBed.inject(Conexao);
  const online = seguir(conexao.online$);
  expect(await conexao.responde()).toBe(true);

  const reparar = cortarLinha();
  expect(await conexao.responde()).toBe(false);
  expect([online.valor, conexao.online]).toEqual([false, false]);
  reparar();
  // Nobody asks here but the retry timer, every 3 seconds, and one question may take 5 more.
  await vi.waitFor(() => expect(online.valor).toBe(true), { timeout: 15_000 });
});

it('ends the wait for a server function on a dead line', async () => {
  const { banco, entrar } = montarNucleo();
  await entrar();
  onTestFinished(cortarLinha());
  await expect(firstValueFrom(banco.executarFuncao('salvarCadastro', {}))).rejects.toThrow(
    'confira se foi salvo',
  );
});
