/*
 * Lets the staff choose what to do with an order and carries it out. `atualizarSituacao` gathers
 * the options, opens the menu and branches: highlighting, reprinting and vouchers go straight to
 * their service or modal, Cancelado to `cancelar`, the other situations to `mudar`. Cancelling
 * asks for a reason, reads the order anew, settles the money and then changes the situation, in
 * that order. Calling off a question along the way leaves the order as it was. The class keeps no
 * order between calls; it is passed from method to method.
 */
import { inject, Injectable } from '@angular/core';
import type { AlertInput } from '@ionic/core';
import { firstValueFrom } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { SituacoesPedido } from '../../core/enums/pedido';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { TipoImpressao } from '../../core/enums/restaurante';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { formatarValor } from '../../core/format/numbers';
import { I18N } from '../../core/tokens';
import { comLimite } from '../../core/utils/com-limite';
import { FinanceiroService } from '../../finance/financeiro.service';
import { FilaImpressaoService } from '../../restaurant/fila-impressao.service';
import type { Pedido } from '../../restaurant/pedido.model';
import { valorRecebido } from '../../restaurant/pedido.rules';
import { PedidosService } from '../../restaurant/pedidos.service';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { abrirVales, escolherSituacao } from '../modals';
import {
  AcoesPedido,
  dataPrevista,
  opcoesSituacao,
  OUTRA_PREVISAO,
  type EscolhaSituacao,
} from './situacao-pedido.rules';

/** The menu does not wait longer to know whether it offers vouchers. */
const ESPERA_CONFIG = 500;

/** Moves an order on: confirmed, on its way, done; and prints its tickets again. */
@Injectable({ providedIn: 'root' })
export class SituacaoPedidoService {
  private readonly comLoading = comLoading();
  private readonly fila = inject(FilaImpressaoService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly i18n = inject(I18N);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly profissionais = inject(ProfissionaisService);
  private readonly restaurantes = inject(RestaurantesService);

  /** @param evento the press, beside which the choice opens */
  async atualizarSituacao(evento: Event, pedido: Pedido): Promise<void> {
    // The fallback null counts as having no print settings, so a slow answer costs the entry for
    // vouchers and not the menu.
    const config = await comLimite(
      firstValueFrom(this.restaurantes.obterConfigImpressao()),
      ESPERA_CONFIG,
      null,
    );
    const opcoes = opcoesSituacao(pedido, !!config);
    const escolhida = await escolherSituacao(this.modais, evento, pedido, opcoes);
    if (!escolhida) return;

    const { id } = pedido;
    switch (escolhida.escolha) {
      case AcoesPedido.Destacar:
      case AcoesPedido.NaoDestacar:
        // Flips the flag of the order passed in instead of looking at which entry was pressed.
        // Both agree, because the menu was built from the same `pedido`.
        await this.pedidos.atualizarPedido({ id, emDestaque: !pedido.emDestaque });
        return;
      case AcoesPedido.ReimprimirAreas:
        await this.fila.reimprimirPedido(pedido, TipoImpressao.Areas);
        return;
      case AcoesPedido.ReimprimirCompleto:
        await this.fila.reimprimirPedido(pedido, TipoImpressao.Completa);
        return;
      case AcoesPedido.Vales:
        await abrirVales(this.modais, pedido);
        return;
      case SituacoesPedido.Cancelado:
        return this.cancelar(pedido);
      default:
        // Takes Confirmado, SaiuEntrega and Realizado. A new entry in `AcoesPedido` needs its own
        // case above, or it would land here as if it were a situation.
        return this.mudar(pedido, escolhida.escolha, escolhida.previsao);
    }
  }

  private async cancelar(pedido: Pedido): Promise<void> {
    const justificativaCancelamento = await this.perguntar(
      'Justificativa Cancelamento',
      { name: 'motivo', type: 'textarea', placeholder: 'Descreva o motivo...' },
      true,
    );
    if (!justificativaCancelamento) return;
    // It may have been paid while the reason was typed.
    const atual = await firstValueFrom(this.pedidos.obterPedido(pedido.id));
    // What was just read wins over the card, except for `situacao`, which stays the one the person
    // saw when choosing. If the read brings no order, the spread adds nothing and the card's data
    // stand.
    const visto = { ...pedido, ...atual, situacao: pedido.situacao };
    const desfazer = await this.decidirPagamento(visto);
    // Compared with null, as false means something else here: cancel, and leave the money in the
    // cash.
    if (desfazer === null) return;
    // First: an invoice, or the connection, may keep the money where it is.
    const decidido =
      !desfazer ||
      (await this.comLoading('Desfazendo pagamento...', () =>
        this.financeiro.desfazerPagamento('pedido', pedido.id),
      ));
    // Stops before the situation changes, so an order whose payment could not be undone does not
    // end up cancelled.
    if (!decidido) return;
    await this.pedidos.mudarSituacao(visto, SituacoesPedido.Cancelado, {
      justificativaCancelamento,
    });
  }

  /** Whether what was received for a cancelled order leaves the cash; null when it is not to be cancelled. */
  private async decidirPagamento(pedido: Pedido): Promise<boolean | null> {
    // With nothing received there is nothing to ask, and false lets the cancelling go on without
    // touching payments.
    const recebido = valorRecebido(pedido);
    if (!recebido) return false;
    const pago = `Este pedido já tem R$ ${formatarValor(recebido, 'valor')} pagos`;
    const { financeiroDesfazerPagamento } = PermissoesProfissional;
    if (await firstValueFrom(this.profissionais.possuiPermissao(financeiroDesfazerPagamento))) {
      // 'Manter no caixa' answers false, 'Desfazer pagamento' true; closing the question gives
      // null, which calls the cancelling off.
      return this.modais.confirmacao(`${pago}. O que fazer com este valor?`, undefined, [
        'Manter no caixa',
        'Desfazer pagamento',
      ]);
    }
    const mesmoAssim = await this.modais.confirmacao(
      `${pago}, que continuam no caixa. Cancelar o pedido mesmo assim?`,
    );
    // A yes turns into false, since without the permission the money stays in the cash. A no and a
    // closed question both become null.
    return mesmoAssim ? false : null;
  }

  private async mudar(
    pedido: Pedido,
    situacao: SituacoesPedido,
    previsao: EscolhaSituacao['previsao'],
  ): Promise<void> {
    let minutos = previsao;
    if (previsao === OUTRA_PREVISAO) {
      const digitados = await this.perguntar('Previsão em minutos', {
        name: 'previsao',
        type: 'number',
      });
      // An empty text is not null and goes on: this question is not obligatory, so it can be saved
      // without minutes.
      if (digitados === null) return;
      // '45' becomes 45, while an empty text becomes NaN. `dataPrevista` answers null to NaN and
      // to negative numbers, and the situation then changes without a forecast.
      minutos = parseInt(digitados, 10);
    }
    const dataPrevisaoEntrega = dataPrevista(minutos, this.i18n.obterHorarioAtual());
    // The null clears the reason of an earlier cancelling. The forecast is passed just when there
    // is one, as spreading null adds no key: 30 minutes chosen at 12:00 give 12:30, Realizado
    // gives none.
    const mudou = await this.pedidos.mudarSituacao(pedido, situacao, {
      justificativaCancelamento: null,
      ...(dataPrevisaoEntrega && { dataPrevisaoEntrega }),
    });
    // `pedido` is the order as it was passed in, so this lets through those that have just been
    // taken out of Cancelado.
    if (!mudou || pedido.situacao !== SituacoesPedido.Cancelado) return;
    const usado = await this.pedidos.cashbackUsadoDesde(pedido);
    if (usado) {
      await this.modais.alerta(
        `O cliente já usou R$ ${formatarValor(usado, 'valor')} do cashback deste pedido em outra compra. ` +
          'Este valor voltou a ficar em aberto.',
      );
    }
  }

  /** The typed text; null when the question was cancelled. One that must be answered stays open until it is. */
  private async perguntar(
    header: string,
    campo: AlertInput & { name: string },
    obrigatoria = false,
  ): Promise<string | null> {
    // Missing values and mere blanks both count as an empty text.
    const digitado = (valores?: Record<string, string>) => valores?.[campo.name]?.trim() ?? '';
    const dialogo = await this.modais.alertCustom({
      header,
      inputs: [campo],
      buttons: [
        { text: 'Cancelar', role: 'cancel' },
        {
          text: 'Salvar',
          role: 'salvar',
          handler: (valores) => {
            // An Ionic alert stays open when its handler returns false. `dialogo` is assigned by
            // then, because the handler runs on a press, after the alert was created. The focus
            // looks for a textarea, the field type of the one obligatory question.
            if (!obrigatoria || digitado(valores)) return true;
            dialogo.querySelector('textarea')?.focus();
            return false;
          },
        },
      ],
    });
    const { role, data } = await dialogo.onDidDismiss<{ values?: Record<string, string> }>();
    // Any role other than 'salvar', such as that of the cancel button, gives null. An empty text
    // comes back just from a question that is not obligatory.
    return role === 'salvar' ? digitado(data?.values) : null;
  }
}
