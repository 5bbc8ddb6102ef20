/** A database of the browser with one table, which is made when it is opened first. */
export const abrirBanco = (nome: string, tabela: string): Promise<IDBDatabase> =>
  new Promise((resolve, reject) => {
    const pedido = indexedDB.open(nome, 1);
    pedido.onupgradeneeded = () => pedido.result.createObjectStore(tabela);
    pedido.onsuccess = () => resolve(pedido.result);
    pedido.onerror = () => reject(pedido.error);
  });

/** Settles with the transaction, not with the request: only then is a value really kept. */
export const executarNoBanco = (
  banco: IDBDatabase,
  tabela: string,
  modo: IDBTransactionMode,
  operacao: (tabela: IDBObjectStore) => IDBRequest,
  opcoes?: IDBTransactionOptions,
): Promise<unknown> =>
  new Promise((resolve, reject) => {
    const transacao = banco.transaction(tabela, modo, opcoes);
    const pedido = operacao(transacao.objectStore(tabela));
    transacao.oncomplete = () => resolve(pedido.result);
    transacao.onabort = () => reject(transacao.error ?? pedido.error);
  });
