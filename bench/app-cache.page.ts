/** Runs in the browser, on the app's own document service: what it writes stays on the device too. */
import '@angular/compiler';
import { provideZonelessChangeDetection } from '@angular/core';
import { createApplication } from '@angular/platform-browser';
import { FirestoreService } from '../src/app/core/data/firestore.service';
import { AMBIENTE } from '../src/app/core/tokens';

/** Acknowledged writes a second, in the best round: others may be at work on this machine. */
async function measureWrites(emulador: string, writes: number, rounds: number): Promise<number> {
  const firebase = { apiKey: 'bench', projectId: 'bench' };
  const ambiente = { production: false, api: null, app: { versao: '0' }, firebase, emulador };
  const app = await createApplication({
    providers: [provideZonelessChangeDetection(), { provide: AMBIENTE, useValue: ambiente }],
  });
  const firestore = app.injector.get(FirestoreService);
  const write = (_: unknown, i: number) =>
    firestore.setarCampos(`/horarios/${i}`, { nome: 'Corte', data: firestore.serverTimestamp() });
  await write(null, 0);

  let best = 0;
  for (let round = 0; round < rounds; round++) {
    const start = performance.now();
    await Promise.all(Array.from({ length: writes }, write));
    best = Math.max(best, (writes / (performance.now() - start)) * 1000);
  }
  return best;
}

/** What the browser takes to keep one value. */
async function measureFloor(): Promise<number> {
  const db = await new Promise<IDBDatabase>((resolve) => {
    const request = indexedDB.open('floor', 1);
    request.onupgradeneeded = () => request.result.createObjectStore('values');
    request.onsuccess = () => resolve(request.result);
  });
  const times = 200;
  const start = performance.now();
  for (let i = 0; i < times; i++) {
    await new Promise((resolve) => {
      const transaction = db.transaction('values', 'readwrite');
      transaction.objectStore('values').put({ nome: 'Corte' }, i);
      transaction.oncomplete = resolve;
    });
  }
  return (performance.now() - start) / times;
}

declare global {
  interface Window {
    bench?: { measureWrites: typeof measureWrites; measureFloor: typeof measureFloor };
  }
}
window.bench = { measureWrites, measureFloor };
