/*
 * Uploads a file given as a data address, then fetches it back to compare type and content.
 */
import { TestBed } from '@angular/core/testing';
import { getDownloadURL } from 'firebase/storage';
import { montarNucleo } from '../../../testing/nucleo';
import { StorageFirebaseService } from './storage-firebase.service';

it('sends a file with its progress and gives it a lasting address', async () => {
  const { entrar } = montarNucleo();
  const usuario = await entrar();
  const storage = TestBed.inject(StorageFirebaseService);
  const conteudo = 'x'.repeat(600_000);
  // The task comes wrapped in an object: it is thenable, so an async method returning it bare
  // would settle only after the upload had ended, too late to watch progress.
  const { upload } = await storage.uploadArquivo({
    caminho: `/usuarios/${usuario.id}/1_foto.txt`,
    base64: `data:text/plain;base64,${btoa(conteudo)}`,
    // What the file was before somebody changed it.
    mimeType: 'image/png',
  });
  const enviados: number[] = [];
  upload!.on('state_changed', ({ bytesTransferred }) => enviados.push(bytesTransferred));
  const { ref, totalBytes } = await upload!;
  expect(totalBytes).toBe(600_000);
  expect(enviados.length).toBeGreaterThan(1);
  const resposta = await fetch(await getDownloadURL(ref));
  // The type in the data address wins over `mimeType`.
  expect(resposta.headers.get('Content-Type')).toContain('text/plain');
  expect(await resposta.text()).toBe(conteudo);

  // With neither `base64` nor `local` there is no content, so no upload starts.
  expect(await storage.uploadArquivo({ caminho: '/usuarios/x' })).toEqual({ upload: null });
});
