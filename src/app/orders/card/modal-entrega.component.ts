import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { type FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { FormCampoDataHoraComponent } from '../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { Pedido } from '../../restaurant/pedido.model';
import { PedidosService } from '../../restaurant/pedidos.service';

/** When the customer can expect an order. Saved empty, it takes the forecast away. */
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
export class ModalEntregaComponent {
  static readonly classeModal = 'modal-entrega pequeno';

  readonly pedido = input.required<Pick<Pedido, 'id'>>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly pedidos = inject(PedidosService);
  protected readonly formulario = new FormGroup({
    dataPrevisaoEntrega: new FormControl<Date | null>(null),
  });

  protected async salvar(): Promise<void> {
    const dadosEntrega = this.formulario.getRawValue();
    const salvo = await this.pedidos.atualizarPedido({ id: this.pedido().id, ...dadosEntrega });
    if (salvo) await this.fechar()({ role: 'atualizou' });
  }
}
