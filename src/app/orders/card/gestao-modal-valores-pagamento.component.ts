/*
 * Lets the user change the unit value of each item of an order in one dialog. On opening, the
 * items are copied into a list and each gets a form control under its id, which is how the
 * template ties fields to items. Saving compares the fields with that list, sends only the
 * differences and closes the dialog once that has worked.
 */
import { ChangeDetectionStrategy, Component, inject, input, type OnInit } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { comLoading } from '../../core/dialogs/com-loading';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormNomeadoPorDirective } from '../../forms/form-linha/form-nomeado-por.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { ItemPedido, Pedido } from '../../restaurant/pedido.model';
import { PedidosService } from '../../restaurant/pedidos.service';
import { ItemPedidoComponent } from '../widgets/item-pedido/item-pedido.component';

/** Gives the items of an order another price, such as those sold by weight. */
@Component({
  selector: 'app-gestao-modal-valores-pagamento',
  imports: [
    FormCampoNumericoComponent,
    FormNomeadoPorDirective,
    IMPORTS_FORMULARIO,
    IonButton,
    ItemPedidoComponent,
    NavModalComponent,
    UtilsFormatarDataPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Ajustar Valores" (sair)="fechar()({ role: 'fechar' })">
      @let registro = pedido();
      <form #form="formFormulario" formFormulario [formGroup]="valores" (formSubmit)="salvar()">
        <h2>
          Pedido: {{ registro.numero | utilsMascara: 'pedido' }} ({{
            registro.dataCadastro | utilsFormatarData: 'dd/MM/yyyy HH:mm'
          }})
        </h2>
        @for (item of itens; track item.id) {
          <div class="linha">
            <app-item-pedido
              simplificado
              [id]="'item-' + item.id"
              [itemPedido]="item"
              [mostrarValor]="false"
            />
            <form-campo-numerico
              tipo="valor"
              formCampoFormulario
              [formControlName]="item.id"
              [formNomeadoPor]="'item-' + item.id"
            />
          </div>
        }
      </form>
      <ion-button acao (click)="form.triggerSubmit()">Salvar</ion-button>
    </nav-modal>
  `,
  styles: `
    h2 {
      margin: 0;
      font-size: 1rem;
      font-weight: 600;
    }
    .linha {
      display: flex;
      gap: var(--espaco);
      align-items: center;
      padding-block: 8px;
      border-bottom: 1px solid var(--ion-border-color);
    }
    app-item-pedido {
      flex: 1;
      min-width: 0;
    }
    form-campo-numerico {
      flex: 0 0 120px;
    }
  `,
})
export class GestaoModalValoresPagamentoComponent implements OnInit {
  static readonly classeModal = 'app-gestao-modal-valores-pagamento';

  readonly pedido = input.required<Pedido>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly comLoading = comLoading();
  private readonly pedidos = inject(PedidosService);

  /** As the dialog opened with them. */
  protected itens: ItemPedido[] = [];
  /** By the item's id, the value of one unit; an item without a value has an empty field. */
  protected readonly valores = new FormGroup<Record<string, FormControl<number | null>>>({});

  /**
   * The required input cannot be read in the constructor yet, and the controls must exist before
   * the template first binds to them by name.
   */
  ngOnInit(): void {
    // Taken once, so a later change of the input alters neither the rows nor the values compared
    // on saving. An order without items gives an empty form.
    this.itens = Object.values(this.pedido().itens ?? {});
    for (const { id, valor } of this.itens) {
      // A value of 0 becomes null too, so such an item opens with an empty field instead of a
      // zero.
      this.valores.addControl(id, new FormControl(valor || null));
    }
  }

  /** Stays open when the values were not saved. */
  protected async salvar(): Promise<void> {
    // Collects the changed items only. With items at 10 and 20 and the second field set to 25, the
    // result is one entry, the second id with 25. An empty array makes flatMap drop the item.
    const mudados = this.itens.flatMap(({ id, valor }) => {
      const novo = this.valores.controls[id].value;
      // An emptied field holds null and therefore leaves the old value alone, whereas a typed 0 is
      // a number and is sent if the item had another value. The type check also keeps an untouched
      // empty field from counting as a change.
      return typeof novo === 'number' && novo !== valor ? { item: id, valor: novo } : [];
    });
    // With nothing changed this is true at once, so the dialog closes without a request.
    const salvo =
      !mudados.length ||
      (await this.comLoading('Atualizando...', async () => {
        await this.pedidos.atualizarValorItensPedido(this.pedido().id, mudados);
        // Returned explicitly because the result is what tells a finished update from one that
        // failed; only a truthy one closes the dialog.
        return true;
      }));
    if (salvo) await this.fechar()({ role: 'salvar' });
  }
}
