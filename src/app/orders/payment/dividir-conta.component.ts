import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark, walletOutline } from 'ionicons/icons';
import {
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  merge,
  skip,
  switchMap,
  timer,
} from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { reais } from '../../core/format/money';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { iguais } from '../../core/utils/diff-objetos';
import type { Opcao } from '../../core/utils/opcao.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { FinanceiroService } from '../../finance/financeiro.service';
import type { PagamentoPedido } from '../../finance/plano-pagamento.model';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { ItemEmAberto } from '../../restaurant/pedido.rules';
import { PedidosService } from '../../restaurant/pedidos.service';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { abrirPagamentoPedidos, abrirValores, prepararPagamento } from '../modals';
import { ItemPedidoComponent } from '../widgets/item-pedido/item-pedido.component';
import { ContaPagamento } from './conta-pagamento';
import { comDesconto, pagamentosDaParte } from './pagamentos-parte.rules';

const PESSOAS: Opcao<number>[] = [1, 2, 3, 4, 5].map((valor) => ({
  valor,
  label: valor === 1 ? '1 pessoa' : `${valor} pessoas`,
}));
/** For the live orders to show a payment, in seconds and milliseconds. */
const LIMITE_PAGAMENTO = 60;
const ESPERA_PEDIDOS = 3_000;
/** Whoever is still choosing is not asked for prices. */
const ESPERA_VALORES = 2_000;
const CONFIRA =
  'Um pagamento desta conta acabou de ser registrado. Confira o que ainda falta pagar antes de confirmar outro!';

const idDe = ({ id }: ItemEmAberto) => id;

/** The chosen items among up to five people, who pay one after the other. */
@Component({
  selector: 'app-dividir-conta',
  imports: [
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoSegmentosComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonIcon,
    ItemPedidoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './dividir-conta.component.html',
  styleUrl: './dividir-conta.component.css',
})
export class DividirContaComponent {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly comLoading = comLoading();
  protected readonly conta = inject(ContaPagamento);
  private readonly envio = viewChild.required(FormFormularioDirective);

  protected readonly opcoesPessoas = PESSOAS;
  protected readonly cPessoas = new FormControl<Opcao<number> | number>(1);

  protected readonly formasPagamento = toSignal(
    this.obterFormasPagamento(inject(FinanceiroService), inject(RestaurantesService)),
  );

  /** One column for each person. */
  protected readonly partes = computed(() => {
    const { partes, fixados } = this.conta.divisao();
    return partes.map((parte, pessoa) => ({
      parte,
      lancamento: this.conta.lancamentos.at(pessoa),
      itens: this.conta.registros().flatMap(({ id, item }) => {
        const valor = parte.itens[id];
        return valor ? { id, item, valor: reais(valor), inteiro: fixados[id] === pessoa } : [];
      }),
    }));
  });

  private readonly devidos$ = toObservable(this.conta.devidos);
  private pagando = false;
  /** Since the last payment was sent: it failed; the live orders show one. Both, when only its answer got lost. */
  private falhou = false;
  private registrado = false;
  /** Sent again after a lost answer, a payment keeps its id: the server books it once. */
  private tentativa: { id: string; pagamentos: PagamentoPedido[] } | null = null;

  constructor() {
    addIcons({ checkmark, walletOutline });
    void prepararPagamento(this.modais);
    this.itensSemValor(inject(ProfissionaisService), inject(RestaurantesService)).subscribe(
      (registros) => void this.atualizarRegistrosSemValor(registros),
    );
    this.conta.retomada$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.registrado = true;
      if (this.falhou) void this.modais.alerta(CONFIRA);
    });
    effect(() => this.cPessoas.setValue(this.conta.pessoas(), { emitEvent: false }));
    this.cPessoas.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((pessoas) => this.conta.dividir(converterOptionValor(pessoas) as number));
  }

  /** One payment at a time, from the press on its button until it is booked or given up. */
  protected async confirmarPagamento(pagante: number): Promise<void> {
    if (this.pagando) return;
    this.pagando = true;
    await this.salvarPagamento(pagante).finally(() => (this.pagando = false));
  }

  private async salvarPagamento(pagante: number): Promise<void> {
    // The amount typed last may have been handed over by this very press.
    this.conta.concluirDigitacao();
    // Leads to the wrong amount.
    if (this.conta.formulario.invalid) return this.envio().triggerSubmit();
    const registros = this.conta.registros();
    const { formaPagamento } = this.conta.lancamentos.at(pagante).controls;
    const itensPagamento = pagamentosDaParte(
      this.conta.divisao().partes[pagante],
      registros,
      converterOptionValor(formaPagamento.value) as SituacoesPagamento,
    );
    if (!itensPagamento.length) return;
    this.conta.guardar(pagante);
    const { role, data } = await abrirPagamentoPedidos(this.modais, {
      pedidos: Object.fromEntries(registros.map(({ pedido }) => [pedido.id, pedido])),
      itensPagamento,
    });
    if (role !== 'confirmar' || !data) return this.conta.esquecer();

    const { desconto, bandeiraCartao, realizados, pgto } = data;
    const pagamentos = comDesconto(itensPagamento, desconto).map((pagamento) => ({
      ...pagamento,
      ...(bandeiraCartao && { bandeiraCartao }),
    }));
    if (!iguais(this.tentativa?.pagamentos, pagamentos)) {
      this.tentativa = { id: this.bancoDados.gerarNovoId(), pagamentos };
    }
    const { id } = this.tentativa!;
    this.falhou = this.registrado = false;
    const pago = await this.comLoading(
      'Salvando...',
      async () => {
        const mostrado = firstValueFrom(
          merge(this.devidos$.pipe(skip(1)), timer(LIMITE_PAGAMENTO * 1_000)),
        );
        await this.pedidos.salvarPagamentosPedidos(pagamentos, realizados, pgto, id);
        await Promise.race([mostrado, firstValueFrom(timer(ESPERA_PEDIDOS))]);
        return true;
      },
      {
        limite: LIMITE_PAGAMENTO,
        aoFalhar: (erro) => {
          this.falhou = true;
          this.modais.mostrarErro(this.registrado ? CONFIRA : erro);
        },
      },
    );
    if (!pago) return;
    this.tentativa = null;
    this.conta.concluir();
  }

  /** Items that were ordered before anybody knew their price. */
  private itensSemValor(profissionais: ProfissionaisService, restaurantes: RestaurantesService) {
    return combineLatest([
      toObservable(this.conta.registros),
      restaurantes.obterConfiguracoes(),
      profissionais.possuiPermissao(PermissoesProfissional.restaurantesPodeAtualizarValoresPedido),
    ]).pipe(
      debounceTime(ESPERA_VALORES),
      filter(([, config, pode]) => !!config?.permiteAtualizacaoValores && pode),
      map(([registros]) => registros.filter(({ item }) => item.valor === 0 && !item.itemCombo)),
      // Who has closed the dialog is not asked again with each change that others make to the orders.
      distinctUntilChanged((antes, agora) => iguais(antes.map(idDe), agora.map(idDe))),
      takeUntilDestroyed(),
    );
  }

  /** One order after the other, until somebody closes the dialog without prices. */
  private async atualizarRegistrosSemValor(registros: readonly ItemEmAberto[]): Promise<void> {
    const pedidos = new Map(registros.map(({ pedido }) => [pedido.id, pedido]));
    for (const pedido of pedidos.values()) {
      const { role } = await abrirValores(this.modais, pedido);
      if (role !== 'salvar') return;
    }
  }

  private obterFormasPagamento(financeiro: FinanceiroService, restaurantes: RestaurantesService) {
    return inject(PermissoesService)
      .funcionalidadeHabilitada(Funcionalidades.financeiroFormasPagamento)
      .pipe(
        switchMap((habilitada) =>
          habilitada
            ? financeiro.obterOpcoesSituacaoPagamento([SituacoesPagamento.Pendente])
            : restaurantes.obterOpcoesFormasPagamento(),
        ),
      );
  }
}
