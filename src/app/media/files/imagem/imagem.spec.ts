/*
 * Checks when the picture component shows an image and when its icon, against a test backend. The
 * tests change its inputs, or the network state, and look at the resulting elements.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../../../testing/backend';
import { montarNucleo } from '../../../../testing/nucleo';
import { ImagemComponent } from './imagem.component';

it('shows the icon until the picture has an address, and follows the reference', async () => {
  const { ambiente } = montarNucleo();
  const tela = TestBed.createComponent(ImagemComponent);
  const elemento = tela.nativeElement as HTMLElement;
  const mostrado = () => elemento.querySelector('img')?.getAttribute('src') ?? 'icon';
  const url = (nome: string) =>
    `data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' id='${nome}'/>`;
  tela.componentRef.setInput('iconePadrao', 'person');
  // Without an address of its own, the picture is looked up by its reference; until an answer
  // comes, the icon stands in.
  tela.componentRef.setInput('imagem', { id: 'nova' });
  await expect.poll(() => elemento.querySelector('ion-icon')?.name).toBe('person');

  await semear(ambiente, { '/imagens/nova': { id: 'nova', url: url('enviada') } });
  await expect.poll(mostrado).toBe(url('enviada'));
  // An address in the input itself wins over the one looked up before.
  tela.componentRef.setInput('imagem', { id: 'outra', url: url('outra') });
  await expect.poll(mostrado).toBe(url('outra'));
  tela.componentRef.setInput('imagem', null);
  await expect.poll(mostrado).toBe('icon');
});

it('shows the icon for a picture that cannot be loaded, and tries again with the network', async () => {
  montarNucleo();
  const tela = TestBed.createComponent(ImagemComponent);
  const elemento = tela.nativeElement as HTMLElement;
  tela.componentRef.setInput('iconePadrao', 'person');
  // The content is no PNG, so the browser reports an error and the component puts the address
  // aside.
  tela.componentRef.setInput('imagem', { id: 'longe', url: 'data:image/png,perdida' });
  tela.autoDetectChanges();
  await expect.poll(() => elemento.querySelector('ion-icon')?.name).toBe('person');

  window.dispatchEvent(new Event('online'));
  tela.detectChanges();
  // Checked at once, before the same broken address can fail again and bring the icon back.
  expect(elemento.querySelector('img')).toBeTruthy();
});

it('draws an icon from its file', () => {
  montarNucleo();
  const tela = TestBed.createComponent(ImagemComponent);
  // The slash and the dot show that this is a path and not an icon name, so it is drawn as a mask.
  tela.componentRef.setInput('iconePadrao', 'assets/contato.svg');
  tela.detectChanges();
  // Computed styles are only dependable for an element that is in the document.
  document.body.append(tela.nativeElement);
  const icone = (tela.nativeElement as HTMLElement).querySelector('span')!;
  expect(getComputedStyle(icone).maskImage).toContain('assets/contato.svg');
  tela.nativeElement.remove();
});
