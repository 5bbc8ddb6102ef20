import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  distinctUntilChanged,
  map,
  merge,
  of,
  switchMap,
  takeUntil,
  timer,
  type Observable,
} from 'rxjs';
import { RecordService } from '../core/data/record-service';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { OpcoesSituacoesPagamento } from '../core/enums/financeiro';
import { FormaRetirada } from '../core/enums/pedido';
import { PermissoesProfissional } from '../core/enums/profissional';
import { motivoFechado } from '../core/establishment/estabelecimento.rules';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../core/establishment/profissionais.service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import type { ConfigPedidos } from './config-pedidos.model';
import type { ConfigImpressao } from './impressao-pedido.model';
import { MesasService } from './mesas.service';
import { TeleEntregasService } from './tele-entregas.service';

const ESPERA_LISTAS = 1_500;

const TELAS_GESTAO = [
  {
    valor: 'painel',
    label: 'Painel',
    permissao: PermissoesProfissional.restaurantesPainelPedidos,
  },
  {
    valor: 'execucao',
    label: 'Execução dos Pedidos',
    permissao: PermissoesProfissional.restaurantesExecucaoPedidos,
  },
  {
    valor: 'pagamento',
    label: 'Pagamento',
    permissao: PermissoesProfissional.restaurantesTelaPagamentos,
  },
  { valor: 'caixa', label: 'Caixa', permissao: PermissoesProfissional.restaurantesTelaCaixa },
  { valor: 'nfce', label: 'NFC-e', permissao: PermissoesProfissional.restaurantesTelaNFCe },
];

/** How the current establishment takes orders. */
@Injectable({ providedIn: 'root' })
export class RestaurantesService {
  private readonly permissoes = inject(PermissoesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly mesas = inject(MesasService);
  private readonly profissionais = inject(ProfissionaisService);
  private readonly teleEntregas = inject(TeleEntregasService);

  private readonly config = new RecordService<ConfigPedidos>('restaurante');
  /** Taken for missing because the answer is slow, they would cost an order its tickets. */
  private readonly configImpressao = new RecordService<ConfigImpressao>('restaurante', {
    aguardar: true,
  });

  obterConfiguracoes(): Observable<ConfigPedidos | null> {
    return this.config.obter('configuracoes');
  }

  /** Why the signed-in person can order nothing here; null for the staff, who always can. */
  @Memoizar()
  obterMotivoFechado(): Observable<string | null> {
    return combineLatest([
      this.permissoes.estabelecimento$.pipe(
        switchMap((id) => this.estabelecimentos.obterEstabelecimento(id)),
      ),
      this.permissoes.possuiPermissaoEstabelecimento(),
    ]).pipe(
      map(([estabelecimento, equipe]) =>
        estabelecimento && !equipe
          ? motivoFechado(estabelecimento, Funcionalidades.restaurantes)
          : null,
      ),
      distinctUntilChanged(),
      compartilhar(),
    );
  }

  /** The settings as they hold for the signed-in person's order: what is closed takes none. */
  obterRegrasPedido(): Observable<ConfigPedidos | null> {
    return combineLatest([this.obterConfiguracoes(), this.obterMotivoFechado()]).pipe(
      map(([config, motivo]) =>
        motivo
          ? {
              ...config,
              bloqueiarRealizacaoPedidos: true,
              mgsBloqueioRealizacaoPedidos: motivo,
            }
          : config,
      ),
    );
  }

  /** The given fields; resolves with null when they were not saved. */
  salvarConfiguracoes(config: Partial<ConfigPedidos>) {
    return this.config.salvarEm('configuracoes', config);
  }

  obterLabelCardapio(): Observable<string> {
    return this.label('labelCardapio', 'Cardápio');
  }

  obterLabelPedidos(): Observable<string> {
    return this.label('labelPedidos', 'Pedidos');
  }

  obterLabelNovoPedido(): Observable<string> {
    return this.label('labelNovoPedido', 'Novo Pedido');
  }

  /**
   * How the signed-in person may have an order handed over: the establishment's staff has a list of its own. Ways that
   * lead nowhere now are left out: to a table without any in use, or a delivery that has ended.
   */
  @Memoizar()
  obterOpcoesRetiradaPedidos(): Observable<Opcao<string>[]> {
    return combineLatest([
      this.obterConfiguracoes(),
      this.permissoes.possuiPermissaoEstabelecimento(false, true),
    ]).pipe(
      switchMap(([config, equipe]) => {
        const configuradas = equipe
          ? config?.opcoesRetiradaPedidos
          : config?.opcoesRetiradaPedidosCliente;
        const formas = (configuradas ?? []).map((forma) => ({ valor: forma, label: forma }));
        const possiveis$ = combineLatest([
          this.mesas.obterOpcoesMesas(),
          equipe ? of(true) : this.teleEntregas.entregaAosClientes(),
        ]).pipe(
          map(([mesas, entrega]) =>
            formas.filter(({ valor }) => {
              if (valor === FormaRetirada.Mesa) return mesas.length > 0;
              return valor !== FormaRetirada.TeleEntrega || entrega;
            }),
          ),
          compartilhar(),
        );
        // A device that never read the lists can't ask for them without a connection.
        const todas$ = timer(ESPERA_LISTAS).pipe(
          map(() => formas),
          takeUntil(possiveis$),
        );
        return merge(possiveis$, todas$);
      }),
      compartilhar(),
    );
  }

  /** How a delivery can be paid. */
  @Memoizar()
  obterOpcoesFormasPagamento(): Observable<Opcao<string>[]> {
    return this.obterConfiguracoes().pipe(
      map((config) =>
        (config?.formasPagamento ?? []).flatMap(
          (forma) => OpcoesSituacoesPagamento.find(({ valor }) => valor === forma) ?? [],
        ),
      ),
      compartilhar(),
    );
  }

  /** The parts of the order management that the signed-in person may open. */
  @Memoizar()
  obterOpcoesTelasGestaoPedidos(): Observable<Opcao<string>[]> {
    return combineLatest([
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.pedidosEmissaoNFCe),
      ...TELAS_GESTAO.map(({ permissao }) => this.profissionais.possuiPermissao(permissao)),
    ]).pipe(
      map(([nfce, ...permitidas]) =>
        TELAS_GESTAO.filter(({ valor }, i) => permitidas[i] && (valor !== 'nfce' || nfce)).map(
          ({ valor, label }) => ({ valor, label }),
        ),
      ),
      compartilhar(),
    );
  }

  /** Orders, or receipts. */
  imprime(): Observable<boolean> {
    const { pedidosImpressao, financeiroImpressaoReciboPagamentoClientes } = Funcionalidades;
    return combineLatest([
      this.permissoes.funcionalidadeHabilitada(pedidosImpressao),
      this.permissoes.funcionalidadeHabilitada(financeiroImpressaoReciboPagamentoClientes),
    ]).pipe(map((ligadas) => ligadas.some(Boolean)));
  }

  /** Null while the establishment prints nothing. Without a connection it comes only where it was read before. */
  obterConfigImpressao(): Observable<ConfigImpressao | null> {
    return this.imprime().pipe(
      switchMap((imprime) => (imprime ? this.configImpressao.obter('configImpressao') : of(null))),
    );
  }

  /** For who reads the settings along with what is printed. */
  caminhoConfigImpressao(): string | null {
    return this.configImpressao.caminhoAtual('configImpressao');
  }

  salvarConfigImpressao(config: Partial<ConfigImpressao>) {
    return this.configImpressao.salvarEm('configImpressao', config);
  }

  private label(
    campo: 'labelCardapio' | 'labelPedidos' | 'labelNovoPedido',
    padrao: string,
  ): Observable<string> {
    return this.obterConfiguracoes().pipe(map((config) => config?.[campo] || padrao));
  }
}
