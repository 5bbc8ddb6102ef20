import type { ModaisService } from '../../../core/dialogs/modais.service';

/** Shows a picture of the page on the whole screen. The viewer is loaded with the first one. */
export async function abrirZoom(modais: ModaisService, img: HTMLImageElement): Promise<void> {
  const { ArqModalComponent } = await import('./arq-modal.component');
  await modais.abrirModal(ArqModalComponent, { img });
}
