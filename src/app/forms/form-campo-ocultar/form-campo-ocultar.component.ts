/*
 * Renders a label, a button and a field from two templates in its content, and folds the field
 * with a CSS class. The state is `ocultar` alone: the host's class and the button's icon, name and
 * `aria-expanded` all derive from it. The field stays rendered while folded, so its control keeps
 * its value and its place in the form. As provider of `LINHA_FORMULARIO` the component lets a
 * control inside find the id of its label.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  contentChild,
  input,
  linkedSignal,
  type TemplateRef,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { eyeOffOutline, eyeOutline } from 'ionicons/icons';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { LINHA_FORMULARIO, type LinhaFormulario } from '../form-linha/linha-formulario';

/**
 * Shared by all instances on the page, so that no two labels get the same id; the first is
 * "form-campo-ocultar-1".
 */
let ultimoId = 0;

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
  imports: [BotaoIconeDirective, IonButton, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  providers: [{ provide: LINHA_FORMULARIO, useExisting: FormCampoOcultarComponent }],
  host: { '[class.ocultar]': 'ocultar()' },
  template: `
    <div class="label" [id]="idRotulo">
      <ng-container [ngTemplateOutlet]="formLabel() ?? null" />
    </div>
    <div class="campo"><ng-container [ngTemplateOutlet]="formCampo() ?? null" /></div>
    <ion-button
      fill="outline"
      size="small"
      [icone]="ocultar() ? 'eye-outline' : 'eye-off-outline'"
      [nome]="ocultar() ? 'Mostrar campo' : 'Ocultar campo'"
      [attr.aria-expanded]="!ocultar()"
      (click)="atualizarVisibilidade(!ocultar())"
    />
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
      font-size: 0.9375rem;
    }
    ion-button {
      --border-width: 1px;
      --border-color: var(--borda-campo);
      min-width: 44px;
      margin: 0;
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
export class FormCampoOcultarComponent implements LinhaFormulario {
  readonly idRotulo = `form-campo-ocultar-${++ultimoId}`;
  readonly valorPadrao = input<unknown>(null);
  /** Only a press opens it: for what is better left alone. */
  readonly fechado = input(false, { transform: booleanAttribute });
  /** Opens it when something on the screen gives it a value. */
  readonly aberto = input(false);
  /**
   * Starts as the opposite of `aberto` and can be set by the button. A press holds until `aberto`
   * changes, which then decides again: going from true to false folds the field even if somebody
   * had opened it.
   */
  readonly ocultar = linkedSignal(() => !this.aberto());

  /**
   * Found by the names `#formLabel` and `#formCampo`. If one is absent, its outlet gets null and
   * renders nothing.
   */
  protected readonly formLabel = contentChild<TemplateRef<unknown>>('formLabel');
  protected readonly formCampo = contentChild<TemplateRef<unknown>>('formCampo');

  constructor() {
    addIcons({ eyeOutline, eyeOffOutline });
  }

  /**
   * Takes the state that is wanted instead of toggling, so calling it twice with the same value
   * changes nothing.
   */
  atualizarVisibilidade(ocultar: boolean): void {
    this.ocultar.set(ocultar);
  }
}
