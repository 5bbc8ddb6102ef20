import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { GridOptions } from 'ag-grid-community';
import { addIcons } from 'ionicons';
import { printOutline } from 'ionicons/icons';
import type { Consulta } from '../../core/data/consultar';
import { comLoading } from '../../core/dialogs/com-loading';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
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
  imports: [BotaoIconeDirective, UtilsClickDirective, UtilsGradeComponent, UtilsListaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (consulta().resposta().falhou) {
      <utils-lista
        falhou
        mensagemFalha="Não foi possível carregar o relatório!"
        (tentarNovamente)="consulta().repetir()"
      />
    } @else if (!comGrade()) {
      <utils-lista />
    } @else {
      <utils-grade
        #grade
        [colunas]="colunas()"
        [linhas]="linhas()"
        [totais]="totais()"
        [opcoes]="opcoesGrade()"
        (linhaClicada)="abrirLinha($event)"
      />
      @if (arquivo(); as arquivo) {
        @if (csv() && linhas()) {
          <button
            class="botao-flutuante"
            icone="print-outline"
            nome="Baixar planilha"
            (utilsClick)="baixar(grade, arquivo)"
          ></button>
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
  /** Some answers are the rows, others have them in a record. */
  readonly consulta = input.required<Consulta<T[] | { registros?: T[] }>>();
  readonly totais = input<Partial<T>[]>([]);
  /** What else the grid library offers. */
  readonly opcoes = input<GridOptions<T>>({});
  /** Name of the file; without one there is none. */
  readonly arquivo = input<string>();
  /** Shows the record of a pressed row by its id. What is changed there is seen in the report. */
  readonly abrir = input<(id: string) => Promise<unknown>>();

  /** Null while they are on their way. */
  protected readonly linhas = computed(() => {
    const { dados } = this.consulta().resposta();
    return Array.isArray(dados) ? dados : dados && (dados.registros ?? []);
  });
  /** An empty table that is drawn first only delays its rows. Once there, it stays while others are on their way. */
  protected readonly comGrade = linkedSignal<T[] | null, boolean>({
    source: this.linhas,
    computation: (linhas, antes) => !!linhas || !!antes?.value,
  });
  protected readonly csv = toSignal(
    inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.relatoriosXlsx),
  );

  private readonly comLoading = comLoading();

  /** A changed record leaves the other rows, and what has the focus, where they are. */
  protected readonly opcoesGrade = computed((): GridOptions<T> => ({
    ...(this.abrir() && { getRowId: ({ data, rowPinned }) => rowPinned ?? idDe(data) }),
    ...this.opcoes(),
  }));

  constructor() {
    addIcons({ printOutline });
  }

  /** A year's rows take seconds. */
  protected async baixar(grade: UtilsGradeComponent<T>, arquivo: string): Promise<void> {
    await this.comLoading('Gerando planilha...', () => grade.baixarCsv(arquivo));
  }

  protected async abrirLinha(linha: T): Promise<void> {
    const abrir = this.abrir();
    if (!abrir) return;
    await abrir(idDe(linha));
    this.consulta().atualizar();
  }
}

const idDe = (linha: object): string => (linha as { id: string }).id;
