/*
 * Shows the package part of an entry's form: period, service and number of visits. It keeps no
 * state of its own. The parent passes in the form group, and the inputs write straight into its
 * controls, so the parent sees each edit without an output. The options for the service come from
 * the parent, too.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { GrupoPacote } from './campos-lancamento';

/** What a package holds: its period, the service, and how many visits. */
@Component({
  selector: 'app-campos-pacote',
  imports: [
    FormCampoDataComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    IMPORTS_FORMULARIO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-container [formGroup]="grupo()">
      <form-linha rotulo="Início / Término">
        <div class="periodo">
          <form-campo-data formControlName="inicio" formCampoFormulario placeholder="Início" />
          <form-campo-data formControlName="termino" formCampoFormulario placeholder="Término" />
        </div>
      </form-linha>
      <form-linha rotulo="Serviço">
        <form-campo-marcar
          formControlName="servico"
          formCampoFormulario
          [opcoes]="servicos()"
          [numeroMaximoItens]="0"
        />
      </form-linha>
      <form-linha rotulo="Quantidade de sessões">
        <form-campo-numerico formControlName="sessoes" formCampoFormulario tipo="inteiro-sf" />
      </form-linha>
    </ng-container>
  `,
  styles: `
    .periodo {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 8px;
    }
  `,
})
export class CamposPacoteComponent {
  /**
   * Has to be the very group inside the entry's form, since a copy would take the edits without
   * the form noticing. Its valorSessao has no input here and keeps the value it was given.
   */
  readonly grupo = input.required<GrupoPacote>();
  /**
   * Required like the group: reading either before the parent has bound it throws, so the parent
   * must have the services before it shows this component.
   */
  readonly servicos = input.required<readonly OpcaoServico[]>();
}
