import { imagensPerdidas } from './imagens-perdidas.job';

it('hides a picture that could not be loaded, and asks for it again with the network', async () => {
  const job = imagensPerdidas().subscribe();
  const imagem = document.createElement('img');
  document.body.append(imagem);
  const falhas = vi.fn();
  imagem.addEventListener('error', falhas);
  imagem.src = 'data:image/png,perdida';
  await expect.poll(() => imagem.style.visibility).toBe('hidden');

  window.dispatchEvent(new Event('online'));
  await expect.poll(() => falhas).toHaveBeenCalledTimes(2);
  imagem.src = "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg'/>";
  await expect.poll(() => imagem.style.visibility).toBe('');
  imagem.remove();
  job.unsubscribe();
});
