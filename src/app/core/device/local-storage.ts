import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { abrirBanco, executarNoBanco } from './indexed-db';

/** Where the values are kept; `undefined` for a key that has none. */
interface Armazem {
  get(chave: string): Promise<unknown>;
  set(chave: string, valor: unknown): Promise<void>;
  remove(chave: string): Promise<void>;
  chaves(): Promise<string[]>;
}

/** False in browsers that keep nothing for any page, as with all cookies blocked. */
export function podeGuardar(): boolean {
  try {
    return !!localStorage && !!indexedDB;
  } catch {
    return false;
  }
}

/** Keeps what must survive a restart: structured values under keys that belong to the states using them. */
@Injectable({ providedIn: 'root' })
export class LocalStorage {
  private armazem?: Promise<Armazem>;

  async get<T = unknown>(chave: string): Promise<T | null> {
    return ((await (await this.abrir()).get(chave)) as T | undefined) ?? null;
  }

  async set(chave: string, valor: unknown): Promise<void> {
    await (await this.abrir()).set(chave, valor);
  }

  async remove(chave: string): Promise<void> {
    await (await this.abrir()).remove(chave);
  }

  async clear(exceto: readonly string[] = []): Promise<void> {
    const armazem = await this.abrir();
    const chaves = await armazem.chaves();
    const outras = chaves.filter((chave) => !exceto.includes(chave));
    await Promise.all(outras.map((chave) => armazem.remove(chave)));
  }

  /** All wait for the same opening; after a failed one, or when the browser closed the store, the next tries again. */
  private abrir(): Promise<Armazem> {
    if (!this.armazem) {
      const esquecer = () => (this.armazem = undefined);
      if (Capacitor.isNativePlatform()) this.armazem = abrirPreferencias();
      else this.armazem = podeGuardar() ? abrirIndexedDb(esquecer) : abrirMemoria();
      this.armazem.catch(esquecer);
    }
    return this.armazem;
  }
}

const BANCO = 'tarvo';
const TABELA = 'valores';

async function abrirIndexedDb(aoFechar: () => void): Promise<Armazem> {
  const banco = await abrirBanco(BANCO, TABELA);
  banco.onclose = aoFechar;
  banco.onversionchange = () => {
    banco.close();
    aoFechar();
  };

  const executar = (modo: IDBTransactionMode, operacao: (tabela: IDBObjectStore) => IDBRequest) =>
    executarNoBanco(banco, TABELA, modo, operacao);

  return {
    get: (chave) => executar('readonly', (tabela) => tabela.get(chave)),
    set: async (chave, valor) =>
      void (await executar('readwrite', (tabela) => tabela.put(valor, chave))),
    remove: async (chave) => void (await executar('readwrite', (tabela) => tabela.delete(chave))),
    chaves: async () => (await executar('readonly', (tabela) => tabela.getAllKeys())) as string[],
  };
}

async function abrirPreferencias(): Promise<Armazem> {
  const { Preferences } = await import('@capacitor/preferences');
  return {
    get: async (key) => {
      const { value } = await Preferences.get({ key });
      return value === null ? undefined : JSON.parse(value);
    },
    // A value that is not there has no text of its own.
    set: (key, valor) => Preferences.set({ key, value: JSON.stringify(valor ?? null) }),
    remove: (key) => Preferences.remove({ key }),
    chaves: async () => (await Preferences.keys()).keys,
  };
}

/** Until the page is left: better than an app that does not get beyond its first question. */
async function abrirMemoria(): Promise<Armazem> {
  const valores = new Map<string, unknown>();
  return {
    get: async (chave) => valores.get(chave),
    set: async (chave, valor) => void valores.set(chave, valor),
    remove: async (chave) => void valores.delete(chave),
    chaves: async () => [...valores.keys()],
  };
}
