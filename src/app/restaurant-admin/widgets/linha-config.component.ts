/*
 * Turns one CampoConfig into a labelled form row, picking the control by `tipo` and binding it by
 * name to the form around the component. The component holds no value itself: the enclosing form
 * group does, so it must already have a control called `campo.campo`, as one built by
 * formularioConfig from the same rows has. `formControlName` looks for its container no further
 * than the host component, which is why `viewProviders` offers the outer one again; `skipSelf`
 * makes that lookup start above this component instead of finding its own provider.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ControlContainer, ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoFormularioDirective } from '../../forms/form-campo-formulario.directive';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { FormLinhaComponent } from '../../forms/form-linha/form-linha.component';
import { FormMascaraDirective } from '../../forms/form-mascara.directive';
import type { CampoConfig } from './campo-config';

/** Draws one setting: label, hint and the control of its kind. */
@Component({
  selector: 'app-linha-config',
  imports: [
    FormCampoFormularioDirective,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoTextoComponent,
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
    @let linha = campo();
    <form-linha [rotulo]="linha.rotulo" [dica]="linha.dica" [alerta]="linha.alerta">
      @switch (linha.tipo) {
        @case ('linha') {
          <ion-input
            formCampoFormulario
            autocapitalize="words"
            clearInput
            [formControlName]="linha.campo"
          />
        }
        @case ('texto') {
          <form-campo-texto formCampoFormulario [formControlName]="linha.campo" />
        }
        @case ('hora') {
          <ion-input
            formCampoFormulario
            formMascara="horasMinutos"
            type="tel"
            placeholder="00:00"
            clearInput
            [formControlName]="linha.campo"
          />
        }
        @case ('valor') {
          <form-campo-numerico formCampoFormulario tipo="valor" [formControlName]="linha.campo" />
        }
        @case ('inteiro') {
          <form-campo-numerico
            formCampoFormulario
            tipo="inteiro-sf"
            [formControlName]="linha.campo"
          />
        }
        @default {
          <form-campo-marcar
            formCampoFormulario
            [formControlName]="linha.campo"
            [marcarSomenteUm]="linha.tipo === 'uma'"
            [numeroMaximoItens]="linha.mostra ?? null"
            [labelsExtras]="labelsExtras()"
            [opcoes]="opcoes() ?? linha.opcoes"
          />
        }
      }
    </form-linha>
  `,
})
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- templates cannot name the kind of settings
export class LinhaConfigComponent<T = any> {
  /**
   * The kinds 'uma' and 'varias' have no case of their own and end in the default branch, where
   * 'uma' limits the choice to one. Options passed as an input win over those of the row; only
   * null or undefined falls back, so an empty list shows no options.
   */
  readonly campo = input.required<CampoConfig<T>>();
  /** Where they come with the data. */
  readonly opcoes = input<readonly Opcao[] | null>();
  /**
   * Reaches the choice control only; rows of the other kinds ignore it.
   */
  readonly labelsExtras = input<string[] | null>(null);
}
