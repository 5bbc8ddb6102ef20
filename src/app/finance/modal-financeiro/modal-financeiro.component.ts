import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import {
  type AbstractControl,
  FormArray,
  FormControl,
  FormGroup,
  Validators,
} from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { person } from 'ionicons/icons';
import { combineLatest, debounceTime, map, of, switchMap, tap } from 'rxjs';
import { GestaoComandasService } from '../../agenda-tools/gestao-comandas.service';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { I18N } from '../../core/tokens';
import { mudanca } from '../../core/utils/mudanca';
import { converterOptionValor } from '../../core/utils/opcoes';
import { escolha, valoresGravados } from '../../forms/escolha';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoDataHoraComponent } from '../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoMarcarItensComponent } from '../../forms/form-campo-marcar-itens/form-campo-marcar-itens.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { PedidosService } from '../../restaurant/pedidos.service';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import { FinanceiroService } from '../financeiro.service';
import { PagamentosService } from '../pagamentos.service';
import type { DadosPagamento, ModoPagamento } from '../plano-pagamento.model';
import { emParcelas } from '../plano-pagamento.rules';
import type { RegistroFinanceiro } from '../registro-financeiro.model';
import { CamposPagamentoComponent, grupoPagamento } from '../widgets/campos-pagamento.component';
import { ClienteDaContaComponent } from '../widgets/cliente-da-conta.component';
import { LinhaRegistroFinanceiroComponent } from '../widgets/linha-registro-financeiro.component';
import {
  aoMudarPago,
  comTodasAsAgendas,
  criarParcelas,
  dataExata,
  OpcoesPagamento,
  pagoComDesconto,
  pendenciaPedidos,
  recusaPagamento,
  valoresDosRegistros,
} from './formulario-pagamento.rules';

/** Lets typing settle before other fields follow. */
const ESPERA_DIGITACAO = 500;

const EXCLUIDAS = [
  SituacoesPagamento.Pendente,
  SituacoesPagamento.Convenio,
  SituacoesPagamento.Pacote,
];

const dinheiro = (validadores = [Validators.min(0)]) =>
  new FormControl<number | null>(0, validadores);

/**
 * Several records of a client, or of a tab, are paid at once: the staff ticks them and says how. What is written is
 * worked out in `plano-pagamento.rules.ts`.
 */
@Component({
  selector: 'app-modal-financeiro',
  imports: [
    CamposPagamentoComponent,
    ClienteDaContaComponent,
    FormCampoDataComponent,
    FormCampoDataHoraComponent,
    FormCampoMarcarComponent,
    FormCampoMarcarItensComponent,
    FormCampoNumericoComponent,
    FormCampoSegmentosComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    LinhaRegistroFinanceiroComponent,
    NavModalComponent,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-financeiro.component.html',
  styleUrl: './modal-financeiro.component.css',
})
export class ModalFinanceiroComponent {
  static readonly classeModal = 'modal-financeiro';

  readonly cliente = input<string | null>(null);
  readonly comanda = input<string | null>(null);
  readonly fechar = input.required<FecharModal<never>>();

  private readonly agendamentos = inject(AgendamentosService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly comandas = inject(GestaoComandasService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly financeiro = inject(FinanceiroService);
  private readonly formatar = inject(FormatarDados);
  private readonly modais = inject(ModaisService);
  private readonly pagamentos = inject(PagamentosService);
  private readonly pedidos = inject(PedidosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);
  private readonly comLoading = comLoading();

  private readonly abertura = inject(I18N).obterHorarioAtual();
  protected readonly formulario = new FormGroup({
    agenda: escolha<true | string | string[]>(true, Validators.required),
    registros: new FormControl<RegistroFinanceiro[] | null>(null, Validators.required),
    situacaoPagamento: escolha<SituacoesPagamento>(null, Validators.required),
    dataSituacaoPagamento: new FormControl<Date | null>(this.abertura, Validators.required),
    tipo: escolha<ModoPagamento>('total', Validators.required),
    valorTotal: new FormControl({ value: 0, disabled: true }, { nonNullable: true }),
    valorPago: dinheiro([Validators.required, Validators.min(0)]),
    valorRestante: dinheiro(),
    desconto: dinheiro([Validators.min(0), Validators.max(100)]),
    quantidadeParcelas: escolha<number>(),
    dataPrimeiraParcela: new FormControl<string | null>(
      this.formatar.formatarData(this.abertura, 'yyyy-MM-dd'),
    ),
    parcelas: new FormArray<ReturnType<typeof linhaParcela>>([]),
    pgto: grupoPagamento(),
  });
  protected readonly form = viewChild(FormFormularioDirective);

  protected readonly opcoesPagamento = OpcoesPagamento;
  protected readonly opcoesQuantidadeParcelas = Array.from({ length: 12 }, (_, i) => ({
    valor: i + 1,
    label: `${i + 1}`,
  }));

  protected readonly opcoesAgendas = toSignal(
    this.profissionais.obterOpcoesAgenda(true).pipe(
      map(comTodasAsAgendas),
      tap(([todas]) => {
        const { agenda } = this.formulario.controls;
        // Who may not see all agendas begins with the own ones.
        if (Array.isArray(todas?.valor) && agenda.value === true) agenda.setValue(todas.valor);
      }),
    ),
  );
  protected readonly registros$ = combineLatest([
    toObservable(this.cliente),
    toObservable(this.comanda),
    this.permissoes.estabelecimento$,
    mudanca<true | string | string[] | null>(this.formulario.controls.agenda, true, true),
  ]).pipe(
    switchMap(([cliente, comanda, e, agenda]) => {
      if (comanda) return this.comandas.obterRegistrosComanda(comanda, false);
      if (!agenda) return of([]);
      return this.agendamentos.obterAgendaClienteFinanceiro(
        e,
        cliente,
        typeof agenda === 'string' ? agenda : null,
        Array.isArray(agenda) ? agenda : null,
      );
    }),
  );
  /** What the client's orders still owe: they are paid elsewhere. */
  protected readonly pendenciaLoja = toSignal(
    combineLatest([
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.restaurantes),
      toObservable(this.cliente),
    ]).pipe(
      switchMap(([habilitada, cliente]) =>
        habilitada && cliente ? this.pedidos.obterRegistrosPagamento(null, null, cliente) : of([]),
      ),
      map(pendenciaPedidos),
    ),
  );

  protected readonly opcoesSituacao = toSignal(
    this.financeiro.obterOpcoesSituacaoPagamento(EXCLUIDAS),
  );
  private readonly campos = this.formulario.controls;
  protected readonly modo = toSignal(
    this.campos.tipo.valueChanges.pipe(
      map((tipo) => (converterOptionValor(tipo) as ModoPagamento | null) ?? 'total'),
    ),
    { initialValue: 'total' },
  );
  protected readonly parcelado = computed(() => emParcelas({ tipo: this.modo() }));
  protected readonly situacao = toSignal(
    this.campos.situacaoPagamento.valueChanges.pipe(map(valorSituacao)),
    { initialValue: null },
  );
  protected readonly formas = computed(
    () =>
      this.opcoesSituacao()?.find(({ valor }) => valor === this.situacao())?.extras
        ?.formasPagamento,
  );
  protected readonly total = toSignal(this.campos.valorTotal.valueChanges, { initialValue: 0 });

  /** Of the choice of records: another one is another payment. */
  private pagamento = { id: this.bancoDados.gerarNovoId(), registros: '' };
  /** What the amounts were last worked out from. */
  private pago: number | null = 0;
  private desconto: number | null = 0;

  constructor() {
    addIcons({ person });
    effect(() => {
      const [primeira] = this.opcoesSituacao() ?? [];
      const { situacaoPagamento } = this.campos;
      if (primeira && !situacaoPagamento.value) situacaoPagamento.setValue(primeira.valor);
    });
    effect(() => this.ajustarValidacoes());
    this.seguir(this.campos.registros, 0, () => this.mudaramRegistros());
    this.seguir(this.campos.desconto, ESPERA_DIGITACAO, () => this.mudouDesconto());
    this.seguir(this.campos.valorPago, ESPERA_DIGITACAO, () => this.mudouPago());
    this.seguir(this.campos.quantidadeParcelas, 0, () => this.criarParcelas());
  }

  protected readonly mesDoRegistro = ({ data }: RegistroFinanceiro): string =>
    this.formatar.formatarData(data, 'MMMM - yyyy');

  protected async atualizar(): Promise<void> {
    // Whoever is quick saves what he typed last, too.
    this.mudouDesconto();
    this.mudouPago();
    const dados = this.dadosPgto;
    const recusa = recusaPagamento(dados);
    if (recusa) return this.modais.mostrarErro(new Error(recusa));

    const { length: quantidade } = dados.registros;
    const quais =
      quantidade === 1 ? 'do registro selecionado' : `dos ${quantidade} registros selecionados`;
    const confirmado = await this.modais.confirmacao(
      `Voce confirma o pagamento ${dados.tipo} ${quais}!`,
      'Atenção',
      ['Cancelar', 'Confirmar'],
    );
    if (!confirmado) return;
    const pago = await this.comLoading('Salvando alterações...', () =>
      this.pagamentos.pagarRegistros(dados),
    );
    if (pago) await this.fechar()({ role: 'fechar' });
  }

  private get dadosPgto(): DadosPagamento {
    const dados = valoresGravados(this.formulario) as unknown as Omit<DadosPagamento, 'id'>;
    return {
      ...dados,
      id: this.pagamento.id,
      usuario: this.cliente(),
      comanda: this.comanda(),
      dataSituacaoPagamento: dataExata(dados.dataSituacaoPagamento, this.abertura),
    };
  }

  private seguir(controle: AbstractControl, espera: number, agir: () => void): void {
    const mudancas$ = controle.valueChanges;
    (espera ? mudancas$.pipe(debounceTime(espera)) : mudancas$)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(agir);
  }

  private mudaramRegistros(): void {
    const registros = this.campos.registros.value ?? [];
    const ids = registros.map(({ id }) => id).join();
    if (ids !== this.pagamento.registros) {
      this.pagamento = { id: this.bancoDados.gerarNovoId(), registros: ids };
    }
    const valores = valoresDosRegistros(registros);
    this.pago = valores.valorPago;
    this.desconto = valores.desconto;
    this.formulario.patchValue(valores);
  }

  private mudouDesconto(): void {
    const { desconto, valorPago, valorTotal } = this.campos;
    if (desconto.value === this.desconto) return;
    this.desconto = desconto.value;
    valorPago.setValue(pagoComDesconto(valorTotal.value, desconto.value));
  }

  private mudouPago(): void {
    const { valorPago, valorTotal } = this.campos;
    if (valorPago.value === this.pago) return;
    this.pago = valorPago.value;
    const valores = aoMudarPago(valorTotal.value, valorPago.value);
    this.desconto = valores.desconto;
    this.formulario.patchValue(valores);
  }

  private criarParcelas(): void {
    const { parcelas, valorPago, quantidadeParcelas, dataPrimeiraParcela } = this.campos;
    const quantidade = Number(converterOptionValor(quantidadeParcelas.value) ?? 0);
    parcelas.clear();
    if (!quantidade || !dataPrimeiraParcela.value) return;
    const linhas = criarParcelas(valorPago.value ?? 0, quantidade, dataPrimeiraParcela.value);
    for (const parcela of linhas) {
      const linha = linhaParcela();
      linha.setValue(parcela);
      parcelas.push(linha);
    }
  }

  /** Only what the chosen way of paying shows can be missing. */
  private ajustarValidacoes(): void {
    const exigir = (controle: AbstractControl, exigido: boolean) => {
      if (exigido) controle.addValidators(Validators.required);
      else controle.removeValidators(Validators.required);
      controle.updateValueAndValidity({ emitEvent: false });
    };
    exigir(this.campos.situacaoPagamento, !this.parcelado());
    exigir(this.campos.parcelas, this.parcelado());
    exigir(this.campos.dataPrimeiraParcela, this.parcelado());
  }
}

const valorSituacao = (valor: unknown) => converterOptionValor(valor) as SituacoesPagamento | null;

const linhaParcela = () =>
  new FormGroup({
    data: new FormControl('', { nonNullable: true, validators: Validators.required }),
    valor: new FormControl(0, { nonNullable: true, validators: Validators.required }),
  });
