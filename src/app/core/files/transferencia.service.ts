import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import type { UploadTask, UploadTaskSnapshot } from 'firebase/storage';
import { BehaviorSubject, defer, firstValueFrom, retry } from 'rxjs';
import { ArquivoPerdido, StorageFirebaseService } from '../data/storage-firebase.service';
import { ModaisService } from '../dialogs/modais.service';
import { AtualizarAutenticacao } from '../identity/auth.actions';
import { ConteudoArquivosService } from './conteudo-arquivos.service';
import { mostrarProgresso } from './progresso-upload';
import type { ArquivoEnvio } from './upload-arquivo.actions';

const SEM_LOGIN = 'storage/unauthenticated';
const ESPERA_CLIENTE = 3_000;

/** Carries one file of the queue to the storage. */
@Injectable({ providedIn: 'root' })
export class TransferenciaService {
  private readonly store = inject(Store);
  private readonly conteudos = inject(ConteudoArquivosService);
  private readonly storageFirebase = inject(StorageFirebaseService);
  private readonly modais = inject(ModaisService);

  /** Waits for the client's code, which comes over the network as well. */
  async preparar(): Promise<void> {
    await firstValueFrom(
      defer(() => this.storageFirebase.carregar()).pipe(retry({ delay: ESPERA_CLIENTE })),
    );
  }

  /**
   * The address of the stored file, or null when there is nothing to send. The storage client sends a token that has
   * run out as it is, so a refused one is renewed here, once.
   */
  async enviar(arquivo: ArquivoEnvio, chave: string): Promise<string | null> {
    try {
      return await this.transferir(arquivo, chave);
    } catch (erro) {
      if (codigoDe(erro) !== SEM_LOGIN) {
        throw erro;
      }
      await firstValueFrom(this.store.dispatch(new AtualizarAutenticacao()));
      return this.transferir(arquivo, chave);
    }
  }

  private async transferir(arquivo: ArquivoEnvio, chave: string): Promise<string | null> {
    const base64 = arquivo.local ? undefined : await this.conteudos.obter(chave);
    if (!arquivo.local && !base64) {
      throw new ArquivoPerdido('O conteúdo do arquivo não está mais neste aparelho.');
    }
    const { upload } = await this.storageFirebase.uploadArquivo({ ...arquivo, base64 });
    if (!upload) {
      return null;
    }
    const { ref } = await this.acompanhar(arquivo.caminho, upload);
    const { getDownloadURL } = await import('firebase/storage');
    return getDownloadURL(ref);
  }

  /** Shows the progress until the transfer has ended. */
  private async acompanhar(caminho: string, upload: UploadTask): Promise<UploadTaskSnapshot> {
    const percentual$ = new BehaviorSubject(0);
    mostrarProgresso(this.modais, caminho, percentual$).catch((erro) =>
      console.error('TransferenciaService.mostrarProgresso', erro),
    );
    upload.on('state_changed', ({ bytesTransferred, totalBytes }) =>
      percentual$.next(totalBytes ? (100 * bytesTransferred) / totalBytes : 0),
    );
    try {
      return await upload;
    } finally {
      percentual$.complete();
    }
  }
}

/** The storage itself gave up for now; the next run tries again. */
export const desistiuPorOra = (erro: unknown) => codigoDe(erro) === 'storage/retry-limit-exceeded';

/** The file is gone, or the storage refuses it: another try would end the same. */
export const semRemedio = (erro: unknown) =>
  erro instanceof ArquivoPerdido ||
  (!!codigoDe(erro)?.startsWith('storage/') && codigoDe(erro) !== SEM_LOGIN);

const codigoDe = (erro: unknown) => (erro as { code?: string } | null)?.code;
