import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { LINHA_FORMULARIO, type LinhaFormulario } from './linha-formulario';

let ultimoId = 0;

/**
 * One row of a form: label, hint, control; the field's error appears below the control.
 *
 *     <form-linha rotulo="Nome" dica="Como os clientes o conhecem">
 *       <ion-input formControlName="nome" formCampoFormulario />
 *     </form-linha>
 */
@Component({
  selector: 'form-linha',
  changeDetection: ChangeDetectionStrategy.OnPush,
  providers: [{ provide: LINHA_FORMULARIO, useExisting: FormLinhaComponent }],
  template: `
    <div class="rotulo">
      <span [id]="idRotulo">{{ rotulo() }}</span>
      <ng-content select="[formLinhaExtra]" />
    </div>
    @if (dica()) {
      <div class="dica" [id]="idDica">
        @for (texto of textos(); track $index) {
          <div [class.alerta]="$odd">
            @for (parte of texto; track $index) {
              <span [class.forte]="$odd">{{ parte }}</span>
            }
          </div>
        }
      </div>
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
      margin-bottom: var(--espaco);
    }
    .rotulo {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      column-gap: 8px;
      margin-bottom: 4px;
      font-weight: 600;
      font-size: 0.9375rem;
    }
    .rotulo > * {
      max-width: 100%;
      overflow-wrap: break-word;
    }
    .dica {
      margin-bottom: 6px;
      color: var(--ion-color-medium);
      font-size: 0.8125rem;
      white-space: pre-line;
    }
    .alerta {
      color: var(--ion-color-danger);
    }
    .forte {
      font-weight: 600;
    }
  `,
})
export class FormLinhaComponent implements LinhaFormulario {
  readonly rotulo = input.required<string>();
  /** With "**" around what is bold. */
  readonly dica = input<string | null>();
  /** What comes after the hint, for those who would not read it. */
  readonly alerta = input<string | null>();

  protected readonly textos = computed(() =>
    [this.dica(), this.alerta()].map((texto) => texto?.split('**') ?? []),
  );

  readonly idRotulo = `form-linha-${++ultimoId}`;
  get idDica(): string | null {
    return this.dica() ? `${this.idRotulo}-dica` : null;
  }
}
