import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  output,
} from '@angular/core';
import { AgGridAngular } from 'ag-grid-angular';
import type {
  CellKeyDownEvent,
  ColDef,
  ColGroupDef,
  FullWidthCellKeyDownEvent,
  GridApi,
  GridOptions,
  RowClickedEvent,
  RowPinnedType,
  RowPosition,
} from 'ag-grid-community';
import {
  CellStyleModule,
  ClientSideRowModelApiModule,
  ClientSideRowModelModule,
  CsvExportModule,
  LocaleModule,
  PinnedRowModule,
  RenderApiModule,
  RowApiModule,
  RowSelectionModule,
  RowStyleModule,
  createGrid,
} from 'ag-grid-community';
import { formatarRetornoCsv } from '../../format/csv';
import { FormatarDados } from '../../format/formatar-dados';
import { formatarValor } from '../../format/numbers';
import { aoImprimir } from '../ao-imprimir';
import { TEMA, TEXTOS } from './aparencia';

const DIREITA = {
  cellClass: 'ag-right-aligned-cell',
  headerClass: 'ag-right-aligned-header',
};
const CENTRO = { cellStyle: { textAlign: 'center' }, headerClass: 'titulo-centro' };

const LINHAS_POR_PEDACO = 1_000;
/** How wide a table may be in pixels for an upright sheet. */
const PAPEL = 1_000;

// The grid library takes its styles out of the page with the last table, and the next one has to have the whole page
// styled anew: an empty table that is never shown keeps them.
createGrid(
  document.createElement('div'),
  { theme: TEMA, themeStyleContainer: document.head },
  { modules: [ClientSideRowModelModule] },
);

/** A column as the grid library describes it. `type` is one of ours: see `tipos` below. */
export type ColunaGrade<T> = ColDef<T> | ColGroupDef<T>;

/**
 * The table of reports and statements: sorted by a press on a heading, columns as wide as somebody drags them, only the
 * visible rows drawn, exported for a spreadsheet. It fills its parent's height.
 *
 *     <utils-grade [colunas]="colunas" [linhas]="dados.registros" (linhaClicada)="abrir($event)" />
 *
 * With `getRowId` among the options, new rows redraw only the cells whose value is another one; a column whose values are
 * records tells by `equals`.
 *
 * It is large: place it on screens that are loaded on their own, never in a shared widget.
 */
@Component({
  selector: 'utils-grade',
  imports: [AgGridAngular],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ag-grid-angular
      accentedSort
      [modules]="modulos"
      [theme]="tema"
      [localeText]="textos"
      [gridOptions]="opcoes()"
      [columnTypes]="tipos"
      [defaultColDef]="padrao"
      [columnDefs]="colunas()"
      [rowData]="linhas() ?? []"
      [loading]="!linhas()"
      [pinnedTopRowData]="totais()"
      [pinnedBottomRowData]="rodape()"
      (gridReady)="grade = $event.api"
      (rowClicked)="escolher($event)"
      (cellKeyDown)="teclar($event)"
      (rowDataUpdated)="ajustarAlturas()"
      (selectionChanged)="selecao.emit($event.api.getSelectedRows())"
    />
  `,
  styles: `
    :host,
    ag-grid-angular {
      display: block;
      height: 100%;
    }
    @media print {
      :host,
      ag-grid-angular {
        height: auto;
      }
      :host ::ng-deep .ag-root-wrapper {
        border: 0;
        overflow: visible;
      }
    }
    :host ::ng-deep .titulo-centro .ag-header-cell-label {
      justify-content: center;
      text-align: center;
    }
  `,
})
export class UtilsGradeComponent<T extends object> {
  readonly colunas = input.required<ColunaGrade<T>[]>();
  /** Null while they are on their way. */
  readonly linhas = input.required<T[] | null | undefined>();
  /** Rows that stay above the others, whatever these are sorted by. */
  readonly totais = input<Partial<T>[]>([]);
  /** The same below them. */
  readonly rodape = input<Partial<T>[]>([]);
  /** What else the grid library offers; read once. */
  readonly opcoes = input<GridOptions<T>>({});
  readonly linhaClicada = output<T>();
  readonly selecao = output<T[]>();

  protected readonly modulos = [
    CellStyleModule,
    ClientSideRowModelApiModule,
    ClientSideRowModelModule,
    CsvExportModule,
    LocaleModule,
    PinnedRowModule,
    RenderApiModule,
    RowApiModule,
    RowSelectionModule,
    RowStyleModule,
  ];
  protected readonly tema = TEMA;
  protected readonly textos = TEXTOS;
  protected readonly padrao: ColDef<T> = {
    sortable: true,
    resizable: true,
    wrapHeaderText: true,
    // Else the headings are drawn once more when the first rows have come.
    cellDataType: false,
  };

  private readonly formatar = inject(FormatarDados);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly tipos: Record<string, ColDef<T>> = {
    valor: {
      ...DIREITA,
      valueFormatter: ({ value }) => formatarValor(value, 'valor'),
    },
    inteiro: {
      ...DIREITA,
      valueFormatter: ({ value }) => formatarValor(value, 'inteiro'),
    },
    dataHora: {
      ...CENTRO,
      valueFormatter: ({ value }) => this.formatar.formatarData(value, 'dd/MM/yy HH:mm'),
    },
    dataHoraMes: {
      ...CENTRO,
      valueFormatter: ({ value }) => this.formatar.formatarData(value, 'dd/MMM/yy HH:mm'),
    },
    momento: {
      ...CENTRO,
      valueFormatter: ({ value }) => this.formatar.formatarData(value, 'dd/MMM/yy HH:mm:ss'),
    },
    dia: {
      ...CENTRO,
      valueFormatter: ({ value }) => this.formatar.formatarData(value, 'dd/MMM/yy'),
    },
    centro: CENTRO,
    direita: DIREITA,
  };

  /** Once the grid is there: for selecting, and for what the inputs don't offer. */
  grade?: GridApi<T>;

  constructor() {
    aoImprimir((sim) => this.prepararPapel(sim));
  }

  /** All rows at once, as wide as the paper. */
  private prepararPapel(imprimindo: boolean): void {
    const { grade, host } = this;
    if (!grade) return;
    grade.setGridOption('domLayout', imprimindo ? 'print' : 'normal');
    grade.flushAllAnimationFrames();
    const largura = host.querySelector('.ag-root-wrapper')?.scrollWidth ?? 0;
    host.style.zoom = imprimindo && largura > PAPEL ? String(PAPEL / largura) : '';
  }

  protected escolher({ data, rowPinned }: Pick<RowClickedEvent<T>, 'data' | 'rowPinned'>): void {
    if (data && !rowPinned) this.linhaClicada.emit(data);
  }

  protected teclar(tecla: CellKeyDownEvent<T> | FullWidthCellKeyDownEvent<T>): void {
    if ((tecla.event as KeyboardEvent).key === 'Enter') this.escolher(tecla);
  }

  /** The grid asks for the height of a row once. */
  protected ajustarAlturas(): void {
    if (this.opcoes().getRowHeight) this.grade?.resetRowHeights();
  }

  /** Downloads all rows as a file for a spreadsheet. It is made piece by piece, or a year's rows would stop the page. */
  async baixarCsv(fileName: string): Promise<void> {
    const grade = this.grade!;
    const posicoes = [
      ...posicoesDe(grade.getPinnedTopRowCount(), 'top'),
      ...posicoesDe(grade.getDisplayedRowCount()),
      ...posicoesDe(grade.getPinnedBottomRowCount(), 'bottom'),
    ];
    const pedacos: string[] = [];
    do {
      const titulosProntos = pedacos.length > 0;
      const pedaco = grade.getDataAsCsv({
        columnSeparator: ';',
        processCellCallback: (celula) => formatarRetornoCsv(celula) as string,
        skipColumnGroupHeaders: titulosProntos,
        skipColumnHeaders: titulosProntos,
        rowPositions: posicoes.splice(0, LINHAS_POR_PEDACO),
      });
      pedacos.push(pedaco!);
      await new Promise((seguir) => setTimeout(seguir));
      if (grade.isDestroyed()) return;
    } while (posicoes.length);
    grade.exportDataAsCsv({
      fileName,
      prependContent: pedacos.join('\r\n'),
      skipColumnGroupHeaders: true,
      skipColumnHeaders: true,
      rowPositions: [],
    });
  }
}

const posicoesDe = (linhas: number, rowPinned: RowPinnedType = null): RowPosition[] =>
  Array.from({ length: linhas }, (_, rowIndex) => ({ rowIndex, rowPinned }));
