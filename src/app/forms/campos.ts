import { AsyncPipe } from '@angular/common';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { UtilsClickDirective } from '../core/display/utils-click.directive';
import { FormCampoFormularioDirective } from './form-campo-formulario.directive';
import { FormLinhaComponent } from './form-linha/form-linha.component';
import { FormTelaComponent } from './form-tela/form-tela.component';

/** What the template of every edit screen uses; the controls that it has beside text fields come on top. */
export const CAMPOS = [
  AsyncPipe,
  FormCampoFormularioDirective,
  FormLinhaComponent,
  FormTelaComponent,
  IonButton,
  IonInput,
  ReactiveFormsModule,
  UtilsClickDirective,
] as const;
