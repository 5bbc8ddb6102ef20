/*
 * Edits the promised delivery time of an order in a small dialog. The form is filled from the
 * order when the dialog opens, and saving writes it back through PedidosService only if the user
 * touched it. The dialog then closes, unless the update reports no success.
 */
import { ChangeDetectionStrategy, Component, inject, input, type OnInit } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import type { Timestamp } from 'firebase/firestore';
import { IonButton } from '@ionic/angular/ion-button';
import { type FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { FormCampoDataHoraComponent } from '../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { Pedido } from '../../restaurant/pedido.model';
import { PedidosService } from '../../restaurant/pedidos.service';

/** When the customer can expect an order. Both fields emptied, nothing is promised any more. */
@Component({
  selector: 'app-modal-entrega',
  imports: [FormCampoDataHoraComponent, IMPORTS_FORMULARIO, IonButton, NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Previsão Entrega" semSair>
      <form #form="formFormulario" formFormulario [formGroup]="formulario" (formSubmit)="salvar()">
        <form-campo-data-hora
          formControlName="dataPrevisaoEntrega"
          formCampoFormulario
          aria-label="Previsão Entrega"
        />
      </form>
      <ion-button acao fill="outline" (click)="fechar()({ role: 'fechar' })">Cancelar</ion-button>
      <ion-button acao (click)="form.triggerSubmit()">Salvar</ion-button>
    </nav-modal>
  `,
})
export class ModalEntregaComponent implements OnInit {
  static readonly classeModal = 'modal-entrega pequeno';

  readonly pedido = input.required<Pick<Pedido, 'id' | 'dataPrevisaoEntrega'>>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly pedidos = inject(PedidosService);
  /**
   * Takes both types because a stored time arrives as a Firestore Timestamp, while a Date is
   * accepted as well.
   */
  protected readonly formulario = new FormGroup({
    dataPrevisaoEntrega: new FormControl<Date | Timestamp | null>(null),
  });

  ngOnInit(): void {
    // The default replaces undefined only, giving an order without a promise an empty field.
    const { dataPrevisaoEntrega = null } = this.pedido();
    // Filling the form from code leaves it pristine, which salvar depends on to recognise an
    // untouched form.
    this.formulario.setValue({ dataPrevisaoEntrega });
  }

  protected async salvar(): Promise<void> {
    // The control has the name of the order's field, so the value can be spread into the update as
    // it is; an emptied field is sent as null and clears the promise.
    const dadosEntrega = this.formulario.getRawValue();
    // Untouched, it is left as it is: a colleague may have promised another time meanwhile.
    const salvo =
      this.formulario.pristine ||
      (await this.pedidos.atualizarPedido({ id: this.pedido().id, ...dadosEntrega }));
    // An untouched form also closes with this role, so it does not prove that something was
    // written. A falsy result of the update keeps the dialog open with the input in place.
    if (salvo) await this.fechar()({ role: 'atualizou' });
  }
}
