import { ReactiveFormsModule } from '@angular/forms';
import { FormCampoFormularioDirective } from './form-campo-formulario.directive';
import { FormFormularioDirective } from './form-formulario.directive';
import { FormLinhaComponent } from './form-linha/form-linha.component';

/** What every form needs besides its fields: `imports: [IMPORTS_FORMULARIO, IonInput, ...]`. */
export const IMPORTS_FORMULARIO = [
  FormCampoFormularioDirective,
  FormFormularioDirective,
  FormLinhaComponent,
  ReactiveFormsModule,
] as const;
