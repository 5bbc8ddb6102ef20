import { inject, Injectable } from '@angular/core';
import { FormControl } from '@angular/forms';
import { Store } from '@ngxs/store';
import {
  combineLatest,
  debounce,
  delay,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  from,
  fromEvent,
  map,
  merge,
  startWith,
  Subject,
  switchMap,
  tap,
  type Observable,
  type ObservedValueOf,
} from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { FormaRetirada } from '../../core/enums/pedido';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { compartilhar } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import { mudanca } from '../../core/utils/mudanca';
import { valoresGravados } from '../../forms/escolha';
import { AceitacaoTermosService } from '../../scheduling/aceitacao-termos.service';
import { CardapioService } from '../cardapio.service';
import { HorariosService } from '../horarios.service';
import { faltasEstoque, faltasMinimo } from '../itens-pedido.rules';
import type { Pedido } from '../pedido.model';
import { PedidosService } from '../pedidos.service';
import { RestaurantesService } from '../restaurantes.service';
import { camposRecebidos, montarCarrinho, mudancaDoCardapio } from './carrinho.rules';
import { observarDatas } from './datas-carrinho';
import {
  acompanhar,
  criarFormularioCarrinho,
  setarValidadoresCliente,
} from './formulario-carrinho';
import { observarPerguntas } from './perguntas-carrinho';
import { observarValores } from './valores-carrinho';

const PAUSA_VISAO = 50;
const PAUSA_DIGITACAO = 1_000;

export type VisaoCarrinho = ObservedValueOf<DadosCarrinho['dados$']>;

/**
 * The cart's form and everything that its page offers. What follows from a choice is written into the form on the way, and
 * the cart is saved, as long as the screen follows `dados$`.
 */
@Injectable()
export class DadosCarrinho {
  private readonly clientes = inject(ClientesService);
  private readonly pedidos = inject(PedidosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly aceitacao = inject(AceitacaoTermosService);

  readonly formulario = criarFormularioCarrinho();
  /** Whether the customer wants to spend the cashback. */
  readonly usarCashback = new FormControl(false, { nonNullable: true });
  /** While the order is sent or deleted, nothing else saves it. */
  enviando = false;
  /** What the menu has changed since the page was opened; saving is silent, so it is told before the order is sent. */
  mudancaPorDizer: ReturnType<typeof mudancaDoCardapio> = null;

  /** Emits when the server has refused the order: the cashback may have been spent elsewhere. */
  readonly recusado$ = new Subject<void>();

  private readonly campos = this.formulario.controls;
  /** The page stays in the history while somebody looks at another restaurant, which has a cart of its own. */
  private readonly estabelecimento = firstValueFrom(this.pedidos.estabelecimento$);
  private readonly conferido = this.pedidos.conferirPedidoAndamento();
  /** The stored cart as the form knows it. */
  private anterior: Partial<Pedido> = {};
  private salvando: Promise<unknown> = Promise.resolve();

  private readonly carrinho$ = this.pedidos.obterPedidoAndamento().pipe(
    tap((carrinho) => this.receber(carrinho)),
    compartilhar(),
  );
  private readonly escolhas$ = mudanca(this.formulario, true, false, false).pipe(
    map(() => this.lerPedido()),
    compartilhar(),
  );
  private readonly forma$ = acompanhar<FormaRetirada>(this.campos.formaRetirada);

  private readonly cardapio$ = inject(CardapioService).obterOpcoesCardapio();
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
      carregado: combineLatest([this.carrinho$, this.escolhas$]).pipe(map(() => true)),
      original: acompanhar<string>(this.campos.pedidoOriginal).pipe(
        switchMap((id) => this.pedidos.obterPedido(id)),
      ),
      salvo: this.salvarAoMudar(inject(Store)),
      estabelecimento: this.pedidos.estabelecimento$,
      config: inject(RestaurantesService).obterRegrasPedido(),
      foraHorario: inject(HorariosService).foraHorarioPedidos(),
      cardapio: this.cardapio$,
      faltas: combineLatest([acompanhar<Pedido['itens']>(this.campos.itens), this.cardapio$]).pipe(
        map(([itens, cardapio]) => [
          ...faltasMinimo(itens, cardapio),
          ...faltasEstoque(itens, cardapio),
        ]),
      ),

      equipe: this.equipe$,
      visitante: this.visitante$,
      cliente: this.cliente$,
      clienteObrigatorio: this.exigirCliente(),

      ...observarValores(
        this.formulario,
        this.usarCashback,
        this.recusado$.pipe(
          startWith(null),
          switchMap(() => this.idCliente$),
        ),
      ),
      ...observarDatas(this.formulario),
      ...observarPerguntas(this.formulario, this.cliente$),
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
    // A cart that has been ordered must not come back.
    await this.conferido;
    const atual = await firstValueFrom(this.pedidos.estabelecimento$);
    if (atual !== (await this.estabelecimento)) return null;
    const [pedido, lido] = [this.lerPedido(), this.anterior];
    if (this.enviando || !Object.keys(pedido.itens ?? {}).length) return null;
    const termosServicos = pedido.termosServicos === true ? this.aceitacao.registrar() : null;
    const salvo = await this.pedidos.salvarPedidoAndamento(
      { ...pedido, termosServicos },
      // "Will be sent" would be taken for the order itself.
      { noServidor, silencioso: !noServidor, lido },
    );
    this.mudancaPorDizer = (salvo && mudancaDoCardapio(pedido, salvo)) ?? this.mudancaPorDizer;
    return salvo;
  }

  private receber(carrinho: Pedido | null): void {
    const { itens } = this.anterior;
    // Ordered or deleted, maybe on another device: what was typed for it is for no other order.
    const acabou = !!itens && !Object.keys(carrinho?.itens ?? {}).some((id) => itens[id]);
    const anterior = acabou ? {} : this.anterior;
    this.anterior = carrinho ?? {};
    if (acabou) {
      this.formulario.reset({
        cadastrado: 'sim',
        formaRetirada: this.campos.formaRetirada.value,
      });
      this.usarCashback.reset();
    }
    if (!carrinho) return;
    const { termosServicos: _aceitos, ...campos } = camposRecebidos(
      carrinho,
      anterior,
      this.lerPedido(),
    );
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

  /**
   * Whoever opens the page, leaves it (or the app), chooses another way of handing over or stops typing has a saved cart.
   * A page that is loaded again leaves no time for it.
   */
  private salvarAoMudar(store: Store): Observable<unknown> {
    return merge(
      this.formulario.valueChanges.pipe(
        // What a stored cart brings along is no change.
        filter(() => this.formulario.dirty),
        // One at a time: where the server hardly answers, they would keep the order waiting behind them.
        debounce(() => from(this.salvando).pipe(delay(PAUSA_DIGITACAO))),
        tap(() => this.formulario.markAsPristine()),
      ),
      combineLatest([
        store.select(NavegacaoState.telaAtual),
        this.forma$.pipe(filter((forma) => !!forma)),
      ]),
      fromEvent(document, 'visibilitychange').pipe(filter(() => document.hidden)),
    ).pipe(switchMap(() => (this.salvando = this.salvar())));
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
        equipe,
        visitante,
        obrigatorio: !visitante && (!equipe || forma === FormaRetirada.TeleEntrega),
      })),
      tap((regra) => setarValidadoresCliente(this.formulario, regra)),
      map(({ obrigatorio }) => obrigatorio),
    );
  }
}
