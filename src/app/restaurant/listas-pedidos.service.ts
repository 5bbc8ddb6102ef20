import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  distinctUntilChanged,
  firstValueFrom,
  map,
  of,
  startWith,
  switchMap,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { limitar, onde, ordenar, type PassoConsulta } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { AlertaSonoroService } from '../core/device/alerta-sonoro.service';
import { SituacoesPedido, type OrdenacaoPedidos } from '../core/enums/pedido';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { HojeService } from '../core/time/hoje.service';
import { comLimite } from '../core/utils/com-limite';
import { compararPor } from '../core/utils/comparar';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { PagamentoRealizado, Pedido } from './pedido.model';
import { campoOrdem, emExecucao, itensEmAberto, type ItemEmAberto } from './pedido.rules';
import { RestaurantesService } from './restaurantes.service';
import type { LinhaRelatorioPedidos } from '../reports/relatorios.model';
import type { TotalizadorDiarioPedidos } from './totalizador-pedidos.model';

type Id = string | null | undefined;

const ULTIMOS_PEDIDOS = 20;
const ULTIMOS_PAGAMENTOS = 50;
const MINIMO_BUSCA = 3;
const ESPERA_PAGAMENTOS = 5_000;

/** The establishment's orders as its screens list them. Screens ask `PedidosService`, which hands on to this one. */
@Injectable({ providedIn: 'root' })
export class ListasPedidosService {
  private readonly alerta = inject(AlertaSonoroService);
  private readonly api = inject(ApiEstabelecimentoService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly formatar = inject(FormatarDados);
  private readonly hoje$ = inject(HojeService).hoje$;
  private readonly permissoes = inject(PermissoesService);
  private readonly restaurantes = inject(RestaurantesService);

  private readonly pedidos = new RecordService<Pedido>('restaurante/pedidos/realizados');
  private readonly pagamentos = new RecordService<PagamentoRealizado>(
    'restaurante/pedidos/pagamentos',
  );

  private readonly ordenacao$ = this.restaurantes.obterConfiguracoes().pipe(
    map((config) => config?.ordenacaoPedidos),
    distinctUntilChanged(),
  );

  /** The paid ones are the latest, newest first; the open ones are all, oldest first. */
  @Memoizar()
  obterPedidosCliente(cliente: Id, quitado: boolean): Observable<Pedido[] | null> {
    if (!cliente) return of(null);
    const ordem = quitado
      ? [ordenar('dataCadastro', 'desc'), limitar(ULTIMOS_PEDIDOS)]
      : [ordenar('dataCadastro')];
    return this.pedidos.obterTodos(
      onde('cliente', '==', cliente),
      onde('cancelado', '==', false),
      onde('quitado', '==', quitado),
      ...ordem,
    );
  }

  /** What a client has paid already, and still waits for. */
  obterPedidosEsperados(cliente: Id): Observable<Pedido[] | null> {
    return combineLatest([this.obterPedidosCliente(cliente, true), this.hoje$]).pipe(
      map(
        ([pagos, hoje]) =>
          pagos?.filter(
            ({ data, situacao }) => data && data >= hoje && situacao !== SituacoesPedido.Realizado,
          ) ?? null,
      ),
    );
  }

  /** The latest one that is neither paid nor cancelled. */
  async ultimoPedidoCliente(cliente: Id): Promise<Pedido | undefined> {
    return (await firstValueFrom(this.obterPedidosCliente(cliente, false)))?.at(-1);
  }

  /**
   * Those that match every condition given.
   *
   * @param quitado null for paid and unpaid ones
   */
  @Memoizar()
  obterPedidosSituacao(
    data?: Id,
    situacao?: SituacoesPedido | null,
    area?: Id,
    quitado: boolean | null = false,
    ordem: 'asc' | 'desc' = 'asc',
  ): Observable<Pedido[]> {
    return this.emOrdem(
      ordem,
      ...iguaisA({ data, situacao }),
      ...(area ? [onde('areas', 'array-contains', area)] : []),
      ...(typeof quitado === 'boolean' ? [onde('quitado', '==', quitado)] : []),
    );
  }

  @Memoizar()
  obterPedidosEmDestaque(): Observable<Pedido[]> {
    return this.emOrdem('asc', onde('emDestaque', '==', true));
  }

  /** What an area has to prepare; `execucao` while it isn't done. */
  @Memoizar()
  obterPedidosExcecucao(data: Id, area: Id): Observable<(Pedido & { execucao: boolean })[]> {
    if (!data || !area) return of([]);
    return this.obterPedidosSituacao(data, SituacoesPedido.Confirmado, area, null).pipe(
      map((pedidos) =>
        pedidos.map((pedido) => ({ ...pedido, execucao: emExecucao(pedido, area) })),
      ),
    );
  }

  /** What is still to be paid, with a row for each unpaid item. Without a day, a table or a client, of all of them. */
  @Memoizar()
  obterRegistrosPagamento(data?: Id, mesa?: Id, cliente?: Id): Observable<ItemEmAberto[]> {
    return this.emOrdem(
      'desc',
      ...iguaisA({ data, mesa, cliente }),
      onde('cancelado', '==', false),
      onde('quitado', '==', false),
    ).pipe(map((pedidos) => pedidos.flatMap(itensEmAberto)));
  }

  obterUltimosPagamentos(): Observable<PagamentoRealizado[]> {
    return this.pagamentos.obterTodos(ordenar('data', 'desc'), limitar(ULTIMOS_PAGAMENTOS));
  }

  obterPagamentoPedido(id: Id): Observable<PagamentoRealizado | null> {
    return this.pagamentos.obter(id);
  }

  /** Where the payments of an order are stored; none while the server can't say. */
  async caminhosPagamentos(pedido: string): Promise<string[]> {
    const pagamentos$ = this.pagamentos.obterTodos(onde('pedido', '==', pedido));
    const pagamentos = await comLimite(firstValueFrom(pagamentos$), ESPERA_PAGAMENTOS, []);
    return pagamentos.map(({ id }) => this.pagamentos.caminhoAtual(id)!);
  }

  /** A colour that blinks while an order waits to be confirmed; it beeps with it. */
  @Memoizar()
  notificarPedidosAguardandoConfirmacao(): Observable<'secondary' | 'medium'> {
    const aguardando$ = this.pedidos
      .obterTodos(onde('situacao', '==', SituacoesPedido.AguardandoConfirmacao))
      .pipe(map((pedidos) => pedidos.length > 0));
    return combineLatest([aguardando$, timer(0, 1000)]).pipe(
      map(([aguardando, segundo]) => (aguardando && segundo % 2 ? 'secondary' : 'medium')),
      distinctUntilChanged(),
      tap((cor) => cor === 'secondary' && this.alerta.tocar()),
      compartilhar(),
    );
  }

  /** The sort key of an order, as the establishment wants its lists. */
  fnCampoOrdemPedido(
    ordenacao: OrdenacaoPedidos | null | undefined,
  ): (pedido: Pedido) => string | number | undefined {
    return (pedido) =>
      campoOrdem(pedido, ordenacao, (valor, padrao) => this.formatar.formatarData(valor, padrao));
  }

  /**
   * Ids of orders, by the client's name. Null while it loads, and for a text that is too short. Fails with the server's
   * reason.
   */
  buscarPedidos(texto: Id): Observable<string[] | null> {
    if ((texto?.length ?? 0) < MINIMO_BUSCA) return of(null);
    return combineLatest([this.permissoes.obterEstabelecimentoTela(), this.permissoes.token$]).pipe(
      switchMap(([e, token]) =>
        e && token
          ? this.bancoDados.consultarApi<string[]>('/pedidos/busca', { e, token, str: texto }, true)
          : of(null),
      ),
      startWith<string[] | null>(null),
    );
  }

  /** The days that have orders, as "yyyy-MM-dd". */
  consultarDatasComPedidos(): Observable<string[] | null> {
    return this.api.carregar('/pedidos/datas');
  }

  /**
   * @param agenda only the orders that it is credited with
   * @param lancarErro a failure is no null, but ends the stream with the server's reason
   */
  obterTotalizadorDiario(
    data: Id,
    agenda?: unknown,
    lancarErro = false,
  ): Observable<TotalizadorDiarioPedidos | null> {
    const parametros = typeof agenda === 'string' && agenda ? [data, agenda] : [data];
    return this.api.carregar('/pedidos/totalizador-diario', { parametros, lancarErro });
  }

  /** Fails with the server's reason. */
  obterDadosRelatorioMensal(
    filtro: object,
  ): Observable<{ registros?: LinhaRelatorioPedidos[] } | null> {
    return this.api.carregar('/pedidos/mensal', { body: filtro, lancarErro: true });
  }

  /** Sorted anew when the establishment wants another order. */
  private emOrdem(direcao: 'asc' | 'desc', ...passos: PassoConsulta[]): Observable<Pedido[]> {
    return combineLatest([this.pedidos.obterTodos(...passos), this.ordenacao$]).pipe(
      map(([pedidos, ordenacao]) => {
        const campo = this.fnCampoOrdemPedido(ordenacao);
        const emOrdem = pedidos
          .map((pedido) => ({ pedido, campo: campo(pedido) }))
          .sort(compararPor('campo'))
          .map(({ pedido }) => pedido);
        return direcao === 'asc' ? emOrdem : emOrdem.reverse();
      }),
      compartilhar(),
    );
  }
}

const iguaisA = (campos: Record<string, Id>): PassoConsulta[] =>
  Object.entries(campos)
    .filter(([, valor]) => valor)
    .map(([campo, valor]) => onde(campo, '==', valor));
