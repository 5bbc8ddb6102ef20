/*
 * Shows the totals of one day, for one agenda or for all, and keeps them in step with the inputs
 * through signals. Features and permissions decide whether `dia` holds a day; from it come two
 * queries, one for the agendas' totals and one for the orders. The computed values below pass the
 * answers through the rules to get rows, commission and tables for the template. A changed list of
 * records or a call of `atualizar` repeats both queries.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown, chevronUp, peopleOutline, personOutline, refresh } from 'ionicons/icons';
import { debounceTime, filter, map, of, pairwise, switchMap } from 'rxjs';
import { consultar } from '../../core/data/consultar';
import { ModaisService } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { UtilsPalavrasPipe } from '../../core/display/utils-palavras.pipe';
import { CoresTiposLancamento, TipoLancamento } from '../../core/enums/financeiro';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { ConsultasFinanceirasService } from '../../finance/consultas-financeiras.service';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { PedidosService } from '../../restaurant/pedidos.service';
import { abrirDetalhamento } from '../modals';
import { blocosPedidos } from '../tabela-totais.rules';
import type { Figura, TotalizadoresTipos } from '../totalizador-diario.model';
import {
  calcularComissao,
  COLUNAS,
  detalhar,
  linhasTotalizador,
  palavrasDoNome,
  totaisPorAgenda,
  TOTAL,
} from '../totalizador-diario.rules';
import { TabelaTotaisComponent } from './tabela-totais.component';
import { ValoresSituacaoComponent } from './valores-situacao.component';

const { Entrada, Pacote, Saida, Pagamento } = TipoLancamento;

/**
 * Order and labels of the cash lines; each `campo` picks its sum from `TotalizadoresTipos`.
 */
const CAIXA: { rotulo: string; campo: keyof TotalizadoresTipos; cor?: string }[] = [
  { rotulo: 'TOTAL AGENDAMENTO', campo: 'vlPagoAgenda' },
  { rotulo: 'TOTAL ENTRADAS', campo: 'vlPagoEntradas', cor: CoresTiposLancamento[Entrada] },
  { rotulo: 'TOTAL PACOTES', campo: 'vlPagoPacotes', cor: CoresTiposLancamento[Pacote] },
  { rotulo: 'TOTAL SAÍDAS', campo: 'vlPagoSaidas', cor: CoresTiposLancamento[Saida] },
  { rotulo: 'TOTAL PAGAMENTOS', campo: 'vlPagoPagamentos', cor: CoresTiposLancamento[Pagamento] },
  { rotulo: 'TOTAL PEDIDOS', campo: 'vlPagoPedidos', cor: 'dark' },
  { rotulo: 'TOTAL', campo: 'vlPagoTotal' },
];

/** What an agenda, or all of them, brings in on a day. Each sees as much of it as he may. */
@Component({
  selector: 'app-agenda-totalizador-diario',
  imports: [
    BotaoIconeDirective,
    ConteudoAccordionComponent,
    IonButton,
    IonIcon,
    TabelaTotaisComponent,
    UtilsClickDirective,
    UtilsFormatarValorPipe,
    UtilsListaComponent,
    UtilsPalavrasPipe,
    ValoresSituacaoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './agenda-totalizador-diario.component.html',
  styleUrl: './agenda-totalizador-diario.component.css',
  host: {
    '[class.recolhido]': 'recolhido()',
    '[class.de-outro-dia]': 'deOutroDia()',
    '[attr.aria-busy]': 'deOutroDia() || null',
  },
})
export class AgendaTotalizadorDiarioComponent {
  /**
   * Fields are set from top to bottom and the signals below use these services at once, so the
   * injections must stay first.
   */
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly consultas = inject(ConsultasFinanceirasService);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);

  /** "yyyy-MM-dd" */
  readonly data = input.required<string>();
  /** True for all. */
  readonly agenda = input.required<string | true>();
  /** The list beside the totals: they follow it when it changes. */
  readonly registros = input<readonly unknown[] | null>();
  /** Also what orders and the cash book come to. */
  readonly mostrarOutrosTotalizadores = input(false);
  /** On a phone only the last line until somebody wants to see more: the room belongs to what stands below. */
  readonly recolhivel = input(false, { transform: booleanAttribute });
  /**
   * Can be opened and closed here without touching the input, but starts afresh from `recolhivel`
   * whenever that changes.
   */
  protected readonly recolhido = linkedSignal(this.recolhivel);

  /**
   * Undefined until the answers are there, which counts as no. The permission is asked for only
   * where the feature is on, and `switchMap` drops an older answer when the feature changes.
   */
  private readonly liberado = toSignal(
    this.permissoes
      .funcionalidadeHabilitada(Funcionalidades.financeiroTotalDiarioAgenda)
      .pipe(
        switchMap((habilitada) =>
          habilitada
            ? this.profissionais.possuiPermissao(
                PermissoesProfissional.agendaPodeVisualizarSuaComissao,
              )
            : of(false),
        ),
      ),
  );
  /**
   * Starts as false, so the rows of the establishment stay hidden until the permission is known.
   */
  protected readonly relMensais = toSignal(
    this.profissionais.possuiPermissao(
      PermissoesProfissional.financeiroPodeVisualizarRelatoriosMensais,
    ),
    { initialValue: false },
  );
  private readonly temPedidos = toSignal(
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.restaurantes),
  );
  /**
   * Until the establishment is loaded this is undefined, and the rules then count the forecast, as
   * they do for any rule but `Caixa`.
   */
  protected readonly regra = toSignal(
    this.permissoes.estabelecimento$.pipe(
      switchMap((e) => this.estabelecimentos.obterEstabelecimento(e)),
      map((estabelecimento) => estabelecimento?.agendamentos?.regraTotalizadores),
    ),
  );
  private readonly agendas = toSignal(this.profissionais.obterOpcoesAgendaComDesativadas(), {
    initialValue: [],
  });

  /**
   * Both queries hang on this: null, while `liberado` isn't true, leaves them without a day.
   */
  protected readonly dia = computed(() => (this.liberado() ? this.data() : null));
  /**
   * The day travels with its totals, so that `deOutroDia` can tell later which day they belong to.
   */
  private readonly doDia = consultar(this.dia, (dia) =>
    this.consultas.obterTotalizadorDiario(dia).pipe(map((totais) => totais && { dia, totais })),
  );
  /**
   * Each run builds a new object, which by identity would pass for a new question. Comparing day
   * and agenda prevents that; two nulls are equal as well.
   */
  private readonly dosPedidos = consultar(
    computed(
      () =>
        this.mostrarOutrosTotalizadores() && this.temPedidos() && this.dia()
          ? { dia: this.dia(), agenda: this.agenda() }
          : null,
      { equal: (antes, agora) => antes?.dia === agora?.dia && antes?.agenda === agora?.agenda },
    ),
    ({ dia, agenda }) => this.pedidos.obterTotalizadorDiario(dia, agenda, true),
  );

  /**
   * One failed query is enough, and `atualizar` repeats both.
   */
  protected readonly falhou = computed(
    () => this.doDia.resposta().falhou || this.dosPedidos.resposta().falhou,
  );

  /**
   * The server files the sum of all agendas under "total", while the input says `true`.
   */
  private readonly chave = computed(() => (this.agenda() === true ? TOTAL : String(this.agenda())));
  /**
   * `consulta` is set only on the next line; that works because a computed value runs when it is
   * first read, not here.
   */
  private readonly totalizador = computed(() => this.consulta()?.agendas[this.chave()]);
  protected readonly consulta = computed(() => this.doDia.resposta().dados?.totais ?? null);
  /** The former day's totals stay until the new ones are there, but nobody should take them for these. */
  protected readonly deOutroDia = computed(() => {
    // `dia` moves at once and the answer follows later. Going from the 1st to the 2nd, `dados.dia`
    // is still the 1st, so this is true until the 2nd has arrived.
    const { dados } = this.doDia.resposta();
    return !!dados && dados.dia !== this.dia();
  });
  protected readonly linhas = computed(() => {
    const totalizador = this.totalizador();
    // Compared with all agendas of the day, even when just one is shown, so a name is cut the same
    // way in both views.
    const palavras = palavrasDoNome(this.consulta(), this.chave());
    return totalizador && linhasTotalizador(totalizador, this.relMensais(), palavras);
  });
  protected readonly comissao = computed(() =>
    calcularComissao(this.regra(), this.totalizador()?.Agendamentos),
  );
  /**
   * Brought to the same shape as `formasPagamento`; undefined where the server has no entry for
   * the agenda.
   */
  protected readonly situacoes = computed(() =>
    this.consulta()?.situacoesPagamento[this.chave()]?.map(({ situacaoPagamento, vlTotal }) => ({
      situacao: situacaoPagamento,
      valor: vlTotal,
    })),
  );
  protected readonly porAgenda = computed(() =>
    totaisPorAgenda(this.consulta(), this.agendas(), this.regra()),
  );
  /**
   * The packages' column goes when each row has null there, or when there are no rows. A single 0
   * keeps it.
   */
  protected readonly colunas = computed(() => {
    const pacotes = this.porAgenda().some(({ vlPacote }) => vlPacote !== null);
    return COLUNAS.filter(({ campo }) => pacotes || campo !== 'vlPacote');
  });
  /**
   * Inside, `blocosPedidos` is the imported rule, not this field. Without an answer there are no
   * tables.
   */
  protected readonly blocosPedidos = computed(() => {
    const { dados } = this.dosPedidos.resposta();
    return dados ? blocosPedidos(dados) : [];
  });
  protected readonly formasPagamento = computed(() =>
    this.consulta()?.totalizadoresFormaPgto?.map(({ formaPagamento, valor }) => ({
      situacao: formaPagamento,
      valor,
    })),
  );
  protected readonly linhasCaixa = CAIXA;

  constructor() {
    // `pairwise` needs two values, so the first list causes no reload. The wait joins a burst:
    // changes at 0, 0.5 and 1 second lead to one reload, at 3 seconds. `toObservable` and
    // `takeUntilDestroyed` take their injector from the constructor, so this can't move to a later
    // method as it stands.
    toObservable(this.registros)
      .pipe(
        pairwise(),
        // Null while another day loads, whose totals are new anyway.
        filter(([antes, agora]) => !!antes && !!agora),
        debounceTime(2_000),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.atualizar());
    // `calcularComissao` returns "people-outline" or "person-outline" as plain text; a new name
    // there needs its icon registered too.
    addIcons({ chevronDown, chevronUp, peopleOutline, personOutline, refresh });
  }

  protected atualizar(): void {
    this.doDia.repetir();
    this.dosPedidos.repetir();
  }

  protected async mostrarDetalhamentos(campo: Figura): Promise<void> {
    const registros = detalhar(this.consulta()?.detalhamentos ?? [], this.agenda(), campo);
    // `detalhar` drops records with null or 0 in the column, so a column nobody added to opens
    // nothing.
    if (registros.length) await abrirDetalhamento(this.modais, registros);
  }
}
