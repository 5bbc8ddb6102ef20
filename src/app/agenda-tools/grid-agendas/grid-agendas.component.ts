/*
 * Shows the filter and the grid of agendas, and makes column definitions and a footer row from the
 * data of DadosGridAgendas. That service is provided here, so its form and streams live as long as
 * the component. Its stream becomes the signal dados, agendas narrows that down to the
 * establishment and the columns, and colunas and rodape are computed from there. New rows alone
 * therefore leave the column definitions untouched.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import type { GridOptions } from 'ag-grid-community';
import { SEM_CONEXAO } from '../../core/data/writes';
import { InternetState } from '../../core/device/internet.state';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import {
  type ColunaGrade,
  UtilsGradeComponent,
} from '../../core/display/utils-grade/utils-grade.component';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { HojeService } from '../../core/time/hoje.service';
import { iguais } from '../../core/utils/diff-objetos';
import { converterOptionValor } from '../../core/utils/opcoes';
import { FiltroAgendasComponent } from '../../scheduling/widgets/filtro-agendas/filtro-agendas.component';
import { DadosGridAgendas } from './dados-grid-agendas';
import {
  alturaLinha,
  mesmosItens,
  rodape,
  type ColunaAgenda,
  type LinhaGrade,
} from './grid-agendas.rules';
import { GridAgendasItemComponent, type ParametrosItem } from './grid-agendas-item.component';

/** All is drawn at once: nothing is made while somebody scrolls. */
const OPCOES: GridOptions<LinhaGrade> = {
  // montarGrade makes one row for each time, so the time can serve as id. With it the grid
  // recognises a row in new data and updates its cells instead of replacing it.
  getRowId: ({ data }) => data.horario,
  // Follows the fullest cell: three items make 2 + 3 * 38 = 116 pixels.
  getRowHeight: ({ data }) => data && alturaLinha(data),
  headerHeight: 52,
  rowBuffer: 200,
  suppressColumnVirtualisation: true,
  suppressMaxRenderedRowRestriction: true,
  suppressCellFocus: true,
  defaultColDef: { sortable: false, resizable: true, suppressMovable: true },
};

/**
 * Pinned, so the times stay in sight when many agendas are scrolled sideways.
 */
const HORARIO: ColunaGrade<LinhaGrade> = {
  headerName: 'Horário',
  field: 'horario',
  width: 70,
  pinned: 'left',
  resizable: false,
  headerStyle: { padding: '0 6px' },
  cellStyle: { padding: '0 6px', fontWeight: 600 },
};

/** The agendas of a day side by side, or the week of one, by the time of day. */
@Component({
  selector: 'app-grid-agendas',
  imports: [
    FiltroAgendasComponent,
    IonButton,
    IonContent,
    IonIcon,
    NavCabecalhoComponent,
    UtilsClickDirective,
    UtilsGradeComponent,
  ],
  providers: [DadosGridAgendas],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './grid-agendas.component.html',
  styleUrl: './grid-agendas.component.css',
})
export class GridAgendasComponent {
  private readonly dias = inject(HojeService);
  private readonly modais = inject(ModaisService);
  private readonly visao = inject(DadosGridAgendas);

  protected readonly campos = this.visao.formulario.controls;
  /**
   * Undefined until the stream has emitted, hence the optional reads below.
   */
  protected readonly dados = toSignal(this.visao.dados$);
  protected readonly opcoes = OPCOES;
  protected readonly offline = inject(Store).selectSignal(InternetState.offline);
  protected readonly semConexao = SEM_CONEXAO;

  /** They stay the same until others are shown: the grid would draw them anew. */
  private readonly agendas = computed(
    () => ({ e: this.dados()?.e, colunas: this.dados()?.grade?.colunas ?? [] }),
    { equal: iguais },
  );
  /**
   * While there are no columns the time stands alone and colunaGrade is not called, so e is not
   * needed yet.
   */
  protected readonly colunas = computed(() => {
    const { e, colunas } = this.agendas();
    return [HORARIO, ...colunas.map((coluna) => colunaGrade({ e: e!, coluna }))];
  });
  /**
   * Without columns there is no footer either, as its cells are keyed by the ids of the columns.
   */
  protected readonly rodape = computed(() => {
    const { colunas } = this.agendas();
    return colunas.length ? [rodape(colunas)] : [];
  });

  protected async mostrarTotalizadoresDiarios(): Promise<void> {
    const agendas = converterOptionValor(this.campos.agendas.value) as (string | true)[] | null;
    // An emptied date field counts as today.
    const data = this.campos.data.value ?? this.dias.hoje();
    // One chosen agenda is passed on as it is: ['a'] gives 'a'. Several, or null, give true, which
    // stands for all in the dialog.
    const agenda = agendas?.length === 1 ? agendas[0] : true;
    // The dialog's code is loaded when it is opened, not together with the grid.
    await this.modais.abrirModal(
      () => import('./modal-financeiro-dia.component').then((m) => m.ModalFinanceiroDiaComponent),
      { data, agenda },
    );
  }
}

/**
 * May stand below the class because it is first called when colunas is computed, after the whole
 * module has run.
 */
const colunaGrade = (parametros: ParametrosItem): ColunaGrade<LinhaGrade> => {
  const { id, label }: ColunaAgenda = parametros.coluna;
  return {
    colId: id,
    headerName: label,
    headerStyle: { fontSize: '0.75rem', textTransform: 'uppercase' },
    // A few agendas share the free width: names are cut off only where there is none.
    flex: 1,
    minWidth: 182,
    maxWidth: 360,
    cellStyle: { padding: 0 },
    // Undefined where the agenda has nothing at that time. montarGrade builds new arrays on each
    // run, so the equals below compares contents; by identity, unchanged cells would be refreshed
    // too.
    valueGetter: ({ data }) => data?.itens[id],
    equals: mesmosItens,
    cellRenderer: GridAgendasItemComponent,
    cellRendererParams: parametros,
  };
};
