import { JsonPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { addDays, format } from 'date-fns';
import { I18N } from '../app/core/tokens';
import { FormCampoCalendarioComponent } from '../app/forms/form-campo-calendario/form-campo-calendario.component';
import { FormCampoFormularioDirective } from '../app/forms/form-campo-formulario.directive';
import { FormFormularioDirective } from '../app/forms/form-formulario.directive';
import { FormLinhaComponent } from '../app/forms/form-linha/form-linha.component';

const daqui = (dias: number) => format(addDays(new Date(), dias), 'yyyy-MM-dd');

@Component({
  selector: 'app-dates-gallery',
  imports: [
    FormCampoCalendarioComponent,
    FormCampoFormularioDirective,
    FormFormularioDirective,
    FormLinhaComponent,
    JsonPipe,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      <form-linha rotulo="Calendário">
        <form-campo-calendario
          formControlName="dia"
          formCampoFormulario
          [diasDisponiveis]="disponiveis"
          [diasEmDestaque]="destaques"
        />
      </form-linha>
      <form-linha rotulo="Mês todo, sem mínimo, pequeno">
        <form-campo-calendario
          class="small"
          formControlName="mes"
          formCampoFormulario
          mesTodo
          corMarcados="secondary"
          [dataMinima]="null"
          [diasEmDestaque]="destaques"
        />
      </form-linha>
      <form-linha rotulo="Desabilitado">
        <form-campo-calendario formControlName="desabilitado" formCampoFormulario />
      </form-linha>
      <button>Enviar</button>
    </form>
    <pre>{{ formulario.value | json }}</pre>
  `,
})
export class DatesGalleryComponent {
  protected readonly disponiveis = [1, 2, 3, 5, 6, 7, 8, 9, 12, 13, 15, 16].map(daqui);
  protected readonly destaques = [2, 5, 9].map(daqui);
  protected readonly formulario = new FormGroup({
    dia: new FormControl(daqui(5), Validators.required),
    mes: new FormControl(daqui(3)),
    desabilitado: new FormControl({ value: daqui(2), disabled: true }),
  });

  constructor() {
    // The app does this before its first screen.
    void inject(I18N).setarIdiomaLocalizacao();
  }
}
