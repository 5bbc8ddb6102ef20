/*
 * Builds the controls of one repeated session and shows them as three cells. camposSessao makes
 * the controls, the owner puts them into a FormGroup, and the component binds that group by
 * control name. The host has no box of its own, so the cells take part directly in the layout of
 * the surrounding row. That row can hide the duration through --mostrar-duracao, but the hidden
 * control is still validated.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, type FormGroup, Validators } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormMascaraDirective } from '../../forms/form-mascara.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { Validadores } from '../../forms/validadores';

const texto = (valor: string | null) => new FormControl(valor, Validators.required);
/**
 * Also used for the weekday rows, where a booking may not have supplied a time yet: null is
 * accepted as a start value but leaves the control invalid until it is filled in.
 */
export const horario = (valor: string | null) =>
  new FormControl(valor, [Validators.required, Validadores.horasMinutos]);

/** The controls of one repetition: "yyyy-MM-dd" and twice "HH:mm". */
export const camposSessao = (sessao: { data: string; inicio: string; duracao: string }) => ({
  data: texto(sessao.data),
  inicio: horario(sessao.inicio),
  duracao: horario(sessao.duracao),
});

/** Day, start and duration of one repetition, as cells of the row around it (linhas-sessoes.css). */
@Component({
  selector: 'app-campos-sessao',
  imports: [FormCampoDataComponent, FormMascaraDirective, IMPORTS_FORMULARIO, IonInput],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-container [formGroup]="grupo()">
      <div><form-campo-data formControlName="data" formCampoFormulario /></div>
      <div>
        <ion-input
          formControlName="inicio"
          formCampoFormulario
          formMascara="horasMinutos"
          type="tel"
          placeholder="00:00"
          aria-label="Horário"
        />
      </div>
      <div class="duracao">
        <ion-input
          formControlName="duracao"
          formCampoFormulario
          formMascara="horasMinutos"
          type="tel"
          placeholder="00:00"
          aria-label="Duração"
        />
      </div>
    </ng-container>
  `,
  styles: `
    :host {
      display: contents;
    }
    .duracao {
      display: var(--mostrar-duracao, block);
    }
    ion-input {
      --padding-start: 8px;
      --padding-end: 8px;
      text-align: center;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class CamposSessaoComponent {
  /**
   * It must hold data, inicio and duracao. Further controls, such as the mes that
   * FormularioRepeticao adds, do no harm because only these three names are bound.
   */
  readonly grupo = input.required<FormGroup>();
}
