/*
 * Lets staff tick records of a client or a tab, enter how they are paid and save that as one
 * payment. The inputs and the chosen agenda drive the list through `registros`; the form from
 * `camposFinanceiro` holds what is typed, and signals mirror its `valueChanges` for the view.
 * `atualizar` saves in a fixed order: take over the last typing, check it, ask for confirmation,
 * write, close. Fields are initialised from top to bottom, so `formatar`, `abertura` and
 * `formulario` have to stay above what uses them.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  viewChild,
  untracked,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { combineLatest, distinctUntilChanged, map, switchMap } from 'rxjs';
import { CabecalhoClienteComponent } from '../../clients/widgets/cabecalho-cliente.component';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import type { SituacoesPagamento } from '../../core/enums/financeiro';
import { FormatarDados } from '../../core/format/formatar-dados';
import { I18N } from '../../core/tokens';
import { mudanca } from '../../core/utils/mudanca';
import { converterOptionValor } from '../../core/utils/opcoes';
import { valoresGravados } from '../../forms/escolha';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoDataHoraComponent } from '../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoMarcarItensComponent } from '../../forms/form-campo-marcar-itens/form-campo-marcar-itens.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { FormNomeadoPorDirective } from '../../forms/form-linha/form-nomeado-por.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { avisoComprovantes, comprovanteAguardando } from '../comprovante.rules';
import { PagamentosService } from '../pagamentos.service';
import type { DadosPagamento, ModoPagamento } from '../plano-pagamento.model';
import { emParcelas } from '../plano-pagamento.rules';
import type { RegistroFinanceiro } from '../registro-financeiro.model';
import { dataExata } from '../registro-financeiro.rules';
import { CamposPagamentoComponent } from '../widgets/campos-pagamento.component';
import { LinhaRegistroFinanceiroComponent } from '../widgets/linha-registro-financeiro.component';
import { camposFinanceiro, ligarCampos } from './campos-financeiro';
import { DadosFinanceiro } from './dados-financeiro';
import {
  escolhaDeRegistros,
  listaCheia,
  OpcoesPagamento,
  recusaPagamento,
} from './formulario-pagamento.rules';

/**
 * Several records of a client, or of a tab, are paid at once: the staff ticks them and says how. What is written is
 * worked out in `plano-pagamento.rules.ts`.
 */
@Component({
  selector: 'app-modal-financeiro',
  imports: [
    CabecalhoClienteComponent,
    CamposPagamentoComponent,
    FormCampoDataComponent,
    FormCampoDataHoraComponent,
    FormCampoMarcarComponent,
    FormCampoMarcarItensComponent,
    FormCampoNumericoComponent,
    FormCampoSegmentosComponent,
    FormNomeadoPorDirective,
    IMPORTS_FORMULARIO,
    IonButton,
    LinhaRegistroFinanceiroComponent,
    NavModalComponent,
    UtilsFormatarValorPipe,
  ],
  providers: [DadosFinanceiro],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-financeiro.component.html',
  styleUrl: './modal-financeiro.component.css',
})
export class ModalFinanceiroComponent {
  static readonly classeModal = 'modal-financeiro';

  readonly cliente = input<string | null>(null);
  readonly comanda = input<string | null>(null);
  readonly fechar = input.required<FecharModal<never>>();

  private readonly bancoDados = inject(BancoDadosService);
  private readonly dados = inject(DadosFinanceiro);
  private readonly formatar = inject(FormatarDados);
  private readonly modais = inject(ModaisService);
  private readonly pagamentos = inject(PagamentosService);
  private readonly comLoading = comLoading();

  /**
   * One moment for the whole life of the dialog: it fills the payment date and the first
   * instalment's date, and `dadosPgto` hands the same value to `dataExata`.
   */
  private readonly abertura = inject(I18N).obterHorarioAtual();
  protected readonly formulario = camposFinanceiro(
    this.abertura,
    this.formatar.formatarData(this.abertura, 'yyyy-MM-dd'),
  );
  private readonly campos = this.formulario.controls;
  /**
   * Runs as a field initialiser because `ligarCampos` needs an injection context; the function it
   * returns is kept for `atualizar`.
   */
  private readonly acertarValores = ligarCampos(this.formulario);
  protected readonly form = viewChild(FormFormularioDirective);

  /** Paid already, as its client says: who takes money for it again should know. */
  protected readonly comprovanteAguardando = comprovanteAguardando;
  protected readonly opcoesPagamento = OpcoesPagamento;
  protected readonly opcoesQuantidadeParcelas = Array.from({ length: 12 }, (_, i) => ({
    valor: i + 1,
    label: `${i + 1}`,
  }));
  protected readonly opcoesAgendas = toSignal(this.dados.opcoesAgendas$);
  protected readonly opcoesSituacao = toSignal(this.dados.opcoesSituacao$);
  protected readonly pendenciaLoja = toSignal(
    toObservable(this.cliente).pipe(switchMap((cliente) => this.dados.pendenciaLoja(cliente))),
  );

  /**
   * A tab takes precedence: client and agenda are then left out of the query, though a change of
   * either still runs it again. `switchMap` gives up the former query, so a late answer cannot
   * replace the newer list.
   */
  protected readonly registros = toSignal(
    combineLatest([
      toObservable(this.cliente),
      toObservable(this.comanda),
      mudanca<true | string | string[] | null>(this.campos.agenda, true, true),
    ]).pipe(
      switchMap(([cliente, comanda, agenda]) =>
        comanda
          ? this.dados.registrosComanda(comanda)
          : this.dados.registrosCliente(cliente, agenda),
      ),
    ),
  );
  /**
   * The limit is checked just for a client's list; with a tab the result is false whatever its
   * length.
   */
  protected readonly listaCheia = computed(() => !this.comanda() && listaCheia(this.registros()));

  /**
   * `valueChanges` does not emit the present value, so `initialValue` repeats the 'total' the form
   * starts with. A cleared choice falls back to it as well.
   */
  protected readonly modo = toSignal(
    this.campos.tipo.valueChanges.pipe(
      map((tipo) => (converterOptionValor(tipo) as ModoPagamento | null) ?? 'total'),
    ),
    { initialValue: 'total' },
  );
  protected readonly parcelado = computed(() => emParcelas({ tipo: this.modo() }));
  protected readonly situacao = toSignal(
    this.campos.situacaoPagamento.valueChanges.pipe(
      map((situacao) => converterOptionValor(situacao) as SituacoesPagamento | null),
    ),
    { initialValue: null },
  );
  /**
   * Looks up the chosen situation among the options for the ways to pay it brings; undefined while
   * the options load or nothing matches.
   */
  protected readonly formas = computed(
    () =>
      this.opcoesSituacao()?.find(({ valor }) => valor === this.situacao())?.extras
        ?.formasPagamento,
  );
  /**
   * `valorTotal` is disabled, which leaves it out of the group's `value`, but its own
   * `valueChanges` still emits when `ligarCampos` patches it.
   */
  protected readonly total = toSignal(this.campos.valorTotal.valueChanges, { initialValue: 0 });
  /** Another choice of records is another payment. */
  private readonly idPagamento = toSignal(
    this.campos.registros.valueChanges.pipe(
      map(escolhaDeRegistros),
      distinctUntilChanged(),
      map(() => this.bancoDados.gerarNovoId()),
    ),
    { initialValue: '' },
  );

  constructor() {
    // Form values are not signals, so this runs again only when the options change.
    effect(() => {
      const [todas] = this.opcoesAgendas() ?? [];
      const { agenda } = this.campos;
      // Who may not see all agendas begins with the own ones.
      if (Array.isArray(todas?.valor) && agenda.value === true) {
        // Setting the value makes subscribers run at once; `untracked` keeps signals they read
        // from becoming dependencies of this effect. The new value also reloads `registros`.
        untracked(() => agenda.setValue(todas.valor));
      }
    });
    // Preselects the first situation, since the field starts empty and is required. One chosen
    // earlier is kept when the options emit again.
    effect(() => {
      const [primeira] = this.opcoesSituacao() ?? [];
      const { situacaoPagamento } = this.campos;
      if (primeira && !situacaoPagamento.value) {
        untracked(() => situacaoPagamento.setValue(primeira.valor));
      }
    });
  }

  protected readonly mesDoRegistro = ({ data }: RegistroFinanceiro): string =>
    this.formatar.formatarData(data, 'MMMM - yyyy');

  protected async atualizar(): Promise<void> {
    // Must come before `dadosPgto` is read. With 72 typed less than half a second ago,
    // `valorRestante` would otherwise still be the one from before.
    this.acertarValores();
    // Read once: the getter builds a new object on each access, and what is confirmed below has to
    // be what is saved.
    const dados = this.dadosPgto;
    const recusa = recusaPagamento(dados);
    if (recusa) return this.modais.mostrarErro(new Error(recusa));

    const { length: quantidade } = dados.registros;
    const quais =
      quantidade === 1 ? 'do registro selecionado' : `dos ${quantidade} registros selecionados`;
    // Orders keep theirs.
    const comprovantes = avisoComprovantes(
      dados.registros.map(({ tipo, registro }) => (tipo === 'pedido' ? null : registro)),
    );
    // `filter(Boolean)` drops an empty receipt notice, so no stray space is left at the end of the
    // question.
    const confirmado = await this.modais.confirmacao(
      [`Voce confirma o pagamento ${dados.tipo} ${quais}!`, comprovantes].filter(Boolean).join(' '),
      'Atenção',
      ['Cancelar', 'Confirmar'],
    );
    if (!confirmado) return;
    const pago = await this.comLoading('Salvando alterações...', () =>
      this.pagamentos.pagarRegistros(dados),
    );
    // Without a truthy result the dialog stays open with what was typed, and another attempt
    // carries the same `id` as long as the chosen records and their amounts are unchanged.
    if (pago) await this.fechar()({ role: 'fechar' });
  }

  private get dadosPgto(): DadosPagamento {
    const dados = valoresGravados(this.formulario) as unknown as Omit<DadosPagamento, 'id'>;
    // The fields after the spread win over form values of the same name; `dataSituacaoPagamento`
    // is one, replaced by what `dataExata` makes of it and the opening time.
    return {
      ...dados,
      id: this.idPagamento(),
      usuario: this.cliente(),
      comanda: this.comanda(),
      dataSituacaoPagamento: dataExata(dados.dataSituacaoPagamento, this.abertura),
    };
  }
}
