import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import {
  BehaviorSubject,
  combineLatest,
  concat,
  defer,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  fromEvent,
  ignoreElements,
  map,
  merge,
  of,
  switchMap,
  type Observable,
} from 'rxjs';
import { BancoDadosService, type OpcoesGravacao } from '../core/data/banco-dados.service';
import { RecordService } from '../core/data/record-service';
import { LocalStorage } from '../core/device/local-storage';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { PermissoesService } from '../core/identity/permissoes.service';
import { I18N } from '../core/tokens';
import { comLimite } from '../core/utils/com-limite';
import { compartilhar } from '../core/utils/fluxos';
import { FidelizacaoService } from '../finance/fidelizacao.service';
import { CardapioService } from './cardapio.service';
import { adicionarItem, temProdutos, type NovoItem } from './itens-pedido.rules';
import { ListasPedidosService } from './listas-pedidos.service';
import type { Pedido } from './pedido.model';
import { mudancasCarrinho, type MudancasCarrinho } from './pedido.rules';
import { atualizarPrecos, atualizarValores } from './precos.rules';
import { RestaurantesService } from './restaurantes.service';
import { mesaAtual } from './retirada.rules';

/** A guest's cart on this device; another establishment does not show it. */
interface CarrinhoVisitante {
  estabelecimento: string;
  pedido: Pedido;
}

interface OpcoesCarrinho extends OpcoesGravacao {
  /** It must have arrived there, as before the order is concluded; offline it fails at once. */
  noServidor?: boolean;
  /** The stored cart that the change began with: other fields may have been changed by another window since. */
  lido?: Partial<Pedido> | null;
}

const CHAVE_VISITANTE = 'PEDIDO_ANDAMENTO';
const ENTRE_IDS = 10;
const ESPERA_ANTERIOR = 3_000;
const ESPERA_SERVIDOR = 3_000;

/**
 * The order that a customer is putting together: a document of who is signed in, or a guest's on this device. Screens ask
 * `PedidosService`, which hands on to this one.
 */
@Injectable({ providedIn: 'root' })
export class CarrinhoService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly cardapio = inject(CardapioService);
  private readonly fidelizacao = inject(FidelizacaoService);
  private readonly i18n = inject(I18N);
  private readonly listas = inject(ListasPedidosService);
  private readonly localStorage = inject(LocalStorage);
  private readonly permissoes = inject(PermissoesService);
  private readonly restaurantes = inject(RestaurantesService);

  private readonly andamento = new RecordService<Pedido>('restaurante/pedidos/andamento');
  private readonly visitante$ = new BehaviorSubject<CarrinhoVisitante | null>(null);
  private ultimoId = 0;
  /** Saves wait for each other: the last one given is the last one stored. */
  private vez: Promise<unknown> = Promise.resolve();
  /** Ids of items that the server has taken: a save that comes late must not bring them back. */
  private readonly enviados = new Set<string>();

  private readonly carrinho$ = combineLatest([
    this.permissoes.idUsuario$,
    this.permissoes.estabelecimento$,
  ]).pipe(
    switchMap(([usuario, e]) =>
      usuario
        ? concat(
            defer(() => this.assumirDoVisitante(usuario, e)).pipe(ignoreElements()),
            this.andamento.obter(usuario),
          )
        : this.doVisitante(e),
    ),
    compartilhar(),
  );

  /** Guests order on the web only, and where the establishment wants it. */
  private readonly semCadastro$ = combineLatest([
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.pedidosUsuarioNaoCadastrado),
    this.permissoes.idUsuario$,
  ]).pipe(
    map(([habilitada, usuario]) => habilitada && !usuario && !Capacitor.isNativePlatform()),
    distinctUntilChanged(),
    compartilhar(),
  );

  permiteRealizacaoPedidosSemCadastro(): Observable<boolean> {
    return this.semCadastro$;
  }

  obterPedidoAndamento(): Observable<Pedido | null> {
    return this.carrinho$;
  }

  /** Greater than every id that it gave before. */
  novoIdItem(): string {
    const agora = this.i18n.obterHorarioAtual().getTime();
    this.ultimoId = Math.max(agora, this.ultimoId + ENTRE_IDS);
    return String(this.ultimoId);
  }

  /** The order with the item, which is not stored by that. */
  async adicionarItemPedido<P extends Pick<Pedido, 'itens' | 'areas' | 'valor'>>(
    pedido: P,
    item: NovoItem,
  ): Promise<P> {
    const [config, cardapio] = await Promise.all([
      firstValueFrom(this.restaurantes.obterConfiguracoes()),
      firstValueFrom(this.cardapio.obterOpcoesCardapio()),
    ]);
    const novoId = () => this.novoIdItem();
    return adicionarItem(pedido, item, { cardapio, agrupar: !!config?.agruparItens, novoId });
  }

  /** The order with the menu's present prices. The staff, general administrators too, orders what customers don't see. */
  async verificarValorItensPedido<P extends Pick<Pedido, 'itens' | 'areas' | 'valor'>>(
    pedido: P,
  ): Promise<P> {
    const [cardapio, equipe] = await Promise.all([
      firstValueFrom(this.cardapio.obterOpcoesCardapio()),
      firstValueFrom(this.permissoes.possuiPermissaoEstabelecimento()),
    ]);
    return atualizarPrecos(pedido, cardapio, equipe);
  }

  /**
   * Stores the cart with the menu's present prices and resolves with it: what is no longer sold has left it, and without
   * products it is deleted. Null when it was not saved.
   */
  salvarPedidoAndamento(
    pedido: Partial<Pedido>,
    opcoes: OpcoesCarrinho = {},
  ): Promise<Pedido | null> {
    const salvo = this.vez.then(() => this.salvar(pedido, opcoes));
    this.vez = salvo.catch(() => null);
    return salvo;
  }

  /**
   * Resolves once the cart that this device shows is the server's, or after a moment without an answer. What the device
   * remembers may have been ordered meanwhile, from elsewhere or by the page before this one.
   */
  async conferirPedidoAndamento(): Promise<void> {
    const usuario = await firstValueFrom(this.permissoes.idUsuario$);
    if (!usuario) return;
    const noServidor = this.bancoDados.obterDocServer(this.andamento.caminhoAtual(usuario));
    if ((await comLimite(noServidor, ESPERA_SERVIDOR, undefined)) !== null) return;
    const vazio = firstValueFrom(this.carrinho$.pipe(filter((carrinho) => !carrinho)));
    await comLimite(vazio, ESPERA_SERVIDOR, null);
  }

  /** Null when it was not deleted. */
  async excluirPedidoAndamento(): Promise<true | null> {
    await this.vez;
    await this.esquecerVisitante();
    const usuario = await firstValueFrom(this.permissoes.idUsuario$);
    return usuario ? this.andamento.excluir(usuario) : true;
  }

  /**
   * Makes an order of the stored cart. Rejects with the server's reason, and the cart stays. Concluded again after a lost
   * answer, it is still one order.
   */
  async concluirPedido(): Promise<unknown> {
    await this.vez;
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    const pedido = await firstValueFrom(this.carrinho$);
    const visitante = await firstValueFrom(this.semCadastro$);
    const resposta = await firstValueFrom(
      visitante
        ? this.bancoDados.executarFuncao('concluirPedidoSemCadastro', { e, pedido })
        : this.bancoDados.executarFuncao('concluirPedidoRestaurante', { estabelecimento: e }),
    );
    for (const id of Object.keys(pedido?.itens ?? {})) this.enviados.add(id);
    if (visitante) await this.esquecerVisitante();
    else void this.fidelizacao.esquecerExtrato();
    return resposta;
  }

  private async salvar(
    dado: Partial<Pedido>,
    { lido, ...opcoes }: OpcoesCarrinho,
  ): Promise<Pedido | null> {
    const [e, usuario, visitante, equipe] = await Promise.all([
      firstValueFrom(this.permissoes.estabelecimento$),
      firstValueFrom(this.permissoes.idUsuario$),
      firstValueFrom(this.semCadastro$),
      firstValueFrom(this.permissoes.possuiPermissaoEstabelecimento(false, true)),
    ]);
    if (!e || !(usuario || visitante)) return null;
    // Somebody has signed in: the form does not know his cart yet.
    if (usuario && (lido?.id ?? usuario) !== usuario) return null;

    const itens = Object.entries(dado.itens ?? {}).filter(([id]) => !this.enviados.has(id));
    const cliente = (equipe ? dado.cliente : usuario) ?? null;
    // Offline a list that was never read does not come; the cart is kept without it.
    const anterior =
      !dado.formaRetirada &&
      (await comLimite(this.listas.ultimoPedidoCliente(cliente), ESPERA_ANTERIOR, undefined));
    const pedido: Pedido = await this.verificarValorItensPedido({
      ...dado,
      ...(anterior && {
        formaRetirada: anterior.formaRetirada,
        mesa: mesaAtual(anterior, this.i18n.obterHorarioAtual()),
        teleEntrega: anterior.teleEntrega ?? null,
      }),
      id: usuario ?? '',
      cliente,
      itens: Object.fromEntries(itens),
    });
    if (!temProdutos(pedido)) {
      await (usuario ? this.andamento.excluir(usuario) : this.esquecerVisitante());
      return atualizarValores({ ...pedido, itens: null });
    }
    if (!usuario) {
      return this.guardarVisitante(e, { ...pedido, dataCadastro: this.i18n.obterHorarioAtual() });
    }
    const dataCadastro = this.bancoDados.dataServidor();
    const gravado = lido?.itens
      ? await this.gravarMudancas({ ...mudancasCarrinho(pedido, lido), dataCadastro }, opcoes)
      : await this.gravarInteiro({ ...pedido, dataCadastro }, opcoes);
    return gravado ? pedido : null;
  }

  private gravarInteiro(
    pedido: Pedido,
    { noServidor, silencioso }: OpcoesCarrinho,
  ): Promise<unknown> {
    return noServidor
      ? this.bancoDados.gravarTudo([this.andamento.paraSubstituir(pedido.id, pedido)])
      : this.andamento.substituir(pedido.id, pedido, { silencioso });
  }

  private gravarMudancas(
    mudancas: MudancasCarrinho,
    { noServidor, silencioso }: OpcoesCarrinho,
  ): Promise<unknown> {
    return noServidor
      ? this.bancoDados.gravarTudo([this.andamento.paraSalvar(mudancas.id, mudancas)])
      : this.andamento.salvar(mudancas, { silencioso, recriar: true });
  }

  /** Who signs in with a full cart goes on with it, and with what his own one held already. */
  private async assumirDoVisitante(usuario: string, e: string | null): Promise<unknown> {
    // Without one the own cart is shown at once, also while a save of it waits for its answer.
    if (!(await this.localStorage.get(CHAVE_VISITANTE).catch(() => null))) return;
    const assumir = async () => {
      const guardado = await this.localStorage.get<CarrinhoVisitante>(CHAVE_VISITANTE);
      if (!guardado || guardado.estabelecimento !== e) return;
      const { pedido } = guardado;
      const proprio = await this.bancoDados.obterDocServer<Pedido>(
        this.andamento.caminhoAtual(usuario),
      );
      const itens = { ...proprio?.itens, ...pedido.itens };
      const junto = { ...proprio, ...pedido, clienteNaoCadastrado: null, itens };
      if (await this.salvar(junto, { silencioso: true })) await this.esquecerVisitante();
    };
    // Without an answer it waits on this device for the next time.
    this.vez = this.vez.then(assumir).catch((erro) => console.warn('assumirDoVisitante', erro));
    return this.vez;
  }

  private doVisitante(e: string | null): Observable<Pedido | null> {
    const ler = async () => {
      const guardado = await this.localStorage.get<CarrinhoVisitante>(CHAVE_VISITANTE);
      if (!this.visitante$.value) this.visitante$.next(guardado);
    };
    // Another tab has written there in the meantime: it may have ordered what this one still shows.
    const reler = async () => {
      await this.vez;
      this.visitante$.next(await this.localStorage.get<CarrinhoVisitante>(CHAVE_VISITANTE));
    };
    const voltou$ = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));
    const pedido$ = this.visitante$.pipe(
      map((guardado) => (guardado && guardado.estabelecimento === e ? guardado.pedido : null)),
    );
    return this.semCadastro$.pipe(
      switchMap((permite) =>
        permite
          ? concat(
              defer(ler).pipe(ignoreElements()),
              merge(pedido$, voltou$.pipe(switchMap(reler), ignoreElements())),
            )
          : of(null),
      ),
    );
  }

  private async guardarVisitante(estabelecimento: string, pedido: Pedido): Promise<Pedido> {
    const carrinho = { estabelecimento, pedido };
    this.visitante$.next(carrinho);
    await this.localStorage.set(CHAVE_VISITANTE, carrinho);
    return pedido;
  }

  private async esquecerVisitante(): Promise<void> {
    this.visitante$.next(null);
    await this.localStorage.remove(CHAVE_VISITANTE).catch(() => undefined);
  }
}
