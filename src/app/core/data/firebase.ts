import { DestroyRef, Injectable, InjectionToken, inject } from '@angular/core';
import { deleteApp, initializeApp, type FirebaseApp } from 'firebase/app';
import {
  connectFirestoreEmulator,
  initializeFirestore,
  memoryLocalCache,
  persistentLocalCache,
  persistentMultipleTabManager,
  type Firestore,
} from 'firebase/firestore';
import { semEspaco } from '../device/espaco';
import { podeGuardar } from '../device/local-storage';
import { AMBIENTE } from '../tokens';
import { ocuparCache } from './device-cache';

/** True keeps documents in memory only: for tests, and where nothing may stay on the device. */
export const CACHE_EM_MEMORIA = new InjectionToken<boolean>('CACHE_EM_MEMORIA', {
  providedIn: 'root',
  factory: () => !podeGuardar() || semEspaco(),
});

/** The back end's clients, made once from the environment record. */
@Injectable({ providedIn: 'root' })
export class Firebase {
  private readonly ambiente = inject(AMBIENTE);
  /** Named after its project, so that what each project keeps on a device stays apart. */
  readonly app: FirebaseApp = initializeApp(
    this.ambiente.firebase,
    this.ambiente.firebase.projectId,
  );
  readonly db: Firestore = initializeFirestore(this.app, {
    ignoreUndefinedProperties: true,
    localCache: inject(CACHE_EM_MEMORIA)
      ? memoryLocalCache()
      : persistentLocalCache({ tabManager: persistentMultipleTabManager() }),
  });

  /** The name of the browser's store in which the documents are kept. */
  readonly cache = `firestore/${this.app.name}/${this.ambiente.firebase.projectId}/main`;

  /** Tells the app's other tabs that this one no longer uses the store. */
  readonly soltarCache = ocuparCache(this.cache);

  constructor() {
    if (this.ambiente.emulador) {
      const { host, porta } = separarEndereco(this.ambiente.emulador);
      connectFirestoreEmulator(this.db, host, porta);
    }
    const destroyRef = inject(DestroyRef);
    destroyRef.onDestroy(() => {
      void this.soltarCache();
      void deleteApp(this.app);
    });
  }
}

export function separarEndereco(endereco: string): { host: string; porta: number } {
  const { hostname, port } = new URL(endereco);
  return { host: hostname, porta: Number(port || 80) };
}
