/*
 * Shows a form for the date, the amounts, the loyalty points and the way to pay of one record, and
 * closes with the answer once the caller has stored it. The info input flows into the form through
 * an effect; each change of the form is read back into one signal, from which the totals on screen
 * are computed. Where services have amounts of their own, their sum overwrites the single amount.
 * Permissions decide which parts can be edited, but do not change how the answer is put together.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, FormRecord, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { map, startWith, switchMap } from 'rxjs';
import type { FecharModal } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { AgendasService } from '../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { I18N } from '../../core/tokens';
import { copiar } from '../../core/utils/copiar';
import { valoresGravados } from '../../forms/escolha';
import { FormCampoDataHoraComponent } from '../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { FidelizacaoService } from '../fidelizacao.service';
import type { GravarPagamento, OpcaoFormaPagamento, RetornoPagamento } from '../pagamento.model';
import type { InfoPagamento } from '../registro-financeiro.model';
import { dataExata } from '../registro-financeiro.rules';
import { CamposPagamentoComponent, grupoPagamento } from '../widgets/campos-pagamento.component';
import {
  linhasServicos,
  somarValores,
  valorAposPontos,
  valorPerdoado,
} from './valores-pagamento.rules';

/**
 * A service without a stored amount starts as null, which the minimum accepts; only a negative
 * number is invalid.
 */
const valorMonetario = (inicial: number | null = null) =>
  new FormControl<number | null>(inicial, Validators.min(0));

/**
 * How one booking or entry was paid. The row that opened it stores the answer; until that worked, the dialog stays.
 */
@Component({
  selector: 'app-modal-pagamento',
  imports: [
    CamposPagamentoComponent,
    FormCampoDataHoraComponent,
    FormCampoNumericoComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    NavModalComponent,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-pagamento.component.html',
  styleUrl: './modal-pagamento.component.css',
})
export class ModalPagamentoComponent {
  static readonly classeModal = 'modal-pagamento';

  readonly info = input.required<InfoPagamento>();
  readonly formasPagamento = input<readonly OpcaoFormaPagamento[] | null>();
  /** Resolves with nothing when the answer could not be stored, which the person has read. */
  readonly gravar = input.required<GravarPagamento>();
  readonly fechar = input.required<FecharModal<RetornoPagamento>>();

  private readonly agendas = inject(AgendasService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formatar = inject(FormatarDados);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);

  /**
   * One instant for the whole life of the dialog: it is the first value of the date field and also
   * what lerRetorno hands to dataExata. It has to stand above the form and the signal that use it.
   */
  private readonly abertura = inject(I18N).obterHorarioAtual();
  /**
   * The record of amounts starts empty because the services are known only once info has arrived;
   * preencher adds a control for each.
   */
  protected readonly formulario = new FormGroup({
    data: new FormControl<Date | null>(this.abertura, Validators.required),
    valores: new FormRecord<FormControl<number | null>>({}),
    valor: new FormControl<number | null>(0, [Validators.required, Validators.min(0)]),
    fidelizacao: new FormGroup({ pontos: new FormControl<number | null>(null) }),
    pgto: grupoPagamento(),
  });
  protected readonly form = viewChild(FormFormularioDirective);

  /**
   * Undefined until the options have loaded. The rows fall back to empty options meanwhile, so
   * they appear at once and get their names later. A change of establishment drops the request for
   * the former one.
   */
  private readonly opcoesServicos = toSignal(
    this.permissoes.estabelecimento$.pipe(
      switchMap((e) => this.estabelecimentos.obterObjetoTodasOpcoesServicos(e)),
    ),
  );
  private readonly opcoesAgendas = toSignal(this.agendas.obterOpcoesAgenda(true));
  private readonly podeAtualizarValores = toSignal(
    this.profissionais.possuiPermissao(
      PermissoesProfissional.agendaPodeAtualizarValoresAgendamento,
    ),
  );
  /** Null while the establishment has no loyalty programme. */
  protected readonly pontuacao = toSignal(inject(FidelizacaoService).pontuarCliente());

  /** The services that have an amount of their own. */
  protected readonly linhas = computed(() =>
    linhasServicos(this.info(), this.opcoesServicos() ?? {}, this.opcoesAgendas() ?? []),
  );
  /**
   * The first value has to come synchronously, or requireSync throws; startWith takes care of
   * that. So lerRetorno already runs while the fields are being set up: it may use only fields
   * declared above, and must not read a required input, which has no value yet.
   */
  private readonly retorno = toSignal(
    this.formulario.valueChanges.pipe(
      startWith(null),
      map(() => this.lerRetorno()),
    ),
    { requireSync: true },
  );
  protected readonly total = computed(() => this.retorno().valor);
  /**
   * Null hides nothing but the case without spent points: 80 with points of -20 gives 60, with no
   * points null.
   */
  protected readonly valorRestante = computed(() => valorAposPontos(this.retorno()));
  protected readonly perdoado = computed(() => valorPerdoado(this.info().emAberto, this.total()));

  constructor() {
    // Only info may trigger a refill. Filling makes the form emit, and lerRetorno then reads
    // formasPagamento; without untracked that input would become a dependency too, and a change of
    // it would overwrite what has been typed.
    effect(() => {
      const info = this.info();
      untracked(() => this.preencher(info));
    });
    effect(() => {
      const { valores, fidelizacao } = this.formulario.controls;
      // Undefined until the permission is known, so both groups stay locked until then.
      const pode = this.podeAtualizarValores();
      untracked(() => {
        for (const campo of [valores, fidelizacao]) {
          if (pode) campo.enable();
          else campo.disable();
        }
      });
    });
    // The record emits before its parent form does, so the new sum is already in place when the
    // form emits for this change.
    this.formulario.controls.valores.valueChanges.subscribe(() => this.somar());
  }

  protected async salvar(): Promise<void> {
    const data = this.lerRetorno();
    // A falsy result keeps the dialog open with everything typed, so the person can try again. The
    // data handed to fechar is the same object that was stored.
    if (await this.gravar()(data)) await this.fechar()({ role: 'salvar', data });
  }

  protected cancelar(): Promise<unknown> {
    return this.fechar()({ role: 'cancelar' });
  }

  private preencher(info: InfoPagamento): void {
    const { data, valores, valor, fidelizacao, pgto, servicos, etapas } = info;
    const campos = this.formulario.controls;
    // Services may be listed directly or in stages. A name that the record already has is ignored
    // by addControl, so a service found twice still has one control and counts once in the sum.
    for (const servico of [...(servicos ?? []), ...(etapas ?? []).map((etapa) => etapa.servico)]) {
      campos.valores.addControl(servico, valorMonetario(valores?.[servico]));
    }
    // The amounts by service are left out here, as their controls were created with them.
    this.formulario.patchValue({
      data: this.formatar.anyToDate(data),
      valor: valor ?? 0,
      fidelizacao: { pontos: fidelizacao?.pontos ?? null },
      pgto: {
        formaPagamento: pgto?.formaPagamento ?? null,
        comprovante: { arquivo: pgto?.comprovante?.arquivo ?? null },
      },
    });
    // Locks the field for typing only; somar can still set a disabled control.
    if (info.valorFixo) campos.valor.disable();
    this.somar();
  }

  /** The amounts by service make the whole. */
  private somar(): void {
    const { valores, valor } = this.formulario.controls;
    // With no service the typed or stored amount stands. Otherwise the sum replaces it, also right
    // after filling: 50 and 30 make 80 whatever was stored as the whole. The raw value includes
    // amounts that are locked.
    if (Object.keys(valores.controls).length) valor.setValue(somarValores(valores.getRawValue()));
  }

  private lerRetorno(): RetornoPagamento {
    const { pgto, ...valores } = copiar(
      valoresGravados(this.formulario),
    ) as unknown as Required<RetornoPagamento>;
    // An empty date stays empty and never reaches dataExata.
    const retorno = { ...valores, data: valores.data && dataExata(valores.data, this.abertura) };
    // Where there was no way to pay to choose from, the key is left out, so that the receiver does
    // not take empty fields for an answer.
    return this.formasPagamento()?.length ? { ...retorno, pgto } : retorno;
  }
}
