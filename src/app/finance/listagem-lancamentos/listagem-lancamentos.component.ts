/*
 * Asks for the totals by month and gives each day in them a stream of its entries, ready for the
 * template. The data flows one way, from the query through meses to the rows. Entering the page
 * again repeats the query, and its answer replaces the months together with their streams.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { addIcons } from 'ionicons';
import { add, refresh } from 'ionicons/icons';
import { consultar } from '../../core/data/consultar';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import type { MesEntradasSaidas } from '../consultas-financeiras.model';
import { ConsultasFinanceirasService } from '../consultas-financeiras.service';
import { FinanceiroService } from '../financeiro.service';
import { LinhaLancamentoComponent } from './linha-lancamento.component';

/**
 * "Entradas e Saídas" in the menu: the cash book by month and day, as `backend/domain/finance/cash-book.ts` adds it up. The
 * entries of a day are read when it is opened.
 */
@Component({
  selector: 'app-listagem',
  imports: [
    ConteudoAccordionComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonSpinner,
    LinhaLancamentoComponent,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './listagem-lancamentos.component.html',
  styleUrl: './listagem-lancamentos.component.css',
})
export class ListagemLancamentosComponent {
  private readonly consultas = inject(ConsultasFinanceirasService);
  private readonly financeiro = inject(FinanceiroService);

  /**
   * Undefined until the establishment is known, as toSignal starts without a value.
   */
  protected readonly e = toSignal(this.financeiro.estabelecimento$);
  /**
   * No code in this class changes the signal, so asking again is left to atualizar.
   */
  protected readonly consulta = consultar(signal(true), () =>
    this.consultas.consultarDadosListagemEntradasSaidas(),
  );
  /**
   * Undefined until the first answer is there, which is not the same as an empty list of months.
   * It runs again for each new answer and then builds new streams for all days.
   */
  protected readonly meses = computed(() =>
    this.consulta.resposta().dados?.map((mes) => this.comLancamentos(mes)),
  );

  constructor() {
    // Ionicons finds an icon by its name only after it was registered.
    addIcons({ add, refresh });
  }

  /** Back from an entry, which may have changed the totals. */
  ionViewWillEnter(): void {
    // Ionic also calls this on the first visit, when the initial query may still be running;
    // without the check it would be sent twice. An empty cash book is an empty array, which is
    // truthy, so it is refreshed as well.
    if (this.meses()) this.consulta.atualizar();
  }

  private comLancamentos(mes: MesEntradasSaidas) {
    // The days are copied, so the answer held by the query stays untouched. Each stream is bound
    // to the date of its own day.
    const dias = mes.dias.map((dia) => ({
      ...dia,
      lancamentos$: this.financeiro.obterLancamentos(dia.dia),
    }));
    return { ...mes, dias };
  }
}
