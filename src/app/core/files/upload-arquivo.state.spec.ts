/*
 * Exercises the upload queue from end to end against a local back end, with whole application
 * instances playing the part of browser tabs. `abrirAba` builds such a tab; what tabs have in
 * common is what the browser keeps for the page: the stored queue, the file contents, the locks
 * and the channel. A file goes from `salvarImagem` or `salvarAnexo` into the queue, and stays
 * there until `conectar` lets the tab run uploads. When it has arrived, the queue dispatches one
 * of the two test actions, and `TesteState` writes the record. Tests therefore wait for an empty
 * queue before they read records, since an entry leaves only after its record is written.
 */
import { inject, Injectable, provideZonelessChangeDetection } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import { Action, provideStore, State, Store } from '@ngxs/store';
import { connectAuthEmulator, getAuth, signInWithCustomToken } from 'firebase/auth';
import { filter, firstValueFrom } from 'rxjs';
import { ambienteDeTeste, criarIdentidade, ENDERECO, semear } from '../../../testing/backend';
import { BancoDadosService } from '../data/banco-dados.service';
import { CACHE_EM_MEMORIA, Firebase } from '../data/firebase';
import { StorageFirebaseService, type ConteudoEnvio } from '../data/storage-firebase.service';
import { LocalStorage } from '../device/local-storage';
import { ModaisService } from '../dialogs/modais.service';
import {
  AMBIENTE,
  BLOQUEAR_BD_SELECTOR,
  FN_UPLOAD_ANEXO,
  FN_UPLOAD_IMAGEM,
  USUARIO_SELECTOR,
} from '../tokens';
import { AtualizarAutenticacao } from '../identity/auth.actions';
import { AnexosService } from './anexos.service';
import type { Arquivo } from './arquivo.model';
import type { Anexo, Imagem } from './imagem.model';
import { ImagensService } from './imagens.service';
import {
  AdicionarArquivo,
  RealizarUpload,
  RemoverArquivo,
  type ResultadoUpload,
} from './upload-arquivo.actions';
import { UploadArquivoState } from './upload-arquivo.state';

const ambiente = ambienteDeTeste();
const DOC = '/usuarios/ana';

/**
 * Built by the `FN_UPLOAD_IMAGEM` factory below, and dispatched by the queue once the storage has
 * given an address.
 */
class SalvouImagem {
  static readonly type = 'SalvouImagem';
  constructor(readonly payload: ResultadoUpload) {}
}
class SalvouAnexo {
  static readonly type = 'SalvouAnexo';
  constructor(readonly payload: ResultadoUpload) {}
}

/** Does what the shell does with a file that has arrived. */
@State({ name: 'TesteState', defaults: {} })
@Injectable()
class TesteState {
  private readonly imagens = inject(ImagensService);
  private readonly anexos = inject(AnexosService);

  /**
   * The promise has to be returned: the queue waits for it, and a rejected write is what makes it
   * keep the entry. `extras` is split off so that it does not end up in the record.
   */
  @Action(SalvouImagem)
  salvouImagem(_: unknown, { payload: { extras: _extras, ...imagem } }: SalvouImagem) {
    return this.imagens.salvouImagem(imagem);
  }

  @Action(SalvouAnexo)
  salvouAnexo(_: unknown, { payload: { extras: _extras, ...anexo } }: SalvouAnexo) {
    return this.anexos.salvouAnexo(anexo);
  }
}

/** What a dead tab would still like to write never gets there. */
@Injectable()
class StorageDaAba extends LocalStorage {
  /**
   * Set when the tab is closed. `mudarFila` reads the stored queue before it changes it, so a
   * failing read also stops the write that would follow.
   */
  morta = false;
  override async get<T>(chave: string): Promise<T | null> {
    if (this.morta) throw new Error('A aba foi fechada');
    return super.get<T>(chave);
  }
}

/** The real transfers, counted; `parar` stops each one in the middle. */
@Injectable()
class EnviosDaAba extends StorageFirebaseService {
  /**
   * Paths in the order in which transfers were begun, including those that never finish. A
   * rejection mocked in place of `uploadArquivo` is not counted, as this method does not run then.
   */
  enviados: string[] = [];
  parar = false;
  parado?: () => void;

  override async uploadArquivo(arquivo: ConteudoEnvio) {
    this.enviados.push(arquivo.caminho);
    const { upload } = await super.uploadArquivo(arquivo);
    // Waiting for the first bytes makes sure that the transfer is really under way. A paused task
    // does not settle, so the queue stays in the middle of this file, with its sending lock held.
    upload?.on('state_changed', ({ bytesTransferred }) => {
      if (this.parar && bytesTransferred > 0 && upload.pause()) this.parado?.();
    });
    return { upload };
  }
}

/**
 * Each tab is entered here as it opens, so that a test that fails halfway does not leave one
 * running.
 */
const abas: { fechar(): Promise<void> }[] = [];

/** The app's services as they start with a page, on what earlier pages left on the device. */
async function abrirAba(firebase?: Firebase) {
  // Read through the selector given for `BLOQUEAR_BD_SELECTOR`; `bloquear` changes it while the
  // tab is running.
  let bloqueado = false;
  const toasts: string[] = [];
  let abertos = 0;
  const mostrarToast = async ({ message }: { message: string }) => {
    toasts.push(message);
    abertos++;
    return { dismiss: async () => void abertos-- };
  };
  // Each call makes an injector of its own, hence a new store and new services. Nothing held in
  // memory passes from one tab to the next, except a `Firebase` that is handed over.
  const app = await createApplication({
    providers: [
      provideZonelessChangeDetection(),
      { provide: AMBIENTE, useValue: ambiente },
      { provide: CACHE_EM_MEMORIA, useValue: true },
      { provide: ModaisService, useValue: { mostrarToast, mostrarErro: () => undefined } },
      { provide: LocalStorage, useClass: StorageDaAba },
      { provide: StorageFirebaseService, useClass: EnviosDaAba },
      { provide: USUARIO_SELECTOR, useValue: () => null },
      { provide: BLOQUEAR_BD_SELECTOR, useValue: () => bloqueado },
      { provide: FN_UPLOAD_IMAGEM, useValue: (r: ResultadoUpload) => new SalvouImagem(r) },
      { provide: FN_UPLOAD_ANEXO, useValue: (r: ResultadoUpload) => new SalvouAnexo(r) },
      firebase ? { provide: Firebase, useValue: firebase } : [],
      provideStore([UploadArquivoState, TesteState]),
    ],
  });
  const obter = app.injector.get.bind(app.injector);
  const store = obter(Store);
  // A `Firebase` taken over from another tab is already connected and signed in. A new one must be
  // pointed at the emulator before its first sign-in.
  if (!firebase) {
    const auth = getAuth(obter(Firebase).app);
    connectAuthEmulator(auth, ENDERECO, { disableWarnings: true });
    const { customToken } = await criarIdentidade(ambiente, '+5511988887777');
    await signInWithCustomToken(auth, customToken);
  }
  const aba = {
    store,
    toasts,
    // A function, because the plain number would be fixed at the moment the tab was opened.
    toastsAbertos: () => abertos,
    firebase: obter(Firebase),
    imagens: obter(ImagensService),
    anexos: obter(AnexosService),
    envios: obter(StorageFirebaseService) as EnviosDaAba,
    lerRegistro: <T>(caminho: string) => obter(BancoDadosService).obterDocServer<T>(caminho),
    bloquear: (valor: boolean) => (bloqueado = valor),
    // The queue as this tab has it in memory, which is empty until the stored one has been read.
    fila: () => store.selectSnapshot(UploadArquivoState.arquivos),
    emAndamento: () => store.snapshot().UploadArquivoState.uploadEmAndamento as boolean,
    /** As the root component does while the device is online. */
    conectar: () =>
      store
        .select(UploadArquivoState.podeRealizarUpload)
        .pipe(filter(Boolean))
        .subscribe(() => store.dispatch(new RealizarUpload())),
    /** Everything ends at once, whatever was going on; the browser frees the locks. */
    async fechar() {
      // Tests close tabs themselves, and `afterEach` then closes every tab again.
      if (app.destroyed) return;
      // This comes before `destroy`, so that work still in flight finds the storage dead at its
      // next read.
      (obter(LocalStorage) as StorageDaAba).morta = true;
      app.destroy();
      // The page itself lives on, so the browser does not free the locks here. Stealing takes a
      // lock even from a holder that would never end, such as a paused transfer, and the empty
      // callback lets go of it at once.
      for (const { name } of (await navigator.locks.query()).held ?? []) {
        if (name?.startsWith('tarvo-')) {
          await navigator.locks.request(name, { steal: true }, async () => undefined);
        }
      }
    },
  };
  abas.push(aba);
  return aba;
}

/** A picture big enough to be sent in pieces. */
function foto(nome?: string, bytes = 900_000): Arquivo & { base64: string } {
  const mimeType = 'image/jpeg';
  // Four base64 characters stand for three bytes: 900_000 bytes are 300_000 repeats. `bytes` has
  // to be a multiple of three, or the file comes out smaller than asked for.
  return { mimeType, nome, base64: `data:${mimeType};base64,${'QUJD'.repeat(bytes / 3)}` };
}

/** The local back end gives its files addresses without a host. */
const tamanho = async (url?: string | null) =>
  (await (await fetch(new URL(url!, ENDERECO))).blob()).size;

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  // The account record ties the sign-in identity to the user; it asks for the same phone number as
  // `abrirAba`.
  await semear(ambiente, {
    [DOC]: { id: 'ana', nome: 'Ana' },
    '/permissoes/ana': { usuario: 'ana', administradorGeral: true },
    [`/contas/${(await criarIdentidade(ambiente, '+5511988887777')).uid}`]: { usuario: 'ana' },
  });
});

afterEach(async () => {
  // `splice(0)` empties the list while handing over its tabs, so the next test starts with none.
  for (const aba of abas.splice(0)) await aba.fechar();
  // Only after the tabs are closed, or one of them could still store its queue for the next test.
  await new LocalStorage().clear();
});

it('sends a picture chosen offline once, after the page was loaded anew', async () => {
  const offline = await abrirAba();
  const referencia = await offline.imagens.salvarImagem(DOC, foto('praia.jpg'));
  expect(referencia?.caminho).toBe(`${DOC}/${referencia?.id}_praia.jpg`);
  // Saving only queues the picture; no upload runs before `conectar`.
  expect(offline.envios.enviados).toEqual([]);
  await offline.fechar();

  const online = await abrirAba();
  online.conectar();
  await vi.waitFor(() => expect(online.envios.enviados).toEqual([referencia!.caminho]));
  await vi.waitFor(() => expect(online.fila()).toEqual([]));
  const registro = await online.lerRegistro<Imagem>(`/imagens/${referencia!.id}`);
  expect(registro).toMatchObject({ ...referencia, mimeType: 'image/jpeg' });
  expect(await tamanho(registro?.url)).toBe(900_000);
  // The reference was made before there was an address, so this one has to come from the record.
  expect(await firstValueFrom(online.imagens.obterUrlImagem(referencia))).toBe(registro?.url);
  await online.fechar();

  // A third start shows that nothing was left over: the only transfer is that of the new
  // attachment.
  const depois = await abrirAba();
  depois.conectar();
  await depois.anexos.salvarAnexo(DOC, foto(undefined, 30));
  await vi.waitFor(() => expect(depois.fila()).toEqual([]));
  expect(depois.envios.enviados).toHaveLength(1);
});

it('sends the whole file again when the tab was killed in the middle of it', async () => {
  const aba = await abrirAba();
  aba.envios.parar = true;
  // Has to be in place before `conectar`, as the first pause calls it.
  const parado = new Promise<void>((resolve) => (aba.envios.parado = resolve));
  const referencia = await aba.imagens.salvarImagem(DOC, foto());
  expect(referencia?.caminho).toBe(`${DOC}/${referencia?.id}.jpeg`);
  aba.conectar();
  await parado;
  await aba.fechar();

  const nova = await abrirAba();
  // The record is written after the transfer has ended, so a broken one leaves none.
  expect(await nova.lerRegistro(`/imagens/${referencia!.id}`)).toBeNull();
  nova.conectar();
  await vi.waitFor(() => expect(nova.envios.enviados).toHaveLength(1));
  await vi.waitFor(() => expect(nova.fila()).toEqual([]));
  const registro = await nova.lerRegistro<Imagem>(`/imagens/${referencia!.id}`);
  // The full size shows that the second transfer began from the start and not from the pause.
  expect(await tamanho(registro?.url)).toBe(900_000);
});

it('gives the address also to a second record that took the file while it was on its way', async () => {
  const aba = await abrirAba();
  const outroDoc = '/usuarios/bia';
  await semear(ambiente, { [outroDoc]: { id: 'bia', nome: 'Bia' } });
  const primeira = await aba.imagens.salvarImagem(DOC, foto(undefined, 3000));
  // The first reference has no address yet and belongs to another document, so this queues an
  // entry with `origem` instead of a second file. The third one points to the second in the same
  // way.
  const segunda = await aba.imagens.salvarImagem(outroDoc, primeira);
  const terceira = await aba.imagens.salvarImagem('/usuarios/caio', segunda);
  await semear(ambiente, { [outroDoc]: { id: 'bia', nome: 'Bia', foto: segunda } });
  aba.conectar();
  // This takes three runs. An entry with `origem` is held back while the entry it names is queued,
  // so each run frees the next link of the chain.
  await vi.waitFor(() => expect(aba.fila()).toEqual([]));
  expect(aba.envios.enviados).toEqual([primeira!.caminho]);
  const { url } = (await aba.lerRegistro<Imagem>(`/imagens/${primeira!.id}`))!;
  expect(url).toBeTruthy();
  // The owner's document was seeded with a copy of the reference that had no address, and must
  // show it too.
  expect(await aba.lerRegistro(outroDoc)).toMatchObject({ foto: { id: segunda!.id, url } });
  expect(await aba.lerRegistro(`/imagens/${terceira!.id}`)).toMatchObject({ url });
});

it('does not send a file again whose record an earlier page had already written', async () => {
  const aba = await abrirAba();
  const referencia = await aba.imagens.salvarImagem(DOC, foto(undefined, 30));
  await aba.fechar();
  // Puts the device in the state of a page that ended after writing the record and before clearing
  // the queue.
  await semear(ambiente, { [`/imagens/${referencia!.id}`]: { ...referencia, url: 'https://x/a' } });

  const nova = await abrirAba();
  // Without this wait the check for an empty queue could pass before the stored one had been read.
  await vi.waitFor(() => expect(nova.fila()).toHaveLength(1));
  nova.conectar();
  await vi.waitFor(() => expect(nova.fila()).toEqual([]));
  // The new tab did not add this entry itself, so it looks for the record first, finds it and
  // merely removes the entry.
  expect(nova.envios.enviados).toEqual([]);
});

it('keeps every file when two tabs add at the same moment, and sends each from one of them', async () => {
  const uma = await abrirAba();
  const outra = await abrirAba(uma.firebase);
  // Four additions compete for the same stored queue. Each one reads, changes and writes it under
  // a lock; without that, a later write could drop an entry added in between.
  const referencias = await Promise.all(
    [uma, outra, uma, outra].map(({ anexos }) => anexos.salvarAnexo(DOC, foto(undefined, 3000))),
  );
  uma.conectar();
  outra.conectar();
  await vi.waitFor(() => expect([...uma.fila(), ...outra.fila()]).toEqual([]));
  const enviados = [...uma.envios.enviados, ...outra.envios.enviados];
  // Which tab sends which file is left open, hence the sorting. A file sent twice would make the
  // joined list longer than four.
  expect(enviados.sort()).toEqual(referencias.map((referencia) => referencia!.caminho).sort());
  for (const referencia of referencias) {
    expect(await uma.lerRegistro<Anexo>(`/anexos/${referencia!.id}`)).toMatchObject(referencia!);
  }
});

it('sends what a tab left behind that was closed beside it', async () => {
  const fica = await abrirAba();
  fica.conectar();
  const fechada = await abrirAba(fica.firebase);
  const referencia = await fechada.anexos.salvarAnexo(DOC, foto(undefined, 30));
  await fechada.fechar();
  // The closed tab was never connected, so only the other can have sent the file. It reads the
  // queue anew when told of a change.
  await vi.waitFor(() => expect(fica.envios.enviados).toEqual([referencia!.caminho]));
});

it('keeps a file whose record could not be written until the next start', async () => {
  const aba = await abrirAba();
  const referencia = await aba.imagens.salvarImagem(DOC, foto(undefined, 3000));
  // Bound before the spy takes its place; otherwise the mock would call itself.
  const enviar = aba.envios.uploadArquivo.bind(aba.envios);
  // The installed version expires while the file is on its way.
  vi.spyOn(aba.envios, 'uploadArquivo').mockImplementation((arquivo) => {
    aba.bloquear(true);
    return enviar(arquivo);
  });
  aba.conectar();
  // The run has to be seen starting first, because the flag is also false before it.
  await vi.waitFor(() => expect(aba.emAndamento()).toBe(true));
  await vi.waitFor(() => expect(aba.emAndamento()).toBe(false));
  expect(aba.fila()).toHaveLength(1);
  // The entry is put off, so it is still queued but no longer counts as something to send. The
  // list of put-off entries is not stored, which is why the next tab tries again.
  expect(aba.store.selectSnapshot(UploadArquivoState.podeRealizarUpload)).toBe(false);
  expect(aba.envios.enviados).toHaveLength(1);
  await aba.fechar();

  const nova = await abrirAba();
  nova.conectar();
  await vi.waitFor(() => expect(nova.envios.enviados).toEqual([referencia!.caminho]));
  await vi.waitFor(() => expect(nova.fila()).toEqual([]));
  expect((await nova.lerRegistro<Imagem>(`/imagens/${referencia!.id}`))?.url).toBeTruthy();
});

it('renews the sign-in once when its token has run out, and keeps the file when that is no help', async () => {
  const aba = await abrirAba();
  const renovado = vi.fn();
  // Counts the renewals and passes every action on. No state here handles the renewal, so its
  // dispatch simply completes.
  aba.store.dispatch = ((acao: object) => {
    if (acao instanceof AtualizarAutenticacao) renovado();
    return Store.prototype.dispatch.call(aba.store, acao);
  }) as Store['dispatch'];
  const vencido = Object.assign(new Error(), { code: 'storage/unauthenticated' });
  // Only the first call is rejected; the repeated one reaches the real transfer and is the one
  // counted in `enviados`.
  const enviar = vi.spyOn(aba.envios, 'uploadArquivo').mockRejectedValueOnce(vencido);
  aba.conectar();
  await aba.imagens.salvarImagem(DOC, foto(undefined, 30));
  await vi.waitFor(() => expect(aba.envios.enviados).toHaveLength(1));
  await vi.waitFor(() => expect(aba.fila()).toEqual([]));
  expect(renovado).toHaveBeenCalledTimes(1);

  // One rejection for the first try and one for the repeat. The second leaves `enviar`, and the
  // entry is put off instead of dropped.
  enviar.mockRejectedValueOnce(vencido).mockRejectedValueOnce(vencido);
  await aba.imagens.salvarImagem(DOC, foto(undefined, 30));
  // Two in total, one for each file: the failed repeat does not renew again.
  await vi.waitFor(() => expect(renovado).toHaveBeenCalledTimes(2));
  await vi.waitFor(() => expect(aba.emAndamento()).toBe(false));
  expect(aba.fila()).toHaveLength(1);
  expect(aba.envios.enviados).toHaveLength(1);
});

it('gives up only what the storage refuses', async () => {
  const aba = await abrirAba();
  // The network goes before the client's code has come.
  vi.spyOn(aba.envios, 'carregar').mockRejectedValueOnce(new TypeError('Failed to fetch'));
  // The rejections meet the files in queue order. The first has a storage code that rules out
  // another try, so its entry is removed; the second has no code and is put off; the third file is
  // really sent.
  vi.spyOn(aba.envios, 'uploadArquivo')
    .mockRejectedValueOnce(Object.assign(new Error(), { code: 'storage/unauthorized' }))
    .mockRejectedValueOnce(new TypeError('Failed to fetch'));
  for (const _ of [1, 2, 3]) await aba.imagens.salvarImagem(DOC, foto(undefined, 30));
  const [, falhou, enviada] = aba.fila();
  aba.conectar();
  await vi.waitFor(() => expect(aba.fila()).toEqual([falhou]));
  expect(aba.envios.enviados).toEqual([enviada.arquivo.caminho]);
});

it('does not take a file that the device cannot keep', async () => {
  const { imagens, fila } = await abrirAba();
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
  });
  await expect(imagens.salvarImagem(DOC, foto(undefined, 30))).rejects.toThrow('espaço livre');
  // The content is stored before the queue is changed, so the failure leaves no entry without
  // content.
  expect(fila()).toEqual([]);
});

it('sends a picture also while the browser refuses to keep anything', async () => {
  const recusar = () => {
    throw new DOMException('Access is denied', 'SecurityError');
  };
  // In place before the tab starts, so that it meets the refusals from its first read on.
  const recusas = [
    vi.spyOn(window, 'localStorage', 'get').mockImplementation(recusar),
    vi.spyOn(indexedDB, 'open').mockImplementation(recusar),
    vi.spyOn(navigator.locks, 'request').mockImplementation(async () => recusar()),
  ];
  try {
    const aba = await abrirAba();
    const referencia = await aba.imagens.salvarImagem(DOC, foto());
    aba.conectar();
    await vi.waitFor(() => expect(aba.fila()).toEqual([]));
    const registro = await aba.lerRegistro<Imagem>(`/imagens/${referencia!.id}`);
    expect(await tamanho(registro?.url)).toBe(900_000);
  } finally {
    // Restored here and not later, because `afterEach` needs the real storage and locks to clean
    // up.
    for (const recusa of recusas) recusa.mockRestore();
  }
});

it('removes the very entry only: a file chosen anew under the same path still goes out', async () => {
  const aba = await abrirAba();
  const caminho = `${DOC}/x.jpeg`;
  const item = (base64: string) =>
    new AdicionarArquivo({ tipo: 'imagem', arquivo: { id: 'x', doc: DOC, caminho, base64 } });
  await firstValueFrom(aba.store.dispatch(item(foto(undefined, 300).base64)));
  const [antiga] = aba.fila();
  // The copy is equal but another object, and entries are matched by identity, so nothing is
  // removed.
  await firstValueFrom(aba.store.dispatch(new RemoverArquivo({ ...antiga.arquivo })));
  expect(aba.fila()).toEqual([antiga]);

  // Replaces the older entry, as both have the same path and no `origem`. Removing the older one
  // afterwards must not touch the new one.
  await firstValueFrom(aba.store.dispatch(item(foto(undefined, 600).base64)));
  await firstValueFrom(aba.store.dispatch(new RemoverArquivo(antiga.arquivo)));
  expect(aba.fila()).toHaveLength(1);
  aba.conectar();
  await vi.waitFor(() => expect(aba.fila()).toEqual([]));
  // 600 bytes and not 300: the content sent is that of the second choice.
  expect(await tamanho((await aba.lerRegistro<Imagem>('/imagens/x'))?.url)).toBe(600);
});

it('takes over the picture of another record, and leaves its own as it is', async () => {
  const { imagens, lerRegistro, fila } = await abrirAba();
  const guardada = {
    id: 'a',
    doc: '/usuarios/bia',
    caminho: '/usuarios/bia/a.jpeg',
    url: 'https://x/a',
  };
  // With an address at hand there is nothing to send: the record is written directly, with a new
  // id and owner but the same path and address.
  const copia = await imagens.salvarImagem(DOC, guardada);
  expect(copia).toEqual({ ...guardada, id: copia!.id, doc: DOC });
  expect(copia!.id).not.toBe('a');
  expect(await lerRegistro(`/imagens/${copia!.id}`)).toMatchObject({ ...copia, comprimida: true });
  // A picture that already belongs to the document comes back as the very same object, without
  // another record.
  expect(await imagens.salvarImagem(DOC, copia)).toBe(copia);
  expect(await imagens.salvarImagem(DOC, null)).toBeNull();
  expect(fila()).toEqual([]);
});

it('shows how far a file has come, and closes what it showed', async () => {
  const aba = await abrirAba();
  // The toast shows what follows the first underscore of the path, so the one inside the name is
  // kept.
  await aba.anexos.salvarAnexo(DOC, foto('exame_final.pdf', 30));
  aba.conectar();
  await vi.waitFor(() => expect(aba.fila()).toEqual([]));
  // A slow server is shown on the way, too.
  await vi.waitFor(() => expect(aba.toasts.at(-1)).toBe('100% Enviando arquivo: exame_final.pdf'));
  // The upload does not wait for its toasts, so the last may close after the queue is empty.
  await vi.waitFor(() => expect(aba.toastsAbertos()).toBe(0));
});
