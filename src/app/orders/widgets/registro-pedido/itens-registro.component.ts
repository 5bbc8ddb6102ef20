/*
 * Prepares the items of an order and the layout choices for the template. The order gives the
 * list; the establishment's configuration decides whether items and flavours get lines of their
 * own and whether extra information is shown. All of this is computed from the two inputs, so a
 * change to either shows at once.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { SeparacaoItens } from '../../../core/enums/pedido';
import type { ConfigPedidos } from '../../../restaurant/config-pedidos.model';
import type { ItemPedido, Pedido } from '../../../restaurant/pedido.model';
import { itensEmOrdem } from '../../../restaurant/precos.rules';
import { InfoInformativosAgendamentoComponent } from '../../../scheduling/widgets/info-informativos-agendamento.component';
import { InfoIngredientesComponent } from '../info-ingredientes.component';
import { ItemVariacoesPipe } from '../item-pedido/item-variacoes.pipe';

/** What was ordered, as closely written as the establishment wants it; how it is handed over stands in the content. */
@Component({
  selector: 'app-itens-registro',
  imports: [InfoInformativosAgendamentoComponent, InfoIngredientesComponent, ItemVariacoesPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './itens-registro.component.html',
  styles: `
    :host {
      display: block;
    }
    .retirada {
      float: inline-end;
      max-width: 45%;
      margin-inline-start: 12px;
      color: var(--ion-color-medium);
      font-size: 0.8125rem;
      text-align: end;
    }
    @container (max-width: 420px) {
      .retirada {
        display: block;
        float: none;
        max-width: none;
        margin: 0;
        text-align: start;
      }
    }
    .item.sozinho,
    .sabor {
      display: block;
    }
  `,
})
export class ItensRegistroComponent {
  readonly pedido = input.required<Pedido>();
  /**
   * May come later than the order. Until then the three choices below are false, which is the
   * compact form.
   */
  readonly config = input<ConfigPedidos | null>();

  protected readonly itens = computed(() => itensEmOrdem(this.pedido().itens));
  /**
   * Items and flavours are set apart from each other, so one can be broken into lines while the
   * other stays in a row.
   */
  protected readonly umPorLinha = computed(
    () => this.config()?.separacaoItens === SeparacaoItens.QuebraLinha,
  );
  protected readonly umSaborPorLinha = computed(
    () => this.config()?.separacaoSabores === SeparacaoItens.QuebraLinha,
  );
  /**
   * The double negation turns a missing configuration or setting into false.
   */
  protected readonly extras = computed(() => !!this.config()?.exibirInformacoesExtrasPedidos);

  /**
   * Flavours A and B give 'A & B'; an item without flavours gives an empty string.
   */
  protected nomesSabores({ sabores }: ItemPedido): string {
    return (sabores ?? []).map(({ nome }) => nome).join(' & ');
  }
}
