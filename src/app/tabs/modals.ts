import {
  FICAR_ABERTO,
  type ModaisService,
  type ResultadoModal,
} from '../core/dialogs/modais.service';
import type { Comanda } from './comanda.model';

/** Opens a tab with what is known of it, or edits a stored one. */
export function abrirCadastroComanda(
  modais: ModaisService,
  comanda: Partial<Comanda>,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./cadastro-comanda/cadastro-comanda.component').then(
        (m) => m.CadastroComandaComponent,
      ),
    { comanda },
    FICAR_ABERTO,
  );
}

/** All that is on a tab. */
export function abrirDetalheComanda(
  modais: ModaisService,
  comanda: Comanda,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () => import('./detalhe-comanda/detalhe-comanda.component').then((m) => m.DetalheComponent),
    { comanda },
  );
}
