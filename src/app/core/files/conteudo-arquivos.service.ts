import { Injectable } from '@angular/core';

const BANCO = 'tarvo-arquivos';
const TABELA = 'conteudos';

/**
 * Keeps the contents of files that wait for their upload, each in a record of its own. In a database of their own,
 * because the native shell's key-value store is read whole into memory.
 */
@Injectable({ providedIn: 'root' })
export class ConteudoArquivosService {
  async obter(chave: string): Promise<string | undefined> {
    return (await this.executar('readonly', (tabela) => tabela.get(chave))) as string | undefined;
  }

  async guardar(chave: string, base64: string): Promise<void> {
    await this.executar('readwrite', (tabela) => tabela.put(base64, chave));
  }

  /** Drops every content that no entry of the queue needs any more. */
  async manterSomente(chaves: string[]): Promise<void> {
    const guardadas = (await this.executar('readonly', (t) => t.getAllKeys())) as string[];
    for (const chave of guardadas.filter((guardada) => !chaves.includes(guardada))) {
      await this.executar('readwrite', (tabela) => tabela.delete(chave));
    }
  }

  /** Opened for each operation: they are few, and the browser may close an idle database. */
  private async executar(
    modo: IDBTransactionMode,
    operacao: (tabela: IDBObjectStore) => IDBRequest,
  ): Promise<unknown> {
    const banco = await new Promise<IDBDatabase>((resolve, reject) => {
      const pedido = indexedDB.open(BANCO, 1);
      pedido.onupgradeneeded = () => pedido.result.createObjectStore(TABELA);
      pedido.onsuccess = () => resolve(pedido.result);
      pedido.onerror = () => reject(pedido.error);
    });
    try {
      return await new Promise((resolve, reject) => {
        const transacao = banco.transaction(TABELA, modo, { durability: 'strict' });
        const pedido = operacao(transacao.objectStore(TABELA));
        // Kept only once the transaction has ended, not when the request has.
        transacao.oncomplete = () => resolve(pedido.result);
        transacao.onabort = () => reject(transacao.error ?? pedido.error);
      });
    } finally {
      banco.close();
    }
  }
}
