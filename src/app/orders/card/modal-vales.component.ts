/*
 * Asks which item of an order to print vouchers for and how many, then puts one job in the print
 * queue. `pedido` yields the options, and the chosen option yields `quantidade$`, which feeds both
 * the upper limit of the quantity field and, a moment later, its value. The print button goes
 * through `triggerSubmit` of the form, so `imprimir` runs on `formSubmit` and not on the press
 * itself. The modal closes with 'imprimiu' once a job was queued; 'fechar' is the role for leaving
 * without one.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { delay, firstValueFrom, map } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { TipoImpressao } from '../../core/enums/restaurante';
import { mudanca } from '../../core/utils/mudanca';
import { escolha, valoresGravados } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoQuantidadeComponent } from '../../forms/form-campo-quantidade/form-campo-quantidade.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { ImpressaoPedido } from '../../restaurant/impressao-pedido.model';
import type { Pedido } from '../../restaurant/pedido.model';
import { PedidosService } from '../../restaurant/pedidos.service';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { opcoesVales } from './vales.rules';

/** The chosen item's quantity follows once its field knows how many there are. */
const ESPERA_QUANTIDADE = 200;

/** Prints vouchers for one item of an order, as many as there are units of it unless told otherwise. */
@Component({
  selector: 'app-modal-vales',
  imports: [
    FormCampoMarcarComponent,
    FormCampoQuantidadeComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    NavModalComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Imprimir Vales / Fichas" (sair)="fechar()({ role: 'fechar' })">
      <form
        #form="formFormulario"
        formFormulario
        [formGroup]="formulario"
        (formSubmit)="imprimir()"
      >
        <form-linha rotulo="Item">
          <form-campo-marcar formControlName="item" formCampoFormulario [opcoes]="opcoes()" />
        </form-linha>
        <form-linha rotulo="Quantidade">
          <form-campo-quantidade
            formControlName="quantidade"
            formCampoFormulario
            [valorMinimo]="1"
            [valorMaximo]="disponivel()"
          />
        </form-linha>
      </form>
      <ion-button acao fill="outline" (click)="fechar()({ role: 'fechar' })">Cancelar</ion-button>
      <ion-button acao (click)="form.triggerSubmit()">Imprimir</ion-button>
    </nav-modal>
  `,
})
export class ModalValesComponent {
  static readonly classeModal = 'modal-vales pequeno';

  readonly pedido = input.required<Pedido>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly comLoading = comLoading();
  private readonly pedidos = inject(PedidosService);
  private readonly restaurantes = inject(RestaurantesService);

  protected readonly opcoes = computed(() => opcoesVales(this.pedido()));
  protected readonly formulario = new FormGroup({
    item: escolha<string>(null, Validators.required),
    quantidade: new FormControl(1, Validators.required),
  });

  /**
   * Maps to undefined while no item is chosen, as no option has the value null; otherwise to the
   * option's `extras.quantidade`, say 3 for a line of three units.
   */
  private readonly quantidade$ = mudanca<string | null>(
    this.formulario.controls.item,
    true,
    true,
  ).pipe(map((item) => this.opcoes().find(({ valor }) => valor === item)?.extras?.quantidade));
  /** Of the chosen item. */
  protected readonly disponivel = toSignal(this.quantidade$);

  constructor() {
    // The limit has to reach the field before the value does: `disponivel` changes at once, this
    // follows 200 ms later. A quantity typed for the item before is overwritten, and without an
    // item it goes back to 1. `takeUntilDestroyed` without an argument needs the injection context
    // of the constructor.
    this.quantidade$
      .pipe(delay(ESPERA_QUANTIDADE), takeUntilDestroyed())
      .subscribe((quantidade) => this.formulario.controls.quantidade.setValue(quantidade ?? 1));
  }

  protected async imprimir(): Promise<void> {
    // The control names `item` and `quantidade` are the keys of the print job's `info`. Because of
    // the cast, renaming one may go unnoticed by the compiler.
    const info = valoresGravados(this.formulario) as ImpressaoPedido['info'];
    const impresso = await this.comLoading('Adicionando a fila de impressão...', async () => {
      // Without print settings the falsy `config` is itself the result and nothing is queued. A
      // missing main printer does not stop the job, which then has `area: null`.
      const config = await firstValueFrom(this.restaurantes.obterConfigImpressao());
      return (
        config &&
        this.pedidos.adicionarFilaImpressao({
          area: config.impressoraPrincipal ?? null,
          pedido: this.pedido().id,
          tipo: TipoImpressao.Vale,
          info,
        })
      );
    });
    // A falsy result leaves the modal open with its values, so the form can be submitted again.
    if (impresso) await this.fechar()({ role: 'imprimiu' });
  }
}
