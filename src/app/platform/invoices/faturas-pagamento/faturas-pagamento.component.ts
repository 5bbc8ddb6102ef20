/*
 * Lets an establishment mark open invoices, choose a method and pay them in one request. The open
 * invoices are loaded on construction, and what is marked in the form drives the total, the
 * methods on offer and, through the method, whether card fields are required. realizarPagamento
 * turns the form into one request, then either leaves for the invoice list or loads the invoices
 * again to find out what became of the attempt. The list screen is told of changes through
 * atualizarFaturas$ of the shared FaturasService, even when the user has already left this screen.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Store } from '@ngxs/store';
import {
  delay,
  distinctUntilChanged,
  filter,
  first,
  firstValueFrom,
  map,
  skip,
  startWith,
} from 'rxjs';
import { comLoading } from '../../../core/dialogs/com-loading';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import {
  IntegracaoPagamento,
  MetodoPagamento,
  OpcoesMetodoPagamento,
} from '../../../core/enums/fatura-plataforma';
import { somarReais } from '../../../core/format/money';
import { NavegarPara } from '../../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../../core/navigation/navegacao.state';
import { ESTABELECIMENTO_SELECTOR } from '../../../core/tokens';
import { mudanca } from '../../../core/utils/mudanca';
import { converterOptionValor } from '../../../core/utils/opcoes';
import type { Fatura, PagamentoFaturas } from '../../faturas.model';
import { abrirCartoes } from '../../../finance/modals';
import { escolha, valoresGravados } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoMarcarItensComponent } from '../../../forms/form-campo-marcar-itens/form-campo-marcar-itens.component';
import { FormMascaraDirective } from '../../../forms/form-mascara.directive';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { Validadores } from '../../../forms/validadores';
import { CadastroService } from '../../../core/identity/cadastro.service';
import { exigir } from '../../../forms/regras-campos';
import { FaturasService } from '../../faturas.service';
import { InfoFaturaComponent } from '../../widgets/info-fatura.component';

/**
 * Shown once the service has answered with a transaction id. The Record type makes the compiler
 * demand a text for each MetodoPagamento, so a new method cannot be added without one.
 */
const RESULTADOS: Record<MetodoPagamento, string> = {
  [MetodoPagamento.Pix]:
    'Chave Pix para pagamento Gerada com sucesso, realize o pagamento lendo o QR Code ou copie a Chave Pix para concluir o Pagamento!',
  [MetodoPagamento.Boleto]:
    'Boleto para pagamento gerado com sucesso, realize o pagamento do mesmo, que será exibido na próxima tela!',
  [MetodoPagamento.CartaoCredito]:
    'Transação realizada com sucesso, aguarde enquanto a transação é processada e autorizada!',
  [MetodoPagamento.Recorrencia]:
    'Transação realizada com sucesso, aguarde enquanto a transação é processada e autorizada!',
};

/**
 * Looked up by the brand's exact name; a brand that has no entry gives undefined, not a default
 * picture.
 */
const BANDEIRAS: Record<string, string> = {
  Visa: 'assets/visa.png',
  Mastercard: 'assets/mastercard.png',
  Elo: 'assets/elo.png',
};

/** An establishment pays any number of its open invoices at once. */
@Component({
  selector: 'app-faturas-pagamento',
  imports: [
    FormCampoMarcarComponent,
    FormCampoMarcarItensComponent,
    FormMascaraDirective,
    IMPORTS_EDICAO,
    InfoFaturaComponent,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './faturas-pagamento.component.html',
  styleUrl: './faturas-pagamento.component.css',
})
export class FaturasPagamentoComponent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly servico = inject(FaturasService);
  private readonly modais = inject(ModaisService);
  private readonly store = inject(Store);
  /**
   * Read once: the path built from it on the next line, and the comparison in estaAqui, stay with
   * the establishment for which the screen was opened.
   */
  private readonly estabelecimento = this.store.selectSnapshot(inject(ESTABELECIMENTO_SELECTOR));
  private readonly caminhoFaturas = `/admin/e/${this.estabelecimento}/faturas`;
  protected readonly comLoading = comLoading();

  /**
   * Pix is chosen from the start, so cartao and cvv begin without a required rule; exigirCartao
   * adds and removes it as the method changes.
   */
  protected readonly formulario = new FormGroup({
    faturas: new FormControl<Fatura[] | null>(null, Validators.required),
    metodo: escolha<MetodoPagamento>(MetodoPagamento.Pix, Validators.required),
    cartao: escolha<string>(),
    cvv: new FormControl<string | null>(null),
  });

  /** Null until they are there. */
  protected readonly faturas = signal<Fatura[] | null>(null);
  /** From then on only what somebody marked is paid: a list that comes again marks nothing. */
  protected readonly tentou = signal(false);
  /**
   * Set anew by each consultarFaturas that gets an answer. While true, the list in faturas may be
   * an old one, so realizarPagamento draws no conclusion from it.
   */
  protected readonly falhou = signal(false);
  /**
   * Kept as a stream besides the signal below, because adicionarCartao has to wait for the
   * emission that contains a new card.
   */
  private readonly cartoes$ = inject(CadastroService).obterOpcoesCartoes();
  protected readonly cartoes = toSignal(this.cartoes$);
  protected readonly total = signal(0);
  protected readonly metodos = signal(OpcoesMetodoPagamento);
  protected readonly comCartao = signal(false);
  /**
   * Undefined as long as the template doesn't render the card row; the effect in the constructor
   * runs again when it appears.
   */
  private readonly linhaCartao = viewChild<unknown, ElementRef<HTMLElement>>('linhaCartao', {
    read: ElementRef,
  });
  protected readonly bandeiras = BANDEIRAS;
  protected readonly mesDaFatura = ({ mes }: Fatura) => mes;

  /**
   * Choosing a card clears the code typed for the one before. The first card chosen clears
   * nothing, because of skip(1), and choosing the same one again doesn't either: A, A, B resets
   * cvv once, at B. Empty values are passed over, so A, null, A resets nothing.
   */
  constructor() {
    const { faturas, metodo, cartao, cvv } = this.formulario.controls;
    // The leading null runs this once before anything is marked, which sets the total to 0 and
    // takes Recorrencia off the list of methods.
    faturas.valueChanges.pipe(startWith(null), takeUntilDestroyed()).subscribe((marcadas) => {
      // With invoices of 100 and 50 marked the total is 150. The same figure is sent as valor of
      // the payment, so it must follow each change of the marks.
      this.total.set(somarReais((marcadas ?? []).map(({ valor }) => valor)));
      // Recurrence is offered for exactly one marked invoice that is itself recurrent; marking a
      // second one removes the method from the options again.
      const recorrencia = marcadas?.length === 1 && marcadas[0].fatura.recorrente;
      this.metodos.set(
        OpcoesMetodoPagamento.filter(
          ({ valor }) => recorrencia || valor !== MetodoPagamento.Recorrencia,
        ),
      );
    });
    mudanca<MetodoPagamento | null>(metodo, true, true)
      .pipe(takeUntilDestroyed())
      .subscribe((escolhido) => this.exigirCartao(escolhido));
    // Every card has its own code.
    cartao.valueChanges
      .pipe(
        map((escolhido) => converterOptionValor(escolhido)),
        filter((id) => !!id),
        distinctUntilChanged(),
        skip(1),
        takeUntilDestroyed(),
      )
      .subscribe(() => cvv.reset());
    // Who doesn't wait for a slow card finds its payment under way in the list.
    this.destroyRef.onDestroy(() => {
      // Navigating away doesn't stop a payment that has been sent, so the list is asked to load
      // again and can show it.
      if (this.comLoading.ocupado()) this.servico.atualizarFaturas$.next(null);
    });
    // On a phone the card's fields come up below the edge of the screen.
    effect(() =>
      this.linhaCartao()?.nativeElement.scrollIntoView({ block: 'center', behavior: 'smooth' }),
    );
    void this.consultarFaturas();
  }

  /**
   * Opens the card dialog and selects the card that was saved there. Closing it with another role,
   * or without an id, leaves the form as it was.
   */
  protected async adicionarCartao(): Promise<void> {
    const { role, data } = await abrirCartoes(this.modais, true);
    if (role !== 'salvar' || !data) return;
    // The new id can't be set at once: the options may not contain it yet. The first list that has
    // it ends the wait. takeUntilDestroyed gets destroyRef explicitly, as this runs after an
    // await, outside the injection context.
    this.cartoes$
      .pipe(
        first((cartoes) => !!cartoes?.some(({ valor }) => valor === data)),
        // The picker takes new options after a moment, and drops what it does not offer yet.
        delay(500),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => this.formulario.patchValue({ cartao: data }));
  }

  protected async realizarPagamento(): Promise<void> {
    const pergunta = 'Você tem certeza que deseja concluir este pagamento?';
    if (!(await this.modais.confirmacao(pergunta, 'Atenção'))) return;
    // Taken once, before anything is loaded again, so the text of the result and the comparison
    // further down refer to what was really sent.
    const pagamento = this.pagamento();
    this.tentou.set(true);
    // Filled by aoFalhar and shown only after the invoices have been loaded again, so that the
    // list behind the message is already the new one.
    let motivo = '';
    const transacao = await this.comLoading(
      'Pagamento Faturas...',
      () => this.servico.pagamentoFaturas(pagamento),
      { aoFalhar: (erro) => (motivo = (erro as Error).message) },
    );
    if (transacao?.id) {
      await this.modais.alerta(RESULTADOS[pagamento.metodo], 'Resultado');
      // False when the user is on another screen: then no loading overlay is put over it, and
      // there is nothing to dismiss.
      const overlay = this.estaAqui() && (await this.modais.loading('Aguarde um momento...', 5));
      await this.verFaturas();
      if (overlay) void overlay.dismiss();
      return;
    }
    // The answer may be lost and the payment taken all the same, or somebody else was faster: then it is shown there.
    await this.consultarFaturas();
    if (motivo) await this.modais.alerta(motivo);
    // Having sent invoices 1 and 2 and finding only 2 still open, 1 has been settled or taken by
    // some payment, so the list is shown. After a failed query the old list would prove nothing,
    // hence the check of falhou.
    const abertas = new Set(this.faturas()?.map(({ id }) => id));
    if (!this.falhou() && pagamento.faturas.some(({ id }) => !abertas.has(id))) {
      await this.verFaturas();
    }
  }

  private async verFaturas(): Promise<void> {
    // Comes before the check of the screen, so the list is refreshed for those who have left as
    // well.
    this.servico.atualizarFaturas$.next(null);
    if (!this.estaAqui()) return;
    await firstValueFrom(this.store.dispatch(new NavegarPara({ caminho: this.caminhoFaturas })));
  }

  /** Who has gone on to something else while a card was charged is not called back. */
  private estaAqui(): boolean {
    const tela = this.store.selectSnapshot(NavegacaoState.telaAtual);
    // Compares the whole path, so the same screen of another establishment doesn't count as being
    // here.
    return tela === `${this.caminhoFaturas}/pagamento`;
  }

  /**
   * Builds the request from the form. A card or code entered before switching to Pix or boleto may
   * still be in its control; it goes out as null.
   */
  private pagamento(): PagamentoFaturas {
    const { faturas, metodo, cartao, cvv } = valoresGravados(this.formulario) as unknown as Pick<
      PagamentoFaturas,
      'faturas' | 'metodo' | 'cartao' | 'cvv'
    >;
    const integracao = IntegracaoPagamento.Safe2Pay;
    const valor = this.total();
    return this.comCartao()
      ? { integracao, faturas, valor, metodo, cartao, cvv }
      : { integracao, faturas, valor, metodo, cartao: null, cvv: null };
  }

  /**
   * Makes cartao and cvv required for the two card methods and lifts that for the others:
   * CartaoCredito gives true, Pix false. comCartao holds the same answer for pagamento, so the
   * rules and the request can't disagree.
   */
  private exigirCartao(metodo: MetodoPagamento | null): void {
    const exigido =
      metodo === MetodoPagamento.CartaoCredito || metodo === MetodoPagamento.Recorrencia;
    const { cartao, cvv } = this.formulario.controls;
    exigir(cartao, exigido);
    exigir(cvv, exigido, Validadores.cvv);
    this.comCartao.set(exigido);
  }

  protected async consultarFaturas(): Promise<void> {
    const overlay = await this.modais.loading('Consultando Faturas...');
    const consulta = await firstValueFrom(this.servico.consultarFaturas());
    // Flattens the months into one list. No answer, or one without emAberto, gives undefined and
    // counts as a failure; an empty list of months gives [] and is a valid "nothing open".
    const abertas = consulta?.emAberto?.meses.flatMap(({ faturas }) => faturas);
    this.falhou.set(!abertas);
    // After a failure the list already loaded stays. If there was none it becomes [], as null
    // would mean that it is still loading.
    this.faturas.update((antes) => abertas ?? antes ?? []);
    void overlay.dismiss();
  }
}
