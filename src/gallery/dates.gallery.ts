/*
 * Shows the calendar, date, time and date-with-time fields together in one form, with its value
 * printed as JSON underneath. Nearly all sample days are counted from today, so the page does not
 * go out of date, but it looks different from one day to the next.
 */
import { JsonPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { FormCampoCalendarioComponent } from '../app/forms/form-campo-calendario/form-campo-calendario.component';
import { FormCampoDataHoraComponent } from '../app/forms/form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoDataComponent } from '../app/forms/form-campo-data/form-campo-data.component';
import { FormCampoHorarioComponent } from '../app/forms/form-campo-horario/form-campo-horario.component';
import { IMPORTS_FORMULARIO } from '../app/forms/imports-formulario';

/**
 * Counts in calendar days and formats in local time, so the result is the user's own day and not
 * the UTC one; month ends are carried over, as 30 January plus 3 gives 2 February. It takes a
 * single parameter, so it can be passed straight to map, whose index is ignored.
 */
const daqui = (dias: number) => format(addDays(new Date(), dias), 'yyyy-MM-dd');

/**
 * The first calendar and the date field with a coloured button share the control dia, so a day
 * picked in one also appears in the other.
 */
@Component({
  selector: 'app-dates-gallery',
  imports: [
    IMPORTS_FORMULARIO,
    FormCampoCalendarioComponent,
    FormCampoDataComponent,
    FormCampoDataHoraComponent,
    FormCampoHorarioComponent,
    JsonPipe,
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
      <form-linha rotulo="Data">
        <form-campo-data formControlName="data" formCampoFormulario [diasEmDestaque]="destaques" />
      </form-linha>
      <form-linha rotulo="Data com cor">
        <form-campo-data formControlName="dia" formCampoFormulario corBotao="primary" />
      </form-linha>
      <form-linha rotulo="Início (H:m)">
        <form-campo-horario formControlName="horario" formCampoFormulario [opcoes]="horarios" />
      </form-linha>
      <form-linha rotulo="Lançamento" dica="Data e hora">
        <form-campo-data-hora formControlName="dataHora" formCampoFormulario />
      </form-linha>
      <form-linha rotulo="Desabilitados">
        <form-campo-data-hora formControlName="dataHoraFixa" formCampoFormulario />
      </form-linha>
      <button>Enviar</button>
    </form>
    <pre>{{ formulario.value | json }}</pre>
  `,
})
export class DatesGalleryComponent {
  /**
   * Today and the days 4, 10, 11 and 14 from now are left out, so there are gaps to see between
   * the available days.
   */
  protected readonly disponiveis = [1, 2, 3, 5, 6, 7, 8, 9, 12, 13, 15, 16].map(daqui);
  /**
   * All three are also in disponiveis, so these days are available and highlighted at once.
   */
  protected readonly destaques = [2, 5, 9].map(daqui);
  /**
   * Value and label differ: '08:30' is what the form holds, '08:30 com Ana' what the option is
   * called. The control horario starts with the value of the first option.
   */
  protected readonly horarios = ['08:30', '09:15', '10:00'].map((valor) => ({
    valor,
    label: `${valor} com Ana`,
  }));
  /**
   * dia starts on a day that disponiveis contains. data and dataHora are required and start as
   * null, so the form is invalid until both are filled in. An object with just value and disabled
   * is read by FormControl as a starting state, not as the value itself; such disabled controls
   * are left out of validation and of the printed JSON. dataHoraFixa holds a Date, where the day
   * fields hold text.
   */
  protected readonly formulario = new FormGroup({
    dia: new FormControl(daqui(5), Validators.required),
    mes: new FormControl(daqui(3)),
    desabilitado: new FormControl({ value: daqui(2), disabled: true }),
    data: new FormControl<string | null>(null, Validators.required),
    horario: new FormControl<unknown>('08:30'),
    dataHora: new FormControl<unknown>(null, Validators.required),
    dataHoraFixa: new FormControl<unknown>({ value: new Date(), disabled: true }),
  });
}
