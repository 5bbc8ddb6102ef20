import type { PedidoRotacao } from './arquivos';

/** Turns pictures beside the page: a large one takes a second to write. */
addEventListener('message', async ({ data }: MessageEvent<PedidoRotacao>) => {
  const { imagem, angulo } = data;
  try {
    const conteudo = typeof imagem === 'string' ? await (await fetch(imagem)).blob() : imagem;
    postMessage(await rotacionar(await createImageBitmap(conteudo), angulo));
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
