import {
  FICAR_ABERTO,
  type ModaisService,
  type ResultadoModal,
} from '../core/dialogs/modais.service';
import type { RegistroPago } from './info-pagamento.rules';
import type { GravarPagamento, OpcaoFormaPagamento, RetornoPagamento } from './pagamento.model';
import type { InfoPagamento, TipoRegistro } from './registro-financeiro.model';

const carregarPagamento = () =>
  import('./modal-pagamento/modal-pagamento.component').then((m) => m.ModalPagamentoComponent);
const carregarFinanceiro = () =>
  import('./modal-financeiro/modal-financeiro.component').then((m) => m.ModalFinanceiroComponent);

/** For the staff, who take money all day. */
export const prepararDialogos = (modais: ModaisService): Promise<void> =>
  modais.preparar(carregarPagamento, carregarFinanceiro);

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
 * How one booking or entry was paid.
 *
 * @param gravar stores the answer; the dialog closes once that worked
 * @param formasPagamento the ways to pay that belong to the chosen situation
 */
export function abrirPagamento(
  modais: ModaisService,
  info: InfoPagamento,
  gravar: GravarPagamento,
  formasPagamento?: readonly OpcaoFormaPagamento[] | null,
): Promise<ResultadoModal<RetornoPagamento>> {
  return modais.abrirModal<RetornoPagamento>(carregarPagamento, { info, gravar, formasPagamento });
}

/** Several open records are paid at once: those of a client, or of a tab. */
export function abrirFinanceiro(
  modais: ModaisService,
  de: { cliente: string } | { comanda: string },
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(carregarFinanceiro, de, FICAR_ABERTO);
}

/** A client pays online and sends the proof: then the role is "comprovante-enviado". */
export function abrirPagamentoOnline(
  modais: ModaisService,
  tipo: TipoRegistro,
  info: RegistroPago,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./modal-pagamento-online/modal-pagamento-online.component').then(
        (m) => m.ModalPagamentoOnlineComponent,
      ),
    { tipo, info },
  );
}

/** @param url as `obterUrlRecibo` of `FinanceiroService` gives it */
export function abrirRecibo(modais: ModaisService, url: string): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./modal-recibo-pagamento/modal-recibo-pagamento.component').then(
        (m) => m.ModalReciboPagamentoComponent,
      ),
    { url },
  );
}
