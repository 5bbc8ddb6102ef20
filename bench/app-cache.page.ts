/** Runs in the browser, on the app's own document service: what it writes stays on the device too. */
import '@angular/compiler';
import { provideZonelessChangeDetection } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import { FirestoreService } from '../src/app/core/data/firestore.service';
import { AMBIENTE } from '../src/app/core/tokens';

/**
 * Each call creates an application of its own, so two measurements share neither a service nor a
 * project.
 */
async function connect(emulador: string, projectId: string): Promise<FirestoreService> {
  const firebase = { apiKey: 'bench', projectId };
  const ambiente = { production: false, api: null, app: { versao: '0' }, firebase, emulador };
  // No component is started: the application is there for its injector, which builds the service
  // with the settings above.
  const app = await createApplication({
    providers: [provideZonelessChangeDetection(), { provide: AMBIENTE, useValue: ambiente }],
  });
  return app.injector.get(FirestoreService);
}

/** Acknowledged writes a second, in the best round: others may be at work on this machine. */
async function measureWrites(emulador: string, writes: number, rounds: number): Promise<number> {
  const firestore = await connect(emulador, 'bench');
  // The unused first parameter lets `Array.from` call this directly, with the index as second
  // argument.
  const write = (_: unknown, i: number) =>
    firestore.setarCampos(`/horarios/${i}`, { nome: 'Corte', data: firestore.serverTimestamp() });
  // One write before the clock starts, so that connecting is not counted.
  await write(null, 0);

  let best = 0;
  for (let round = 0; round < rounds; round++) {
    const start = performance.now();
    // The writes of a round are all under way at once, and each round writes the same paths again.
    await Promise.all(Array.from({ length: writes }, write));
    // 300 writes in 1,500 ms are 200 a second.
    best = Math.max(best, (writes / (performance.now() - start)) * 1000);
  }
  return best;
}

/** One commit of many small records, in the best round, beside one of a single record. */
async function measureTogether(
  emulador: string,
  records: number,
  rounds: number,
): Promise<{ one: number; all: number }> {
  const firestore = await connect(emulador, 'together');
  const commit = async (length: number, round: number) => {
    const escritas = Array.from({ length }, (_, i) => ({
      operacao: 'setarAtualizar' as const,
      caminho: `/horarios/${round}-${i}`,
      valor: { nome: 'Corte', data: firestore.serverTimestamp() },
    }));
    // The records are built by now, so just the commit is timed.
    const start = performance.now();
    await firestore.gravarTudo(escritas);
    return performance.now() - start;
  };
  const best = { one: Infinity, all: Infinity };
  for (let round = 0; round < rounds; round++) {
    // One after the other, so that neither commit waits for the other. Both write `/horarios/0-0`
    // in round 0.
    best.one = Math.min(best.one, await commit(1, round));
    best.all = Math.min(best.all, await commit(records, round));
  }
  return best;
}

/** What the browser takes to keep one value. */
async function measureFloor(): Promise<number> {
  const db = await new Promise<IDBDatabase>((resolve) => {
    const request = indexedDB.open('floor', 1);
    // An object store can be created only during an upgrade, which opening a new database brings
    // about.
    request.onupgradeneeded = () => request.result.createObjectStore('values');
    request.onsuccess = () => resolve(request.result);
  });
  const times = 200;
  const start = performance.now();
  for (let i = 0; i < times; i++) {
    await new Promise((resolve) => {
      const transaction = db.transaction('values', 'readwrite');
      transaction.objectStore('values').put({ nome: 'Corte' }, i);
      // Waits for the whole transaction rather than for the `put`, which may succeed before the
      // transaction has finished.
      transaction.oncomplete = resolve;
    });
  }
  return (performance.now() - start) / times;
}

const bench = { measureWrites, measureTogether, measureFloor };
declare global {
  interface Window {
    bench?: typeof bench;
  }
}
// Comes last: the script that drives this page waits for `window.bench` before it calls anything.
window.bench = bench;
