import { Injectable, inject } from '@angular/core';
import type { FirebaseStorage, UploadTask } from 'firebase/storage';
import { AMBIENTE } from '../tokens';
import { Firebase, separarEndereco } from './firebase';

/** What is sent, and where to: kept in memory as a data address, or on the device under a path. */
export interface ConteudoEnvio {
  caminho: string;
  base64?: string | null;
  local?: string | null;
  mimeType?: string | null;
}

/** The file is no longer on this device, so it can never be sent. */
export class ArquivoPerdido extends Error {}

/** File uploads. The client is loaded with the first one. */
@Injectable({ providedIn: 'root' })
export class StorageFirebaseService {
  private readonly ambiente = inject(AMBIENTE);
  private readonly app = inject(Firebase).app;
  private storage?: FirebaseStorage;

  /**
   * Starts sending; `upload` reports progress, completes with the stored file, and is null when there is nothing
   * to send.
   */
  async uploadArquivo(arquivo: ConteudoEnvio): Promise<{ upload: UploadTask | null }> {
    const conteudo = await lerConteudo(arquivo);
    if (!conteudo) {
      return { upload: null };
    }
    const { ref, uploadBytesResumable } = await import('firebase/storage');
    const destino = ref(await this.abrir(), arquivo.caminho);
    // The data address knows best: a picture that was turned has become another kind of file.
    const contentType =
      (arquivo.base64 && conteudo.type) ||
      arquivo.mimeType ||
      conteudo.type ||
      'application/octet-stream';
    return { upload: uploadBytesResumable(destino, conteudo, { contentType }) };
  }

  /** The client's code comes over the network as well: fails without one, and may be tried again. */
  async carregar(): Promise<void> {
    await this.abrir();
  }

  private async abrir(): Promise<FirebaseStorage> {
    const { connectStorageEmulator, getStorage } = await import('firebase/storage');
    if (!this.storage) {
      this.storage = getStorage(this.app);
      if (this.ambiente.emulador) {
        const { host, porta } = separarEndereco(this.ambiente.emulador);
        connectStorageEmulator(this.storage, host, porta);
      }
    }
    return this.storage;
  }
}

/** Both a data address and a device path (made readable by the native shell) are addresses of their content. */
async function lerConteudo({ base64, local }: ConteudoEnvio): Promise<Blob | null> {
  if (base64) {
    return (await fetch(base64)).blob();
  }
  if (!local) {
    return null;
  }
  const { Capacitor } = await import('@capacitor/core');
  const resposta = await fetch(Capacitor.convertFileSrc(local));
  if (!resposta.ok) {
    throw new ArquivoPerdido(`Arquivo não encontrado: ${local}`);
  }
  return resposta.blob();
}
