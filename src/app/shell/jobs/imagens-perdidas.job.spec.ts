/*
 * Breaks a real image on the page and follows it through failure, return of the network and
 * recovery. The `error` events are counted, since a second one proves that the same address was
 * requested again. Both cases differ only in the alternative text, which decides whether the
 * failed image is hidden.
 */
import { TestBed } from '@angular/core/testing';
import { imagensPerdidas } from './imagens-perdidas.job';

it.each([
  ['', 'hidden'],
  ['QR Code para pagamento', ''],
])(
  'a picture with the text "%s" that could not be loaded is asked for again with the network',
  async (alt, visibilidade) => {
    const job = TestBed.runInInjectionContext(imagensPerdidas).subscribe();
    const imagem = document.createElement('img');
    imagem.alt = alt;
    document.body.append(imagem);
    const falhas = vi.fn();
    imagem.addEventListener('error', falhas);
    imagem.src = 'data:image/png,perdida';
    await expect.poll(() => falhas).toHaveBeenCalledTimes(1);
    expect(imagem.style.visibility).toBe(visibilidade);

    // `onLine` is faked just while the offline event is handled; after the restore the online
    // event finds the real value.
    const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    window.dispatchEvent(new Event('offline'));
    rede.mockRestore();
    window.dispatchEvent(new Event('online'));
    await expect.poll(() => falhas).toHaveBeenCalledTimes(2);
    // A picture that loads must make the image visible again.
    imagem.src = "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg'/>";
    await expect.poll(() => imagem.style.visibility).toBe('');
    imagem.remove();
    job.unsubscribe();
  },
);
