/*
 * Shows an establishment's terms with a checkbox for accepting them, and manages the form field
 * behind that checkbox. `criarCampoTermos` works as a side effect in the stream of the terms: it
 * adds, clears or removes `termosServicos` in the given form. The component only binds to that
 * field. The terms therefore have to pass through the operator before they reach `termos`, or
 * `formControlName` finds no control to bind to.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, type FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { Store } from '@ngxs/store';
import { tap } from 'rxjs';
import { TipoTermosServicos } from '../../core/enums/estabelecimento';
import type { TermosServicos } from '../../core/establishment/estabelecimento.model';
import { AbrirEnderecoUrl } from '../../core/navigation/navegacao.actions';
import { iguais } from '../../core/utils/diff-objetos';
import { FormCampoFormularioDirective } from '../../forms/form-campo-formulario.directive';
import { ConteudoVisualizarComponent } from '../../media/content/conteudo-visualizar/conteudo-visualizar.component';

/** For the stream of the terms: the form has the field only while there are some, and other ones are accepted anew. */
export function criarCampoTermos(formulario: FormGroup) {
  // The last terms seen. They live as long as the operator, so each form needs its own call.
  let lidos: TermosServicos | null = null;
  return tap((termos: TermosServicos | null) => {
    // The validator leaves with the field; otherwise a form without terms could never become
    // valid.
    if (!termos) formulario.removeControl('termosServicos');
    else formulario.addControl('termosServicos', new FormControl(false, Validators.requiredTrue));
    // `addControl` leaves an existing field alone, so a tick given for the old terms would survive
    // the new ones. Comparing the content with `iguais` clears it only for a real change; the same
    // terms emitted again keep the tick.
    if (!iguais(termos, lidos)) formulario.get('termosServicos')?.reset(false);
    // Has to follow the comparison, which would otherwise set the terms against themselves and
    // find no change.
    lidos = termos;
  });
}

/** The establishment's own terms, to be accepted with every booking and order. */
@Component({
  selector: 'app-termos-servicos',
  imports: [
    ConteudoVisualizarComponent,
    FormCampoFormularioDirective,
    IonButton,
    IonCheckbox,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  styles: `
    :host {
      display: block;
    }
    :host(:empty) {
      display: none;
    }
    conteudo-visualizar {
      display: block;
      max-height: 150px;
      overflow: auto;
      padding: 8px 12px;
      border: 1px solid var(--ion-border-color);
      border-radius: var(--raio);
      background: var(--ion-item-background);
    }
    ion-checkbox {
      --size: 24px;
      min-height: 44px;
      margin-top: 8px;
    }
    ion-checkbox::part(label) {
      white-space: normal;
    }
  `,
  template: `
    @if (termos(); as termos) {
      <div [formGroup]="formulario()">
        @if (termos.tipo === Tipo.Link) {
          <ion-button expand="block" fill="outline" (click)="abrirLink(termos.link)">
            Visualizar Termos Uso / Serviços
          </ion-button>
        } @else {
          <conteudo-visualizar [html]="termos.texto" />
        }
        <ion-checkbox
          formControlName="termosServicos"
          formCampoFormulario
          labelPlacement="end"
          justify="start"
        >
          Eu li e concordo com os termos e condições acima
        </ion-checkbox>
      </div>
    }
  `,
})
export class TermosServicosComponent {
  /** Its field is made by `criarCampoTermos`. */
  readonly formulario = input.required<FormGroup>();
  readonly termos = input<TermosServicos | null>();

  /**
   * A template reaches only members of its class, so the enum is repeated here.
   */
  protected readonly Tipo = TipoTermosServicos;
  private readonly store = inject(Store);

  /**
   * The link may be missing, in which case nothing is dispatched.
   */
  protected abrirLink(url: string | null | undefined): void {
    if (url) this.store.dispatch(new AbrirEnderecoUrl({ url }));
  }
}
