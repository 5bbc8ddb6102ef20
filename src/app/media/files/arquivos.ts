import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { Arquivo } from '../../core/files/arquivo.model';
import { lerBase64 } from './base64';

export interface PedidoRotacao {
  /** The picture or its address. */
  imagem: Blob | string;
  angulo: 90 | -90 | 180;
}

export interface ImagemVirada {
  conteudo: Blob;
  base64: string;
}

/** Reads and turns picked files, and looks after those that the native shell keeps on the device. */
@Injectable({ providedIn: 'root' })
export class Arquivos {
  private readonly conteudos = new WeakMap<Arquivo, Blob>();

  readonly converterArquivoParaBase64 = lerBase64;

  /** A turned copy of a picture, as JPEG. */
  rotacionarImagem(
    imagem: PedidoRotacao['imagem'],
    angulo: PedidoRotacao['angulo'],
  ): Promise<ImagemVirada> {
    const worker = new Worker(new URL('./rotacao.worker', import.meta.url), { type: 'module' });
    return new Promise<ImagemVirada>((resolve, reject) => {
      const falhar = () => reject(new Error('Não foi possível rotacionar a imagem!'));
      worker.onmessage = ({ data }: MessageEvent<ImagemVirada | null>) =>
        data ? resolve(data) : falhar();
      worker.onerror = falhar;
      worker.postMessage({ imagem, angulo } satisfies PedidoRotacao);
    }).finally(() => worker.terminate());
  }

  /** Keeps the content of a file beside its text form: a page freezes while it shows megabytes of text as a picture. */
  guardarConteudo(arquivo: Arquivo, conteudo: Blob): Arquivo {
    this.conteudos.set(arquivo, conteudo);
    return arquivo;
  }

  obterConteudo(arquivo: Arquivo): Blob | undefined {
    return this.conteudos.get(arquivo);
  }

  /** The address under which the page shows a device file; "" when there is no such file. */
  async urlImagem(local: string): Promise<string> {
    return (await this.arquivoExiste(local)) ? Capacitor.convertFileSrc(local) : '';
  }

  async arquivoExiste(local: string): Promise<boolean> {
    if (!local.startsWith('file:')) return false;
    try {
      const { Filesystem } = await import('@capacitor/filesystem');
      return !!(await Filesystem.stat({ path: local })).mtime;
    } catch {
      return false;
    }
  }

  /** False when there is no such file. */
  async excluirArquivo(local: string): Promise<boolean> {
    if (!(await this.arquivoExiste(local))) return false;
    const { Filesystem } = await import('@capacitor/filesystem');
    await Filesystem.deleteFile({ path: local });
    return true;
  }
}
