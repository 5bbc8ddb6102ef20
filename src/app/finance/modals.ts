import type { ModaisService, ResultadoModal } from '../core/dialogs/modais.service';
import type { InfoPagamento, OpcaoFormaPagamento, RetornoPagamento } from './pagamento.model';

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

/**
 * How one booking or entry was paid. Nothing is written: with role "salvar", the row that asked stores the answer.
 *
 * @param formasPagamento the ways to pay that belong to the chosen situation
 */
export function abrirPagamento(
  modais: ModaisService,
  info: InfoPagamento,
  formasPagamento?: readonly OpcaoFormaPagamento[] | null,
): Promise<ResultadoModal<RetornoPagamento>> {
  return modais.abrirModal<RetornoPagamento>(
    () =>
      import('./modal-pagamento/modal-pagamento.component').then((m) => m.ModalPagamentoComponent),
    { info, formasPagamento },
  );
}

/** Several open records are paid at once: those of a client, or of a tab. */
export function abrirFinanceiro(
  modais: ModaisService,
  de: { cliente: string } | { comanda: string },
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./modal-financeiro/modal-financeiro.component').then(
        (m) => m.ModalFinanceiroComponent,
      ),
    de,
    { backdropDismiss: false, keyboardClose: false },
  );
}
