import type { ModaisService, ResultadoModal } from '../core/dialogs/modais.service';
import { MetodoNotificacao } from '../core/enums/notificacao';
import type { RegistroRelatorioNotificacao } from '../core/notifications/registro-notificacao.model';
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

/** What a client was sent, and what became of it. */
export function abrirNotificacao(
  modais: ModaisService,
  metodo: MetodoNotificacao,
  registro: RegistroRelatorioNotificacao,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      metodo === MetodoNotificacao.Aplicativo
        ? import('./notificacoes/notificacao-modal-aplicativo.component').then(
            (m) => m.NotificacaoModalAplicativoComponent,
          )
        : import('./notificacoes/notificacao-modal-whatsapp.component').then(
            (m) => m.NotificacaoModalWhatsappComponent,
          ),
    { registro },
  );
}
