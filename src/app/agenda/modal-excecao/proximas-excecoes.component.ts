/*
 * Shows exceptions as a table of day, start and end, with a button to edit and one to delete each
 * row, or a message when there are none. It holds no state and stores nothing: rows come in
 * through the input, and a click sends the whole exception out. What happens next is up to the
 * parent, which must pass a new list for the table to change.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { createOutline, trashOutline } from 'ionicons/icons';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import type { ExcecaoAgenda } from '../../scheduling/agendamento.model';

/** What an agenda has opened or blocked on the next days. */
@Component({
  selector: 'app-proximas-excecoes',
  imports: [BotaoIconeDirective, IonButton, UtilsClickDirective, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (excecoes().length) {
      <table>
        <thead>
          <tr>
            <th scope="col">Data</th>
            <th scope="col">Início</th>
            <th scope="col">Término</th>
            <td></td>
          </tr>
        </thead>
        <tbody>
          @for (excecao of excecoes(); track excecao.id) {
            @let dia = excecao.data | utilsFormatarData: 'EEE - dd/MMM';
            <tr>
              <td>{{ dia }}</td>
              <td>{{ excecao.inicio }}</td>
              <td>{{ excecao.termino }}</td>
              <td class="acoes">
                <ion-button
                  icone="create-outline"
                  color="medium"
                  [nome]="'Editar ' + dia + ' ' + excecao.inicio"
                  (utilsClick)="editar.emit(excecao)"
                />
                <ion-button
                  icone="trash-outline"
                  color="danger"
                  [nome]="'Excluir ' + dia + ' ' + excecao.inicio"
                  (utilsClick)="excluir.emit(excecao)"
                />
              </td>
            </tr>
          }
        </tbody>
      </table>
    } @else {
      <p role="status">Nenhum registro encontrado para os próximos dias!</p>
    }
  `,
  styles: `
    table {
      width: 100%;
      margin-bottom: 16px;
      border-collapse: collapse;
      font-variant-numeric: tabular-nums;
    }
    th {
      text-align: start;
    }
    th,
    td {
      padding: 4px 8px 4px 0;
    }
    tbody tr {
      border-top: 1px solid var(--ion-border-color);
    }
    .acoes {
      padding-inline-end: 0;
      text-align: end;
      white-space: nowrap;
    }
  `,
})
export class ProximasExcecoesComponent {
  /**
   * Rows appear in the order given, so sorting and filtering belong to the caller. Ids must be
   * unique, as they tell the rows apart when the list changes.
   */
  readonly excecoes = input.required<readonly ExcecaoAgenda[]>();
  readonly editar = output<ExcecaoAgenda>();
  /**
   * Only a request: no question is asked here, and the row stays until the list no longer has it.
   */
  readonly excluir = output<ExcecaoAgenda>();

  constructor() {
    // Icons have to be registered before the template can name them; createOutline then answers to
    // create-outline.
    addIcons({ createOutline, trashOutline });
  }
}
