/*
 * Lists the notifications sent by the chosen method and opens the details of one in a dialog.
 * Choosing a method starts a query, and its answer carries the method along with the rows, so that
 * columns and dialog fit the rows on display and not a choice still being loaded. If the route has
 * an id, the matching row of the first answer is opened without a click. When a query fails, a
 * retry takes the place of the grid.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { combineLatest, filter, map, take } from 'rxjs';
import { consultar } from '../../core/data/consultar';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsGradeComponent } from '../../core/display/utils-grade/utils-grade.component';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { MetodoNotificacao, OpcoesMetodo } from '../../core/enums/notificacao';
import { FormatarDados } from '../../core/format/formatar-dados';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { mudanca } from '../../core/utils/mudanca';
import { escolha } from '../../forms/escolha';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { NotificacoesService } from '../../core/notifications/notificacoes.service';
import { abrirNotificacao } from '../modals';
import type { RegistroRelatorioNotificacao } from '../../core/notifications/registro-notificacao.model';
import { ALTURAS, colunasNotificacoes } from './colunas-notificacoes';

/** What clients were sent, and whether it arrived. */
@Component({
  selector: 'app-relatorio-mensal-notificacoes',
  imports: [
    FormCampoSegmentosComponent,
    IonContent,
    NavCabecalhoComponent,
    ReactiveFormsModule,
    UtilsGradeComponent,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="Relatório Notificações" />
    <ion-content>
      <div class="pagina">
        <form-campo-segmentos
          aria-label="Método de envio"
          [formControl]="metodo"
          [opcoes]="metodos"
        />
        @if (consulta.resposta().falhou) {
          <utils-lista
            falhou
            mensagemFalha="Não foi possível carregar o relatório!"
            (tentarNovamente)="consulta.repetir()"
          />
        } @else {
          <utils-grade
            [colunas]="colunas()"
            [opcoes]="alturas"
            [linhas]="consulta.resposta().dados?.linhas"
            (linhaClicada)="visualizarRegistro($event)"
          />
        }
      </div>
    </ion-content>
  `,
  styles: `
    .pagina {
      display: flex;
      flex-direction: column;
      gap: 12px;
      box-sizing: border-box;
      height: 100%;
      padding: 12px var(--espaco);
    }
    form-campo-segmentos {
      align-self: flex-start;
    }
    utils-grade {
      flex: 1;
      min-height: 0;
    }
  `,
})
export class RelatorioMensalNotificacoesComponent {
  private readonly formatar = inject(FormatarDados);
  private readonly modais = inject(ModaisService);
  private readonly notificacoes = inject(NotificacoesService);

  protected readonly metodos = OpcoesMetodo;
  /**
   * The form starts on Whatsapp, the same method that the fallbacks below assume while there is no
   * answer.
   */
  protected readonly metodo = escolha<MetodoNotificacao>(MetodoNotificacao.Whatsapp);
  /**
   * The query follows a signal, so the changes of the form control are turned into one.
   */
  private readonly metodoEscolhido = toSignal(mudanca<MetodoNotificacao>(this.metodo, true, true));
  /**
   * A missing answer is passed on as it is, so `dados` is set only when there are rows to go with
   * the method. An empty list still counts as an answer.
   */
  protected readonly consulta = consultar(this.metodoEscolhido, (metodo) =>
    this.notificacoes
      .obterDadosRelatorio(metodo)
      .pipe(map((linhas) => linhas && { metodo, linhas })),
  );
  /**
   * Worked out from the answer and not from `metodo`, or the columns would switch before the rows
   * do.
   */
  protected readonly colunas = computed(() =>
    colunasNotificacoes(
      this.consulta.resposta().dados?.metodo ?? MetodoNotificacao.Whatsapp,
      this.formatar,
    ),
  );

  protected readonly alturas = ALTURAS;

  /**
   * inject, toObservable and takeUntilDestroyed without arguments all need the injection context
   * that the constructor provides.
   */
  constructor() {
    // Without an id in the route this never emits, so combineLatest stays silent and nothing opens
    // by itself.
    const id$ = inject(ActivatedRoute).paramMap.pipe(
      map((parametros) => parametros.get('id')),
      filter((id) => !!id),
    );
    // Answers without data are passed over, so after a failed start the rows of a retry still
    // count as the first. take(1) keeps a later change of method from opening the dialog again.
    const primeira$ = toObservable(this.consulta.resposta).pipe(
      map(({ dados }) => dados),
      filter((dados) => !!dados),
      take(1),
    );
    // What a reply was about is opened once, when the page is.
    combineLatest([id$, primeira$])
      .pipe(takeUntilDestroyed())
      .subscribe(([id, { linhas }]) => {
        // An id that is not among these rows opens nothing, and the page simply shows the list.
        const registro = linhas.find((linha) => linha.id === id);
        if (registro) this.visualizarRegistro(registro);
      });
  }

  /**
   * Serves both a click on a row and the opening by route. The method decides which of the two
   * dialogs is loaded, and the result of the dialog is not used.
   */
  protected visualizarRegistro(registro: RegistroRelatorioNotificacao): void {
    const { dados } = this.consulta.resposta();
    void abrirNotificacao(this.modais, dados?.metodo ?? MetodoNotificacao.Whatsapp, registro);
  }
}
