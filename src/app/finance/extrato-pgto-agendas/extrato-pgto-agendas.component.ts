/*
 * Lets the staff pick an agenda and a period, shows the statement for them, and registers a payout
 * for the selected lines. The filter form becomes a signal that drives the query; each response
 * clears the selection, and the selection determines the computed payment with its id, sums and
 * references. An effect copies the payment's amount into the form, where it can't be edited.
 * Saving joins form values, payment and the filter that came with the statement, then waits and
 * asks for the statement again.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  linkedSignal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { firstValueFrom, map, tap, timer } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { Conexao } from '../../core/data/conexao';
import { consultar } from '../../core/data/consultar';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { alturaGrade } from '../../core/display/utils-grade/aparencia';
import { UtilsGradeComponent } from '../../core/display/utils-grade/utils-grade.component';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { SituacoesPagamento, TipoLancamento } from '../../core/enums/financeiro';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { I18N } from '../../core/tokens';
import { iguais } from '../../core/utils/diff-objetos';
import { mudanca } from '../../core/utils/mudanca';
import type { Opcao } from '../../core/utils/opcao.model';
import { escolha, propor, valoresGravados } from '../../forms/escolha';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoDataHoraComponent } from '../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type {
  ExtratoPgtoAgendas,
  FiltroExtratoAgendas,
  LinhaExtratoAgenda,
} from '../extrato-agendas.model';
import { calcularPagamentoAgenda } from '../extrato-agendas.rules';
import { CategoriasLancamentosService } from '../categorias-lancamentos.service';
import { ConsultasFinanceirasService } from '../consultas-financeiras.service';
import { opcoesSituacaoPagamento } from '../formas-pagamento.rules';
import { PagamentosService } from '../pagamentos.service';
import { CaixasTotaisComponent, type CaixaTotal } from '../widgets/caixas-totais.component';
import { COLUNAS, SELECAO } from '../widgets/colunas-extrato';

/** The server's statement follows a payout after so long. */
const ESPERA_EXTRATO = 15_000;
/** So that the table does not collapse while it loads. */
const MINIMO_LINHAS = 4;
/**
 * Shown when the advances selected exceed the services and orders selected, which would make the
 * payout negative.
 */
const VALES_DEMAIS =
  'Os vales marcados são maiores que o valor a pagar. Desmarque vales, que ficam para o próximo pagamento!';

/** What an agenda earned in some days, and the payment of its part. */
@Component({
  selector: 'app-extrato-pgto-agendas',
  imports: [
    CaixasTotaisComponent,
    FormCampoDataComponent,
    FormCampoDataHoraComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoTextoComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonContent,
    NavCabecalhoComponent,
    UtilsGradeComponent,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './extrato-pgto-agendas.component.html',
  styleUrl: './extrato-pgto-agendas.component.css',
})
export class ExtratoPgtoAgendasComponent {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly conexao = inject(Conexao);
  private readonly consultas = inject(ConsultasFinanceirasService);
  private readonly formatar = inject(FormatarDados);
  private readonly i18n = inject(I18N);
  private readonly modais = inject(ModaisService);
  private readonly pagamentos = inject(PagamentosService);
  private readonly profissionais = inject(ProfissionaisService);
  private readonly comLoading = comLoading();

  /**
   * Read once, so the default period and the default payment date start from the same moment. The
   * entry's own date is taken anew when saving.
   */
  private readonly abertura = this.i18n.obterHorarioAtual();
  private readonly hoje = this.formatar.formatarData(this.abertura, 'yyyy-MM-dd');
  /**
   * The period runs from the first of the month to today: for 2024-03-17, slice(0, 8) leaves
   * "2024-03-", and "01" completes it. The amount is disabled because it must follow the selected
   * lines; Angular leaves disabled controls out of the group's value, so saving takes it from the
   * payment instead.
   */
  protected readonly formulario = new FormGroup({
    filtro: new FormGroup({
      agenda: escolha<string>(null, Validators.required),
      periodo: new FormGroup({
        inicio: new FormControl<string | null>(`${this.hoje.slice(0, 8)}01`, Validators.required),
        termino: new FormControl<string | null>(this.hoje, Validators.required),
      }),
    }),
    lancamento: new FormGroup({
      categorias: escolha<string[]>(),
      descricao: new FormControl<string | null>(null, Validators.required),
      valor: new FormControl({ value: 0, disabled: true }, { nonNullable: true }),
      situacaoPagamento: escolha<SituacoesPagamento>(SituacoesPagamento.Pago, Validators.required),
      dataSituacaoPagamento: new FormControl<Date | null>(this.abertura, Validators.required),
    }),
  });
  private readonly filtro = this.formulario.controls.filtro;
  private readonly lancamento = this.formulario.controls.lancamento;

  /** Only those that share what they earn. */
  protected readonly agendas = toSignal(
    this.profissionais.obterOpcoesAgendaComDesativadas().pipe(
      map((opcoes) =>
        opcoes.filter(({ extras }) => typeof extras?.comissaoEstabelecimento === 'number'),
      ),
      tap((opcoes) =>
        propor(this.filtro.controls.agenda, opcoes, this.profissionais.primeiraAgenda(opcoes)),
      ),
    ),
  );
  protected readonly categorias = toSignal(
    inject(CategoriasLancamentosService).obterOpcoesCategorias(TipoLancamento.Pagamento),
  );
  protected readonly situacoes = opcoesSituacaoPagamento(
    [],
    [SituacoesPagamento.Convenio, SituacoesPagamento.Pacote, SituacoesPagamento.Pendente],
  );

  /**
   * Each emission builds a new object, so identity would make every one look like a change.
   * Comparing with iguais keeps an unchanged filter from asking for the statement again, which
   * would also lose the selection.
   */
  private readonly filtroEscolhido = toSignal(
    mudanca(this.filtro, true).pipe(
      map((): FiltroExtratoAgendas => ({ filtros: ['periodo'], ...valoresGravados(this.filtro) })),
    ),
    { equal: iguais },
  );
  /**
   * The filter travels with its own answer, so a payout goes to the agenda whose lines are on
   * screen even if the form has changed meanwhile. A null answer stays null.
   */
  protected readonly consulta = consultar(this.filtroEscolhido, (filtro) =>
    this.consultas
      .obterDadosExtratoPagamentoAgendas(filtro)
      .pipe(map((extrato) => extrato && { ...extrato, filtro })),
  );
  protected readonly extrato = computed(() => this.consulta.resposta().dados);

  /**
   * With no records or 2 the height is that of 4 rows; with 9 it is that of 9.
   */
  protected readonly alturaGrade = computed(() =>
    alturaGrade(Math.max(MINIMO_LINHAS, this.extrato()?.registros.length ?? 0)),
  );
  protected readonly colunas = COLUNAS;
  protected readonly selecao = SELECAO;
  /** Another statement starts with nothing selected. */
  protected readonly registros = linkedSignal<unknown, LinhaExtratoAgenda[]>({
    source: this.consulta.resposta,
    // The source's value is ignored: it serves only as a trigger. The signal stays writable, so
    // the selection can change until the next response empties it, and lines of an earlier
    // statement aren't carried into a payment.
    computation: () => [],
  });
  /** Another choice of lines is another payment. */
  private readonly pagamento = computed(() => ({
    id: this.bancoDados.gerarNovoId(),
    ...calcularPagamentoAgenda(this.registros()),
  }));

  protected readonly totais = computed(() => {
    const totais = this.extrato()?.totais;
    return totais && caixasExtrato(totais);
  });
  /**
   * Advances are shown as a positive number although they reduce the amount: services of 100,
   * orders of 20 and advances of 30 give boxes of 100, 20, 30 and 90.
   */
  protected readonly totaisSelecao = computed((): CaixaTotal[] => {
    const { vlServicos, vlPedidos, vlVales, valor } = this.pagamento();
    return [
      { titulo: 'Total Serviços', valor: vlServicos, cor: 'success' },
      { titulo: 'Total Pedidos', valor: vlPedidos, cor: 'tertiary' },
      { titulo: 'Vales Descontados', valor: vlVales, cor: 'warning' },
      { titulo: 'Valor Lançamento', valor, cor: 'dark' },
    ];
  });

  constructor() {
    // Only the payment is tracked. Without untracked, signals read by whatever reacts to setValue
    // would become dependencies too and could run this effect again.
    effect(() => {
      const { valor } = this.pagamento();
      untracked(() => this.lancamento.controls.valor.setValue(valor));
    });
    // takeUntilDestroyed without an argument needs the injection context, so this subscription has
    // to be made in the constructor. The control's values are read here as options, for their
    // labels.
    this.lancamento.controls.categorias.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((categorias) => this.setarDescricao((categorias ?? []) as Opcao[]));
  }

  protected async salvarLancamento(): Promise<void> {
    const { filtro } = this.extrato() ?? {};
    // Everything is read before the first await, so what gets paid is what was selected when the
    // button was pressed. The id belongs to the computed payment: trying again with an unchanged
    // selection sends the same id, while another selection gets a new one.
    const { id, valor, valores, pagamento } = this.pagamento();
    const linhas = this.registros();
    // The agenda is that of the loaded statement, not of the form. Without a statement or a
    // selected line there is nothing to pay.
    if (!filtro?.agenda || !linhas.length) return;
    // Services of 50 with advances of 80 give -30 and stop here. Exactly 0 passes, so advances can
    // be settled against equal earnings.
    if (valor < 0) return this.modais.alerta(VALES_DEMAIS, 'Atenção');
    const confirmado = await this.modais.confirmacao(
      'Você tem certeza que deseja registrar este pagamento?',
    );
    if (!confirmado) return;

    // The form values come first so that the fields below win over them, above all valor, which
    // must agree with valores, the amounts by line.
    const lancamento = {
      ...valoresGravados(this.lancamento),
      id,
      tipo: TipoLancamento.Pagamento,
      agendas: [filtro.agenda],
      agendaDestino: filtro.agenda,
      dataLancamento: this.i18n.obterHorarioAtual(),
      itemExtra: false,
      valor,
      valores,
      pagamento,
    };
    // The payment and the wait start together, so the loading message lasts at least 15 seconds
    // after a success, and not 15 seconds more than the request takes. Promise.all rejects at once
    // if the payment does, without sitting out the timer.
    const pago = await this.comLoading('Registrando Pagamento...', () =>
      Promise.all([
        this.pagamentos.pagarAgenda(lancamento, linhas, filtro),
        firstValueFrom(timer(ESPERA_EXTRATO)),
      ]),
    );
    // Whoever was refused sees what is true now. Without a connection the choice stays.
    if (pago || this.conexao.online) this.consulta.repetir();
  }

  private setarDescricao(categorias: Opcao[]): void {
    // Clearing the categories keeps the description as it is. Choosing some replaces it, typed
    // text included: labels "A" and "B" give "A & B".
    if (!categorias.length) return;
    const nomes = categorias.map(({ label }) => label);
    this.lancamento.controls.descricao.setValue(nomes.join(' & '));
  }
}

/**
 * Declared below the class as a constant, which works because it's only called from a computed,
 * after the module has been evaluated.
 */
const caixasExtrato = (totais: ExtratoPgtoAgendas['totais']): CaixaTotal[] => [
  { titulo: 'Total Bloqueado', valor: totais.vlBloqueado, cor: 'danger' },
  { titulo: 'Total Liberado', valor: totais.vlLiberado, cor: 'success' },
  { titulo: 'Total Vales', valor: totais.vlVales, cor: 'warning' },
  { titulo: 'Total Pago', valor: totais.vlPago, cor: 'dark' },
];
