/*
 * Checks how clinical records and assessments are saved with their pictures: where the pictures
 * go, what happens when an upload fails, and what remains when two people write the same record at
 * once or one of them is offline. The saves take as second argument the record as the screen last
 * read it, null when there was none, and the outcome depends on it. `semear` plays the colleague
 * who writes straight to the server, `ficarSemRede` takes the device offline, and `lerAoVivo`
 * reads as an open screen would.
 */
import { TestBed } from '@angular/core/testing';
import { filter, firstValueFrom, type Observable } from 'rxjs';
import { semear } from '../../testing/backend';
import { cortarLinha } from '../../testing/linha';
import { montarNucleo } from '../../testing/nucleo';
import type { BancoDadosService } from '../core/data/banco-dados.service';
import { ImagensService } from '../core/files/imagens.service';
import { ClientesService } from './clientes.service';
import type { Prontuario } from './prontuario.model';
import { ProntuariosService } from './prontuarios.service';

/**
 * The establishment has a bucket of its own; the first test expects the name 'fotos' to reach the
 * upload.
 */
const CLINICA = {
  id: 'e',
  bucketAmazonS3: 'fotos',
  funcionalidades: ['Integração - Amazon S3'],
};
/**
 * A picture fresh from the device: it has its content but no id yet.
 */
const nova = { mimeType: 'image/jpeg', base64: 'x' };

it('keeps clinical pictures in the bucket of the establishment, and writes nothing without them', async () => {
  const { ambiente, banco, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(ambiente, {
    '/estabelecimentos/e': CLINICA,
  });
  const diego = await entrar({ estabelecimentos: { e: { administrador: true } } });
  // Stands in for the upload. Every picture gets the id 'i', so the stored ones differ by their
  // keys alone.
  const enviar = vi
    .spyOn(TestBed.inject(ImagensService), 'salvarImagem')
    .mockImplementation(async (doc) => ({ id: 'i', doc, caminho: 'i.jpeg' }));
  const ler = (caminho: string) => banco.obterDocServer(`/estabelecimentos/e/${caminho}`);

  const prontuarios = TestBed.inject(ProntuariosService);
  await prontuarios.salvarProntuario({ id: 'a', descricao: 'Texto', imagens: [nova, nova] });
  // The pictures went in as a list but are stored as a map, here under the keys 0 and 1.
  const prontuario = await ler('prontuariosAtendimento/a');
  expect(prontuario).toMatchObject({
    descricao: 'Texto',
    usuario: diego.id,
    data: expect.anything(),
    imagens: { 0: { id: 'i' }, 1: { id: 'i' } },
  });
  expect(enviar).toHaveBeenCalledWith(
    '/estabelecimentos/e/prontuariosAtendimento/a',
    expect.objectContaining({ extras: { bucketAmazonS3: 'fotos' } }),
  );

  // So the next press knows its own picture again when an answer got lost.
  expect(prontuarios.idsEnviados([nova, { id: 'outra' }])).toContain('i');

  const clientes = TestBed.inject(ClientesService);
  const avaliacao = { id: 'b', diagnostico: 'Bom', imagens: [] };
  await clientes.salvarAvaliacaoCliente('ana', avaliacao);
  // An empty list of pictures is stored as null.
  expect(await ler('clientes/ana/avaliacoes/b')).toMatchObject({ imagens: null });
  // From here on each upload fails.
  enviar.mockRejectedValue(new Error('Sem espaço'));
  await expect(
    clientes.salvarAvaliacaoCliente('ana', { ...avaliacao, diagnostico: 'Mau', imagens: [nova] }),
  ).rejects.toThrow('Sem espaço');
  // The failed picture held back the new text as well: 'Mau' was not written, so no record claims
  // less than its author saved.
  expect(await ler('clientes/ana/avaliacoes/b')).toMatchObject({ diagnostico: 'Bom' });
});

it('keeps the pictures that two people add to one record at the same moment', async () => {
  const { ambiente, banco, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(ambiente, {
    '/estabelecimentos/e': CLINICA,
    '/estabelecimentos/e/prontuariosAtendimento/a': { id: 'a', descricao: 'Texto', imagens: null },
    '/estabelecimentos/e/clientes/ana/avaliacoes/b': { id: 'b', diagnostico: 'Bom' },
  });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const prontuarios = TestBed.inject(ProntuariosService);
  const clientes = TestBed.inject(ClientesService);
  // Both people start from the same reading, so each save is compared with a state that the other
  // one is just changing.
  const prontuario = await lerAoVivo(prontuarios.obterProntuario('a'));
  const avaliacao = await lerAoVivo(clientes.obterAvaliacaoCliente('ana', 'b'));

  // The first save leaves the text as it was read and the second changes it. Whichever lands last,
  // 'Outro' has to stay, and neither may replace the other's picture.
  await Promise.all([
    prontuarios.salvarProntuario({ ...prontuario, imagens: [nova] }, prontuario),
    prontuarios.salvarProntuario(
      { ...prontuario, descricao: 'Outro', imagens: [nova] },
      prontuario,
    ),
    clientes.salvarAvaliacaoCliente('ana', { id: 'b', imagens: [nova] }, avaliacao),
    clientes.salvarAvaliacaoCliente('ana', { id: 'b', imagens: [nova] }, avaliacao),
  ]);
  for (const caminho of ['prontuariosAtendimento/a', 'clientes/ana/avaliacoes/b']) {
    const guardado = await banco.obterDocServer<Prontuario>(`/estabelecimentos/e/${caminho}`);
    // Two pictures mean that the two additions did not end up under the same key.
    expect(Object.values(guardado!.imagens!)).toHaveLength(2);
  }
  expect(await banco.obterDocServer('/estabelecimentos/e/prontuariosAtendimento/a')).toMatchObject({
    descricao: 'Outro',
  });
});

it('of two people who write the first record of a booking at the same moment, one is told', async () => {
  const { ambiente, banco, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(ambiente, { '/estabelecimentos/e': CLINICA });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const textos = ['Dor no ombro', 'Alergia a iodo'];
  // Null as second argument says that the screen saw no record yet, which is true for both when
  // they start.
  const salvos = await Promise.all(
    textos.map((descricao) =>
      TestBed.inject(ProntuariosService).salvarProntuario({ id: 'a', descricao }, null),
    ),
  );
  // One save gives a result, the other a falsy value and a message, so nobody believes that a lost
  // text was kept.
  expect(salvos.filter(Boolean)).toHaveLength(1);
  expect(modais.erros).toEqual([expect.stringContaining('outra pessoa')]);
  // Either may win, so the expected text is looked up by the place of the result: if the second
  // one succeeded, it is 'Alergia a iodo'.
  expect(await banco.obterDocServer('/estabelecimentos/e/prontuariosAtendimento/a')).toMatchObject({
    descricao: textos[salvos.findIndex(Boolean)],
  });
});

it('keeps the first record of a visit on the device when nobody answers', async () => {
  const { ambiente, banco, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await semear(ambiente, { '/estabelecimentos/e': CLINICA });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const prontuarios = TestBed.inject(ProntuariosService);
  // Read while there is a connection: after the cut, the establishment can come just from what the
  // device already holds.
  await banco.obterDocPromise('/estabelecimentos/e');
  const reparar = cortarLinha();
  const meu = { id: 'a', cliente: 'ana', descricao: 'Dor', imagens: [nova] };
  // A missing answer counts as saved here, and no error is shown.
  expect(await prontuarios.salvarProntuario(meu, null)).toBeTruthy();
  expect(modais.erros).toEqual([]);
  reparar();
  // The filter passes over readings that have no pictures yet.
  const lido = await lerAoVivo(
    prontuarios.obterProntuario('a').pipe(filter((um) => !!um?.imagens)),
  );
  expect(lido).toMatchObject({ descricao: 'Dor', cliente: 'ana' });
});

it('adds a first record that was written offline to the one that a colleague wrote meanwhile', async () => {
  const { ambiente, banco, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  const caminho = '/estabelecimentos/e/prontuariosAtendimento/a';
  await semear(ambiente, { '/estabelecimentos/e': CLINICA });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const prontuarios = TestBed.inject(ProntuariosService);
  const lidos: (Prontuario | null)[] = [];
  const leitura = prontuarios.obterProntuario('a').subscribe((lido) => lidos.push(lido));
  onTestFinished(() => leitura.unsubscribe());
  // The reading has to say that there is no record before the network goes; the save below builds
  // on that null.
  await vi.waitFor(() => expect(lidos).toEqual([null]));
  const texto = () => lidos.at(-1)?.descricao;
  await banco.obterDocPromise('/estabelecimentos/e');

  const voltar = await ficarSemRede(banco);
  const meu = { id: 'a', cliente: 'ana', descricao: 'Dor', imagens: [nova] };
  expect(await prontuarios.salvarProntuario(meu, null)).toBeTruthy();
  await vi.waitFor(() => expect(texto()).toBe('Dor'));
  // The second argument is now the reader's own offline text, so 'Dor no ombro' has to take the
  // place of 'Dor' and not be added to it.
  await prontuarios.salvarProntuario({ ...lidos.at(-1), descricao: 'Dor no ombro' }, lidos.at(-1));
  await vi.waitFor(() => expect(texto()).toBe('Dor no ombro'));
  const imagens = { 0: { id: 'i', doc: caminho, caminho: 'i.jpeg' } };
  // The colleague's record reaches the server while this device is offline and knows nothing of
  // it. Its picture takes key 0, which the offline one must not overwrite.
  await semear(ambiente, { [caminho]: { id: 'a', descricao: 'Alergia a iodo', imagens } });

  await voltar();
  // As in `comTextoInteiro`, the colleague's `descricao` comes first and the text kept in `textos`
  // follows on a new line.
  await vi.waitFor(() => expect(texto()).toBe('Alergia a iodo\nDor no ombro'));
  expect(Object.values(lidos.at(-1)!.imagens!)).toHaveLength(2);

  // The reading now holds both texts in one. By `mudancasTexto` the new text goes into `descricao`
  // and the ids in `textos` are removed; otherwise 'Dor no ombro' would be appended again at the
  // next reading.
  await prontuarios.salvarProntuario({ ...lidos.at(-1), descricao: 'Tudo' }, lidos.at(-1));
  expect(await banco.obterDocServer(caminho)).toMatchObject({ descricao: 'Tudo', textos: {} });
});

it('takes back a first record that was written offline, but not what a colleague wrote meanwhile', async () => {
  const { ambiente, banco, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  const caminho = (id: string) => `/estabelecimentos/e/prontuariosAtendimento/${id}`;
  await semear(ambiente, { '/estabelecimentos/e': CLINICA });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const prontuarios = TestBed.inject(ProntuariosService);
  await banco.obterDocPromise('/estabelecimentos/e');

  const voltar = await ficarSemRede(banco);
  // Both records are written and taken back offline. Later a colleague's record turns up for 'a'
  // but not for 'b', so the same deletion has to end in two ways.
  for (const id of ['a', 'b']) {
    await prontuarios.salvarProntuario({ id, descricao: 'Dor', imagens: [nova] }, null);
    const meu = await lerAoVivo(
      prontuarios.obterProntuario(id).pipe(filter((um) => !!um?.imagens)),
    );
    // It is given the record as read, and succeeds without a network.
    expect(await prontuarios.excluirProntuario(id, meu)).toBeTruthy();
  }
  const imagens = { 0: { id: 'i', doc: caminho('a'), caminho: 'i.jpeg' } };
  await semear(ambiente, { [caminho('a')]: { id: 'a', descricao: 'Alergia a iodo', imagens } });
  await voltar();
  await banco.aguardarEnvio();
  // Nobody else wrote 'b', so nothing of it may remain on the server.
  await vi.waitFor(async () => expect(await banco.obterDocServer(caminho('b'))).toBeNull());
  const dela = await lerAoVivo(prontuarios.obterProntuario('a'));
  // Of 'a' just the offline part goes: the colleague's text stands without 'Dor', and her picture
  // is still under key 0.
  expect(dela).toMatchObject({ descricao: 'Alergia a iodo', imagens });
});

/**
 * Takes the device offline for the database and the browser alike, and gives the function that
 * undoes it. The test has to call that function itself, or the following steps stay offline.
 */
async function ficarSemRede(banco: BancoDadosService): Promise<() => Promise<void>> {
  await banco.desconectar(true);
  // Set before the event, so that a listener which looks at `navigator.onLine` already finds
  // false.
  const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  return async () => {
    // The same order on the way back: first the real value, then the event, and the database last.
    rede.mockRestore();
    window.dispatchEvent(new Event('online'));
    await banco.desconectar(false);
  };
}

/** As a screen does, which is open meanwhile. */
async function lerAoVivo<T>(registro$: Observable<T | null>): Promise<T> {
  // This subscription stays open until the test ends, since `firstValueFrom` drops its own after
  // the first value. Null readings are skipped, so for a record that does not come the promise
  // stays pending instead of giving null.
  const leitura = registro$.subscribe();
  onTestFinished(() => leitura.unsubscribe());
  return (await firstValueFrom(registro$.pipe(filter((registro) => !!registro))))!;
}
