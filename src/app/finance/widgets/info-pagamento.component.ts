/*
 * Works out what to show about the payment of one record and runs the actions on it. `tipo` and
 * `info` feed computed signals that leave the decisions to the functions of
 * `info-pagamento.rules`, while permissions, features, ways to pay and the signed-in user arrive
 * as signals beside them. `info` is an input and is not changed here: an action goes to a service
 * or a modal, and the display follows once the parent passes in a new record.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  inject,
  input,
  type TemplateRef,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { combineLatest, firstValueFrom, map, switchMap } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import type { Imagem } from '../../core/files/imagem.model';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { ComprovantesService } from '../comprovantes.service';
import { FinanceiroService } from '../financeiro.service';
import { FormasPagamentoService } from '../formas-pagamento.service';
import {
  canceladoSemCobranca,
  clienteDoRegistro,
  dataPagamentoMostrada,
  formaPagamentoDe,
  podeSerDesfeito,
  type RegistroPago,
  situacaoMostrada,
  temRecibo,
} from '../info-pagamento.rules';
import { abrirPagamentoOnline, abrirRecibo } from '../modals';
import type { TipoRegistro } from '../registro-financeiro.model';
import { valorEmAberto } from '../registro-financeiro.rules';

/** Whether a booking, an entry or an order is paid, how and since when, with what the person may do about it. */
@Component({
  selector: 'app-info-pagamento',
  imports: [
    ImagemComponent,
    IonButton,
    NgTemplateOutlet,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './info-pagamento.component.html',
  styleUrl: './info-pagamento.component.css',
})
export class InfoPagamentoComponent {
  readonly tipo = input<TipoRegistro>('agendamento');
  readonly info = input<RegistroPago | null>();
  readonly btnDesfazerPagamento = input(true, { transform: booleanAttribute });
  /** In a row that is a link itself, there are no buttons. */
  readonly somenteTexto = input(false, { transform: booleanAttribute });

  private readonly comprovantes = inject(ComprovantesService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly formasPagamento = inject(FormasPagamentoService);
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  /**
   * Called while the fields are initialised, where injection is possible. The result is a function
   * that takes a message and the action to run.
   */
  private readonly comLoading = comLoading();

  /** In place of the line that names the way to pay. */
  protected readonly tplInfo = contentChild<TemplateRef<unknown>>('tplInfo');

  protected readonly pendente = SituacoesPagamento.Pendente;
  /**
   * A missing record is read as an empty one, here and in the values below, so the rules always
   * get an object.
   */
  protected readonly situacao = computed(() => situacaoMostrada(this.tipo(), this.info() ?? {}));
  protected readonly data = computed(() => dataPagamentoMostrada(this.info() ?? {}));
  private readonly formas = toSignal(this.formasPagamento.obterOpcoesFormasPagamento());
  /**
   * Worked out with an empty list until the options arrive, and then once more with them.
   */
  protected readonly forma = computed(() =>
    formaPagamentoDe(this.info() ?? {}, this.formas() ?? []),
  );
  protected readonly comprovante = computed(() => this.info()?.pgto?.comprovante);
  protected readonly imagemComprovante = computed(
    () => this.comprovante()?.arquivo as Imagem | null | undefined,
  );

  private readonly usuario = toSignal(this.permissoes.idUsuario$);
  /**
   * Asks about the `Online` situation whatever the record's own is, since the question is whether
   * paying online can be offered at all.
   */
  private readonly aceitaOnline = toSignal(
    this.comprovantes.podeEnviarComprovante(SituacoesPagamento.Online),
  );
  /**
   * All the conditions must hold, and each signal that is still loading counts as a no. The test
   * for a user matters on its own: without it, an unknown user and a record without a client could
   * both be undefined and pass as equal. The amount comes last: a record with nothing left to pay
   * offers no payment, even to its own client.
   */
  protected readonly podePagarOnline = computed(
    () =>
      !!this.aceitaOnline() &&
      !!this.usuario() &&
      this.usuario() === clienteDoRegistro(this.tipo(), this.info() ?? {}) &&
      !canceladoSemCobranca(this.tipo(), this.info() ?? {}) &&
      valorEmAberto({ tipo: this.tipo(), registro: this.info() ?? {} }) > 0,
  );
  private readonly podeDesfazer = toSignal(
    inject(ProfissionaisService).possuiPermissao(
      PermissoesProfissional.financeiroDesfazerPagamento,
    ),
  );
  /**
   * The input can only withhold the button. Permission and the rule for this kind of record must
   * agree as well, and a permission not yet known hides it.
   */
  protected readonly mostrarDesfazer = computed(
    () =>
      this.btnDesfazerPagamento() &&
      this.podeDesfazer() &&
      podeSerDesfeito(this.tipo(), this.info() ?? {}),
  );
  /**
   * Reduces the record to an id or null. A new record object with the same id leaves this value
   * equal, so the receipt's address is not requested again.
   */
  private readonly idRecibo = computed(() =>
    temRecibo(this.tipo(), this.info() ?? {}) ? this.info()?.id : null,
  );
  /**
   * With null the service is still asked, so a record that loses its receipt also replaces the
   * address of the earlier one.
   */
  protected readonly urlRecibo = toSignal(
    toObservable(this.idRecibo).pipe(switchMap((id) => this.financeiro.obterUrlRecibo(id))),
  );
  /** On the establishment's printer, by its staff. */
  protected readonly podeReimprimir = toSignal(
    combineLatest([
      this.permissoes.funcionalidadeHabilitada(
        Funcionalidades.financeiroImpressaoReciboPagamentoClientes,
      ),
      this.permissoes.possuiPermissaoEstabelecimento(),
    ]).pipe(map(([imprime, equipe]) => imprime && equipe)),
  );

  protected visualizarRecibo(url: string): Promise<unknown> {
    return abrirRecibo(this.modais, url);
  }

  protected realizarPagamentoOnline(): Promise<unknown> {
    // The `!` checks nothing at run time, so this must be called only while there is a record.
    return abrirPagamentoOnline(this.modais, this.tipo(), this.info()!);
  }

  /**
   * Nothing here talks to a printer: the request consists of setting `dataImpressao` back to null
   * on the stored entry.
   */
  protected reimprimirRecibo(): Promise<unknown> {
    return this.comLoading('Reimprimindo...', async () => {
      // Takes a single reading and unsubscribes. If no entry is found, nothing is saved.
      const lancamento = await firstValueFrom(this.financeiro.obterLancamento(this.info()?.id));
      if (lancamento) {
        await this.financeiro.salvarLancamento({ id: lancamento.id, dataImpressao: null });
      }
    });
  }

  protected async desfazerPagamento(): Promise<void> {
    const pergunta = 'Você tem certeza que deseja Cancelar/Desfazer este Pagamento?';
    // Read before the question, so the id that is undone belongs to the record that was shown when
    // the button was pressed.
    const id = this.info()?.id;
    // Without an id the question isn't even asked, and a refusal ends here before the loading
    // message appears.
    if (!id || !(await this.modais.confirmacao(pergunta))) return;
    await this.comLoading('Cancelando / Desfazendo pagamento...', () =>
      this.financeiro.desfazerPagamento(this.tipo(), id),
    );
  }
}
