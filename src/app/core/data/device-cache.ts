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
  const solto = navigator.locks?.request(banco, { mode: 'shared' }, () => fim);
  return async () => {
    soltar();
    await solto;
  };
}

/** True when nobody uses the store, nor would miss it. Where that cannot be known, it is kept. */
export async function cacheDispensavel(banco: string): Promise<boolean> {
  try {
    const { held = [] } = await navigator.locks.query();
    const emUso = held.some(({ name }) => name === banco);
    return !emUso && (await lerNaoEnviados(banco)).length === 0;
  } catch (erro) {
    console.warn('cacheDispensavel', erro);
    return false;
  }
}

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

async function lerNaoEnviados(nome: string): Promise<Envio[]> {
  const abertura = indexedDB.open(nome);
  // An empty store in the client's place would be taken for its own.
  abertura.onupgradeneeded = () => abertura.transaction?.abort();
  const banco = await concluir(abertura);
  try {
    return await concluir(banco.transaction('mutations').objectStore('mutations').getAll());
  } finally {
    banco.close();
  }
}

const concluir = <T>(pedido: IDBRequest<T>): Promise<T> =>
  new Promise((resolve, reject) => {
    pedido.onsuccess = () => resolve(pedido.result);
    pedido.onerror = () => reject(pedido.error);
  });
