/*
 * Shows the input that fits one answer, chosen by `entrada`, and binds it by name to a control of
 * the form around it. `formControlName` looks for its form no further than the host of this
 * template, so `viewProviders` passes the outer `ControlContainer` on; `skipSelf` keeps that
 * factory from asking itself. The control has to be registered under `nome` before this renders,
 * which the parent does by filling its record before it sets `campos`.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ControlContainer, ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { FormCampoDataHoraComponent } from '../../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoDataComponent } from '../../../forms/form-campo-data/form-campo-data.component';
import { FormCampoFormularioDirective } from '../../../forms/form-campo-formulario.directive';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { FormMascaraDirective } from '../../../forms/form-mascara.directive';
import { GeoCampoEnderecoComponent } from '../../../media/maps/geo-campo-endereco/geo-campo-endereco.component';
import type { TipoCampo } from './tipos-campo';

/** The control for one answer. It brings half of all controls with it, so it loads where a question is asked. */
@Component({
  selector: 'app-campo-resposta',
  imports: [
    FormCampoDataComponent,
    FormCampoDataHoraComponent,
    FormCampoFormularioDirective,
    FormCampoNumericoComponent,
    FormCampoTextoComponent,
    FormMascaraDirective,
    GeoCampoEnderecoComponent,
    IonInput,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  viewProviders: [
    { provide: ControlContainer, useFactory: () => inject(ControlContainer, { skipSelf: true }) },
  ],
  template: `
    @switch (tipo().entrada) {
      @case ('linha') {
        <ion-input
          formCampoFormulario
          clearInput
          [formControlName]="nome()"
          [type]="tipo().teclado"
        />
      }
      @case ('mascara') {
        <ion-input
          formCampoFormulario
          clearInput
          [formControlName]="nome()"
          [type]="tipo().teclado"
          [formMascara]="tipo().mascara!"
          [placeholder]="tipo().placeholder"
        />
      }
      @case ('numero') {
        <form-campo-numerico formCampoFormulario tipo="inteiro-sf" [formControlName]="nome()" />
      }
      @case ('data') {
        <form-campo-data formCampoFormulario [formControlName]="nome()" />
      }
      @case ('data-hora') {
        <form-campo-data-hora formCampoFormulario [formControlName]="nome()" />
      }
      @case ('endereco') {
        <geo-campo-endereco formCampoFormulario [formControlName]="nome()" />
      }
      @default {
        <form-campo-texto formCampoFormulario [formControlName]="nome()" />
      }
    }
  `,
})
export class CampoRespostaComponent {
  /** Of its control in the form around it. */
  readonly nome = input.required<string>();
  /**
   * With `entrada` 'mascara' it must bring a `mascara`, which the template takes for granted with
   * `!`. For 'cpf' that gives a masked input with the 'tel' keyboard; 'valor' has the same
   * keyboard on a plain line. `validador` is not read here: the parent sets it on the control.
   */
  readonly tipo = input.required<TipoCampo>();
}
