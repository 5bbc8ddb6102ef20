/*
 * Keeps a form of choices and derives from it which report is asked for. The form values become
 * the signal `escolhas`; `telaMensal` joins them with the context, which waits for the months to
 * arrive or fail, and the result gives both the request and corrections. The request is held back
 * until an agenda was proposed, while corrections are written back into the form and so start the
 * same round again. Three effects do this writing: one for the agenda, one for the month, one for
 * the corrections.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular/ion-content';
import { filter, map, startWith, switchMap } from 'rxjs';
import { CAMPOS_BUSCA_CLIENTE_PETS } from '../../clients/cliente.rules';
import { ClientesService } from '../../clients/clientes.service';
import { consultar } from '../../core/data/consultar';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import {
  OpcoesSituacoesPagamento,
  OpcoesTipoLancamento,
  type SituacoesPagamento,
  type TipoLancamento,
} from '../../core/enums/financeiro';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { iguais } from '../../core/utils/diff-objetos';
import { CategoriasLancamentosService } from '../../finance/categorias-lancamentos.service';
import { ConsultasFinanceirasService } from '../../finance/consultas-financeiras.service';
import { escolha, propor, valoresGravados } from '../../forms/escolha';
import { FormCampoAutocompleteComponent } from '../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormLinhaComponent } from '../../forms/form-linha/form-linha.component';
import { CardapioService } from '../../restaurant/cardapio.service';
import { ContextoMensal } from './contexto-mensal';
import { RelatorioMensalAgendamentosContinuosComponent } from './relatorio-mensal-agendamentos-continuos.component';
import { RelatorioMensalAgendamentosComponent } from './relatorio-mensal-agendamentos.component';
import { RelatorioMensalExtratoAgendasComponent } from './relatorio-mensal-extrato-agendas.component';
import { RelatorioMensalFinanceiroComponent } from './relatorio-mensal-financeiro.component';
import { RelatorioMensalLancamentosComponent } from './relatorio-mensal-lancamentos.component';
import { RelatorioMensalPedidosComponent } from './relatorio-mensal-pedidos.component';
import { RelatorioMensalRankingClientesComponent } from './relatorio-mensal-ranking-clientes.component';
import { RelatorioMensalVisaoFinanceiraComponent } from './relatorio-mensal-visao-financeira.component';
import { telaMensal, type Escolhas } from './tela-mensal.rules';

/** How the month went: the report that was chosen, for what was chosen. What is offered stands in `telaMensal`. */
@Component({
  selector: 'app-mensal',
  imports: [
    FormCampoAutocompleteComponent,
    FormCampoDataComponent,
    FormCampoMarcarComponent,
    FormCampoSegmentosComponent,
    FormLinhaComponent,
    IonContent,
    NavCabecalhoComponent,
    ReactiveFormsModule,
    RelatorioMensalAgendamentosComponent,
    RelatorioMensalAgendamentosContinuosComponent,
    RelatorioMensalExtratoAgendasComponent,
    RelatorioMensalFinanceiroComponent,
    RelatorioMensalLancamentosComponent,
    RelatorioMensalPedidosComponent,
    RelatorioMensalRankingClientesComponent,
    RelatorioMensalVisaoFinanceiraComponent,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './mensal.component.html',
  styleUrl: './mensal.component.css',
})
export class MensalComponent {
  private readonly contextos = inject(ContextoMensal);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly consultas = inject(ConsultasFinanceirasService);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);

  /**
   * The values here are the starting choices: `filtros` begins with 'mensal', and no agenda is set
   * until the first effect proposes one. `agenda` can hold `true` instead of an id, so whoever
   * needs an id must test for a string.
   */
  protected readonly formulario = new FormGroup({
    tipo: escolha<string>(),
    agenda: escolha<string | true>(),
    filtros: escolha<string[]>(['mensal']),
    mes: escolha<string>(),
    periodo: new FormGroup({
      inicio: new FormControl<string | null>(null),
      termino: new FormControl<string | null>(null),
    }),
    servico: escolha<string[]>(),
    produto: escolha<string[]>(),
    cliente: escolha<string>(),
    situacaoPagamento: escolha<SituacoesPagamento>(),
    tipoLancamento: escolha<TipoLancamento>(),
    categorias: escolha<string[]>(),
    agrupamento: escolha<string>(),
  });
  /**
   * `valueChanges` does not emit on subscription, so `startWith` supplies the first value that
   * `requireSync` insists on; without it `toSignal` would throw. The emitted value is ignored and
   * the whole form is read again through `valoresGravados`.
   */
  private readonly escolhas = toSignal(
    this.formulario.valueChanges.pipe(
      startWith(null),
      map(() => valoresGravados(this.formulario) as unknown as Escolhas),
    ),
    { requireSync: true },
  );

  /** The months can only be read with a connection; the rest of the page does without them. */
  protected readonly meses = consultar(signal(true), () =>
    this.consultas.obterOpcoesMesesRelatorioMensal(),
  );
  /**
   * An answer that is still on its way has neither data nor failure and is held back. A failure
   * passes too, so that the page gets its context without the months. When a later answer passes,
   * `switchMap` drops the former context and builds another.
   */
  private readonly contexto = toSignal(
    toObservable(this.meses.resposta).pipe(
      filter(({ dados, falhou }) => !!dados || falhou),
      switchMap(({ dados }) => this.contextos.obter(dados)),
    ),
  );
  /**
   * A new context with the same agendas keeps the former list, so the effect that proposes an
   * agenda does not run for it.
   */
  protected readonly agendas = computed(() => this.contexto()?.agendas, { equal: iguais });
  /**
   * Undefined until there is a context. Both signals are read before the test, so a change of
   * either one works the screen out again.
   */
  protected readonly tela = computed(() => {
    const [escolhas, contexto] = [this.escolhas(), this.contexto()];
    return contexto && telaMensal(escolhas, contexto);
  });
  /**
   * Goes from false to true once and is not set back, so later changes of the agendas do not
   * withdraw the request.
   */
  private readonly agendaProposta = signal(false);
  /**
   * Null before an agenda was proposed: otherwise a first request could go out for the empty
   * field. Afterwards `equal` keeps the same object when a change in the form leaves the request
   * as it was, so whoever takes it as a filter sees no new one.
   */
  protected readonly pedido = computed(() => (this.agendaProposta() ? this.tela()?.pedido : null), {
    equal: iguais,
  });
  protected readonly filtros = computed(() => new Set(this.escolhas().filtros));

  /**
   * Asks for the services again when the agenda or the establishment changes; an answer still
   * pending for the former one is dropped.
   */
  protected readonly servicos = toSignal(
    toObservable(
      computed(() => {
        // The inner `computed` narrows the choices to the agenda, so changes in other fields do
        // not ask for the services again. The value `true` is no id and becomes null.
        const { agenda } = this.escolhas();
        return typeof agenda === 'string' ? agenda : null;
      }),
    ).pipe(
      switchMap((agenda) =>
        this.permissoes.estabelecimento$.pipe(
          switchMap((e) => this.estabelecimentos.obterOpcoesServicos(e, agenda, true)),
        ),
      ),
    ),
  );
  protected readonly cardapio = toSignal(inject(CardapioService).obterCategoriasCardapio());
  protected readonly categorias = toSignal(
    inject(CategoriasLancamentosService).obterOpcoesCategorias(),
  );
  protected readonly semOpcoes = 'Nenhuma opção cadastrada.';
  protected readonly situacoes = OpcoesSituacoesPagamento;
  protected readonly tiposLancamento = OpcoesTipoLancamento;
  protected readonly buscarClientes = inject(ClientesService).buscaClientes({
    campos: CAMPOS_BUSCA_CLIENTE_PETS,
  });

  constructor() {
    const { agenda, mes } = this.formulario.controls;
    // It opens on one agenda, not on all. The fields read signals of their own when they are written.
    effect(() => {
      // Runs again whenever the list changes. The proposal is written before `agendaProposta` is
      // set, so the first request already holds it.
      const agendas = this.agendas();
      if (!agendas) return;
      untracked(() => propor(agenda, agendas, this.profissionais.primeiraAgenda(agendas)));
      this.agendaProposta.set(true);
    });
    // The months that were read last may be of the former one: what nobody chose gives way to the present one.
    const mesAtual = computed(() => this.contexto()?.mesAtual);
    // Writing from code does not mark a control as touched, so a month set that way is still
    // cleared here, while one whose field somebody has used stays. `untracked` keeps the effect
    // dependent on the present month alone.
    effect(() => {
      if (mesAtual()) untracked(() => mes.touched || mes.setValue(null));
    });
    // A field gives back what its former options did not hold, until it has taken the new ones: the page must live on.
    effect((aoMudar) => {
      // The timeout lets the fields take their new options before the values are written. Writing
      // changes `escolhas`, thus `tela`, and this effect may run again; the round ends when there
      // are no more `ajustes`. A newer screen, or leaving the page, cancels a write that is still
      // waiting, so outdated corrections do not land in the form. `patchValue` leaves controls
      // that `ajustes` does not name as they are.
      const ajustes = this.tela()?.ajustes;
      if (!ajustes) return;
      const espera = setTimeout(() => this.formulario.patchValue(ajustes as object));
      aoMudar(() => clearTimeout(espera));
    });
  }
}
