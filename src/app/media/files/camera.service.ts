import { Injectable } from '@angular/core';
import type { ImageOptions, Photo } from '@capacitor/camera';
import { comLimite } from '../../core/utils/com-limite';
import { mimeTypeImagem } from './mime-types';

const ESPERA_PERMISSAO = 3_000;
const ESPERA_SEM_PERMISSAO = 10_000;

/** A picture as the device gives it: a data address, or the path of its file. */
export type FotoDoAparelho = string | { mimeType: string; local: string };

/** The native shell's camera and photo library. Its plug-in is loaded with the first picture, and never on the web. */
@Injectable({ providedIn: 'root' })
export class CameraService {
  /**
   * @param camera false takes the picture from the photo library
   * @param local leaves the picture on the device and gives its path
   * @returns null when no picture was taken
   */
  async getPicture(camera: boolean, local: boolean): Promise<FotoDoAparelho | null> {
    // Some devices never answer; the camera then asks by itself.
    const permitida = await comLimite(this.permissaoConcedida(camera), ESPERA_PERMISSAO, true);
    const primeira = this.pedirFoto(camera, local);
    const foto = permitida
      ? await primeira
      : ((await comLimite(primeira, ESPERA_SEM_PERMISSAO, null)) ??
        (await this.pedirFoto(camera, local)));
    if (!foto) return null;
    const mimeType = mimeTypeImagem(foto.format);
    return local ? { mimeType, local: foto.path! } : `data:${mimeType};base64,${foto.base64String}`;
  }

  private async permissaoConcedida(camera: boolean): Promise<boolean> {
    const tipo = camera ? 'camera' : 'photos';
    try {
      const { Camera } = await import('@capacitor/camera');
      const { [tipo]: situacao } = await Camera.requestPermissions({ permissions: [tipo] });
      // "limited": the person has chosen the pictures that the app may see.
      return situacao === 'granted' || situacao === 'limited';
    } catch {
      return false;
    }
  }

  /** Null when the person cancels, as when the device refuses. */
  private async pedirFoto(camera: boolean, local: boolean): Promise<Photo | null> {
    try {
      const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera');
      const opcoes: ImageOptions = {
        source: camera ? CameraSource.Camera : CameraSource.Photos,
        resultType: local ? CameraResultType.Uri : CameraResultType.Base64,
        correctOrientation: true,
        width: 1366,
        height: 1366,
        quality: 90,
      };
      return await Camera.getPhoto(opcoes);
    } catch (erro) {
      console.warn('CameraService.pedirFoto', erro);
      return null;
    }
  }
}
