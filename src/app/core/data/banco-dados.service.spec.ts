/*
 * Runs the database service against a seeded back end and checks what is stored, what readers
 * receive and what people are told. Tests seed with semear, act through banco and look at the
 * server's state with obterDocServer. A lost network is played by cutting the client, by a false
 * navigator.onLine, or by spies that hold or spoil requests. A restart is a reset test module and
 * a second montarNucleo with the same ambiente and a persistent cache, so what the first one left
 * on the device is found again.
 */
import { TestBed } from '@angular/core/testing';
import { Actions, ofActionDispatched } from '@ngxs/store';
import { filter, firstValueFrom, merge, take, toArray } from 'rxjs';
import { semear } from '../../../testing/backend';
import { cortarLinha } from '../../../testing/linha';
import { montarNucleo } from '../../../testing/nucleo';
import { AtualizarAutenticacao } from '../identity/auth.actions';
import { Conexao } from './conexao';
import { EdicoesRecusadas } from './edicoes-recusadas';
import { FirestoreService } from './firestore.service';
import { onde, ordenar } from './query';
import type { Escrita } from './writes';

/** Only general administrators write and read here. */
const CONTATOS = '/site/tarvo/contatos';

// The spies sit on window, navigator and XMLHttpRequest, so one left behind would disturb the
// network of the next test.
afterEach(() => vi.restoreAllMocks());

it('writes only what was given', async () => {
  const { banco, entrar } = montarNucleo();
  await entrar({ administradorGeral: true });
  const caminho = '/cidades/a';
  const ler = () => banco.obterDocServer(caminho);

  // The name "a.b" must stay one field and not become a path into "a", and a top-level name that
  // ends in $ is left out of both the record and the result.
  const nova = { nome: 'Assis', uf: 'SP', mapa: { x: 1 }, 'a.b': 1, opcoes$: 'never stored' };
  expect(await banco.setarAtualizarValor(caminho, nova)).toEqual({
    id: 'a',
    nome: 'Assis',
    uf: 'SP',
    mapa: { x: 1 },
    'a.b': 1,
  });
  // A merge treats each top-level field by itself: mapa is replaced whole, so x goes; null is
  // stored as null; undefined removes uf; "a.b" is not mentioned and stays. The $ rule does not
  // reach into mapa, where y$ is kept.
  await banco.setarAtualizarValor(caminho, { mapa: { y$: 1 }, nome: null, uf: undefined });
  expect(await ler()).toEqual({ id: 'a', nome: null, mapa: { y$: 1 }, 'a.b': 1 });

  // setarValor replaces the record, so mapa and "a.b" are gone afterwards.
  await banco.setarValor(caminho, { nome: 'Avaré' });
  expect(await ler()).toEqual({ id: 'a', nome: 'Avaré' });
  expect(await banco.removerValor(caminho)).toBe(true);
  expect(await ler()).toBeNull();
});

it('reads lists live, narrowed by steps', async () => {
  const { banco, ambiente } = montarNucleo();
  const cidade = (nome: string, uf: string) => ({ nome, uf });
  await semear(ambiente, {
    '/cidades/1': cidade('Santos', 'SP'),
    '/cidades/2': cidade('Niterói', 'RJ'),
    '/cidades/3': cidade('Assis', 'SP'),
  });
  // Subscribed before the fourth city exists, and ended by take(2): the list as it was, then the
  // list with the new city in its sorted place. Niterói is kept out by the uf condition.
  const listas = firstValueFrom(
    banco
      .obterDocs<{ nome: string }>('/cidades', [onde('uf', '==', 'SP'), ordenar('nome')], false)
      .pipe(take(2), toArray()),
  );
  // A read in between gives the first list time to arrive; if Bauru were already in it, the second
  // list would not come.
  await banco.obterDocPromise('/cidades/1', false);
  await semear(ambiente, { '/cidades/4': cidade('Bauru', 'SP') });
  expect((await listas).map((lista) => lista?.map(({ nome }) => nome))).toEqual([
    ['Assis', 'Santos'],
    ['Assis', 'Bauru', 'Santos'],
  ]);
});

it('does not take the records that the device happens to know for the whole list', async () => {
  const { banco, ambiente } = montarNucleo();
  await semear(ambiente, {
    '/cidades/a': { nome: 'Assis' },
    '/cidades/b': { nome: 'Bauru' },
  });
  // From here on the device knows one of the two cities, which is what a list answered too early
  // would contain.
  await banco.obterDocPromise('/cidades/b');

  // Not even where the server takes its time.
  let soltar!: () => void;
  const solto = new Promise<void>((resolve) => (soltar = resolve));
  const buscar = window.fetch;
  vi.spyOn(window, 'fetch').mockImplementation((...pedido) => solto.then(() => buscar(...pedido)));
  // Only the interval clock is faked; setTimeout stays real, for the pause below and for the
  // database client.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const lista = firstValueFrom(banco.obterDocs('/cidades'));
  await new Promise((resolve) => setTimeout(resolve, 200));
  // Five seconds pass for whatever runs by interval while the server's answer is still held back.
  // A list taken from the device would settle now with one city instead of two.
  vi.advanceTimersByTime(5_000);
  soltar();
  expect(await lista).toHaveLength(2);
});

it('does not take for missing what the device remembers as missing', async () => {
  const ler = async ({ banco }: ReturnType<typeof montarNucleo>) => [
    await banco.obterDocPromise<{ nome: string }>('/cidades/a'),
    ...(await firstValueFrom(
      banco.obterDocs<{ nome: string }>('/cidades', [onde('uf', '==', 'SP')]),
    ))!,
  ];
  // The first start asks for a record and for a list while neither has anything, so the persistent
  // cache remembers both as empty. The spread of the empty list leaves just the null of the
  // record.
  const ontem = montarNucleo({ cachePersistente: true });
  const { ambiente } = ontem;
  expect(await ler(ontem)).toEqual([null]);
  await semear(ambiente, { '/cidades/a': { nome: 'Assis', uf: 'SP' } });

  TestBed.resetTestingModule();
  // The same ambiente leads to the same cache, and the city seeded in the meantime must win over
  // the remembered absence in both kinds of read.
  const hoje = montarNucleo({ ambiente, cachePersistente: true });
  expect(await ler(hoje)).toMatchObject([{ nome: 'Assis' }, { nome: 'Assis' }]);
});

it('tells at once what was missing a moment ago, but asks anew after a change of its own', async () => {
  const { banco, entrar } = montarNucleo();
  await entrar({ administradorGeral: true });
  const ler = () => banco.obterDocPromise('/cidades/a');
  expect(await ler()).toBeNull();
  // With the client cut off, a quick null can come only from what was remembered. If the read
  // waited for the server, the timer would win the race with its text after a second.
  await banco.desconectar(true);
  const tarde = new Promise((resolve) => setTimeout(resolve, 1_000, 'asked the server'));
  expect(await Promise.race([ler(), tarde])).toBeNull();
  await banco.desconectar(false);

  // The service's own write has to end the remembered absence, otherwise the next read would still
  // say null.
  await banco.gravarTudo([{ operacao: 'setar', caminho: '/cidades/a', valor: { nome: 'Assis' } }]);
  expect(await ler()).toMatchObject({ nome: 'Assis' });
});

it('asks anew for what only counted as missing because nobody could be asked', async () => {
  const { ambiente, banco } = montarNucleo();
  const ler = () => banco.obterDocPromise('/cidades/a');
  // Two things make the device offline here: the browser says so, and the client is cut off. Both
  // are undone before the last read.
  const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  await banco.desconectar(true);
  // This null means that nobody could be asked, so it must not be remembered like an answer of the
  // server. The read that insists on the server rejects instead of answering null.
  expect(await ler()).toBeNull();
  await expect(banco.obterDocServer('/cidades/a')).rejects.toThrow(/^Sem conexão/);
  await semear(ambiente, { '/cidades/a': { nome: 'Assis' } });

  rede.mockRestore();
  await banco.desconectar(false);
  expect(await ler()).toMatchObject({ nome: 'Assis' });
});

it('says "none" offline only of what the server has said so', async () => {
  const primeiro = montarNucleo({ cachePersistente: true });
  const { ambiente } = primeiro;
  const ler = (uf: string) => primeiro.banco.obterDocs('/cidades', [onde('uf', '==', uf)]);
  // These two reads are answered by the server and kept on the device; the RJ list and the
  // categorias record are not asked for until the app is offline.
  expect(await firstValueFrom(ler('SP'))).toEqual([]);
  expect(await primeiro.banco.obterDocPromise('/opcoes/cidades')).toBeNull();

  TestBed.resetTestingModule();
  const { banco } = montarNucleo({ ambiente, cachePersistente: true });
  await TestBed.inject(Conexao).cortar(true);
  const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  // Holds the latest value of each stream under its name. A stream that stays silent leaves no
  // key, which tells "no answer yet" from "none".
  const lidos: Record<string, unknown> = {};
  const leituras = {
    lida: banco.obterDocs('/cidades', [onde('uf', '==', 'SP')]),
    nuncaLida: banco.obterDocs('/cidades', [onde('uf', '==', 'RJ')]),
    opcoes: banco.obterDoc('/opcoes/cidades', true, true),
    opcoesNuncaLidas: banco.obterDoc('/opcoes/categorias', true, true),
  };
  for (const [nome, leitura$] of Object.entries(leituras)) {
    leitura$.subscribe((lido) => (lidos[nome] = lido));
  }
  await vi.waitFor(() => expect(lidos).toHaveProperty('opcoes'));
  // Half a second for a wrong answer to show up, since silence cannot be waited for directly.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(lidos).toEqual({ lida: [], opcoes: null });

  rede.mockRestore();
  await TestBed.inject(Conexao).cortar(false);
  // Back online, the two silent streams answer by themselves, without a new subscription.
  await vi.waitFor(() =>
    expect(lidos).toEqual({ lida: [], nuncaLida: [], opcoes: null, opcoesNuncaLidas: null }),
  );
});

it('goes on reading from the device once the app is cut off for good', async () => {
  const ontem = montarNucleo({ cachePersistente: true });
  const { ambiente } = ontem;
  await semear(ambiente, { '/cidades/a': { nome: 'Assis', uf: 'SP' } });
  await ontem.banco.obterDocPromise('/cidades/a');

  TestBed.resetTestingModule();
  const { banco } = montarNucleo({ ambiente, cachePersistente: true });
  const ler = () => [
    banco.obterDocPromise('/cidades/a', false),
    firstValueFrom(banco.obterDocs('/cidades', [onde('uf', '==', 'SP')])).then((l) => l![0]),
  ];
  // Two reads are under way when the cut comes and two more are asked after it; the four of them
  // must find the city on the device.
  const antes = ler();
  await banco.desconectar(true);
  // A list that stays empty offers it.
  await TestBed.inject(Conexao).reconectar();
  const assis = expect.objectContaining({ nome: 'Assis' });
  expect(await Promise.all([...antes, ...ler()])).toEqual([assis, assis, assis, assis]);
  await expect(banco.obterDocServer('/cidades/a')).rejects.toThrow(/^Sem conexão/);
});

it('shows a failed write once, and resolves with null', async () => {
  const { banco, entrar, modais } = montarNucleo();
  await entrar();
  const negado = 'Você não tem permissão para salvar estas informações!';
  // The person signed in here is no administrator, so the server refuses this write; silencioso
  // keeps the message back but not the null.
  expect(await banco.setarValor(`${CONTATOS}/1`, { nome: 'x' }, { silencioso: true })).toBeNull();
  expect(modais.erros).toEqual([]);
  expect(await banco.setarValor('/cidades/a', { nome: 'x' })).toBeNull();
  expect(await banco.atualizarValor('/cidades/a', { nome: 'x' })).toBeNull();
  expect(modais.erros.slice(0, 1)).toEqual([negado]);
  // Two writes that were not silent give two messages, one for each.
  expect(modais.erros).toHaveLength(2);
});

it('refuses writes and functions of an expired version, and logs them all the same', async () => {
  const { banco, entrar, modais, mudarCasca } = montarNucleo();
  await entrar({ administradorGeral: true });
  // The log goes through the lower service, so the spy sees the log entries, while the refused
  // operations themselves do not get that far.
  const escritas = vi.spyOn(TestBed.inject(FirestoreService), 'setarValor');
  mudarCasca({ bloqueado: true });

  const mensagem = 'Operação não pode ser realizada, atualize seu aplicativo!';
  expect(await banco.setarValor('/cidades/a', { nome: 'x' })).toBeNull();
  expect(modais.erros).toEqual([mensagem]);
  await expect(
    firstValueFrom(banco.executarFuncao('gerarCustomToken', { idToken: 'segredo' })),
  ).rejects.toThrow(mensagem);

  await vi.waitFor(() => expect(escritas).toHaveBeenCalledTimes(2));
  expect(escritas.mock.calls.map(([, registro]) => registro)).toMatchObject([
    { operacao: 'setar', caminho: '/cidades/a', valor: { nome: 'x' }, versao: '0.17.5' },
    { operacao: 'funcao', caminho: 'gerarCustomToken', valor: {} },
  ]);
  // An empty object in toMatchObject accepts any fields, so the check above does not show that
  // idToken was left out; this one does.
  expect(JSON.stringify(escritas.mock.calls)).not.toContain('segredo');
  expect(await banco.obterDocServer('/cidades/a')).toBeNull();
});

describe('several records of one press', () => {
  // A merge into one city, with a $ field that must not be stored, as in single writes.
  const cidade = (id: string, uf = 'SP'): Escrita => ({
    operacao: 'setarAtualizar',
    caminho: `/cidades/${id}`,
    valor: { uf, opcoes$: 'never stored' },
  });

  it('are stored all or none, in groups that are never split, and logged without secrets', async () => {
    const { banco, entrar, modais } = montarNucleo();
    await entrar({ administradorGeral: true });
    const gravacoes = vi.spyOn(TestBed.inject(FirestoreService), 'gravarTudo');
    // An update needs an existing record, so this write makes its whole group fail. City "a",
    // written together with it, must not be stored either, and both count as not saved.
    const falta: Escrita = { operacao: 'atualizar', caminho: '/cidades/falta', valor: { uf: 'x' } };
    expect(await banco.gravarTudo([cidade('a'), falta])).toBeNull();
    expect(await banco.obterDocServer('/cidades/a')).toBeNull();
    expect(modais.erros).toEqual([
      'Não foi possível salvar: o registro não existe mais! 2 de 2 registros não foram salvos.',
    ]);

    // 251 pairs make 502 records, and the failing one makes 503. The first 250 pairs fill a batch
    // of 500, which is stored and reported as progress. The last pair shares the second batch with
    // the failing record, so 3 of 503 are lost: 249b exists and 250a does not.
    const pares = Array.from({ length: 251 }, (_, i) => [cidade(`${i}a`), cidade(`${i}b`)]);
    const avancos: number[] = [];
    const aoAvancar = (feitos: number) => avancos.push(feitos);
    // Tells how many records each group stands for: 251 times 2, and 1 for the last.
    const contagem = [...pares.map(() => 2), 1];
    expect(await banco.gravarTudo([...pares, [falta]], { aoAvancar, contagem })).toBeNull();
    expect(avancos).toEqual([500]);
    expect(modais.erros.at(-1)).toContain('3 de 503 registros não foram salvos.');
    expect(await banco.obterDocServer('/cidades/249b')).toEqual({ id: '249b', uf: 'SP' });
    expect(await banco.obterDocServer('/cidades/250a')).toBeNull();

    const registro = { token: 'segredo', nome: 'x' };
    await banco.gravarTudo([{ operacao: 'setar', caminho: '/cidades/t', valor: registro }]);
    // The log is written after gravarTudo has resolved, so its call is waited for. It wraps the
    // write as the value of a log record, without the token.
    await vi.waitFor(() =>
      expect(gravacoes.mock.lastCall![0]).toMatchObject([
        { valor: { operacao: 'setar', caminho: '/cidades/t', valor: { nome: 'x' } } },
      ]),
    );
    expect(JSON.stringify(gravacoes.mock.lastCall)).not.toContain('segredo');
  });

  it('fail when no answer comes, instead of keeping the person waiting', async () => {
    const { banco, entrar, modais } = montarNucleo();
    await entrar({ administradorGeral: true });
    // A request that is never sent brings neither an answer nor an error, so only a time limit can
    // end the wait.
    const rede = vi.spyOn(XMLHttpRequest.prototype, 'send').mockReturnValue();
    vi.useFakeTimers();
    // Undone even when an expectation fails; later tests would otherwise hang on clocks that stand
    // still.
    onTestFinished(() => {
      vi.useRealTimers();
      rede.mockRestore();
    });
    const gravado = banco.gravarTudo([cidade('a')]);
    // The async form lets promises settle between timers, which a chain of waits needs in order to
    // reach its limit.
    await vi.advanceTimersByTimeAsync(33_000);
    expect(await gravado).toBeNull();
    // It may be stored all the same.
    expect(modais.erros).toEqual([expect.stringContaining('confira se foi salvo')]);
  });

  // The columns after the name say whether the batch reaches the server, whether a later read can
  // be answered, and which message is expected. Found on the server counts as saved, not found as
  // failed, and if the read fails too the result stays open and the message asks the person to
  // check.
  it.each([
    ['only the answers get lost', true, true, null],
    ['nothing arrives', false, true, 'Sem conexão .* 2 de 2 registros não foram salvos'],
    [
      'nobody can ask',
      true,
      false,
      'confira se foi salvo .* 2 de 2 registros estão sem confirmação',
    ],
  ])('are looked for on the server when %s', async (_, chega, responde, erro) => {
    const { banco, entrar, modais } = montarNucleo();
    await entrar({ administradorGeral: true });
    const enviar = XMLHttpRequest.prototype.send;
    const perder = function (this: XMLHttpRequest, corpo: unknown) {
      if (String(corpo).includes('cidades/nova')) {
        // An own property hides the status of the request. The client reads 0, a network failure,
        // although the server may well have stored the batch.
        Object.defineProperty(this, 'status', { value: 0 });
        // Opening the request again gives it another address, so the batch does not reach the
        // database.
        if (!chega) this.open('POST', '/nowhere');
      }
      enviar.call(this, corpo as string);
    };
    const rede = vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(perder);
    const leitura = vi.spyOn(window, 'fetch');
    // Reads use fetch and batches use XMLHttpRequest, so one can fail while the other works.
    if (!responde) leitura.mockRejectedValue(new TypeError('Failed to fetch'));
    const gravado = await banco.gravarTudo([cidade('nova-a'), cidade('nova-b')]);
    rede.mockRestore();
    leitura.mockRestore();
    expect(gravado).toBe(erro ? null : true);
    expect(modais.erros).toEqual(erro ? [expect.stringMatching(erro)] : []);
    // The database client comes back by itself.
    const lida = await vi.waitFor(() => banco.obterDocServer('/cidades/nova-a'), 20_000);
    // In the third case the records are there although the result was null: the message spoke of
    // missing confirmation, not of failure.
    expect(!!lida).toBe(chega);
  });

  it('fail at once offline, and nothing is kept for later', async () => {
    const { banco, entrar, modais } = montarNucleo();
    await entrar({ administradorGeral: true });
    const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    const inicio = performance.now();
    expect(await banco.gravarTudo([cidade('a')])).toBeNull();
    // With a network they wait half a minute.
    expect(performance.now() - inicio).toBeLessThan(15_000);
    expect(modais.erros).toEqual([expect.stringContaining('Sem conexão')]);
    rede.mockRestore();
    // With the network back, a batch put aside for later would turn up here.
    expect(await banco.obterDocServer('/cidades/a')).toBeNull();
  });

  it('are decided from what is stored: who comes second is told, a lost answer pays once', async () => {
    const { ambiente, banco, entrar, modais } = montarNucleo();
    await entrar({ administradorGeral: true });
    await semear(ambiente, { '/cidades/conta': { pago: 0 } });
    // The function gets the stored account and decides: a text refuses and is shown to the person,
    // a list of writes is stored together. The account is marked in the same step as the payment,
    // so whoever comes second finds pago set.
    const pagar = (id: string) =>
      banco.conferirEGravar<[{ pago: number }]>(['/cidades/conta'], ([conta]) =>
        conta!.pago
          ? 'Já foi pago!'
          : [
              { operacao: 'atualizar', caminho: '/cidades/conta', valor: { pago: 1 } },
              {
                operacao: 'setar',
                caminho: `/cidades/${id}`,
                valor: { valor: 10, data: banco.dataServidor() },
              },
            ],
      );

    // The server stores the payment, but its answer never arrives.
    const enviar = XMLHttpRequest.prototype.send;
    let perdidas = 0;
    vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(function (
      this: XMLHttpRequest,
      corpo,
    ) {
      // The counter rises with each request that carries the field, and the first of them loses
      // its answer. A count of 1 at the end therefore also proves that the payment was not sent a
      // second time.
      if (String(corpo).includes('"pago"') && !perdidas++) {
        Object.defineProperty(this, 'status', { value: 0 });
      }
      enviar.call(this, corpo);
    });
    // The payment was stored, so the lost answer must end in success. Merely deciding again would
    // find pago set and tell the payer that it was already paid.
    expect(await pagar('a')).toBe(true);
    expect(perdidas).toBe(1);
    expect(modais.erros).toEqual([]);

    expect(await pagar('b')).toBeNull();
    expect(modais.erros).toEqual(['Já foi pago!']);
    expect(await banco.obterDocServer('/cidades/b')).toBeNull();
  });
});

it('keeps a write of an offline device, sends it after a restart, and shows a later refusal', async () => {
  const primeiro = montarNucleo({ cachePersistente: true });
  const { ambiente } = primeiro;
  await primeiro.entrar({ administradorGeral: true });
  // The client is cut off and, below, the browser reports no network, so the writes resolve with
  // their records from the device.
  await TestBed.inject(Conexao).cortar(true);
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  expect(await primeiro.banco.setarValor('/cidades/a', { nome: 'Assis' })).toMatchObject({
    id: 'a',
  });
  expect(await primeiro.banco.setarValor('/cidades/b', { nome: 'Bauru' })).toMatchObject({
    id: 'b',
  });
  // Two writes were kept but the notice appears once.
  expect(primeiro.modais.toasts).toEqual(['Salvo neste aparelho, será enviado!']);

  TestBed.resetTestingModule();
  // Brings back navigator.onLine, without which the restarted app would still take itself for
  // offline and send nothing.
  vi.restoreAllMocks();
  const segundo = montarNucleo({ ambiente, cachePersistente: true });
  await vi.waitFor(
    async () =>
      expect(await segundo.banco.obterDocServer('/cidades/b')).toMatchObject({ nome: 'Bauru' }),
    { interval: 200 },
  );

  await TestBed.inject(Conexao).cortar(true);
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  // Offline the device accepts this write, even though the server will refuse it; the refusal
  // comes after the reconnection.
  expect(await segundo.banco.setarValor('/opcoes/x', { nome: 'x' })).toMatchObject({ id: 'x' });
  const edicoes = TestBed.inject(EdicoesRecusadas);
  // Writes made while enviando is set belong to that edit. So y and z share one alert, while x,
  // made before, is told as a plain error.
  edicoes.enviando = { tela: '/x', titulo: 'X', valores: {}, alterados: [] };
  for (const nome of ['y', 'z']) await segundo.banco.setarValor(`/opcoes/${nome}`, { nome });
  edicoes.enviando = null;
  expect(segundo.modais.erros).toEqual([]);
  await TestBed.inject(Conexao).cortar(false);
  await vi.waitFor(() => expect(segundo.modais.erros).toHaveLength(1));
  // Those of an edit screen give it back, once.
  await segundo.banco.obterDocServer('/cidades/b');
  await vi.waitFor(() =>
    expect(segundo.modais.alertas).toEqual([expect.stringContaining('permissão')]),
  );
});

it('tells after a restart of what the server refuses then, once for each edit and by its name', async () => {
  const primeiro = montarNucleo({ cachePersistente: true });
  const { ambiente, banco } = primeiro;
  await primeiro.entrar();
  await banco.desconectar(true);
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const agendamento = { titulo: async () => 'Vera, 05/01 às 09:00', abrir: async () => undefined };
  // Both writes go out under one edit, whose title must survive the restart to name it in the
  // alert.
  await TestBed.inject(EdicoesRecusadas).enviar(agendamento, () =>
    Promise.all(['x', 'y'].map((nome) => banco.setarValor(`/opcoes/${nome}`, { nome }))),
  );
  // This removal belongs to no edit and is told with an empty title. The silent write after it is
  // refused as well but gives no alert, which leaves two alerts for four refused writes.
  await banco.removerValor('/cidades/a');
  await banco.setarValor('/cidades/b', {}, { silencioso: true });

  TestBed.resetTestingModule();
  vi.restoreAllMocks();
  const segundo = montarNucleo({ ambiente, cachePersistente: true });
  const alerta = vi.spyOn(segundo.modais, 'alerta');
  // As the first screen does.
  void segundo.banco.obterDocPromise('/cidades/a');
  const motivo = expect.stringContaining('você não tem mais permissão');
  await vi.waitFor(() =>
    expect(alerta.mock.calls).toEqual([
      [motivo, 'Vera, 05/01 às 09:00'],
      [motivo, ''],
    ]),
  );
  // The notes about pending writes lie in localStorage under this prefix. They have to go once the
  // refusals are told, or the next start could tell them again.
  const nomes = `guardado/firestore/${ambiente.firebase.projectId}`;
  await vi.waitFor(() => expect(Object.keys(localStorage).join()).not.toContain(nomes));
});

it('does not bring back as a few fields what somebody deleted while this device was offline', async () => {
  const { ambiente, banco, entrar, modais } = montarNucleo();
  await entrar({ administradorGeral: true });
  await semear(ambiente, { '/cidades/a': { nome: 'Assis', uf: 'SP', 'a.b': 1 } });
  const lidas: unknown[] = [];
  // An open reading lets the device know that the record exists, which decides below whether a
  // merge may create it.
  const leitura = banco.obterDoc('/cidades/a').subscribe((lida) => lidas.push(lida));
  await vi.waitFor(() => expect(lidas).toHaveLength(1));
  // For a known record the merge still has to remove uf on undefined and treat "a.b" as one field.
  await banco.setarAtualizarValor('/cidades/a', { nome: 'Avaré', uf: undefined, 'a.b': 2 });
  expect(await banco.obterDocServer('/cidades/a')).toEqual({ id: 'a', nome: 'Avaré', 'a.b': 2 });

  await banco.desconectar(true);
  const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  expect(await banco.setarAtualizarValor('/cidades/a', { uf: 'PR' })).toMatchObject({ id: 'a' });
  // Deletes the city on the server while the merge of uf waits on the device. Sent as a plain
  // merge it would create a city with nothing but uf.
  await semear(ambiente, { '/cidades/a': null });
  rede.mockRestore();
  await banco.desconectar(false);
  await vi.waitFor(() =>
    expect(modais.erros).toEqual(['Não foi possível salvar: o registro não existe mais!']),
  );
  // The open reading now brings null, so the device knows that the record is gone and the next
  // merge may create it.
  await vi.waitFor(() => expect(lidas.at(-1)).toBeNull());

  // Who sees that it is gone may make it anew.
  await banco.setarAtualizarValor('/cidades/a', { nome: 'Apiaí' });
  expect(await banco.obterDocServer('/cidades/a')).toEqual({ id: 'a', nome: 'Apiaí' });
  leitura.unsubscribe();
});

it('waits for a slow server, which may refuse what is still on the screen, but not for one out of reach', async () => {
  const { banco, entrar, modais } = montarNucleo();
  await entrar();
  // As the screen does that edits it.
  const leitura = banco.obterDoc('/cidades/a').subscribe();
  onTestFinished(() => leitura.unsubscribe());
  await banco.obterDocPromise('/cidades/a');
  let soltar!: () => void;
  const solto = new Promise<void>((resolve) => (soltar = resolve));
  const buscar = window.fetch;
  // Holds back only the requests that carry writes; reads go through, so the server is slow to
  // store but plainly within reach.
  vi.spyOn(window, 'fetch').mockImplementation(async (pedido, opcoes) => {
    if ((pedido as Request).url?.includes('/Write/')) await solto;
    return buscar(pedido, opcoes);
  });
  // The database client's own clocks go on.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  let salvo: unknown = 'waiting';
  const salvar = () => banco.setarValor('/cidades/a', { nome: 'x' }).then((r) => (salvo = r));

  const lento = salvar();
  // Thirteen seconds pass on the interval clock, with an answer from the server after each step.
  // As long as it answers, the write must not be called saved on the device, because a refusal can
  // still come and be shown.
  for (const ms of [3_000, 5_000, 5_000]) {
    vi.advanceTimersByTime(ms);
    // The server answers what was asked before it.
    await banco.obterDocServer('/cidades/outra');
  }
  expect(salvo).toBe('waiting');
  soltar();
  expect(await lento).toBeNull();
  expect(modais.erros).toEqual(['Você não tem permissão para salvar estas informações!']);
  expect(modais.toasts).toEqual([]);

  // The device believes to be online, and hears nothing.
  onTestFinished(cortarLinha());
  // The same write with the line cut, while navigator.onLine is left as it was: silence is the
  // sign of a lost server.
  const fora = salvar();
  vi.advanceTimersByTime(3_000);
  // What the device answered by itself would be there by now.
  await new Promise((resolve) => setTimeout(resolve, 200));
  // After six seconds without an answer the write resolves with its record and the notice that it
  // will be sent. Thirteen were not enough above, where answers kept coming.
  vi.advanceTimersByTime(3_000);
  expect(await fora).toMatchObject({ id: 'a' });
  expect(modais.toasts).toEqual(['Salvo neste aparelho, será enviado!']);
});

it('lets denied reads share one refresh, and goes on once somebody else signs in', async () => {
  const { ambiente, banco, entrar } = montarNucleo();
  await semear(ambiente, {
    [`${CONTATOS}/1`]: { nome: 'Ana' },
    [`${CONTATOS}/2`]: { nome: 'Bia' },
  });
  await entrar();
  // Counts the refreshes of the identity that the denied reads ask for.
  let atualizacoes = 0;
  TestBed.inject(Actions)
    .pipe(ofActionDispatched(AtualizarAutenticacao))
    .subscribe(() => atualizacoes++);

  // Three readers, two of them on the same record; the person signed in may read neither record.
  const leituras = ['1', '2', '1'].map((id) =>
    banco.obterDoc<{ nome: string }>(`${CONTATOS}/${id}`),
  );
  // Nulls are skipped, so this ends when each of the three streams has brought its record.
  const lidos = firstValueFrom(merge(...leituras).pipe(filter(Boolean), take(3), toArray()));
  // The first is followed at once; the next one waits half a minute.
  await vi.waitFor(() => expect(atualizacoes).toBe(2));
  // A different phone number makes this another person. The streams opened before must ask again
  // for that person by themselves.
  await entrar({ administradorGeral: true }, '+5511999990002');
  expect((await lidos).map(({ nome }) => nome).sort()).toEqual(['Ana', 'Ana', 'Bia']);
  // Three denied reads cost two refreshes, and the new sign-in adds none.
  expect(atualizacoes).toBe(2);
});

it('passes on what a server function and the REST API answer', async () => {
  const { banco } = montarNucleo();
  await expect(firstValueFrom(banco.executarFuncao('naoExiste', {}))).rejects.toMatchObject({
    message: expect.any(String),
  });
  expect(await firstValueFrom(banco.consultarApi('/horario', { time: 0 }))).toMatchObject({
    time: expect.any(Number),
  });
  expect(await firstValueFrom(banco.consultarApi(''))).toBeNull();

  const console_ = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const token = 'eyJhbGciOiJub25lIn0.eyJzdWIiOiJ4In0.';
  // The path ends in a token, as the paths of ApiEstabelecimentoService do. The failed request is
  // logged, and the log must not repeat that part.
  expect(await firstValueFrom(banco.consultarApi(`/nada/${token}`))).toBeNull();
  expect(JSON.stringify(console_.mock.calls)).not.toContain(token);
  // The third argument turns the null of a failure into an error with a message.
  await expect(firstValueFrom(banco.consultarApi('/nada', null, true))).rejects.toThrow(/./);
});

it('fails a server function at once without a network, with a message for people', async () => {
  const { banco, entrar } = montarNucleo();
  await entrar();
  // Each request fails at once, as in a browser without a network; the caller must get a readable
  // message and not the browser's own text.
  vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  const inicio = performance.now();
  await expect(firstValueFrom(banco.executarFuncao('salvarCadastro', {}))).rejects.toThrow(
    'Sem conexão',
  );
  // Nothing waits and tries again.
  expect(performance.now() - inicio).toBeLessThan(15_000);
});
