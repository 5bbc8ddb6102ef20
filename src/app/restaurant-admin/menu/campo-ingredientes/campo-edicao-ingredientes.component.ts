/*
 * Shows a form value made of ingredient rows as a read-only table and hands its editing to a
 * dialog. A stored row may hold little more than an id, so `linhas` joins it with its option from
 * `opcoes` to get the name and the numbers on show. The button opens the dialog with the stored
 * rows, not the joined ones. What comes back under the role `salvar` goes through `linhaGravada`
 * and then `mudar`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { pencil } from 'ionicons/icons';
import { FICAR_ABERTO, ModaisService } from '../../../core/dialogs/modais.service';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { ValueControl } from '../../../forms/value-control';
import type { LinhaIngrediente } from '../../../restaurant/cardapio.model';
import { linhaCompleta, type OpcaoIngrediente } from '../../../restaurant/cardapio.rules';
import { linhaGravada } from '../menu-editor.rules';

/** The ingredients of an item or a flavour, or the extras that one can add, with what may be taken of each. */
@Component({
  selector: 'app-campo-edicao-ingredientes',
  imports: [IonButton, IonIcon, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (valor()) {
      <table>
        <thead>
          <tr>
            <th>Nome</th>
            <th>Mín.</th>
            <th>Máx.</th>
            <th>Valor</th>
          </tr>
        </thead>
        <tbody>
          @for (linha of linhas(); track linha.id) {
            <tr [class.propria]="linha.propria">
              <td>{{ linha.nome }}</td>
              <td>{{ linha.min }}</td>
              <td>{{ linha.max }}</td>
              <td>{{ linha.valor | utilsFormatarValor: 'valor' : 'R$ ' }}</td>
            </tr>
          }
        </tbody>
      </table>
    }
    <ion-button expand="block" fill="outline" [disabled]="desabilitado()" (click)="abrirModal()">
      <ion-icon slot="start" name="pencil" aria-hidden="true" />
      Adicionar / Editar
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
    }
    table {
      width: 100%;
      margin-bottom: 8px;
      border-collapse: collapse;
      font-variant-numeric: tabular-nums;
    }
    th,
    td {
      padding: 6px 4px;
      text-align: end;
      border-bottom: 1px solid var(--ion-border-color);
    }
    th:first-child,
    td:first-child {
      text-align: start;
    }
    .propria {
      font-weight: 600;
    }
  `,
})
export class CampoEdicaoIngredientesComponent extends ValueControl<LinhaIngrediente[]> {
  private readonly modais = inject(ModaisService);

  /** The ingredients that may be chosen. */
  readonly opcoes = input<readonly OpcaoIngrediente[] | null>();

  /**
   * While the options are null or undefined the map is simply empty, so look-ups miss instead of
   * failing.
   */
  private readonly porId = computed(
    () => new Map(this.opcoes()?.map((opcao) => [opcao.valor, opcao])),
  );
  protected readonly linhas = computed(() =>
    (this.valor() ?? []).map((linha) => {
      // An id that is no longer among the options gives undefined here: the row still shows, with
      // an empty name.
      const opcao = this.porId().get(linha.id);
      // Bold where it differs from what the ingredient itself says.
      const propria = Object.keys(linha).length > 1;
      // `propria` counts the keys of the stored row, not of the completed one: `{ id: 'a' }` stays
      // plain, `{ id: 'a', min: 1 }` turns bold.
      return { ...linhaCompleta(linha, opcao), nome: opcao?.label, propria };
    }),
  );

  constructor() {
    super();
    addIcons({ pencil });
  }

  protected async abrirModal(): Promise<void> {
    // An ingredient may get another price meanwhile: a row that nobody touched goes on following it.
    const porId = this.porId();
    const { role, data } = await this.modais.abrirModal<LinhaIngrediente[] | null>(
      () =>
        import('./modal-campo-edicao-ingredientes.component').then(
          (m) => m.ModalCampoEdicaoIngredientesComponent,
        ),
      { valor: this.valor(), opcoes: this.opcoes() ?? [] },
      FICAR_ABERTO,
    );
    // Any other role leaves the value as it was.
    if (role !== 'salvar') return;
    // Null data, which `limpar` in the dialog sends, skips the mapping and empties the field; an
    // empty list stays an empty list.
    this.mudar(data?.map((linha) => linhaGravada(linha, porId.get(linha.id))) ?? null);
  }
}
