import { ChangeDetectionStrategy, Component } from '@angular/core';
import { ValueControl } from '../value-control';

/** Holds a value that the screen sets by other means, and gives it the form's error text below the content. */
@Component({
  selector: 'form-campo-oculto',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<ng-content />`,
})
export class FormCampoOcultoComponent extends ValueControl<unknown> {}
