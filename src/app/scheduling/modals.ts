import type { ModaisService } from '../core/dialogs/modais.service';
import type { SolicitacaoAgendamento } from './agende-agora/solicitacao-agendamento.model';

export const carregarConfirmacao = () =>
  import('./agende-agora/modal-confirmacao/modal-confirmacao.component');

/** Shows the customer what is about to be booked; true to go on. */
export async function confirmarAgendamento(
  modais: ModaisService,
  agendamento: SolicitacaoAgendamento,
): Promise<boolean> {
  const { ModalConfirmacaoComponent } = await carregarConfirmacao();
  const { role } = await modais.abrirModal(
    ModalConfirmacaoComponent,
    { agendamento },
    { htmlAttributes: { 'aria-label': 'Confirmar agendamento' } },
  );
  return role === 'confirmar';
}
