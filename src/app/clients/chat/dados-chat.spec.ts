/*
 * Guards the marking of messages against a slow server: a second message must be marked while the
 * call for the first is still open, and the first must not be sent again.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { ClientesService } from '../clientes.service';
import { DadosChat } from './dados-chat';

const ANA = '/estabelecimentos/e/clientes/ana';

it('marks a message as read that comes while the server is still answering for the one before', async () => {
  const { ambiente, banco, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  const escrever = (id: string) =>
    semear(ambiente, {
      [`${ANA}/mensagens/${id}`]: {
        id,
        usuario: 'ana',
        mensagem: id,
        dataCadastro: new Date(),
        dataVisualizacao: null,
      },
    });
  await semear(ambiente, {
    '/estabelecimentos/e': { id: 'e', nome: 'Loja' },
    [ANA]: { usuario: 'ana', nome: 'Ana' },
  });
  await escrever('a');
  await entrar({ estabelecimentos: { e: { profissional: true } } });

  const clientes = TestBed.inject(ClientesService);
  // Kept so that the replacement can still do the real write. It is called without the service in
  // front, so it must not take its `this` from the call.
  const marcar = clientes.setarVisualizacaoMensagens;
  const chamadas: string[][] = [];
  let responder = () => {};
  Object.assign(clientes, {
    setarVisualizacaoMensagens: async (cliente: string, ids: string[]) => {
      chamadas.push(ids);
      await marcar(cliente, ids);
      // The first call writes its data but does not return until `responder` is called, which
      // imitates an answer that is slow to come.
      if (chamadas.length === 1) await new Promise<void>((pronto) => (responder = pronto));
    },
  });
  // `DadosChat` uses `inject`, which works only inside an injection context.
  const leitura = TestBed.runInInjectionContext(() => new DadosChat('ana')).leitura$.subscribe();
  const lida = async (id: string) =>
    (await banco.obterDocServer<{ dataVisualizacao: unknown }>(`${ANA}/mensagens/${id}`))
      ?.dataVisualizacao;
  await vi.waitFor(async () => expect(await lida('a')).toBeTruthy());
  await escrever('b');
  // Would time out if the calls were queued, since the first has not ended yet.
  await vi.waitFor(async () => expect(await lida('b')).toBeTruthy());
  responder();
  // The second call names only 'b', although the list still contained 'a' when it was made or
  // shortly before.
  expect(chamadas).toEqual([['a'], ['b']]);
  leitura.unsubscribe();
});
