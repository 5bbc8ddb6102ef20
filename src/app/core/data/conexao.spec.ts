import { TestBed } from '@angular/core/testing';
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
  await vi.waitFor(() => expect(online.valor).toBe(true), { timeout: 15_000 });
});
