import { AsyncPipe } from '@angular/common';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { UtilsClickDirective } from '../core/display/utils-click.directive';
import { FormCampoFormularioDirective } from './form-campo-formulario.directive';
import { FormFormularioDirective } from './form-formulario.directive';
import { FormLinhaSimNaoComponent } from './form-linha/form-linha-sim-nao.component';
import { FormLinhaComponent } from './form-linha/form-linha.component';
import { FormTelaComponent } from './form-tela/form-tela.component';

/** What every form needs besides its fields: `imports: [IMPORTS_FORMULARIO, IonInput, ...]`. */
export const IMPORTS_FORMULARIO = [
  FormCampoFormularioDirective,
  FormFormularioDirective,
  FormLinhaComponent,
  ReactiveFormsModule,
] as const;

/** What the template of every edit screen uses; the controls that it has beside text fields come on top. */
export const IMPORTS_EDICAO = [
  IMPORTS_FORMULARIO,
  AsyncPipe,
  FormLinhaSimNaoComponent,
  FormTelaComponent,
  IonButton,
  IonInput,
  UtilsClickDirective,
] as const;
