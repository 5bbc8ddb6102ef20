import { Injectable } from '@angular/core';
import { abrirBanco, executarNoBanco } from '../device/indexed-db';
import { podeGuardar } from '../device/local-storage';

const BANCO = 'tarvo-arquivos';
const TABELA = 'conteudos';

/**
 * Keeps the contents of files that wait for their upload, each in a record of its own. In a database of their own,
 * because the native shell's key-value store is read whole into memory.
 */
@Injectable({ providedIn: 'root' })
export class ConteudoArquivosService {
  /** In a browser that keeps nothing, as with all cookies blocked: then until the page is left. */
  private readonly naPagina = podeGuardar() ? null : new Map<string, string>();

  async obter(chave: string): Promise<string | undefined> {
    if (this.naPagina) return this.naPagina.get(chave);
    return (await this.executar('readonly', (tabela) => tabela.get(chave))) as string | undefined;
  }

  async guardar(chave: string, base64: string): Promise<void> {
    if (this.naPagina) return void this.naPagina.set(chave, base64);
    await this.executar('readwrite', (tabela) => tabela.put(base64, chave));
  }

  /** Drops every content that no entry of the queue needs any more. */
  async manterSomente(chaves: string[]): Promise<void> {
    const guardadas = this.naPagina
      ? [...this.naPagina.keys()]
      : ((await this.executar('readonly', (t) => t.getAllKeys())) as string[]);
    for (const chave of guardadas.filter((guardada) => !chaves.includes(guardada))) {
      if (this.naPagina) this.naPagina.delete(chave);
      else await this.executar('readwrite', (tabela) => tabela.delete(chave));
    }
  }

  /** Opened for each operation: they are few, and the browser may close an idle database. */
  private async executar(
    modo: IDBTransactionMode,
    operacao: (tabela: IDBObjectStore) => IDBRequest,
  ): Promise<unknown> {
    const banco = await abrirBanco(BANCO, TABELA);
    try {
      return await executarNoBanco(banco, TABELA, modo, operacao, { durability: 'strict' });
    } finally {
      banco.close();
    }
  }
}
