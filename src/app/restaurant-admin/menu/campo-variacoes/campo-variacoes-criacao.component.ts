import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { pencil } from 'ionicons/icons';
import { FICAR_ABERTO, ModaisService } from '../../../core/dialogs/modais.service';
import { ValueControl } from '../../../forms/value-control';
import type { Variacoes } from '../../../restaurant/cardapio.model';
import { temVariacoes } from '../../../restaurant/cardapio.rules';
import { InfoVariacoesComponent } from '../../../restaurant/widgets/info-variacoes.component';
import { variacoesProprias } from '../menu-editor.rules';

/** The variations of an item or a category. Without any of its own it shows, and goes on with, the inherited ones. */
@Component({
  selector: 'app-campo-variacoes-criacao',
  imports: [InfoVariacoesComponent, IonButton, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (mostradas(); as variacoes) {
      <p>
        <strong>{{ valor() ? 'Registro Atual:' : 'Hierarquia:' }}</strong>
      </p>
      <app-info-variacoes [variacoes]="variacoes" />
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
      margin: 0 0 4px;
    }
    ion-button {
      margin-top: 8px;
    }
  `,
})
export class CampoVariacoesCriacaoComponent extends ValueControl<Variacoes> {
  private readonly modais = inject(ModaisService);

  /** Items carry their price in them. */
  readonly valorObrigatorio = input(false, { transform: booleanAttribute });
  /** What the record has without any of its own. */
  readonly pai = input<Variacoes | null>();

  protected readonly mostradas = computed(
    () => [this.valor(), this.pai()].find(temVariacoes) ?? null,
  );

  constructor() {
    super();
    addIcons({ pencil });
  }

  protected async abrirModal(): Promise<void> {
    // The category may change meanwhile: who left its variations as they were goes on inheriting.
    const pai = this.pai();
    const { role, data } = await this.modais.abrirModal<Variacoes | null>(
      () => import('./campo-variacoes-modal.component').then((m) => m.CampoVariacoesModalComponent),
      { valor: this.mostradas(), valorObrigatorio: this.valorObrigatorio() },
      FICAR_ABERTO,
    );
    if (role === 'salvar') this.mudar(variacoesProprias(data ?? null, pai));
  }
}
