import type { ReceitaAgendamento } from '../agenda/receita-agendamento.model';
import type { ModaisService, ResultadoModal } from '../core/dialogs/modais.service';

/**
 * Makes many bookings and packages at once.
 *
 * @param padrao what each of them begins with
 */
export function abrirGerarAgendamentos(
  modais: ModaisService,
  padrao: ReceitaAgendamento,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./modal-gerar-agendamentos/modal-gerar-agendamentos.component').then(
        (m) => m.ModalGerarAgendamentosComponent,
      ),
    { padrao },
    { backdropDismiss: false, keyboardClose: false },
  );
}
