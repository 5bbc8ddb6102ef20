/*
 * Edits one cash book entry, from loading to saving, copying and deleting. DadosLancamento
 * supplies the entry with its options and rights as one signal, from which the computed values
 * decide what the screen offers. Effects then open or close fields by those rights. On saving,
 * changes that others have already decided stop it first; then the changes go out as instalments,
 * as a plain save or as a payment, depending on what changed. guardado, from the base class, is
 * the stored entry that edits are measured against.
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
import { toSignal } from '@angular/core/rxjs-interop';
import type { AbstractControl } from '@angular/forms';
import { CAMPOS_BUSCA_CLIENTE_PETS } from '../../clients/cliente.rules';
import { ClientesService } from '../../clients/clientes.service';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import type { Editado } from '../../core/data/record-service';
import { InternetState } from '../../core/device/internet.state';
import { SituacoesPagamento, TipoLancamento } from '../../core/enums/financeiro';
import { timestampToDate } from '../../core/format/timestamps';
import { I18N } from '../../core/tokens';
import { converterOptionValor } from '../../core/utils/opcoes';
import { escolha } from '../../forms/escolha';
import { FormCampoAutocompleteComponent } from '../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { FormCampoDataHoraComponent } from '../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { InfoAgendamentosComponent } from '../../scheduling/widgets/info-agendamentos.component';
import { FinanceiroService } from '../financeiro.service';
import { pagamentoEditado } from '../formas-pagamento.rules';
import type { Lancamento } from '../lancamento.model';
import { datarLancamento } from '../lancamento.rules';
import { LancamentosLigadosService } from '../lancamentos-ligados.service';
import { PagamentosService } from '../pagamentos.service';
import { CAMPOS_DO_VALE, direitosSobre } from '../permissoes-lancamento.rules';
import { acertarLancamento } from '../quem-deve.rules';
import { dataExata } from '../registro-financeiro.rules';
import { CamposPagamentoComponent } from '../widgets/campos-pagamento.component';
import { camposLancamento, valoresLancamento } from './campos-lancamento';
import { CamposPacoteComponent } from './campos-pacote.component';
import { DadosLancamento } from './dados-lancamento';
import {
  comPagamentoAtual,
  duplicarLancamento,
  opcoesTiposLancamento,
  pacoteEditado,
  parcelarPacote,
  podeParcelar,
} from './formulario-lancamento.rules';
import { ligarCampos } from './ligar-campos';

/** An entry of the cash book: money that came, went, was paid to an agenda, or a package that a client bought. */
@Component({
  selector: 'app-formulario',
  imports: [
    CamposPacoteComponent,
    CamposPagamentoComponent,
    FormCampoAutocompleteComponent,
    FormCampoDataHoraComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoTextoComponent,
    IMPORTS_EDICAO,
    InfoAgendamentosComponent,
  ],
  providers: [DadosLancamento],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './formulario-lancamento.component.html',
  styles: `
    app-info-agendamentos {
      display: block;
      margin-bottom: var(--espaco);
    }
  `,
})
export class FormularioLancamentoComponent extends TelaEdicao<Lancamento> {
  private readonly financeiro = inject(FinanceiroService);
  private readonly i18n = inject(I18N);
  private readonly ligados = inject(LancamentosLigadosService);
  private readonly pagamentos = inject(PagamentosService);
  private readonly fontes = inject(DadosLancamento);
  /** Kept until the entry is stored: what was sent twice is one entry. */
  private readonly idNovo = inject(BancoDadosService).gerarNovoId();

  /**
   * One reading of the clock for the whole form: it fills both dates of a new entry, and gravar
   * hands it to dataExata together with the payment date.
   */
  private readonly abertura = this.i18n.obterHorarioAtual();
  readonly formulario = camposLancamento(this.abertura);
  /** Says how a package is stored, and is no part of it. */
  protected readonly quantidadeParcelas = escolha<number>(1);
  protected readonly quantidades = Array.from({ length: 12 }, (_, i) => i + 1);
  protected readonly tipos = TipoLancamento;
  protected readonly pendente = SituacoesPagamento.Pendente;
  protected readonly buscarCliente = inject(ClientesService).buscaClientes({
    campos: CAMPOS_BUSCA_CLIENTE_PETS,
  });

  /**
   * Undefined until the first values come, which is why readers fall back to an empty object.
   */
  protected readonly dados = toSignal(
    this.formUtils.combineLatestObj(
      {
        lancamento: this.lerRegistro('lancamento', (id) => this.fontes.obterLancamento(id)),
        ...this.fontes.fontes,
      },
      true,
      20,
    ),
  );
  /** Nothing moves under somebody's finger: the fields come once their options are there. */
  protected readonly pronto = computed(() => {
    const dados = this.dados();
    const { servicos, situacoes, categorias } = dados ?? {};
    // Empty lists count as loaded; only missing ones hold the screen back. Naming servicos again
    // tells the type checker that it is there.
    return !this.carregando() && servicos && situacoes && categorias
      ? { ...dados!, servicos }
      : null;
  });
  /** Of a stored entry; null for a new one, whose kinds say what may be entered. */
  protected readonly direitos = computed(() => {
    const [{ membro, usuario } = {}, guardado] = [this.dados(), this.guardado()];
    // The last argument says whether the user entered it personally. Null also covers the time
    // before the member has loaded.
    return membro && guardado
      ? direitosSobre(membro, guardado, guardado.usuario === usuario)
      : null;
  });
  /** What a new entry began with. */
  private readonly inicial = signal<Editado<Lancamento>>({});

  private readonly campos = this.formulario.controls;
  /**
   * Has to be created in an initializer, since toSignal needs Angular's injection context, and
   * after campos, which it reads.
   */
  private readonly atuais = valoresLancamento(this.campos);
  protected readonly tipo = this.atuais.tipo;
  protected readonly situacao = this.atuais.situacao;

  /**
   * A signal of its own because duplicar lifts the restriction, while the value from the route
   * stays as it was.
   */
  protected readonly tipoFixo = signal(this.fontes.tipoFixo);
  protected readonly opcoesTipos = computed(() => {
    // With a fixed kind there is one choice: that of the stored entry, else that of the initial
    // values, else income.
    if (this.tipoFixo())
      return [(this.guardado() ?? this.inicial()).tipo ?? TipoLancamento.Entrada];
    const { entradasSaidas, pagamentoAgenda, pacotes } = this.dados() ?? {};
    const direitos = {
      entradasSaidas: !!entradasSaidas,
      pagamentoAgenda: !!pagamentoAgenda,
      pacotes: !!pacotes,
    };
    return opcoesTiposLancamento(direitos, this.fontes.vale);
  });
  /**
   * A category without a kind matches none and is left out. While the categories are loading, the
   * result is undefined rather than an empty list.
   */
  protected readonly opcoesCategorias = computed(() =>
    this.dados()?.categorias?.filter(({ extras }) => extras?.tipo === this.tipo()),
  );
  protected readonly situacoes = computed(() =>
    comPagamentoAtual(
      this.dados()?.situacoes ?? [],
      this.guardado()?.situacaoPagamento,
      this.fontes.formaAtual(),
    ),
  );
  /**
   * Undefined if the establishment has no ways of its own, as the options then carry none. If it
   * offers one Pix way and Pix is chosen, the list holds just that one.
   */
  protected readonly formas = computed(
    () => this.situacoes().find(({ valor }) => valor === this.situacao())?.extras?.formasPagamento,
  );
  protected readonly parcelavel = computed(
    () =>
      !!this.dados()?.pacotes &&
      this.tipo() === TipoLancamento.Pacote &&
      this.situacao() === SituacoesPagamento.CartaoCredito &&
      podeParcelar(this.guardado() ?? {}),
  );

  constructor() {
    super();
    if (this.fontes.tipoFixo) this.bloquear('tipo');
    // What needs no lookup arrives at once, so inicial is filled before ligarCampos runs; an
    // appointment comes later. The signal is set before the fields, so that whoever reacts to them
    // finds the new start.
    this.fontes.obterInicial().subscribe((inicial) => {
      this.inicial.set(inicial);
      this.completar(inicial);
    });
    ligarCampos({
      formulario: this.formulario,
      valores: this.atuais,
      opcoes: this.dados,
      guardado: this.guardado,
      inicial: this.inicial,
      mudanca: () => this.mudanca(),
      agora: () => this.i18n.obterHorarioAtual(),
    });
    effect(() => {
      const { pagamento, valorPendente } = this.guardado() ?? {};
      // Without rights to go by, as with a new entry, both count as given and the fields stay
      // open.
      const { alterar = true, pagar = true } = this.direitos() ?? {};
      // What an agenda was paid is the sum of its lines in the statement, and what is paid in parts that of its parts:
      // who wants another amount pays it anew.
      habilitar(this.campos.valor, !pagamento && !valorPendente && (alterar || pagar));
      habilitar(this.campos.agendaDestino, !pagamento && alterar);
      const { dataLancamento, categorias, cliente, descricao, pacote } = this.campos;
      // pacote is a whole group, so its inner fields open and close with it.
      for (const campo of [dataLancamento, categorias, cliente, descricao, pacote]) {
        habilitar(campo, alterar);
      }
    });
    effect(() => {
      // Who may not say that something was paid leaves that to others.
      if (this.dados()?.podeAtualizarPagamento !== false || this.guardado()) return;
      // A new entry begins as paid now, so the date has to be cleared along with the situation.
      const naoPago = { situacaoPagamento: this.pendente, dataSituacaoPagamento: null };
      // Untracked, so that signals read while filling the fields do not make this effect run again
      // and undo later edits.
      untracked(() => this.completar(naoPago));
    });
  }

  protected async salvar(): Promise<boolean> {
    // Comes before the question about instalments, so nobody confirms something that is then not
    // saved.
    if (await this.decididoPorOutros()) return false;
    // A number chosen earlier counts only while the entry can still be split; after a change from
    // credit card to Pix it is 1 again.
    const parcelas = this.parcelavel()
      ? Number(converterOptionValor(this.quantidadeParcelas.value) ?? 1)
      : 1;
    const pergunta =
      'Você tem certeza que deseja salvar este pacote com pagamento parcelado no cartão em ' +
      `${parcelas} parcelas?`;
    if (parcelas > 1 && !(await this.modais.confirmacao(pergunta, 'Atenção'))) return false;
    return this.salvarRegistro((alteracoes) => this.gravar(alteracoes, parcelas));
  }

  /**
   * The copy is taken from the form as it stands, with edits not yet saved. It becomes the new
   * start, and the kind is freed, so opcoesTipos goes by the user's rights again.
   */
  protected duplicar(): void {
    const copia = duplicarLancamento(this.registro(), this.i18n.obterHorarioAtual());
    this.inicial.set(copia as Editado<Lancamento>);
    this.copiar(copia);
    this.tipoFixo.set(false);
    this.campos.tipo.enable();
  }

  protected async excluir(): Promise<boolean> {
    // Somebody may have paid it since the form took it.
    const exclusao = await this.ligados.prepararExclusao(
      this.dados()?.lancamento ?? this.guardado()!,
    );
    // Without a prepared deletion nothing is asked and nothing is deleted.
    return !!exclusao && this.excluirRegistro(exclusao.pergunta, exclusao.excluir);
  }

  /** By the entries that pay what is left of it, or by the payout that has deducted it: then that is shown instead. */
  private async decididoPorOutros(): Promise<boolean> {
    // The entry as last received, which may be newer than the one the form was filled from. A new
    // entry has none, so nobody else can have decided about it.
    const lancamento = this.dados()?.lancamento;
    const mudancas = this.alteracoes();
    if (!lancamento || !CAMPOS_DO_VALE.some((campo) => campo in mudancas)) return false;
    if (await this.ligados.valeDescontado(lancamento)) return true;
    const { id, valorPendente } = lancamento;
    // Only a changed situation on an entry with something left to pay needs the second question:
    // with 30 left it is asked, with 0 it is not.
    const outraSituacao = !!valorPendente && 'situacaoPagamento' in mudancas;
    return outraSituacao && !(await this.ligados.decideSozinho({ tipo: 'lancamento', id }));
  }

  /**
   * Puts together the record that is compared and stored. A kind other than package sets pacote to
   * null, so changing the kind clears it. fatura is left out unless the feature is on; then the
   * stored values stay where the form has no field for them.
   */
  protected override registro(): Lancamento {
    const { pgto, pacote, fatura, ...lancamento } = super.registro();
    const guardado = this.guardado();
    const ehPacote = lancamento.tipo === TipoLancamento.Pacote;
    return {
      ...lancamento,
      pgto: pagamentoEditado(pgto, guardado?.pgto, lancamento.situacaoPagamento),
      pacote: ehPacote ? pacoteEditado(pacote, guardado?.pacote) : null,
      ...(this.dados()?.faturas && { fatura: { ...guardado?.fatura, ...fatura } }),
    };
  }

  private gravar(mudancas: Partial<Lancamento>, parcelas: number): Promise<unknown> {
    const guardado = this.guardado();
    const alteracoes = acertarLancamento(guardado, mudancas);
    // The situation the user saw on opening; it goes along with the write so that the services can
    // tell what the change was based on.
    const vista = guardado?.situacaoPagamento;
    const { id, situacaoPagamento } = alteracoes;
    if (parcelas > 1) {
      // The split needs the whole package, not just what changed. A new one gets the id that was
      // made when the form opened, so trying again writes to the same record.
      const pacote = { ...this.registro(), id: id ?? this.idNovo };
      const [{ valorPago, valorPendente }, ...outras] = parcelarPacote(pacote, parcelas, this.i18n);
      // The first part is the package itself: it keeps its own changes and takes from the split
      // only what is paid and what is left. The other parts are stored in the same call.
      const primeira = { ...alteracoes, id: pacote.id, valorPago, valorPendente };
      return this.financeiro.salvarLancamentos([primeira, ...outras], vista);
    }
    // Of what somebody else has been paid meanwhile, another amount would count as paid, too.
    const outroValor = 'valor' in alteracoes && !this.store.selectSnapshot(InternetState.offline);
    // A new entry, or one where neither situation nor amount changed, is simply saved. Offline, a
    // changed amount alone takes this path as well, while a changed situation still goes on to
    // pagarRegistro.
    if (!id || !(situacaoPagamento || outroValor)) {
      return this.financeiro.salvarLancamento(alteracoes);
    }
    // Read from the whole form, because a date that was not touched is missing from the changes.
    const data = timestampToDate(this.registro().dataSituacaoPagamento);
    const dataSituacaoPagamento = data && dataExata(data, this.abertura);
    // The payment date goes along only with a new situation, so correcting just the amount does
    // not date the payment anew.
    const campos = datarLancamento(
      { ...alteracoes, ...(situacaoPagamento && { dataSituacaoPagamento }) },
      this.i18n,
    );
    const { lancamentos } = guardado ?? {};
    return this.pagamentos.pagarRegistro({ tipo: 'lancamento', id, lancamentos }, vista, campos);
  }
}

/**
 * Sends no events, so opening or closing a field is not taken for an edit. A closed field is not
 * validated either, so it cannot keep the form from being saved.
 */
const habilitar = (campo: AbstractControl, sim: boolean) =>
  sim ? campo.enable({ emitEvent: false }) : campo.disable({ emitEvent: false });
