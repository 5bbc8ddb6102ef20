/*
 * Shows an establishment's invoices and the payments under way, and lets it copy a Pix key, open a
 * boleto or cancel a payment. The faturas signal is filled from two sources: atualizarFaturas$,
 * which loads with an overlay on opening and after each change, and the return to the browser tab,
 * which loads quietly. Cancelling and the refresh action don't touch the signal themselves; they
 * send through atualizarFaturas$ and let the first source do the loading.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { cartOutline, copyOutline, eyeOutline } from 'ionicons/icons';
import {
  filter,
  first,
  firstValueFrom,
  from,
  fromEvent,
  startWith,
  switchMap,
  takeUntil,
} from 'rxjs';
import { comLoading } from '../../../core/dialogs/com-loading';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { UtilsListaComponent } from '../../../core/display/utils-lista/utils-lista.component';
import {
  MetodoPagamento,
  OpcoesStatusTransacao,
  transacaoEmAndamento,
} from '../../../core/enums/fatura-plataforma';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { AbrirEnderecoUrl } from '../../../core/navigation/navegacao.actions';
import { ESTABELECIMENTO_SELECTOR } from '../../../core/tokens';
import type { ConsultaFaturas, Fatura, TransacaoFaturas } from '../../faturas.model';
import { ConteudoAccordionComponent } from '../../../media/collapsible-list/conteudo-accordion.component';
import { ArqZoomDirective } from '../../../media/files/zoom/arq-zoom.directive';
import { FaturasService } from '../../faturas.service';
import { InfoFaturaComponent } from '../../widgets/info-fatura.component';

/** How long the payment provider takes until a cancelled payment has let go of its invoices. */
const ESPERA_CANCELAMENTO = 10_000;

/**
 * Texts by payment method. cancelarTransacao takes its question and its notice from the entry of
 * the transaction's own method, so a method that can be cancelled needs an entry here.
 */
const METODOS = {
  [MetodoPagamento.Pix]: {
    nome: 'Pix',
    botao: 'Cancelar Chave Pix',
    pergunta: 'Você tem certeza que deseja cancelar esta Chave Pix?',
    aviso: 'Cancelando Chave Pix...',
  },
  [MetodoPagamento.Boleto]: {
    nome: 'Boleto',
    botao: 'Cancelar Boleto',
    pergunta: 'Você tem certeza que deseja cancelar este Boleto?',
    aviso: 'Cancelando Boleto...',
  },
  [MetodoPagamento.CartaoCredito]: {
    nome: 'Cartão Crédito',
    botao: 'Cancelar Transação / Realizar nova tentativa',
    pergunta: 'Você tem certeza que deseja cancelar transação?',
    aviso: 'Cancelando Transação...',
  },
};

/** What the establishment owes the platform, the payments under way, and what it has paid. */
@Component({
  selector: 'app-faturas',
  imports: [
    ArqZoomDirective,
    ConteudoAccordionComponent,
    InfoFaturaComponent,
    IonButton,
    IonContent,
    IonIcon,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './faturas.component.html',
  styleUrl: './faturas.component.css',
})
export class FaturasComponent {
  private readonly servico = inject(FaturasService);
  private readonly modais = inject(ModaisService);
  private readonly store = inject(Store);
  private readonly comLoading = comLoading();

  protected readonly estabelecimento = this.store.selectSnapshot(inject(ESTABELECIMENTO_SELECTOR));
  /** Null after a failure. */
  protected readonly faturas = signal<Partial<ConsultaFaturas> | null | undefined>(undefined);
  protected readonly Metodo = MetodoPagamento;
  protected readonly metodos = METODOS;
  /**
   * The same test that algumaEmAndamento uses, handed to the template so that both agree on what
   * is under way.
   */
  protected readonly emAndamento = transacaoEmAndamento;

  /**
   * The second stream asks only if the page has become visible and some payment is under way. It
   * gives up its query when atualizarFaturas$ fires, so an older answer can't overwrite the newer
   * one, and it ignores an empty answer, which keeps the list on the screen instead of showing a
   * failure.
   */
  constructor() {
    addIcons({ cartOutline, copyOutline, eyeOutline });
    // The leading null does the first load. If another request comes while one is running,
    // switchMap drops the earlier result; that call still finishes and closes its own overlay.
    this.servico.atualizarFaturas$
      .pipe(
        startWith(null),
        switchMap(() => from(this.consultarFaturas())),
        takeUntilDestroyed(),
      )
      .subscribe((faturas) => this.faturas.set(faturas));
    // Pix and boleto are paid at the bank, most often in another app: who comes back finds them paid.
    fromEvent(document, 'visibilitychange')
      .pipe(
        filter(() => !document.hidden && this.algumaEmAndamento()),
        switchMap(() =>
          this.servico.consultarFaturas().pipe(first(), takeUntil(this.servico.atualizarFaturas$)),
        ),
        filter((faturas) => !!faturas),
        takeUntilDestroyed(),
      )
      .subscribe((faturas) => this.faturas.set(faturas));
  }

  /**
   * Goes through the service's subject, which the payment screen uses too, so each reload takes
   * the same way.
   */
  protected atualizar(): void {
    this.servico.atualizarFaturas$.next(null);
  }

  /**
   * The keys of valores are invoice ids, looked up in faturasTransacoes. With keys a and b and
   * only a in the map, the result is the invoice of a alone; before anything is loaded it is an
   * empty list.
   */
  protected faturasDe({ valores }: TransacaoFaturas): Fatura[] {
    const porId = this.faturas()?.faturasTransacoes ?? {};
    return Object.keys(valores)
      .map((id) => porId[id])
      .filter((fatura) => !!fatura);
  }

  /**
   * A status without an option is shown by its raw value rather than left blank.
   */
  protected statusDe({ status }: TransacaoFaturas): string {
    return OpcoesStatusTransacao.find(({ valor }) => valor === status)?.label ?? `${status}`;
  }

  protected copiarChave(chave: string | undefined, aviso: string): void {
    void this.modais.copiarTexto(chave ?? '', aviso);
  }

  /**
   * Without a URL nothing is dispatched, so a boleto that has none yet opens no page.
   */
  protected abrirLinkBoleto(url: string | undefined): void {
    if (url) this.store.dispatch(new AbrirEnderecoUrl({ url }));
  }

  /**
   * Asks first, then cancels and waits within comLoading. The list is loaded again whether the
   * cancellation succeeded or threw, since the transactions on the screen may be out of date in
   * both cases.
   */
  protected async cancelarTransacao({ id, metodo }: TransacaoFaturas): Promise<void> {
    const { pergunta, aviso } = METODOS[metodo];
    if (!(await this.modais.confirmacao(pergunta, 'Atenção'))) return;
    await this.comLoading(aviso, async () => {
      try {
        await this.servico.cancelarTransacao(id);
        // Skipped when the cancellation throws: the finally block then reloads at once, with no 10
        // seconds to wait for.
        await new Promise((pronto) => setTimeout(pronto, ESPERA_CANCELAMENTO));
      } finally {
        // Refused, it has been paid or cancelled by now; without an answer nobody knows.
        this.atualizar();
      }
    });
  }

  /**
   * False before the first load, after a failure and when the answer has no transactions, so
   * coming back to the tab asks for nothing then.
   */
  private algumaEmAndamento(): boolean {
    return !!this.faturas()?.transacoes?.some(({ status }) => transacaoEmAndamento(status));
  }

  /**
   * Loads with an overlay that is closed on success and on error alike; an error still goes on to
   * the caller.
   */
  private async consultarFaturas() {
    const overlay = await this.modais.loading('Consultando Faturas...');
    try {
      // The await matters: returning the bare promise would run finally, and close the overlay,
      // before the answer is there.
      return await firstValueFrom(this.servico.consultarFaturas());
    } finally {
      void overlay.dismiss();
    }
  }
}
