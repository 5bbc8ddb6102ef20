import type { ReceitaAgendamento } from '../agenda/receita-agendamento.model';
import {
  FICAR_ABERTO,
  type ModaisService,
  type ResultadoModal,
} from '../core/dialogs/modais.service';
import type { Agendamento } from '../scheduling/agendamento.model';

/**
 * Makes many bookings and packages at once.
 *
 * @param padrao what each of them begins with
 */
export function abrirGerarAgendamentos(
  modais: ModaisService,
  padrao: Partial<ReceitaAgendamento>,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./modal-gerar-agendamentos/modal-gerar-agendamentos.component').then(
        (m) => m.ModalGerarAgendamentosComponent,
      ),
    { padrao },
    FICAR_ABERTO,
  );
}

/** The repetitions of a booking: looked at, added and deleted. */
export function abrirReplicar(
  modais: ModaisService,
  agendamento: Agendamento,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () => import('./modal-replicar/modal-replicar.component').then((m) => m.ModalReplicarComponent),
    { agendamento },
    FICAR_ABERTO,
  );
}
