import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';

export type AnguloRotacao = 90 | -90 | 180;

/** Reads and turns picked files, and looks after those that the native shell keeps on the device. */
@Injectable({ providedIn: 'root' })
export class Arquivos {
  /** The whole file as a data address. */
  converterArquivoParaBase64(arquivo: Blob): Promise<string> {
    return new Promise((resolve, reject) => {
      const leitor = new FileReader();
      leitor.onload = () => resolve(leitor.result as string);
      leitor.onerror = () => reject(new Error('Não foi possível ler o arquivo!'));
      leitor.readAsDataURL(arquivo);
    });
  }

  /** A turned copy of a picture, as JPEG. The browser reads and writes it beside the page's own work. */
  async rotacionarImagem(endereco: string, angulo: AnguloRotacao): Promise<string> {
    const resposta = await fetch(endereco);
    const foto = await createImageBitmap(await resposta.blob());
    const { width, height } = foto;
    const tela =
      angulo === 180 ? new OffscreenCanvas(width, height) : new OffscreenCanvas(height, width);
    const desenho = tela.getContext('2d')!;
    // JPEG knows no transparency and would show it black.
    desenho.fillStyle = '#fff';
    desenho.fillRect(0, 0, tela.width, tela.height);
    desenho.translate(tela.width / 2, tela.height / 2);
    desenho.rotate((angulo * Math.PI) / 180);
    desenho.drawImage(foto, -width / 2, -height / 2);
    foto.close();
    return this.converterArquivoParaBase64(await tela.convertToBlob({ type: 'image/jpeg' }));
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
