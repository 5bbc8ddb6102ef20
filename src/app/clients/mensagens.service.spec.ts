/*
 * Runs the chat through `ClientesService` against a seeded backend. One test follows a single
 * conversation, from its first reading to a message sent without a network and then to the mark of
 * being read; the other checks the staff's list of conversations. Both keep a live reading with
 * `seguir` and look at its `valor`. Answers arrive in their own time, so the checks wait until the
 * reading shows what they expect.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { seguir } from '../../testing/seguir';
import { Conexao } from '../core/data/conexao';
import { ClientesService } from './clientes.service';
import { novaMensagem } from './conversa.rules';

it('shows a message that waits for the network, sends it once, and tells when it was read', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  // Signed in before seeding, because the paths below carry her id.
  const ana = await entrar();
  const arquivo = `/estabelecimentos/e/clientes/${ana.id}`;
  await semear(ambiente, {
    '/estabelecimentos/e': { id: 'e', nome: 'Loja' },
    [arquivo]: { usuario: ana.id, nome: 'Ana', dataUltimoAcesso: new Date() },
    ...Object.fromEntries(
      Array.from({ length: 40 }, (_, i) => [
        `${arquivo}/mensagens/${i}`,
        {
          id: `${i}`,
          usuario: 'diego',
          mensagem: `${i}`,
          dataCadastro: new Date(2026, 0, 1, 0, i),
        },
      ]),
    ),
  });
  const clientes = TestBed.inject(ClientesService);
  const conversa = seguir(clientes.obterMensagensCliente(ana.id));
  // Of 40 messages, one a minute, the latest 30 are read, which are 10 to 39, and turned round so
  // that the newest stands last.
  await vi.waitFor(() => expect(conversa.valor?.length).toBe(30));
  expect([conversa.valor![0].mensagem, conversa.valor!.at(-1)!.mensagem]).toEqual(['10', '39']);

  // Whoever has no place on the staff's list speaks for the house.
  expect(await firstValueFrom(conversa.valor![0].usuario$)).toMatchObject({ label: 'Loja' });

  const conexao = TestBed.inject(Conexao);
  await conexao.cortar(true);
  // Not awaited, so that the test can look at the message while the connection is still cut.
  void clientes.adicionarMensagemCliente(ana.id, novaMensagem('Oi', ana.id, ana.id, null));
  const ultima = () => conversa.valor!.at(-1)!;
  await vi.waitFor(() => expect(ultima()).toMatchObject({ mensagem: 'Oi', status: 'Enviando' }));
  await conexao.cortar(false);
  await vi.waitFor(() => expect(ultima().status).toBe('Enviada'));
  // The id is made on the device before the write, so what the server confirms is the same
  // document and not a second 'Oi'.
  expect(conversa.valor!.filter(({ mensagem }) => mensagem === 'Oi')).toHaveLength(1);

  // Both ids go into one call, but Ana wrote 'Oi' herself: '39', which came from the staff, turns
  // to 'Lida' and hers stays 'Enviada'.
  await clientes.setarVisualizacaoMensagens(ana.id, ['39', ultima().id]);
  await vi.waitFor(() => expect(conversa.valor!.at(-2)!.status).toBe('Lida'));
  expect(ultima().status).toBe('Enviada');
});

it('lists the clients who have written or were written to, the latest first', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  // The client's file is seeded without `ultimaMensagem` or the time that the list is ordered by;
  // the test relies on both being filled in from the message.
  const mensagem = (cliente: string, hora: number) => ({
    [`/estabelecimentos/e/clientes/${cliente}`]: { usuario: cliente, nome: cliente },
    [`/estabelecimentos/e/clientes/${cliente}/mensagens/m`]: {
      usuario: cliente,
      mensagem: `De ${cliente}`,
      dataCadastro: new Date(2026, 0, 1, hora),
    },
  });
  // 'calado' has no message, hence no time of a last one, and must not appear in the list.
  await semear(ambiente, {
    '/estabelecimentos/e/clientes/calado': { usuario: 'calado' },
    ...mensagem('ana', 9),
    ...mensagem('bia', 10),
  });
  await entrar({ estabelecimentos: { e: { profissional: true } } });
  const conversas = seguir(TestBed.inject(ClientesService).obterConversasClientes());
  await vi.waitFor(() =>
    expect(conversas.valor).toMatchObject([
      { usuario: 'bia', ultimaMensagem: 'De bia', mensagensNovasParaEstabelecimento: true },
      { usuario: 'ana' },
    ]),
  );
  expect(conversas.valor).toHaveLength(2);
});
