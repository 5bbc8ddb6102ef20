import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  contentChild,
  input,
  signal,
  type TemplateRef,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { eyeOffOutline, eyeOutline } from 'ionicons/icons';

/**
 * Folds an optional field away until somebody opens it or it holds a value of its own.
 *
 *     <form-campo-ocultar [valorPadrao]="1">
 *       <ng-template #formLabel>Valor Mensal (R$)</ng-template>
 *       <ng-template #formCampo><form-campo-numerico formControlName="valorMensal" formCampoFormulario /></ng-template>
 *     </form-campo-ocultar>
 */
@Component({
  selector: 'form-campo-ocultar',
  imports: [IonButton, IonIcon, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class.ocultar]': 'ocultar()' },
  template: `
    <div class="label"><ng-container [ngTemplateOutlet]="formLabel() ?? null" /></div>
    <div class="campo"><ng-container [ngTemplateOutlet]="formCampo() ?? null" /></div>
    <ion-button
      fill="outline"
      size="small"
      [attr.aria-label]="ocultar() ? 'Mostrar campo' : 'Ocultar campo'"
      [attr.aria-expanded]="!ocultar()"
      (click)="atualizarVisibilidade(!ocultar())"
    >
      <ion-icon slot="icon-only" [name]="ocultar() ? 'eye-outline' : 'eye-off-outline'" />
    </ion-button>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 8px;
      margin-bottom: var(--espaco);
    }
    .label {
      flex: 1;
      font-weight: 600;
    }
    .campo {
      flex-basis: 100%;
      order: 1;
    }
    :host(.ocultar) .campo {
      display: none;
    }
  `,
})
export class FormCampoOcultarComponent {
  readonly valorPadrao = input<unknown>(null);
  readonly ocultar = signal(true);

  protected readonly formLabel = contentChild<TemplateRef<unknown>>('formLabel');
  protected readonly formCampo = contentChild<TemplateRef<unknown>>('formCampo');

  constructor() {
    addIcons({ eyeOutline, eyeOffOutline });
  }

  atualizarVisibilidade(ocultar: boolean): void {
    this.ocultar.set(ocultar);
  }
}
