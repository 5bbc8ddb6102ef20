import { inject, Injectable, Injector } from '@angular/core';
import { first, firstValueFrom, from, of, switchMap, type Observable } from 'rxjs';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { RecordService, type Editado } from '../core/data/record-service';
import { ErroRequisicao } from '../core/data/request';
import { parseServerOptions, type ServerOptions } from '../core/data/server-options';
import { SEM_CONEXAO } from '../core/data/writes';
import { SituacoesPedido } from '../core/enums/pedido';
import { restoReais } from '../core/format/money';
import { PermissoesService } from '../core/identity/permissoes.service';
import { comLimite } from '../core/utils/com-limite';
import { ComprovantesService } from '../finance/comprovantes.service';
import type { Pagamento } from '../finance/pagamento.model';
import type { PagamentoPedido } from '../finance/plano-pagamento.model';
import type { DispositivoImpressora } from '../media/printer/plugin-impressora';
import { CarrinhoService } from './carrinho.service';
import { corrigirPedido } from './correcao-pedido.rules';
import { FilaImpressaoService } from './fila-impressao.service';
import { removerItem } from './itens-pedido.rules';
import { ListasPedidosService } from './listas-pedidos.service';
import type { ConfigImpressao } from './impressao-pedido.model';
import type { PagamentoRealizado, Pedido } from './pedido.model';
import { motivoSemMudanca, valorRecebido } from './pedido.rules';
import { atualizarValores } from './precos.rules';
import type { OpcaoTeleEntrega } from './restaurante.model';
import { RestaurantesService } from './restaurantes.service';
import { TeleEntregasService } from './tele-entregas.service';

/** For the live documents to show what the server did not answer. */
const ESPERA_CONFERIR = 3_000;
const ESPERA_CONFIG = 10_000;
const NAO_EXISTE = 'Este pedido não existe mais!';
const COM_NFCE = 'O pagamento deste pedido possui uma NFC-e, cancele primeiro a NFC-e!';
const PAGO_ENQUANTO_ABERTO =
  'Este pedido foi pago enquanto estava aberto, nada foi excluído! Abra-o novamente para excluir.';
const PAGO_ENQUANTO_CANCELAVA =
  'Este pedido foi pago neste momento, nada foi alterado! Cancele-o novamente para decidir o que fazer com o valor.';

/**
 * The orders of the current establishment: the one name under which all of them are used.
 *
 * Here stands what changes an order. The rest is done by services of their own:
 *
 * - `CarrinhoService`: the order that a customer is putting together
 * - `ListasPedidosService`: what the screens list, and what the server adds up
 * - `FilaImpressaoService`: the tickets that wait to be printed; `EstacaoImpressaoService` prints them
 *
 * What orders cost, and how items enter them, are functions: `precos.rules.ts` and `itens-pedido.rules.ts`.
 */
@Injectable({ providedIn: 'root' })
export class PedidosService {
  private readonly api = inject(ApiEstabelecimentoService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly carrinho = inject(CarrinhoService);
  private readonly comprovantes = inject(ComprovantesService);
  private readonly fila = inject(FilaImpressaoService);
  private readonly injector = inject(Injector);
  private readonly listas = inject(ListasPedidosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly restaurantes = inject(RestaurantesService);
  private readonly teleEntregas = inject(TeleEntregasService);

  private readonly pedidos = new RecordService<Pedido>('restaurante/pedidos/realizados');

  readonly estabelecimento$ = this.permissoes.estabelecimento$;

  // The cart
  readonly permiteRealizacaoPedidosSemCadastro =
    this.carrinho.permiteRealizacaoPedidosSemCadastro.bind(this.carrinho);
  readonly obterPedidoAndamento = this.carrinho.obterPedidoAndamento.bind(this.carrinho);
  readonly salvarPedidoAndamento = this.carrinho.salvarPedidoAndamento.bind(this.carrinho);
  readonly conferirPedidoAndamento = this.carrinho.conferirPedidoAndamento.bind(this.carrinho);
  readonly excluirPedidoAndamento = this.carrinho.excluirPedidoAndamento.bind(this.carrinho);
  readonly concluirPedido = this.carrinho.concluirPedido.bind(this.carrinho);
  readonly adicionarItemPedido = this.carrinho.adicionarItemPedido.bind(this.carrinho);
  readonly verificarValorItensPedido = this.carrinho.verificarValorItensPedido.bind(this.carrinho);
  readonly removerItemPedido = removerItem;
  readonly atualizarValoresPedido = atualizarValores;
  readonly gerarIdItem = this.carrinho.novoIdItem.bind(this.carrinho);

  // Lists
  readonly obterPedidosCliente = this.listas.obterPedidosCliente.bind(this.listas);
  readonly obterPedidosEsperados = this.listas.obterPedidosEsperados.bind(this.listas);
  readonly ultimoPedidoCliente = this.listas.ultimoPedidoCliente.bind(this.listas);
  readonly obterPedidosSituacao = this.listas.obterPedidosSituacao.bind(this.listas);
  readonly obterPedidosEmDestaque = this.listas.obterPedidosEmDestaque.bind(this.listas);
  readonly obterPedidosExcecucao = this.listas.obterPedidosExcecucao.bind(this.listas);
  readonly obterRegistrosPagamento = this.listas.obterRegistrosPagamento.bind(this.listas);
  readonly obterUltimosPagamentos = this.listas.obterUltimosPagamentos.bind(this.listas);
  readonly obterPagamentoPedido = this.listas.obterPagamentoPedido.bind(this.listas);
  readonly notificarPedidosAguardandoConfirmacao =
    this.listas.notificarPedidosAguardandoConfirmacao.bind(this.listas);
  readonly fnCampoOrdemPedido = this.listas.fnCampoOrdemPedido.bind(this.listas);
  readonly buscarPedidos = this.listas.buscarPedidos.bind(this.listas);
  readonly consultarDatasComPedidos = this.listas.consultarDatasComPedidos.bind(this.listas);
  readonly obterTotalizadorDiario = this.listas.obterTotalizadorDiario.bind(this.listas);
  readonly obterDadosRelatorioMensal = this.listas.obterDadosRelatorioMensal.bind(this.listas);

  // The print queue
  readonly adicionarFilaImpressao = this.fila.adicionarFilaImpressao.bind(this.fila);

  obterPedido(id: string | null | undefined): Observable<Pedido | null> {
    return this.pedidos.obter(id);
  }

  /** Whether it is somebody else's. */
  pedidoNegado(id: string | null | undefined): Observable<boolean> {
    return this.pedidos.negado(id);
  }

  /**
   * A new order, with its tickets, or the correction of a stored one. Resolves with what was written, null when it was not
   * saved.
   *
   * @param aberto the stored order as it was opened: what others have changed since then stays
   */
  async salvarPedido(
    pedido: Editado<Pedido>,
    aberto: Editado<Pedido> = {},
  ): Promise<Editado<Pedido> | null> {
    return pedido.id ? this.corrigir(pedido.id, aberto, pedido) : this.criar(pedido);
  }

  /** Changes the given fields. */
  atualizarPedido({ id, ...campos }: Editado<Pedido> & { id: string }) {
    return this.pedidos.atualizar(id, campos);
  }

  /**
   * Moves an order on, unless somebody else has ended it meanwhile. Who confirms it first has its tickets printed; for a
   * second one only `campos` change. None is cancelled with more money on it than somebody saw when asked, and its tickets
   * that still wait are never printed. Without a connection nobody can tell, and it fails at once.
   *
   * @param visto as it was shown when its new situation was chosen
   */
  async mudarSituacao(
    visto: Pedido,
    situacao: SituacoesPedido,
    campos: Pick<Editado<Pedido>, 'justificativaCancelamento' | 'dataPrevisaoEntrega'>,
  ): Promise<unknown> {
    const { id, situacao: vista } = visto;
    const mudancas = { ...campos, situacao, dataSituacao: this.bancoDados.dataServidor() };
    const confirmar = situacao === SituacoesPedido.Confirmado;
    const cancelar = situacao === SituacoesPedido.Cancelado;
    const imprime = await firstValueFrom(this.restaurantes.imprime());
    const semTickets = cancelar ? await this.fila.paraDescartar(id) : [];
    return this.bancoDados.conferirEGravar<[Pedido, ConfigImpressao]>(
      [this.pedidos.caminhoAtual(id)!, this.restaurantes.caminhoConfigImpressao()!],
      ([guardado, configImpressao]) => {
        if (!guardado) return NAO_EXISTE;
        const motivo = motivoSemMudanca(vista, guardado.situacao, situacao);
        if (motivo) return motivo;
        if (guardado.situacao === situacao) return [this.pedidos.paraAtualizar(id, campos)];
        if (cancelar && pagoDesde(visto, guardado)) return PAGO_ENQUANTO_CANCELAVA;
        if (!semTickets) return SEM_CONEXAO;
        if (!confirmar) return [this.pedidos.paraAtualizar(id, mudancas), ...semTickets];
        const config = imprime ? configImpressao : null;
        // The print agent looks for the field.
        const agente = !config && { dataImpressao: guardado.dataImpressao ?? null };
        return [
          this.pedidos.paraAtualizar(id, { ...mudancas, ...agente }),
          ...this.fila.paraImprimir({ id, areas: guardado.areas }, config),
        ];
      },
    );
  }

  /**
   * How much of an order's cashback went elsewhere while it was cancelled: the server takes what is left.
   *
   * @param cancelado as it was shown before it was taken up again
   */
  async cashbackUsadoDesde({ id, fidelizacao }: Pedido): Promise<number> {
    const gasto = (pontos?: number | null) => Math.max(0, -(pontos ?? 0));
    const antes = gasto(fidelizacao?.pontos);
    if (!antes) return 0;
    const guardado = await this.bancoDados
      .obterDocServer<Pedido>(this.pedidos.caminhoAtual(id))
      .catch(() => null);
    return guardado ? restoReais(antes, gasto(guardado.fidelizacao?.pontos)) : 0;
  }

  /** What was received for it goes along: only what somebody saw when asked, and nothing that stands on a tax invoice. */
  async excluirPedido(visto: Pedido): Promise<true | null> {
    const [pagamentos, semTickets] = await Promise.all([
      visto.valorPago ? this.listas.caminhosPagamentos(visto.id) : [],
      this.fila.paraDescartar(visto.id),
    ]);
    return this.bancoDados.conferirEGravar<[Pedido, ...PagamentoRealizado[]]>(
      [this.pedidos.caminhoAtual(visto.id)!, ...pagamentos],
      ([guardado, ...pagos]) => {
        if (pagos.some((pago) => pago?.nfce)) return COM_NFCE;
        if (guardado && pagoDesde(visto, guardado)) return PAGO_ENQUANTO_ABERTO;
        return semTickets ? [this.pedidos.paraExcluir(visto.id), ...semTickets] : SEM_CONEXAO;
      },
    );
  }

  /** Tells the colleagues about a new order. */
  enviarNotificacaoProfissionais({ id }: Pick<Pedido, 'id'>): Promise<unknown> {
    return this.api.executar('notificarProfissionaisPedidoInternamente', { id });
  }

  /**
   * Without an item, all those of the area that `pedido` shows are done. Rejects with the server's reason, as the next two
   * do.
   */
  itemPedidoProntoRealizado(
    { id, itens }: Pick<Pedido, 'id' | 'itens'>,
    item: string | null,
    area?: string | null,
  ): Promise<unknown> {
    const vistos = item ? undefined : Object.keys(itens ?? {});
    return this.api.executar('itemPedidoProntoRealizado', { pedido: id, item, area, vistos });
  }

  /** @param itens with the new value of one unit */
  atualizarValorItensPedido(
    pedido: string,
    itens: { item: string; valor: number }[],
  ): Promise<unknown> {
    return this.api.executar('atualizarValorItensPedido', { pedido, itens });
  }

  /**
   * Then nothing is booked.
   *
   * @param realizados the orders are done as well
   * @param id made for one payment: sent again after a lost answer, it books nothing twice
   */
  async salvarPagamentosPedidos(
    pagamentos: PagamentoPedido[],
    realizados = false,
    pgto: Pagamento | null = null,
    id = this.bancoDados.gerarNovoId(),
  ): Promise<unknown> {
    const e = (await firstValueFrom(this.estabelecimento$))!;
    const pedido = { tipo: 'pedido' as const, id: pagamentos[0].pedido };
    const { formaPagamento = null, comprovante } =
      (await this.comprovantes.guardarComprovante(pgto, e, pedido)) ?? {};
    const pagamento = {
      id,
      pagamentos,
      realizados,
      pgto: { formaPagamento, comprovante: { arquivo: comprovante?.arquivo ?? null } },
    };
    return this.api.executar('salvarPagamentosPedidos', pagamento).catch(async (erro) => {
      const perdida = erro instanceof ErroRequisicao;
      if (!perdida || !(await this.foiPago(`${id}-${pedido.id}`))) throw erro;
    });
  }

  /** While subscribed, this phone prints the establishment's tickets; without a printer it does nothing. */
  imprimirPedidos(impressora: DispositivoImpressora | null): Observable<unknown> {
    if (!impressora) return of(null);
    return from(import('./estacao-impressao.service')).pipe(
      switchMap((m) => this.injector.get(m.EstacaoImpressaoService).imprimirFila()),
    );
  }

  /** A payment that was booked is no failure, even when its answer was lost. */
  private foiPago(pagamento: string): Promise<unknown> {
    const registrado$ = this.obterPagamentoPedido(pagamento).pipe(first((achado) => !!achado));
    return comLimite(firstValueFrom(registrado$), ESPERA_CONFERIR, null);
  }

  private async criar(pedido: Editado<Pedido>): Promise<Editado<Pedido> | null> {
    const [usuarioCadastro, config] = await Promise.all([
      firstValueFrom(this.permissoes.idUsuario$),
      comLimite(firstValueFrom(this.restaurantes.obterConfigImpressao()), ESPERA_CONFIG, undefined),
    ]);
    // Nobody knows what it would print.
    if (config === undefined) throw new Error(SEM_CONEXAO);
    const agora = this.bancoDados.dataServidor();
    const id = this.bancoDados.gerarNovoId();
    const [gravado] = await Promise.all([
      this.pedidos.salvar({
        ...pedido,
        id,
        situacao: pedido.situacao ?? SituacoesPedido.Confirmado,
        dataSituacao: agora,
        dataCadastro: agora,
        usuarioCadastro,
        // The print agent looks for it.
        ...(!config && { dataImpressao: null }),
      }),
      // Whoever closes the app right afterwards loses no ticket.
      this.fila.imprimirPedido({ id, areas: pedido.areas }, config),
    ]);
    return gravado;
  }

  private async corrigir(
    id: string,
    aberto: Editado<Pedido>,
    editado: Editado<Pedido>,
  ): Promise<Editado<Pedido> | null> {
    let corrigido: Editado<Pedido> = {};
    const gravado = await this.bancoDados.conferirEGravar<
      [Pedido, ServerOptions<OpcaoTeleEntrega>]
    >(
      [this.pedidos.caminhoAtual(id)!, this.teleEntregas.caminhoOpcoes()!],
      ([guardado, entregas]) => {
        if (!guardado) return NAO_EXISTE;
        const mudancas = corrigirPedido(guardado, aberto, editado, parseServerOptions(entregas));
        if (typeof mudancas === 'string') return mudancas;
        corrigido = { ...guardado, ...mudancas };
        return [this.pedidos.paraAtualizar(id, mudancas)];
      },
    );
    return gravado && corrigido;
  }
}

const pagoDesde = (visto: Pedido, guardado: Pedido): boolean =>
  valorRecebido(guardado) > valorRecebido(visto);
