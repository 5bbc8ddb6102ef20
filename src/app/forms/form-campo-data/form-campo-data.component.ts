/*
 * Shows a date on a button and changes it only through a calendar dialog, whose code is loaded on
 * the first click. The dialog receives the current value and the highlighted days, and its answer
 * passes through the inherited change method, so a surrounding form learns of it. The button shows
 * the weekday above the short date, or the placeholder while there is no value.
 */
import { ChangeDetectionStrategy, Component, inject, input, model } from '@angular/core';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { ValueControl } from '../value-control';

/** A date on a button that opens a small calendar. The value is a "yyyy-MM-dd" text. */
@Component({
  selector: 'form-campo-data',
  imports: [UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button
      type="button"
      class="campo"
      aria-haspopup="dialog"
      [class.vazio]="!valor()"
      [class.colorido]="corBotao() && !desabilitado()"
      [disabled]="desabilitado()"
      (click)="abrirCalendario()"
    >
      @if (valor(); as data) {
        <small>{{ data | utilsFormatarData: 'EEEE' }}</small>
        {{ data | utilsFormatarData: 'dd/MM/yy' }}
      } @else {
        {{ placeholder() }}
      }
    </button>
  `,
  styleUrl: '../field-button.css',
  styles: `
    :host {
      display: flex;
    }
    small {
      display: block;
      font-size: 0.8125rem;
    }
    .colorido {
      color: var(--contraste);
      background: var(--cor);
      border-color: transparent;
    }
  `,
  host: {
    '[style.--cor]': 'corBotao() ? `var(--ion-color-${corBotao()})` : null',
    '[style.--contraste]': 'corBotao() ? `var(--ion-color-${corBotao()}-contrast)` : null',
  },
})
export class FormCampoDataComponent extends ValueControl<string> {
  private readonly modais = inject(ModaisService);

  /** Without a form the value is bound directly. */
  override readonly valor = model<string | null>(null);
  /**
   * A model can be bound from a template, as the date and time field does, and still be set from
   * code.
   */
  override readonly desabilitado = model(false);
  readonly placeholder = input('Data');
  /** Days with a dot in the calendar. */
  readonly diasEmDestaque = input<readonly string[] | null>();
  /** Fills the button with a colour. */
  readonly corBotao = input<string | null>();

  /**
   * The inputs are read at the click. The label names the dialog for screen readers.
   */
  protected async abrirCalendario(): Promise<void> {
    const { role, data } = await this.modais.abrirModal<string | null>(
      () => import('./form-campo-data-modal.component').then((m) => m.FormCampoDataModalComponent),
      { valor: this.valor(), diasEmDestaque: this.diasEmDestaque() },
      { htmlAttributes: { 'aria-label': 'Calendário' } },
    );
    // "selecionou" stands for a picked date and, with null, for a removed one. Under other roles
    // the value stays, even if they carry data.
    if (role === 'selecionou') this.mudar(data ?? null);
  }
}
