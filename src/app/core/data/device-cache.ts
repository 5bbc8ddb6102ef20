import type { QuerySnapshot } from 'firebase/firestore';

/**
 * What the database client keeps on the device, and does not tell: who else uses it, and what is still unsent. The
 * client itself knows only the writes of who is signed in; others may have left theirs on a shared device.
 */

/** Whether the server has ever answered this query, so that an empty list from the device means that there is none. */
export function foiRespondida(lista: QuerySnapshot): boolean {
  const { _snapshot } = lista as unknown as { _snapshot?: { hasCachedResults?: boolean } };
  return !!_snapshot?.hasCachedResults;
}

/** Marks the store as in use, for the app's other tabs to see, until the function that it gives is called. */
export function ocuparCache(banco: string): () => Promise<void> {
  let soltar!: () => void;
  const fim = new Promise<void>((resolve) => (soltar = resolve));
  const solto = navigator.locks
    ?.request(banco, { mode: 'shared' }, () => fim)
    // Refused where the browser keeps nothing, and so no store either.
    .catch(() => undefined);
  return async () => {
    soltar();
    await solto;
  };
}

/**
 * What is to become of the store when somebody signs out: another tab still uses it, there is nothing to keep in it, or the
 * server has not taken everything yet. Where that cannot be known, it is left to the next one who signs out.
 */
export async function estadoCache(banco: string): Promise<'em uso' | 'dispensavel' | 'a enviar'> {
  try {
    const { held = [] } = await navigator.locks.query();
    if (held.some(({ name }) => name === banco)) return 'em uso';
    return (await lerNaoEnviados(banco)).length ? 'a enviar' : 'dispensavel';
  } catch (erro) {
    console.warn('estadoCache', erro);
    return 'em uso';
  }
}

/** The names of what was saved, and what the client told its other tabs. */
export function esquecerAnotacoes(banco: string): void {
  const daqui = banco.replace(/main$/, '');
  for (const chave of Object.keys(localStorage))
    if (chave.includes(daqui)) localStorage.removeItem(chave);
}

/** The client's tables of what it read, the lists it was read for, and where they lie: paths hold clients' phones. */
const LIDOS = ['remoteDocumentsV14', 'targets', 'targetDocuments', 'collectionParents'];

/** Takes everything that was read out of the store, which nobody may use meanwhile. What is to be sent stays. */
export async function esquecerLidos(nome: string): Promise<void> {
  await comBanco(nome, async (banco) => {
    const transacao = banco.transaction([...LIDOS, ...Object.keys(CONTAGENS)], 'readwrite');
    for (const tabela of LIDOS) transacao.objectStore(tabela).clear();
    for (const [tabela, zerada] of Object.entries(CONTAGENS)) {
      const contagem = transacao.objectStore(tabela).openCursor();
      contagem.onsuccess = () => contagem.result?.update({ ...contagem.result.value, ...zerada });
    }
    await new Promise<void>((resolve, reject) => {
      transacao.oncomplete = () => resolve();
      transacao.onabort = () => reject(transacao.error);
    });
  });
}

/** What the client has counted of them. */
const CONTAGENS = { remoteDocumentGlobal: { byteSize: 0 }, targetGlobal: { targetCount: 0 } };

/** Under which number the store keeps the latest unsent write to a document, if there is one. */
export async function numeroEnvio(banco: string, caminho: string): Promise<number | undefined> {
  const fim = caminho.replace(/^\/?/, '/documents/');
  const envios = await lerNaoEnviados(banco);
  return envios.findLast(({ mutations }) =>
    mutations.some((escrita) => (escrita.update?.name ?? escrita.delete)?.endsWith(fim)),
  )?.batchId;
}

/**
 * Tells of every answer of the server to a kept write, with its number and, for a refused one, the error. The client says
 * it to its other tabs, through the browser's storage: the page itself does not hear that, but a frame in it does.
 */
export function ouvirRespostas(
  banco: string,
  aoResponder: (numero: number, erro?: { code: string }) => void,
): () => void {
  const prefixo = `firestore_mutations_${banco.replace(/main$/, '')}_`;
  const quadro = document.createElement('iframe');
  quadro.hidden = true;
  quadro.onload = () =>
    quadro.contentWindow!.addEventListener('storage', ({ key, newValue }) => {
      if (!key?.startsWith(prefixo) || !newValue) return;
      const { state, error } = JSON.parse(newValue);
      if (state !== 'pending') aoResponder(parseInt(key.slice(prefixo.length)), error);
    });
  document.body.append(quadro);
  return () => quadro.remove();
}

/** Writes that were made at once, with the protocol's own fields. */
interface Envio {
  batchId: number;
  mutations: { update?: { name: string }; delete?: string }[];
}

const lerNaoEnviados = (nome: string): Promise<Envio[]> =>
  comBanco(nome, (banco) =>
    concluir(banco.transaction('mutations').objectStore('mutations').getAll()),
  );

async function comBanco<T>(nome: string, usar: (banco: IDBDatabase) => Promise<T>): Promise<T> {
  const abertura = indexedDB.open(nome);
  // An empty store in the client's place would be taken for its own.
  abertura.onupgradeneeded = () => abertura.transaction?.abort();
  const banco = await concluir(abertura);
  try {
    return await usar(banco);
  } finally {
    banco.close();
  }
}

const concluir = <T>(pedido: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    pedido.onsuccess = () => resolve(pedido.result);
    pedido.onerror = () => reject(pedido.error);
  });
