import type { ModaisService } from '../../../core/dialogs/modais.service';

const carregar = () => import('./arq-modal.component').then((m) => m.ArqModalComponent);

/** Shows a picture of the page on the whole screen. */
export async function abrirZoom(modais: ModaisService, img: HTMLImageElement): Promise<void> {
  await modais.abrirModal(carregar, { img });
}
