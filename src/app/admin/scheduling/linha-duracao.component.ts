/*
 * Renders a labelled row whose input is masked for hours and minutes and bound by name to a
 * control of the surrounding form. It holds no value itself: the ControlContainer of the parent is
 * provided again for this view, with skipSelf so that the factory does not ask for itself, and
 * formControlName finds the control there.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ControlContainer, ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { FormCampoFormularioDirective } from '../../forms/form-campo-formulario.directive';
import { FormLinhaComponent } from '../../forms/form-linha/form-linha.component';
import { FormMascaraDirective } from '../../forms/form-mascara.directive';

/** The row of a field with hours and minutes: `<form-linha-duracao rotulo="Duração" campo="duracao" />`. */
@Component({
  selector: 'form-linha-duracao',
  imports: [
    FormCampoFormularioDirective,
    FormLinhaComponent,
    FormMascaraDirective,
    IonInput,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  viewProviders: [
    { provide: ControlContainer, useFactory: () => inject(ControlContainer, { skipSelf: true }) },
  ],
  template: `
    <form-linha [rotulo]="rotulo()" [dica]="dica()">
      <ion-input
        formCampoFormulario
        formMascara="horasMinutos"
        type="tel"
        placeholder="00:00"
        clearInput
        [formControlName]="campo()"
      />
    </form-linha>
  `,
})
export class LinhaDuracaoComponent {
  readonly rotulo = input.required<string>();
  readonly dica = input<string>();
  /**
   * Must name a control directly in the enclosing group, not a path into a nested one.
   */
  readonly campo = input.required<string>();
}
