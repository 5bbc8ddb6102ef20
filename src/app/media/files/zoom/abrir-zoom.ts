import type { ModaisService } from '../../../core/dialogs/modais.service';

/** Shows a picture of the page on the whole screen. The viewer is loaded with the first one. */
export async function abrirZoom(modais: ModaisService, img: HTMLImageElement): Promise<void> {
  try {
    const { ArqModalComponent } = await import('./arq-modal.component');
    await modais.abrirModal(ArqModalComponent, { img });
  } catch {
    modais.mostrarErro(new Error('Não foi possível ampliar a foto, verifique sua Internet!'));
  }
}
