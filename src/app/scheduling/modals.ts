import type { ModaisService } from '../core/dialogs/modais.service';
import type { SolicitacaoAgendamento } from './agende-agora/solicitacao-agendamento.model';

export const carregarConfirmacao = () =>
  import('./agende-agora/modal-confirmacao/modal-confirmacao.component').then(
    (m) => m.ModalConfirmacaoComponent,
  );

/** Shows the customer what is about to be booked; true to go on. */
export async function confirmarAgendamento(
  modais: ModaisService,
  agendamento: SolicitacaoAgendamento,
): Promise<boolean> {
  const { role } = await modais.abrirModal(carregarConfirmacao, { agendamento });
  return role === 'confirmar';
}
