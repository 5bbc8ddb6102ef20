/*
 * Joins a labelled row and a choice with fixed options, and ties them to a control of the
 * surrounding form. `formControlName` looks for its group no further than this component's host,
 * so `viewProviders` passes the outer `ControlContainer` in; `skipSelf` keeps the factory from
 * finding itself.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ControlContainer, ReactiveFormsModule } from '@angular/forms';
import { OpcoesSimNao } from '../../core/enums/geral';
import { FormCampoFormularioDirective } from '../form-campo-formulario.directive';
import { FormCampoMarcarComponent } from '../form-campo-marcar/form-campo-marcar.component';
import { FormLinhaComponent } from './form-linha.component';

/** The row of a yes or no, which stays answered: `<form-linha-sim-nao rotulo="Ativo" campo="ativo" />`. */
@Component({
  selector: 'form-linha-sim-nao',
  imports: [
    FormCampoFormularioDirective,
    FormCampoMarcarComponent,
    FormLinhaComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  viewProviders: [
    { provide: ControlContainer, useFactory: () => inject(ControlContainer, { skipSelf: true }) },
  ],
  template: `
    <form-linha [rotulo]="rotulo()" [dica]="dica()">
      <form-campo-marcar
        formCampoFormulario
        sempreMarcada
        [formControlName]="campo()"
        [opcoes]="simNao"
      />
    </form-linha>
  `,
})
export class FormLinhaSimNaoComponent {
  readonly rotulo = input.required<string>();
  readonly dica = input<string>();
  /**
   * Name of the control in the nearest group outside, so the row must stand within a form group.
   */
  readonly campo = input.required<string>();

  protected readonly simNao = OpcoesSimNao;
}
