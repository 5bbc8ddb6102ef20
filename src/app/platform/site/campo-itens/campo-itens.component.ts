/*
 * Shows the titles of the list it holds and lets the user change that list through a dialog. A raw
 * value is reduced to a list or null by converter(), the template reads valor(), and abrirModal()
 * hands the same value to the dialog and takes the result back through mudar().
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { pencil } from 'ionicons/icons';
import { FICAR_ABERTO, ModaisService } from '../../../core/dialogs/modais.service';
import { ehRegistro } from '../../../core/utils/copiar';
import { ValueControl } from '../../../forms/value-control';
import type { ItemConteudoSite } from '../../site.model';

/** A list of the public site's short texts with icons; it is written in a dialog. Null when it is empty. */
@Component({
  selector: 'app-campo-itens',
  imports: [IonButton, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (item of valor(); track $index) {
      <p>{{ item.titulo }}</p>
    }
    <ion-button expand="block" fill="outline" [disabled]="desabilitado()" (click)="abrirModal()">
      <ion-icon slot="start" name="pencil" aria-hidden="true" />
      Adicionar / Editar
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      margin: 0 0 8px;
      overflow-wrap: anywhere;
    }
  `,
})
export class CampoItensComponent extends ValueControl<ItemConteudoSite[]> {
  private readonly modais = inject(ModaisService);

  constructor() {
    super();
    addIcons({ pencil });
  }

  /**
   * Anything but an array becomes null, so undefined or a text shows no titles. Entries that fail
   * ehRegistro are dropped before the base conversion, because the template reads titulo from each
   * one.
   */
  protected override converter(valor: unknown): ItemConteudoSite[] | null {
    return Array.isArray(valor) ? super.converter(valor.filter(ehRegistro)) : null;
  }

  /**
   * The dialog's module is imported on the click, which keeps it out of the code loaded with this
   * control.
   */
  protected async abrirModal(): Promise<void> {
    const { role, data } = await this.modais.abrirModal<ItemConteudoSite[] | null>(
      () => import('./campo-itens-modal.component').then((m) => m.CampoItensModalComponent),
      { valor: this.valor() },
      FICAR_ABERTO,
    );
    // Closing with another role leaves the value untouched. A save without data stores null, not
    // undefined.
    if (role === 'salvar') this.mudar(data ?? null);
  }
}
