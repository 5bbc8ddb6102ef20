import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import type { GridOptions } from 'ag-grid-community';
import { addIcons } from 'ionicons';
import { printOutline } from 'ionicons/icons';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import {
  UtilsGradeComponent,
  type ColunaGrade,
} from '../../core/display/utils-grade/utils-grade.component';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesService } from '../../core/identity/permissoes.service';

/** A report that is one table, with its file for a spreadsheet. */
@Component({
  selector: 'app-relatorio-grade',
  imports: [IonIcon, UtilsClickDirective, UtilsGradeComponent, UtilsListaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (falhou()) {
      <utils-lista
        falhou
        mensagemFalha="Não foi possível carregar o relatório!"
        (tentarNovamente)="repetir.emit()"
      />
    } @else {
      <utils-grade
        #grade
        [colunas]="colunas()"
        [linhas]="linhas()"
        [totais]="totais()"
        [opcoes]="opcoes()"
        (linhaClicada)="linhaClicada.emit($event)"
      />
      @if (arquivo(); as arquivo) {
        @if (csv() && linhas()) {
          <button
            type="button"
            class="botao-flutuante"
            aria-label="Baixar planilha"
            title="Baixar planilha"
            (utilsClick)="grade.baixarCsv(arquivo)"
          >
            <ion-icon aria-hidden="true" name="print-outline" />
          </button>
        }
      }
    }
  `,
  styleUrl: '../../core/display/floating-button.css',
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-height: 420px;
    }
    utils-grade {
      flex: 1;
      min-height: 0;
    }
    .botao-flutuante {
      --botao-flutuante: 44px;
      position: absolute;
      top: 12px;
      right: var(--espaco);
    }
  `,
})
export class RelatorioGradeComponent<T extends object> {
  readonly colunas = input.required<ColunaGrade<T>[]>();
  /** Null while they are on their way. */
  readonly linhas = input.required<T[] | null>();
  readonly falhou = input.required<boolean>();
  readonly totais = input<Partial<T>[]>([]);
  /** What else the grid library offers. */
  readonly opcoes = input<GridOptions<T>>({});
  /** Name of the file; without one there is none. */
  readonly arquivo = input<string>();
  readonly linhaClicada = output<T>();
  readonly repetir = output<void>();

  protected readonly csv = toSignal(
    inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.relatoriosXlsx),
  );

  constructor() {
    addIcons({ printOutline });
  }
}
