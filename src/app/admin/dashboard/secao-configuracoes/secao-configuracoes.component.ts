/*
 * Gathers what the settings section lists: options for services, entry categories, ways to pay,
 * notification rules and credits, and holidays. It changes nothing itself; it hands streams to the
 * template. They come in two kinds, which the template must read differently: those that take the
 * establishment id are signals holding a stream, the others are plain streams.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { CategoriasLancamentosService } from '../../../finance/categorias-lancamentos.service';
import { FormasPagamentoService } from '../../../finance/formas-pagamento.service';
import { ExibirTextoLinksComponent } from '../../../media/content/exibir-texto-links/exibir-texto-links.component';
import { InfoAgendasComponent } from '../../../scheduling/widgets/info-agendas.component';
import { InfoServicosComponent } from '../../../scheduling/widgets/info-servicos.component';
import { NotificacoesService } from '../../../core/notifications/notificacoes.service';
import { BotaoLinhaComponent } from '../botao-linha.component';
import { Secao, SECAO } from '../secao';

/** What concerns the establishment as a whole. */
@Component({
  selector: 'app-secao-configuracoes',
  imports: [
    BotaoLinhaComponent,
    ExibirTextoLinksComponent,
    InfoAgendasComponent,
    InfoServicosComponent,
    SECAO,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './secao-configuracoes.component.html',
  styleUrl: '../painel.css',
  styles: `
    /* A glance at it; the whole text is on its own page. */
    app-exibir-texto-links {
      display: block;
      max-height: 38px;
      overflow: hidden;
      font-size: 0.6875rem;
    }
  `,
})
export class SecaoConfiguracoesComponent extends Secao {
  /**
   * The services come first, since the plain streams below are asked for while the fields are
   * being set.
   */
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly categorias = inject(CategoriasLancamentosService);
  private readonly formasPagamento = inject(FormasPagamentoService);
  private readonly notificacoes = inject(NotificacoesService);

  /**
   * Reading the id inside computed is what makes this follow the input. As a plain field it would
   * read a required input before it is set, which Angular answers with an error.
   */
  protected readonly informativos = computed(() =>
    this.estabelecimentos.obterOpcoesInformativosServicos(this.estabelecimento()),
  );
  /**
   * Takes no id, so the call is made once for each section created and the stream stays the same
   * for its whole life.
   */
  protected readonly categorias$ = this.categorias.obterCategorias();
  protected readonly formasPagamento$ = this.formasPagamento.obterFormasPagamento();
  protected readonly regras$ = this.notificacoes.obterConfiguracoesNotificacoes();
  protected readonly creditos$ = this.notificacoes.obterCreditosNotificacoes();
  /**
   * Built anew for another establishment, as informativos is.
   */
  protected readonly feriados = computed(() =>
    this.estabelecimentos.obterFeriados(this.estabelecimento()),
  );
}
