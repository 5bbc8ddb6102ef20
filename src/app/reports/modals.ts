import type { ModaisService, ResultadoModal } from '../core/dialogs/modais.service';
import type { ValorDetalhado } from './totalizador-diario.rules';

/** The bookings and entries behind a figure, with all that can be done from their rows. */
export function abrirDetalhamento(
  modais: ModaisService,
  registros: ValorDetalhado[],
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./modal-detalhamento/modal-detalhamento.component').then(
        (m) => m.ModalDetalhamentoComponent,
      ),
    { registros },
  );
}
