import type { ImagemVirada, PedidoRotacao } from './arquivos';
import { lerBase64 } from './base64';

/** Turns pictures beside the page: a large one takes seconds to write, and its text form freezes a phone. */
addEventListener('message', async ({ data }: MessageEvent<PedidoRotacao>) => {
  const { imagem, angulo } = data;
  try {
    const original = typeof imagem === 'string' ? await (await fetch(imagem)).blob() : imagem;
    const conteudo = await rotacionar(await createImageBitmap(original), angulo);
    postMessage({ conteudo, base64: await lerBase64(conteudo) } satisfies ImagemVirada);
  } catch {
    postMessage(null);
  }
});

function rotacionar(foto: ImageBitmap, angulo: number): Promise<Blob> {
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
  return tela.convertToBlob({ type: 'image/jpeg' });
}
