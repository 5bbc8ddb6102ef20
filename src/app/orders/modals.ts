import {
  FICAR_ABERTO,
  type ModaisService,
  type ResultadoModal,
} from '../core/dialogs/modais.service';
import type { Opcao } from '../core/utils/opcao.model';
import type { NotaFiscalConsumidor } from '../restaurant/nfce.model';
import type { Pedido } from '../restaurant/pedido.model';
import type {
  PagamentoConfirmado,
  PagamentoConta,
} from './payment/gestao-modal-pagamento.component';
import type { EscolhaSituacao } from './card/situacao-pedido.rules';

const carregarPedido = () =>
  import('./editor/modal-pedido.component').then((m) => m.ModalPedidoComponent);
const carregarSituacoes = () =>
  import('./card/popover-registro-pedido.component').then((m) => m.PopoverRegistroPedidoComponent);

const carregarResposta = () =>
  import('../scheduling/widgets/campo-informativos-agendamento/campo-resposta.component');
const carregarPagamento = () =>
  import('./payment/gestao-modal-pagamento.component').then((m) => m.GestaoModalPagamentoComponent);

const carregarRegistro = () =>
  import('./card/modal-registro-pedido.component').then((m) => m.ModalRegistroPedidoComponent);
const carregarEntrega = () =>
  import('./card/modal-entrega.component').then((m) => m.ModalEntregaComponent);

/** For the screens on which somebody waits at the counter. */
export const prepararDialogos = (modais: ModaisService): Promise<void> =>
  modais.preparar(
    carregarPedido,
    carregarSituacoes,
    carregarResposta,
    carregarRegistro,
    carregarEntrega,
  );

/** The staff makes or corrects an order. */
export function abrirPedido(
  modais: ModaisService,
  pedido: Partial<Pedido> | null = null,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(carregarPedido, { pedido }, FICAR_ABERTO);
}

/** One order by itself. */
export function abrirRegistroPedido(
  modais: ModaisService,
  pedido: string,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(carregarRegistro, { pedido });
}

/** When the customer can expect an order. */
export function abrirEntrega(
  modais: ModaisService,
  pedido: Pedido,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(carregarEntrega, { pedido });
}

/** Prints vouchers for an item of an order. */
export function abrirVales(modais: ModaisService, pedido: Pedido): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () => import('./card/modal-vales.component').then((m) => m.ModalValesComponent),
    { pedido },
  );
}

/** Gives the items of an order other prices; the role "salvar" means that the server has them. */
export function abrirValores(
  modais: ModaisService,
  pedido: Pedido,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./card/gestao-modal-valores-pagamento.component').then(
        (m) => m.GestaoModalValoresPagamentoComponent,
      ),
    { pedido },
    FICAR_ABERTO,
  );
}

/** On which days orders are taken, and until when. */
export function abrirHorarios(modais: ModaisService): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () => import('./opening-hours/modal-horario.component').then((m) => m.ModalHorarioComponent),
    {},
    FICAR_ABERTO,
  );
}

/** A tax invoice, to look at and to print. */
export function abrirNfce(
  modais: ModaisService,
  nfce: NotaFiscalConsumidor,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./nfce/gestao-nfce-modal-impressao.component').then(
        (m) => m.GestaoNfceModalImpressaoComponent,
      ),
    { nfce },
  );
}

/** Takes back a tax invoice. */
export function abrirCancelamentoNfce(
  modais: ModaisService,
  nota: NotaFiscalConsumidor,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./nfce/gestao-nfce-modal-cancelamento.component').then(
        (m) => m.GestaoNfceModalCancelamentoComponent,
      ),
    { nota },
    FICAR_ABERTO,
  );
}

/** A small list beside the button that was pressed; null when nothing was chosen. */
export async function escolherSituacao(
  modais: ModaisService,
  evento: Event,
  { numero }: Pedido,
  opcoes: readonly Opcao<EscolhaSituacao>[],
): Promise<EscolhaSituacao | null> {
  const resultado = await modais.abrirPopover<EscolhaSituacao>(evento, carregarSituacoes, {
    numero,
    opcoes,
  });
  return resultado?.role === 'situacao' ? (resultado.data ?? null) : null;
}

/** For the screen from which payments are confirmed. */
export const prepararPagamento = (modais: ModaisService): Promise<void> =>
  modais.preparar(carregarPagamento);

/** One person's payment is checked before it is booked: role "confirmar", with what was charged. */
export function abrirPagamentoPedidos(
  modais: ModaisService,
  conta: PagamentoConta,
): Promise<ResultadoModal<PagamentoConfirmado>> {
  return modais.abrirModal<PagamentoConfirmado>(carregarPagamento, { ...conta }, FICAR_ABERTO);
}
