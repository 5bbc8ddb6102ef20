import type { ModaisService, ResultadoModal } from '../core/dialogs/modais.service';

/**
 * The person's saved cards.
 *
 * @param adicionar begin with a new card, and end once it is saved: role "salvar" and the card's id
 */
export function abrirCartoes(
  modais: ModaisService,
  adicionar = false,
): Promise<ResultadoModal<string>> {
  return modais.abrirModal<string>(
    () => import('./modal-cartoes/modal-cartoes.component').then((m) => m.ModalCartoesComponent),
    { adicionar },
  );
}
