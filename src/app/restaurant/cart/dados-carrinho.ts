import { inject, Injectable } from '@angular/core';
import { type AbstractControl, FormControl, Validators } from '@angular/forms';
import { Store } from '@ngxs/store';
import {
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  of,
  shareReplay,
  switchMap,
  tap,
  type Observable,
  type ObservedValueOf,
} from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { FormaRetirada } from '../../core/enums/pedido';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { diffObjetos } from '../../core/utils/diff-objetos';
import { FormUtils } from '../../core/utils/form-utils';
import { mudanca } from '../../core/utils/mudanca';
import { valoresGravados } from '../../forms/escolha';
import { FidelizacaoService } from '../../finance/fidelizacao.service';
import { AceitacaoTermosService } from '../../scheduling/aceitacao-termos.service';
import {
  juntarRespostas,
  respostasDoCliente,
  validarInformativosObrigatorios,
} from '../../scheduling/informativos.rules';
import { criarCampoTermos } from '../../scheduling/widgets/termos-servicos.component';
import { CardapioService } from '../cardapio.service';
import type { Cardapio } from '../cardapio-publicado.model';
import type { DatasPedido } from '../datas-entrega.rules';
import { HorariosService } from '../horarios.service';
import { faltasEstoque, faltasMinimo } from '../itens-pedido.rules';
import type { Pedido } from '../pedido.model';
import { PedidosService } from '../pedidos.service';
import { ehTaxaEntrega, obterCategoria, restoPedido } from '../precos.rules';
import { RestaurantesService } from '../restaurantes.service';
import {
  camposRecebidos,
  comData,
  montarCarrinho,
  pontosPedido,
  proximasDatas,
} from './carrinho.rules';
import { criarFormularioCarrinho, exigir, setarValidadoresCliente } from './formulario-carrinho';

const PAUSA_VISAO = 50;

export type VisaoCarrinho = ObservedValueOf<DadosCarrinho['dados$']>;

const compartilhar = <T>() => shareReplay<T>({ bufferSize: 1, refCount: true });
const distintos = <T>() => distinctUntilChanged<T>((a, b) => !diffObjetos({ a }, { a: b }));
/** The plain value of a field now, and after each change. */
const acompanhar = <V>(campo: AbstractControl) => mudanca<V | null>(campo, true, true);

/**
 * The cart's form and everything that its page offers. What follows from a choice is written into the form on the way, and
 * the cart is saved, as long as the screen follows `dados$`.
 */
@Injectable()
export class DadosCarrinho {
  private readonly cardapio = inject(CardapioService);
  private readonly clientes = inject(ClientesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly fidelizacao = inject(FidelizacaoService);
  private readonly horarios = inject(HorariosService);
  private readonly pedidos = inject(PedidosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly aceitacao = inject(AceitacaoTermosService);

  readonly formulario = criarFormularioCarrinho();
  /** Whether the customer wants to spend the cashback. */
  readonly usarCashback = new FormControl(false, { nonNullable: true });
  /** While the order is sent or deleted, nothing else saves it. */
  enviando = false;

  private readonly campos = this.formulario.controls;
  /** The stored cart as the form knows it. */
  private anterior: Partial<Pedido> = {};

  private readonly carrinho$ = this.pedidos.obterPedidoAndamento().pipe(
    tap((carrinho) => this.receber(carrinho)),
    compartilhar(),
  );
  private readonly escolhas$ = mudanca(this.formulario, true, false, false).pipe(
    map(() => this.lerPedido()),
    compartilhar(),
  );
  private readonly itens$ = acompanhar<Pedido['itens']>(this.campos.itens);
  private readonly forma$ = acompanhar<FormaRetirada>(this.campos.formaRetirada);

  private readonly config$ = inject(RestaurantesService).obterConfiguracoes();
  private readonly cardapio$ = this.cardapio.obterOpcoesCardapio();
  private readonly estabelecimento$ = this.pedidos.estabelecimento$;
  private readonly equipe$ = this.permissoes.possuiPermissaoEstabelecimento(false, true);
  private readonly visitante$ = this.pedidos.permiteRealizacaoPedidosSemCadastro();

  private readonly idCliente$ = combineLatest([
    acompanhar<string>(this.campos.cliente),
    acompanhar<string>(this.campos.cadastrado),
  ]).pipe(
    map(([cliente, cadastrado]) => (cadastrado === 'nao' ? null : cliente)),
    distinctUntilChanged(),
    compartilhar(),
  );
  private readonly cliente$ = this.idCliente$.pipe(
    switchMap((id) => this.clientes.obterCliente(id)),
    compartilhar(),
  );

  readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      escolhas: this.escolhas$,
      carrinho: this.carrinho$,
      carregado: this.carrinho$.pipe(map(() => true)),
      original: acompanhar<string>(this.campos.pedidoOriginal).pipe(
        switchMap((id) => this.pedidos.obterPedido(id)),
      ),
      salvo: this.salvarAoMudar(inject(Store)),
      estabelecimento: this.estabelecimento$,
      config: this.config$,
      foraHorario: this.horarios.foraHorarioPedidos(),
      cardapio: this.cardapio$,
      faltas: combineLatest([this.itens$, this.cardapio$]).pipe(
        map(([itens, cardapio]) => [
          ...faltasMinimo(itens, cardapio),
          ...faltasEstoque(itens, cardapio),
        ]),
      ),

      equipe: this.equipe$,
      visitante: this.visitante$,
      cliente: this.cliente$,
      clienteObrigatorio: this.exigirCliente(),

      ...this.observarFidelizacao(),
      dinheiro: this.conferirDinheiro(),
      ...this.observarDatas(),
      ...this.observarInformativos(),
      termos: this.observarTermos(),
    },
    true,
    PAUSA_VISAO,
  );

  /** The order as the form describes it now. */
  lerPedido(): Partial<Pedido> {
    return montarCarrinho(valoresGravados(this.formulario));
  }

  /**
   * Resolves with the saved cart; null when there was nothing to save, or it failed.
   *
   * @param noServidor it must have arrived there
   */
  async salvar(noServidor = false): Promise<Pedido | null> {
    const pedido = this.lerPedido();
    if (this.enviando || !Object.keys(pedido.itens ?? {}).length) return null;
    const termosServicos = pedido.termosServicos === true ? this.aceitacao.registrar() : null;
    return this.pedidos.salvarPedidoAndamento({ ...pedido, termosServicos }, { noServidor });
  }

  private receber(carrinho: Pedido | null): void {
    const { anterior } = this;
    this.anterior = carrinho ?? {};
    if (!carrinho) {
      // Ordered or deleted, maybe on another device: what stayed in the form would be saved again.
      if (anterior.itens) this.formulario.reset({ cadastrado: 'sim' });
      return;
    }
    const atual = this.lerPedido();
    if (!diffObjetos(carrinho.itens, atual.itens)) return;
    const { termosServicos: _aceitos, ...campos } = camposRecebidos(carrinho, anterior, atual);
    const { nome, telefone } = campos.clienteNaoCadastrado ?? {};
    this.formulario.patchValue({
      ...(campos as object),
      ...(campos.clienteNaoCadastrado && {
        cadastrado: 'nao',
        clienteNaoCadastrado: { nome, telefone },
      }),
    });
    if ('valorPago' in campos) this.usarCashback.setValue(!!campos.valorPago);
  }

  /** Whoever opens the page, leaves it or chooses another way of handing over has a saved cart. */
  private salvarAoMudar(store: Store): Observable<unknown> {
    return combineLatest([
      store.select(NavegacaoState.telaAtual),
      this.forma$.pipe(filter((forma) => !!forma)),
    ]).pipe(switchMap(() => this.salvar()));
  }

  private exigirCliente(): Observable<boolean> {
    const proprio$ = combineLatest([this.equipe$, this.permissoes.idUsuario$]).pipe(
      tap(([equipe, usuario]) => {
        if (!equipe && usuario) this.campos.cliente.setValue(usuario);
      }),
    );
    return combineLatest([
      proprio$,
      this.visitante$,
      this.forma$,
      acompanhar(this.campos.cadastrado),
    ]).pipe(
      map(([[equipe], visitante, forma]) => ({
        visitante,
        obrigatorio: !visitante && (!equipe || forma === FormaRetirada.TeleEntrega),
      })),
      tap((regra) => setarValidadoresCliente(this.formulario, regra)),
      map(({ obrigatorio }) => obrigatorio),
    );
  }

  private observarFidelizacao() {
    const saldo$ = this.idCliente$.pipe(
      switchMap((cliente) => this.fidelizacao.consultarCashbackDisponviel(cliente)),
    );
    const cashback$ = combineLatest([saldo$, acompanhar<number>(this.campos.valor)]).pipe(
      map(([cashback, valor]) => Math.max(0, Math.min(cashback?.saldo ?? 0, valor ?? 0))),
      distinctUntilChanged(),
      compartilhar(),
    );
    return {
      cashback: cashback$,
      valorPago: combineLatest([cashback$, acompanhar<boolean>(this.usarCashback)]).pipe(
        map(([cashback, usar]) => (usar && cashback) || null),
        tap((valorPago) => this.campos.valorPago.setValue(valorPago)),
      ),
      pontos: this.itens$.pipe(
        map(pontosPedido),
        tap((pontos) => this.campos.fidelizacao.setValue(pontos ? { pontos } : null)),
      ),
    };
  }

  /** The cash has to be enough for what the cashback leaves; other ways to pay need none. */
  private conferirDinheiro(): Observable<unknown> {
    const { formaPagamento, valorDinheiro } = this.campos.teleEntrega.controls;
    return combineLatest([
      acompanhar<string>(formaPagamento),
      acompanhar<number>(this.campos.valor),
      acompanhar<number>(this.campos.valorPago),
    ]).pipe(
      tap(([forma, valor, valorPago]) => {
        const emDinheiro = forma === SituacoesPagamento.Dinheiro;
        const minimo = restoPedido({ valor: valor ?? 0, valorPago });
        valorDinheiro.setValidators(emDinheiro ? Validators.min(minimo) : null);
        if (!emDinheiro && valorDinheiro.value) valorDinheiro.setValue(null);
        else valorDinheiro.updateValueAndValidity();
      }),
    );
  }

  private observarDatas() {
    const categorias$ = combineLatest([this.itens$, this.cardapio$]).pipe(
      map(([itens, cardapio]) => categoriasDosItens(itens, cardapio)),
      distintos(),
    );
    const datas$: Observable<DatasPedido | null> = combineLatest([
      categorias$,
      this.forma$,
      acompanhar<string>(this.campos.teleEntrega.controls.opcao),
      this.config$,
    ]).pipe(
      switchMap(([categorias, forma, opcao, config]) =>
        comData(forma, config)
          ? this.horarios.buscarOpcoesDataEntrega(categorias, forma, opcao).pipe(
              map((datas) => ({
                mensagem: datas?.mensagem ?? '',
                qtd: datas?.qtd ?? 0,
                opcoes: proximasDatas(datas?.opcoes ?? [], config?.quantidadeOpcoesProximosDias),
              })),
            )
          : of(null),
      ),
      tap((datas) => this.exigirOuLimpar(this.campos.data, !!datas)),
      compartilhar(),
    );
    return {
      datas: datas$,
      horarios: combineLatest([datas$, acompanhar<string>(this.campos.data)]).pipe(
        map(([datas, data]) => {
          const opcao = datas?.opcoes.find(({ valor }) => valor === data);
          return opcao?.extras?.horarios?.length ? opcao.extras.horarios : null;
        }),
        tap((horarios) => this.exigirOuLimpar(this.campos.horario, !!horarios)),
      ),
    };
  }

  private observarInformativos() {
    const { informativos } = this.campos;
    const informativos$ = combineLatest([this.estabelecimento$, this.config$]).pipe(
      switchMap(([e, config]) =>
        this.estabelecimentos.obterInformativosServicos(e, config?.informativos ?? []),
      ),
      map((definicoes) => (definicoes?.length ? definicoes : null)),
      distintos(),
      tap((definicoes) => {
        informativos.setValidators(definicoes && validarInformativosObrigatorios(definicoes));
        if (definicoes) informativos.updateValueAndValidity();
        else informativos.setValue(null);
      }),
      compartilhar(),
    );
    return {
      informativos: informativos$,
      respostasCliente: combineLatest([informativos$, this.cliente$]).pipe(
        map(([definicoes, cliente]) => respostasDoCliente(definicoes, cliente)),
        distintos(),
        tap((respostas) => {
          if (!respostas.length) return;
          informativos.setValue(juntarRespostas(respostas, informativos.value));
        }),
      ),
    };
  }

  private observarTermos() {
    return combineLatest([
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.termosServicos),
      this.estabelecimento$,
    ]).pipe(
      switchMap(([habilitada, e]) =>
        this.estabelecimentos.obterTermosServicos(habilitada ? e : null),
      ),
      tap((termos) => criarCampoTermos(this.formulario, !!termos)),
    );
  }

  private exigirOuLimpar(campo: AbstractControl, sim: boolean): void {
    exigir(campo, sim);
    if (!sim && campo.value) campo.setValue(null);
  }
}

const categoriasDosItens = (itens: Pedido['itens'], cardapio: Cardapio) => {
  const produtos = Object.values(itens ?? {}).filter((item) => !ehTaxaEntrega(item));
  const ids = [...new Set(produtos.map(({ categoria }) => categoria))].sort();
  return ids.flatMap((id) => obterCategoria(cardapio, id) ?? []);
};
